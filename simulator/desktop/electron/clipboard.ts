/*
 * Records the text that the program copies, then hands it on for the desktop.
 */
import type * as Electron from 'electron';
import { record } from './record';
import { onceOnDesktop } from './redraw';

export const clipboard = {
  async writeText(text) {
    record('clipboard.writeText', text);
    onceOnDesktop({ copy: text });
  },
} satisfies Partial<Electron.Clipboard>;
