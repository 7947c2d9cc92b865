import { app, BrowserWindow, ipcMain } from 'electron';
import { join } from 'node:path';

/** The least that a program on the same desktop can be: one page of the same framework, one request that echoes. */
ipcMain.handle('echo', (_event, value: unknown) => value);

void app.whenReady().then(() => {
  const window = new BrowserWindow({
    title: 'Main',
    webPreferences: {
      preload: join(__dirname, 'bare-preload.cjs'),
      additionalArguments: ['--window-type=Main'],
    },
  });
  void window.loadFile(join(__dirname, '../renderer/bare-page/index.html'));
});
