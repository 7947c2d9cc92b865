/*
 * Tests the simulated windows and the end of the program, with pages played by small connections
 * that exchange wire messages. The app starts once for all tests, and windows left by one test are
 * destroyed before the next. The app's state is shared and the last test ends it, so a test that
 * needs a running app has to come earlier.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { electron } from '../module';
import { read, write } from '../wire/copy';
import type { FromPage, ToPage } from '../wire/messages';
import { app } from './app';
import type { BrowserWindow } from './browser-window';

/** A page as the browser would connect it. */
function connectPage({ page }: BrowserWindow) {
  const heard: ToPage[] = [];
  page.connect({ send: (text) => void heard.push(read(text) as ToPage), close: () => undefined });
  // The message goes through write() and read(), so the window hears what came over the wire and
  // not the test's own object.
  return { heard, says: (message: FromPage) => page.hear(read(write(message)) as FromPage) };
}

/**
 * The app really calls process.exit() at its end, which would take the test run with it.
 */
const exit = vi.spyOn(process, 'exit').mockImplementation((() => undefined) as never);

beforeAll(() => app.start());
beforeEach(() => {
  for (const window of electron.BrowserWindow.getAllWindows()) window.destroy();
});
// Without a listener the app quits when its last window closes, so the cleanup between tests would
// end it.
app.on('window-all-closed', () => undefined);

describe('a window', () => {
  it('has loaded once its page says so', async () => {
    const window = new electron.BrowserWindow();
    const loaded = window.loadURL('program://pages/#dashboard');
    const order: string[] = [];
    window.webContents.on('dom-ready', () => order.push('ready'));
    void loaded.then(() => order.push('loaded'));
    connectPage(window).says(['page', 'dom-ready']);
    // Gives a promise that 'dom-ready' had wrongly resolved the chance to add 'loaded' to the
    // order.
    await Promise.resolve();
    expect(order).toEqual(['ready']);
    connectPage(window).says(['page', 'did-finish-load']);
    await loaded;
    app.address = 'http://127.0.0.1:4000/';
    const route = 'http://127.0.0.1:4000/window/1.1/program/pages/#/help';
    connectPage(window).says(['page', 'did-navigate-in-page', route]);
    const { mainFrame } = window.webContents;
    expect([mainFrame.url, mainFrame.origin]).toEqual(['program://pages/#/help', 'program://pages']);
  });

  it('answers its page, also when the handler fails or gives what has no copy', async () => {
    const page = connectPage(new electron.BrowserWindow());
    electron.ipcMain.handle('double', (_event, number: number) => number * 2);
    electron.ipcMain.handle('fail', () => Promise.reject(new Error('no headset')));
    electron.ipcMain.handle('leak', () => () => 'a function');
    page.says(['invoke', 1, 'double', [21]]);
    page.says(['invoke', 2, 'fail', []]);
    page.says(['invoke', 3, 'leak', []]);
    page.says(['invoke', 4, 'nobody', []]);
    await vi.waitFor(() => expect(page.heard).toHaveLength(4));
    // Compared by call number, so the order in which the answers arrive doesn't matter.
    expect(new Map(page.heard.map((message) => [message[1], message[2]]))).toEqual(
      new Map<unknown, unknown>([
        [1, 42],
        [2, 'Error: no headset'],
        [3, 'Error: An object could not be cloned.'],
        [4, "Error: No handler registered for 'nobody'"],
      ]),
    );
  });

  it('stays open when its close is cancelled, and takes its children along when it closes', () => {
    const parent = new electron.BrowserWindow();
    const child = new electron.BrowserWindow({ parent: parent as never });
    // Refuses once only; the second close() below goes through.
    parent.once('close', (event: Event) => event.preventDefault());
    parent.close();
    expect(parent.isDestroyed()).toBe(false);
    parent.close();
    expect([parent.isDestroyed(), child.isDestroyed()]).toEqual([true, true]);
  });

  it('shares the focus with no other window', () => {
    // Each new window takes the focus, so the other one has it here and loses it to the first.
    const [one, other] = [new electron.BrowserWindow(), new electron.BrowserWindow()];
    const blurred = vi.fn();
    other.on('blur', blurred);
    one.focus();
    expect(electron.BrowserWindow.getFocusedWindow()).toBe(one);
    expect(blurred).toHaveBeenCalledOnce();
    one.hide();
    expect(electron.BrowserWindow.getFocusedWindow()).toBeNull();
  });

  it('keeps its place in the middle or at its edge when the display changes', () => {
    const middle = new electron.BrowserWindow({ width: 1024, height: 752 });
    const corner = new electron.BrowserWindow({ width: 400, height: 300, resizable: false });
    const { workAreaSize } = electron.screen.getPrimaryDisplay();
    corner.setBounds({ x: workAreaSize.width - 400, y: workAreaSize.height - 300 });
    electron.screen.resize(1280, 644);
    // The work area is now 1280 by 600. The middle window is cut to height 600 and centred at
    // (1280 - 1024) / 2 = 128; the corner window stays at 1280 - 400 = 880 and 600 - 300 = 300.
    expect(middle.getBounds()).toEqual({ x: 128, y: 0, width: 1024, height: 600 });
    expect(corner.getBounds()).toEqual({ x: 880, y: 300, width: 400, height: 300 });
    electron.screen.resize(1440, 900);
    // With more room the height of 752 returns, so the cut was not permanent: x is (1440 - 1024) /
    // 2 = 208 and y is (856 - 752) / 2 = 52.
    expect(middle.getBounds()).toEqual({ x: 208, y: 52, width: 1024, height: 752 });
  });
});

describe('the end of the program', () => {
  it('is called off by a window that stays open, but not after a signal', async () => {
    const window = new electron.BrowserWindow();
    const quit = vi.fn();
    app.on('quit', quit);
    // Refuses every close, so the program can end only because endSession() destroys windows
    // without asking.
    window.on('close', (event: Event) => event.preventDefault());
    app.quit();
    expect(quit).not.toHaveBeenCalled();
    expect(app.isEnding).toBe(false);
    app.endSession();
    expect(quit).toHaveBeenCalledOnce();
    // 'quit' is emitted at once, but the process exits only after the children have ended and a
    // further turn of the event loop.
    await vi.waitFor(() => expect(exit).toHaveBeenCalledWith(0));
  });
});
