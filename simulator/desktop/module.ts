import type * as Electron from 'electron';
import Module from 'node:module';
import { app } from './electron/app';
import { BrowserWindow } from './electron/browser-window';
import { ipcMain } from './electron/ipc-main';
import { screen } from './electron/screen';
import { WebContents } from './electron/web-contents';

/** The module that the program gets for `require('electron')`. */
export const electron = {
  app,
  BrowserWindow,
  ipcMain,
  screen,
  webContents: WebContents,
} satisfies Partial<Record<keyof typeof Electron, unknown>>;

type Load = (request: string, ...rest: unknown[]) => unknown;

/** Must run before the program is loaded: its imports of the shell end here. */
export function provideElectron(): void {
  const loader = Module as unknown as { _load: Load };
  const load = loader._load;
  loader._load = (request, ...rest) =>
    request === 'electron' || request === 'electron/main' ? electron : load(request, ...rest);
}
