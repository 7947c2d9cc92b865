// Where tests and the benchmark find Electron itself, and a screen for it.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createRequire } from 'node:module';

/** Without this variable the package `electron` would begin to download its program. */
export const hasElectron = !!process.env.ELECTRON_OVERRIDE_DIST_PATH;

export const electronPath = () => createRequire(import.meta.url)('electron');

/** Root is refused Chromium's sandbox. */
export const electronSwitches = process.getuid?.() === 0 ? ['--no-sandbox'] : [];

/** The screen that is there, else one that nobody sees. */
export async function openScreen() {
  const { DISPLAY = '' } = process.env;
  if (DISPLAY || process.platform !== 'linux') return { display: DISPLAY, close: () => undefined };
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1600x1000x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });
  process.once('exit', () => screen.kill());
  const [number] = await once(screen.stdio[3], 'data');
  return { display: `:${String(number).trim()}`, close: () => void screen.kill() };
}
