// `npm start -- --watch`: shows an edited page after seconds, and starts the program anew when other code changes.
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync, rmSync, utimesSync, watch } from 'node:fs';
import { setTimeout as pause } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));

const output = 'dist/watched-pages';
const pages = `${output}/browser`;

// The program comes back at its address, so the tab with the desktop stays.
process.env.PORT ??= '4170';
process.env.SIMULATED_DESKTOP_KEY ??= randomUUID();
process.env.PAGES_FOLDER = pages; // in place of the users' pages, which take longer to build

let program;
let whenEnded;

function start() {
  // The user has ended the program, or it can't be built: the next edit may mend that.
  whenEnded = (code) => code === 0 && process.exit();
  const args = process.argv.slice(2).filter((arg) => arg !== '--watch');
  program = spawn(process.execPath, ['scripts/start.mjs', ...args], { stdio: 'inherit' });
  program.on('exit', (code) => {
    program = undefined;
    whenEnded(code);
  });
}

function endProgram(andThen) {
  whenEnded = andThen;
  if (program) program.kill();
  else andThen();
}

/** A program that is just starting takes the new pages anyway. */
function showPages() {
  const { PORT, SIMULATED_DESKTOP_KEY } = process.env;
  const command = `http://127.0.0.1:${PORT}/simulator/desktop/reloadPages?key=${SIMULATED_DESKTOP_KEY}`;
  fetch(command, { method: 'POST' }).catch(() => undefined);
}

/** One edit is several changes in a row. */
function onEdit(folder, work) {
  let rest;
  watch(folder, { recursive: true }, (_event, file) => {
    if (/\bdist\b|\.spec\.ts$/.test(file)) return;
    clearTimeout(rest);
    rest = setTimeout(work, 200);
  });
}

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
  process.on(signal, () => endProgram(() => process.exit()));

rmSync(output, { recursive: true, force: true });
const ng = spawn(
  process.execPath,
  [
    'node_modules/@angular/cli/bin/ng.js',
    'build',
    'ui',
    '--configuration=development',
    '--watch',
    `--output-path=${output}`,
  ],
  { stdio: ['ignore', 'ignore', 'inherit'] },
);
process.on('exit', () => ng.kill());
while (!existsSync(`${pages}/index.html`)) await pause(100);

// The first edit is built several times as slowly as the later ones: this is the first.
utimesSync('src/renderer/main.ts', new Date(), new Date());

start();
onEdit(pages, showPages);
for (const folder of ['src/main', 'src/preload', 'src/shared', 'simulator'])
  onEdit(folder, () => endProgram(start));
