/*
 * Emits a page's events by hand to see what becomes of them: a move to another address is stopped,
 * a new window is refused, and a child frame ends the page. Only mail links may reach the shell.
 */
import { BrowserWindow, shell } from 'electron';
import { expect, it, vi } from 'vitest';
import { keepOnOwnPage, keepToItself } from './page-guard';

it.each([
  ['https://example.com/', false, false],
  ['file:///home/user/page.html', false, false],
  ['mailto:help@example.com', false, true],
  ['pallex://pages/#/devices', true, false],
])('a page that goes to %s gets there: %s, opens the mail program: %s', (url, arrives, opensMail) => {
  const open = vi.spyOn(shell, 'openExternal').mockResolvedValue();
  const page = new BrowserWindow().webContents;
  // Up to the # this equals the address in the last row, so that row counts as the page loading
  // itself again.
  vi.spyOn(page, 'getURL').mockReturnValue('pallex://pages/#/help');
  const refuseWindow = vi.spyOn(page, 'setWindowOpenHandler');
  keepOnOwnPage(page);

  const event = { preventDefault: vi.fn() };
  page.emit('will-navigate', event, url);
  expect(event.preventDefault).toHaveBeenCalledTimes(arrives ? 0 : 1);
  expect(refuseWindow.mock.calls[0][0]({ url } as never)).toEqual({ action: 'deny' });
  // A mail link is tried twice, by navigation and as a new window, hence two calls.
  expect(open).toHaveBeenCalledTimes(opensMail ? 2 : 0);
  vi.restoreAllMocks();
});

it('ends a page that makes a frame', () => {
  const page = new BrowserWindow().webContents;
  keepToItself(page);
  page.emit('frame-created', {}, { frame: { parent: null } }); // the page itself
  expect(page.isCrashed()).toBe(false);
  page.emit('frame-created', {}, { frame: { parent: page.mainFrame } });
  expect(page.isCrashed()).toBe(true);
});
