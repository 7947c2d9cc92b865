/*
 * Records each request to open something; only http and https addresses go on to the desktop,
 * while a path just leaves its record.
 */
import type * as Electron from 'electron';
import { onceOnDesktop } from './redraw';
import { record } from './record';

export const shell = {
  async openExternal(url) {
    record('shell.openExternal', url);
    if (/^https?:/i.test(url)) onceOnDesktop({ open: url });
  },
  async openPath(path) {
    record('shell.openPath', path);
    return '';
  },
} satisfies Partial<Electron.Shell>;
