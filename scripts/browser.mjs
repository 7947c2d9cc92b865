// Finds the browser for the end-to-end tests, and installs one where there is none. Run it to print the path.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from '@playwright/test';

/**
 * In order of preference: the search goes through the whole PATH for one name before it tries the
 * next.
 */
const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

export function findBrowser() {
  // Wins over everything else and is not checked for existence.
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
  if (onPath) return onPath;
  // Playwright names the path of its own browser even where none is downloaded, hence the check.
  // Callers take `undefined` as a sign to install one.
  return existsSync(chromium.executablePath()) ? chromium.executablePath() : undefined;
}

export function installBrowser() {
  const run = (command, args) =>
    spawnSync(command, args, { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
  const debianRoot = process.getuid?.() === 0 && isDebian();
  // If either step fails, Playwright's own download below is tried.
  if (debianRoot && run('apt-get', ['update']) && run('apt-get', ['install', '-y', 'chromium'])) return;
  run(process.execPath, ['node_modules/@playwright/test/cli.js', 'install', 'chromium']);
}

/**
 * ID_LIKE brings in relatives such as Ubuntu, whose own ID is different.
 */
const isDebian = () =>
  existsSync('/etc/os-release') && /^ID(_LIKE)?=.*debian/m.test(readFileSync('/etc/os-release', 'utf8'));

// True only when run directly; an import merely gets the functions.
if (process.argv[1] === fileURLToPath(import.meta.url)) {
  if (!findBrowser()) installBrowser();
  const browser = findBrowser();
  if (!browser) console.error('No Chromium found. Install one, or set CHROMIUM to its path.');
  else console.log(browser);
  process.exit(browser ? 0 : 1);
}
