/*
 * Stands in for Electron in the service process: it gathers the simulated parts into one object
 * and hands that to whoever requires the shell. `provideElectron` must come first, because a
 * module keeps what its `require` returned. The `satisfies` check holds each key to a name that
 * the real Electron exports, while `Partial` lets others be left out.
 */
import type * as Electron from 'electron';
import Module from 'node:module';
import { version } from 'electron/package.json';
import { app } from './electron/app';
import { BrowserWindow } from './electron/browser-window';
import { clipboard } from './electron/clipboard';
import { dialog } from './electron/dialog';
import { ipcMain } from './electron/ipc-main';
import { Menu, MenuItem } from './electron/menu';
import { nativeImage } from './electron/native-image';
import { net } from './electron/network';
import { Notification } from './electron/notification';
import { powerMonitor, powerSaveBlocker } from './electron/power';
import { protocol } from './electron/protocol';
import { safeStorage } from './electron/safe-storage';
import { screen } from './electron/screen';
import { session } from './electron/session';
import { shell } from './electron/shell';
import { systemPreferences } from './electron/system-preferences';
import { Tray } from './electron/tray';
import { WebContents } from './electron/web-contents';

/** The module that the program gets for `require('electron')`. */
export const electron = {
  app,
  BrowserWindow,
  clipboard,
  dialog,
  ipcMain,
  Menu,
  MenuItem,
  nativeImage,
  net,
  Notification,
  powerMonitor,
  powerSaveBlocker,
  protocol,
  safeStorage,
  screen,
  session,
  shell,
  systemPreferences,
  Tray,
  webContents: WebContents,
} satisfies Partial<Record<keyof typeof Electron, unknown>>;

type Load = (request: string, ...rest: unknown[]) => unknown;

/** Must run before the program is loaded: its imports of the shell end here. */
export function provideElectron(): void {
  // `_load` is the internal function of Node behind `require`; its typings don't list it, hence
  // the cast.
  const loader = Module as unknown as { _load: Load };
  // Kept before it is replaced, because other requests, such as `fs`, still go through it.
  const load = loader._load;
  loader._load = (request, ...rest) =>
    request === 'electron' || request === 'electron/main' ? electron : load(request, ...rest);
  // Packages tell by these where they run.
  Object.defineProperty(process, 'type', { value: 'browser' });
  // Defined without flags, so a new property is read-only and isn't listed when `process.versions`
  // is enumerated.
  Object.defineProperty(process.versions, 'electron', { value: version });
}
