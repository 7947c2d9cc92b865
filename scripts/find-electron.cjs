// Where tests and the benchmark find Electron itself, and a screen for it. Tests can load no `.mjs`.
const { spawn } = require('node:child_process');
const { once } = require('node:events');

/** Without this variable the package `electron` would begin to download its program. */
exports.hasElectron = !!process.env.ELECTRON_OVERRIDE_DIST_PATH;

/** @returns {string} */
exports.electronPath = () => require('electron');

/** Root is refused Chromium's sandbox. */
exports.electronSwitches = process.getuid?.() === 0 ? ['--no-sandbox'] : [];

/** The screen that is there, else one that nobody sees. */
exports.openScreen = async () => {
  const { DISPLAY = '' } = process.env;
  if (DISPLAY || process.platform !== 'linux') return { display: DISPLAY, close: () => undefined };
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1600x1000x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });
  const [number] = await once(screen.stdio[3], 'data');
  return { display: `:${String(number).trim()}`, close: () => void screen.kill() };
};
