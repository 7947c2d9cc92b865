import { app, BrowserWindow, ipcMain, net, protocol } from 'electron';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

const pages = join(__dirname, 'page');
const privileges = { standard: true, secure: true, supportFetchAPI: true, codeCache: true };

/** The least that a program on the same desktop can be: one page of the same framework, one request that echoes. */
protocol.registerSchemesAsPrivileged([{ scheme: 'bare', privileges }]);
ipcMain.handle('echo', (_event, value: unknown) => value);

void app.whenReady().then(() => {
  protocol.handle('bare', ({ url }) => net.fetch(pathToFileURL(join(pages, new URL(url).pathname)).href));
  const window = new BrowserWindow({
    title: 'Main',
    webPreferences: {
      preload: join(__dirname, 'bare-preload.cjs'),
      additionalArguments: ['--window-type=Main'],
    },
  });
  void window.loadURL('bare://page/index.html');
});
