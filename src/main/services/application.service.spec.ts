/*
 * Checks in which order `ApplicationService` starts and ends the other services, and that a step
 * which fails or hangs doesn't stop the rest. Its collaborators are stubs that write names into
 * the shared list `calls`; a test changes what one does by handing `application` a function under
 * that name. Time is faked, except where folders are removed, so waits end only when a test
 * advances the clock. `start` must run before `askToQuit`, because it registers the handler that
 * holds a quit.
 */
import { app } from 'electron';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeWorkFolder } from '../helpers/work-folder';
import { ApplicationService } from './application.service';

/** What was called, in its order. */
let calls: string[];
let folder: string;
/**
 * Makes a stub that writes its name down before its work begins, so that work which fails or hangs
 * still shows in `calls`.
 */
const call =
  (name: string, work: () => Promise<void> = async () => undefined) =>
  () => {
    calls.push(name);
    return work();
  };
const never = () => new Promise<void>(() => undefined);
const fail = async () => {
  throw new Error('no luck');
};

function application(
  work: Partial<Record<string, () => Promise<void>>> = {},
  firstPage?: Promise<void>,
): ApplicationService {
  // One name serves as key in `work` and as entry in `calls`; `as never` lets the stub stand for a
  // method of whatever type.
  const does = (name: string) => call(name, work[name]) as never;
  const ownCalls = calls; // what is still at work after its test tells the next one nothing
  return new ApplicationService(
    {
      info: vi.fn(),
      warn: vi.fn(),
      // The third value is the step's name when a start step fails, and the reason when `close`
      // reports a failure.
      error: (...values: unknown[]) => void ownCalls.push(`error: ${values[2]}`),
    },
    { initialize: does('deployment file'), appDataFolder: folder },
    { subscribe: does('channels') },
    { isOpenAtStart: !!firstPage, init: does('windows'), quit: does('quit') },
    { firstPageStarts: firstPage ?? never() },
    { forgetFormerOrganisation: () => undefined, initialize: does('package configuration') },
    { setAutoStartDependentOnManaged: does('login item') },
    { copyInitialManifestFiles: does('resources') },
    { subscribe: does('devices'), dispose: does('dispose') },
    { startDetection: does('cameras') },
    { hasToPutBack: false, putBack: does('put cameras back') },
    { start: does('softphones'), stop: does('stop softphones') },
    { checkCloudForUpdate: does('updates'), stop: does('stop updates') },
    { deviceUpdateIsInProgress: { value: false } },
    { isCollecting: false, stop: does('stop report') },
  );
}

/** The shell asks whether the program may quit. */
function askToQuit(): boolean {
  const event = { preventDefault: vi.fn() };
  // `emit` runs the handlers before it returns, so the answer can be read at once.
  app.emit('before-quit', event);
  return event.preventDefault.mock.calls.length === 0;
}

beforeEach(() => {
  calls = [];
  folder = mkdtempSync(join(tmpdir(), 'application-'));
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  // Each start adds a handler; one left from an earlier test would hold the quit of the next.
  app.removeAllListeners('before-quit');
  rmSync(folder, { recursive: true });
});

it('opens the windows first, has everything ready before their pages can ask, and then looks for devices', async () => {
  let answers: string[] = [];
  const windows = async () => {
    // Promise callbacks run before the next turn of the event loop, so the steps up to `channels`
    // must be done by then.
    await nextTurn();
    answers = [...calls];
  };
  await application({ windows }).start();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(answers).toContain('channels');
  expect(calls).toEqual([
    'windows',
    'deployment file',
    'channels',
    'package configuration',
    'resources',
    'devices',
    'cameras',
    'softphones',
    'updates',
  ]);
});

it('keeps the processor free until the first page has its files, but not for long', async () => {
  let pageStarts = () => {};
  const firstPage = new Promise<void>((resolve) => (pageStarts = resolve));
  void application({}, firstPage).start();
  // 500 ms is less than the 700 ms that start grants the first page, so it still waits after
  // `channels`.
  await vi.advanceTimersByTimeAsync(500);
  expect(calls.at(-1)).toBe('channels');
  pageStarts();
  await vi.advanceTimersByTimeAsync(0);
  expect(calls).toContain('devices');

  calls = [];
  void application({}, never()).start();
  await vi.advanceTimersByTimeAsync(700);
  expect(calls).toContain('devices');
});

it('removes what the last run left half done, but nothing that an updater may still read', async () => {
  vi.useRealTimers();
  const left = await makeWorkFolder(folder, 'upload');
  writeFileSync(join(left, 'tempImage.bmp'), 'private');
  const [old, recent] = [await makeWorkFolder(folder, 'firmware'), await makeWorkFolder(folder, 'firmware')];
  // `utimesSync` takes seconds: now less 172,800.
  const twoDaysAgo = Date.now() / 1000 - 2 * 24 * 60 * 60;
  utimesSync(old, twoDaysAgo, twoDaysAgo);
  for (const name of ['upload-settings', 'logs']) mkdirSync(join(folder, name));
  await application().start();
  // Start doesn't wait for the removal. The `upload` folder goes though it is new, the old
  // `firmware` one for its age; `upload-settings` only begins like a work folder.
  await vi.waitFor(() => expect(readdirSync(folder)).toEqual([basename(recent), 'logs', 'upload-settings']));
});

it('goes on when steps fail, and does not wait long for the cloud', async () => {
  // The configuration never comes; start gives it up after 1,000 ms, or `await started` would
  // hang.
  const started = application({ windows: fail, 'package configuration': never, devices: fail }).start();
  await vi.advanceTimersByTimeAsync(5_000);
  await started;
  expect(calls).toContain('cameras');
  expect(calls).toContain('error: look for devices');
});

it.each([
  ['with their arguments', [['.']], ['.']],
  ['with its own where there are none, as on a Mac', [], process.argv.slice(1)],
])('starts anew after its end for whoever starts it while it is ending, %s', async (_how, given, args) => {
  const relaunch = vi.spyOn(app, 'relaunch').mockReturnValue();
  const ending = application();
  await ending.start();
  expect(ending.startAnewIfEnding(...given)).toBe(false);
  askToQuit();
  expect([ending.startAnewIfEnding(...given), ending.startAnewIfEnding(...given)]).toEqual([true, true]);
  // Electron would start one more program for each `relaunch`, so the second request must not call
  // it again.
  expect(relaunch.mock.calls).toEqual([[{ args }]]);
  relaunch.mockRestore();
});

it.each([
  ['until devices, softphones and a report are put away', {}, 0],
  ['when putting away fails', { dispose: fail }, 0],
  ['and for cameras only as long as the devices can still be let go', { 'put cameras back': never }, 3_000],
  ['for a few seconds at most', { dispose: never }, 4_000],
])('holds a quit once: %s', async (_what, work, wait) => {
  await application(work).start();
  await vi.advanceTimersByTimeAsync(4_999); // just before the softphones start
  calls = [];

  expect(askToQuit()).toBe(false);
  expect(askToQuit()).toBe(false); // an impatient user
  expect(calls).toEqual(['stop updates', 'put cameras back', 'stop softphones', 'stop report']);
  await vi.advanceTimersByTimeAsync(wait);

  expect([calls[4], calls.at(-1)]).toEqual(['dispose', 'quit']);
  expect(askToQuit()).toBe(true);
  // The delayed softphones and updates come due now, and must not start after the end.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(calls.at(-1)).toBe('quit');
});
