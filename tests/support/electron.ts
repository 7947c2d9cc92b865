import type * as Electron from 'electron';
import { electron } from '../../simulator/desktop/module';

// What unit tests get for `import … from 'electron'`: the simulated shell, without a desktop that shows it.
export const {
  app,
  BrowserWindow,
  dialog,
  ipcMain,
  Menu,
  nativeImage,
  net,
  Notification,
  powerMonitor,
  powerSaveBlocker,
  safeStorage,
  screen,
  session,
  shell,
  Tray,
  webContents,
} = electron as unknown as typeof Electron;

electron.app.start(); // 'ready' has come, as it has when the program opens its windows
