// Builds what has changed and runs the program in Electron. The first time Electron's own program is downloaded.
import { spawn } from 'node:child_process';
import { statSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';

const require = createRequire(import.meta.url);
const electron = findElectron();
await import('./build.mjs');
const startCloud = await require('../dist/simulator/surroundings.cjs').provideSurroundings();
const program = spawn(electron, ['.', ...process.argv.slice(2)], {
  stdio: 'inherit',
  env: { MORVA_PALLEX_OPEN_WINDOW: 'true', ...process.env }, // else there is no window at the start on a Mac
  detached: process.platform !== 'win32', // out of reach of the terminal's Ctrl+C
});
startCloud?.();
passOnFirstSignal();
program.on('exit', (code, signal) => {
  const isUser = process.getuid?.() !== 0; // Electron itself tells root what to do
  if (process.platform === 'linux' && signal === 'SIGTRAP' && isUser) explainSandbox();
  process.exit(code ?? 1);
});

/** Electron puts everything away at its first signal and dies at the second, and Ctrl+C can arrive twice. */
function passOnFirstSignal() {
  let isEnding = false;
  const end = () => {
    if (!isEnding) program.kill('SIGTERM');
    isEnding = true;
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, end);
}

function findElectron() {
  try {
    return require('electron');
  } catch {
    console.error(`
Electron is not installed, and its program could not be downloaded. That takes Node.js 22.12 or later (this
is ${process.versions.node}) and a way to github.com. Without Electron, "npm start" runs the program in a browser.`);
    return process.exit(1);
  }
}

/** Some Linux systems, such as Ubuntu since 23.10, leave only this helper to shut pages off from the system. */
function explainSandbox() {
  const helper = join(dirname(electron), 'chrome-sandbox');
  if (statSync(helper).mode & 0o4000) return;
  console.error(`
This system lets Electron start only after these two commands:
  sudo chown root:root '${helper}'
  sudo chmod 4755 '${helper}'`);
}
