// Where tests and the benchmark find Electron itself, and a screen for it. Playwright loads its tests as CommonJS.
const { spawn } = require('node:child_process');
const { once } = require('node:events');

/** Without this variable the package `electron` would begin to download its program. */
const hasElectron = !!process.env.ELECTRON_OVERRIDE_DIST_PATH;

/** @returns {string} */
const electronPath = () => require('electron');

/** Root is refused Chromium's sandbox. */
const electronSwitches = process.getuid?.() === 0 ? ['--no-sandbox'] : [];

/** The screen that is there, else one that nobody sees. */
async function openScreen() {
  const { DISPLAY = '' } = process.env;
  if (DISPLAY || process.platform !== 'linux') return { display: DISPLAY, close: () => undefined };
  // Without the switch it starts anew when the last program has ended, and can leave the next one hanging.
  const screen = spawn('Xvfb', ['-displayfd', '3', '-noreset', '-screen', '0', '1600x1000x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });
  process.once('exit', () => screen.kill());
  const [number] = await once(screen.stdio[3], 'data');
  return { display: `:${String(number).trim()}`, close: () => void screen.kill() };
}

module.exports = { hasElectron, electronPath, electronSwitches, openScreen };
