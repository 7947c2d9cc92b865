/*
 * Builds the service container once and checks how pages are answered: the channels of the
 * contract are all served, an answer reaches the page that asked, pages from other addresses get
 * none, and work that fails still gives an answer. The tests share the container and a temporary
 * folder for user data. The spies on ipcMain have to be in place before beforeAll subscribes, or
 * they would miss the registrations. Page plays the part of a page and collects what is pushed to
 * it.
 */
import { contract } from '@shared/contract';
import { enumAPIReturnCode, WindowType } from '@shared/models';
import { app, BrowserWindow, ipcMain } from 'electron';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { Page } from '../../../tests/support/page';
import { SERVICE_IDENTIFIER as ID } from '../container/identifiers';
import { createContainer, type ServiceContainer } from '../container/service-container';
import { initLogger, processLog } from '../services/logging/log-writers';

let userData: string;
let services: ServiceContainer;
const answered = vi.spyOn(ipcMain, 'handle');
const heard = vi.spyOn(ipcMain, 'on');

beforeAll(() => {
  userData = mkdtempSync(join(tmpdir(), 'channels-'));
  app.setPath('userData', userData);
  // Electron quits when the last window closes and nobody listens for that, and afterEach destroys
  // all windows after each test.
  app.on('window-all-closed', () => undefined); // as in the program
  initLogger();
  processLog.transports.console.level = false;
  services = createContainer('');
  services.get(ID.IWindowEvents).subscribe();
});
afterEach(() => BrowserWindow.getAllWindows().forEach((window) => window.destroy()));
afterAll(() => rmSync(userData, { recursive: true, force: true }));

it('answers every channel in the ways that the contract tells, each once', () => {
  const rows = Object.entries(contract);
  // A message with a reply counts here too, because addSafe lets it be sent as a request as well.
  const asked = rows.filter(([, row]) => 'invoke' in row || 'reply' in row).map(([channel]) => channel);
  const told = rows.filter(([, row]) => 'send' in row).map(([channel]) => channel);
  // Sorted lists are compared and not sets, so a channel registered twice fails the test just as
  // one left out does.
  expect(answered.mock.calls.map(([channel]) => channel).sort()).toEqual(asked.sort());
  expect(heard.mock.calls.map(([channel]) => channel).sort()).toEqual(told.sort());
});

it('answers a message on its reply channel, to the page that sent it', async () => {
  const [page, other] = [new Page(), new Page()];
  page.send('get-device-wizard-mode', 'no such device');
  await vi.waitFor(() => expect(page.pushed('get-device-wizard-mode-done')).toEqual([['2', 'error']]));
  expect(other.pushed('get-device-wizard-mode-done')).toEqual([]);
});

it('tells a main window whether the program is online: once it opens, and when that changes', async () => {
  const { onlineStatus } = services.get(ID.IHttp);
  onlineStatus.next(true);
  const opening = services.get(ID.IWindowService).openWindow(WindowType.Main);
  const page = new Page(undefined, BrowserWindow.getAllWindows().at(-1));
  page.hasLoaded();
  await opening.catch(() => undefined);
  // The status was [true, true, false] before the window opened, and that is the first message.
  // The true here changes nothing and is dropped, the first false gives [true, false, false], and
  // the second false is dropped again.
  for (const isOnline of [true, false, false]) onlineStatus.next(isOnline);
  expect(page.pushed('HttpOnlineStatus')).toEqual([
    [true, true, false],
    [true, false, false],
  ]);
});

it('answers a thousand requests at once, each to its asker', async () => {
  const pages = Array.from({ length: 10 }, () => new Page());
  const questions = Array.from({ length: 1000 }, (_, number) => `${number}`);
  // Each page has a hundred requests open together: the page at index 7 asks 7, 17 and so on up to
  // 997, and question 27 has to come back as 27/x.
  const answers = await Promise.all(
    questions.map((question, number) =>
      pages[number % 10].invoke('[Bridge API]: Platform Join Path', [question, 'x']),
    ),
  );
  expect(answers).toEqual(questions.map((question) => ({ value: `${question}/x` })));
});

it.each([
  ['another address', 'file:///tmp/index.html'],
  ['the web', 'https://example.com/'],
])('hears nobody from %s', async (_where, url) => {
  const stranger = new Page(url);
  expect(await stranger.invoke('get-package-id')).toEqual({
    failure: { name: 'Error', message: 'Only the pages of the program are answered' },
  });
  stranger.send('get-device-wizard-mode', '1');
  // A message brings no failure back, so silence needs a measure: once the later message of a
  // proper page is answered, the stranger's earlier one has had its turn.
  const page = new Page();
  page.send('get-device-wizard-mode', '1');
  await vi.waitFor(() => expect(page.pushed('get-device-wizard-mode-done')).toHaveLength(1));
  expect(stranger.pushed('get-device-wizard-mode-done')).toEqual([]);
});

describe('when the work fails', () => {
  it.each<[string, unknown[], string, unknown[]]>([
    ['set-device-settings', ['1', null], 'set-device-settings-complete', [enumAPIReturnCode.Device_Unknown]],
    ['set-device-name', ['1', 'Mine'], 'device-name', [false]],
    ['device-upload-image', ['1', '/etc/passwd'], 'device-upload-image-complete', [false]],
    ['get-device-password-protection', ['1'], 'device-password-protection', [false]],
    ['set-device-wizard-mode', ['1', 7], 'set-device-wizard-mode-done', ['mode not compatible']],
    [
      'set-video-mode',
      ['1', 0],
      'set-video-mode-result',
      ['setVideoModeAsync() is not supported by this device'],
    ],
    ['create-diagnostics-report', [], 'create-diagnostics-report-savedialog-complete', ['']],
  ])('%s is answered all the same, both ways', async (channel, args, reply, answer) => {
    const page = new Page();
    page.send(channel, ...args);
    await vi.waitFor(() => expect(page.pushed(reply)).toEqual([answer]));
    expect(await page.invoke(channel, ...args)).toEqual({ value: answer });
  });

  it('a request fails with its text', async () => {
    // This request has no answer prepared for failure, so the error itself reaches the page, by
    // name and message.
    expect(await new Page().invoke('get-video-mode', '1')).toEqual({
      failure: { name: 'Error', message: 'getVideoModeAsync() is not supported by this device' },
    });
  });
});
