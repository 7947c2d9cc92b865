// Builds what has changed and runs the program in Electron. The first time Electron's own program is downloaded.
import { spawn } from 'node:child_process';
import { createRequire } from 'node:module';

const require = createRequire(import.meta.url);
const electron = findElectron();
await import('./build.mjs');
const startCloud = await require('../dist/simulator/surroundings.cjs').provideSurroundings();
const program = spawn(electron, ['.', ...process.argv.slice(2)], {
  stdio: 'inherit',
  env: { MORVA_PALLEX_OPEN_WINDOW: 'true', ...process.env }, // else there is no window at the start on a Mac
});
startCloud?.();
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => program.kill(signal));
program.on('exit', (code) => process.exit(code ?? 1));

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
