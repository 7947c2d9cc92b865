/*
 * Runs the camera guard against device services that are started anew for each test, with one
 * attached camera and a storage folder of its own. A test hands the guard a state, changes the
 * camera as a page would, lets the page, the program or the camera go, and then reads the camera
 * itself to see what was put back. Refused, silent and slow answers are arranged through
 * desk.commands, and the time a camera is away passes on the test clock, while tries and pauses
 * take real time.
 */
import { type CameraState, enumPanDirection, enumVideoMode } from '@shared/models';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { firstValueFrom, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestClock } from '../../../../tests/support/clock';
import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';
import { wait } from '../../helpers/time';
import { StorageService } from '../settings/storage.service';
import { CameraGuardService } from './camera-guard.service';

const { FRAMORA, FULL_SCREEN } = enumVideoMode;
const PAGE = 1;

let folder: string;
let desk: DeviceServices;
let camera: string;
let guard: CameraGuardService;
let pageLost$: Subject<{ id: number }>;
let clock: TestClock;
/**
 * Looked up at each warning, so a test can still replace it after the guard has been built.
 */
let onRefused: () => void;
beforeEach(async () => {
  desk = await startDeviceServices();
  camera = await desk.attach('vidora-50');
  pageLost$ = new Subject();
  clock = new TestClock();
  onRefused = () => undefined;
  folder = mkdtempSync(join(tmpdir(), 'cameras-'));
  guard = new CameraGuardService(
    desk.devices,
    { warn: () => onRefused() },
    { pageLost$ },
    desk.activity,
    new StorageService({ error: () => undefined }, folder),
    clock,
  );
});
afterEach(async () => {
  await desk.end();
  rmSync(folder, { recursive: true });
});

const mode = () => desk.devices.getVideoModeAsync(camera);
/**
 * The guard never reads the camera: the given state is what it puts back, whatever the camera had.
 * It must be kept before the camera is changed, as a page does.
 */
const visit = async (state: CameraState, windowId = PAGE) => {
  guard.keep({ windowId, deviceId: camera, state });
  await desk.devices.setVideoModeAsync(camera, FULL_SCREEN);
  await desk.devices.setPanTiltAsync(camera, { pan: 20, tilt: 5 });
};

it('puts back what a page has handed over, on every way out, even if the camera refuses at first', async () => {
  const before = { panTilt: { pan: 3, tilt: 4 }, isHdrEnabled: true, videoMode: FRAMORA };
  const waysOut = [
    () => guard.putBack({ windowId: PAGE, deviceId: camera }),
    () => guard.putBack(),
    () => {
      // The guard starts on this by itself and nobody gets its promise. The call below finds that
      // visit already ending and waits for the same end instead of writing twice.
      pageLost$.next({ id: PAGE });
      return guard.putBack(); // the program ends with its windows
    },
  ];
  for (const leave of waysOut) {
    await visit(before);
    // Set only after the visit, whose own video mode order would otherwise use up the refusal.
    // Each item has three tries, so a single refusal costs one pause of 200 ms.
    for (const call of ['setVideoHDRAsync', 'setVideoModeAsync'])
      desk.commands.failNext(Number(camera), call);
    // Neither another window nor another camera matches the visit, so the mode must still be the
    // one the page has set.
    pageLost$.next({ id: PAGE + 1 });
    await guard.putBack({ windowId: PAGE, deviceId: 'another' });
    expect(await mode()).toBe(FULL_SCREEN);
    await leave();
    expect(await mode()).toBe(FRAMORA);
    expect(await desk.devices.getPanTiltAsync(camera)).toEqual(before.panTilt);
  }
});

it('does it once: what happens to the camera later stays', async () => {
  await visit({ videoMode: FRAMORA });
  await guard.putBack();
  await desk.devices.setVideoModeAsync(camera, FULL_SCREEN);
  // The first call has closed the visit, so this one and the lost page find nothing to write.
  await guard.putBack();
  pageLost$.next({ id: PAGE });
  expect(await mode()).toBe(FULL_SCREEN);
});

it('knows how a camera was though two pages change it, and puts it back with the last one', async () => {
  await visit({ videoMode: FRAMORA, zoom: 2 });
  // The first page has already changed the camera, so what this one reads isn't how it was. For
  // items known from the first visit the older values win: it keeps FRAMORA and zoom 2, and only
  // isHdrEnabled is its own.
  await visit({ videoMode: FULL_SCREEN, zoom: 1, isHdrEnabled: true }, PAGE + 1);
  // Replaces zoom 2 by 3 in both visits, so it doesn't matter which of them ends last.
  guard.saved(camera, { zoom: 3 });
  pageLost$.next({ id: PAGE });
  await guard.putBack({ windowId: PAGE, deviceId: camera });
  // The second visit holds both items of the first, which therefore ends without writing any.
  expect(await mode()).toBe(FULL_SCREEN);
  await guard.putBack({ windowId: PAGE + 1, deviceId: camera });
  expect([await mode(), await desk.devices.getZoomAsync(camera)]).toEqual([FRAMORA, 3]);
});

it('puts a camera back before its update, and after it what the page has changed until then', async () => {
  await visit({ videoMode: FRAMORA });
  // Writes the state but leaves the visit open, so the change that follows is still covered by it.
  await guard.beforeUpdate(camera);
  expect(await mode()).toBe(FRAMORA);
  await desk.devices.setVideoModeAsync(camera, FULL_SCREEN);
  desk.commands.detach(Number(camera));
  await until(() => !desk.devices.getDevice(camera));
  // Five times the limit after which a loan is dropped. It survives because the guard sets no such
  // timer for the camera that is being updated.
  await clock.pass(600_000);
  camera = await desk.attach('vidora-50');
  await guard.putBack();
  expect(await mode()).toBe(FRAMORA);
});

it('counts a camera as used until it is back', async () => {
  const isUsed = () => desk.activity.isInUse(desk.devices.getDevice(camera)!);
  // A state without any known item begins no visit, so the camera isn't taken.
  await visit({});
  expect(isUsed()).toBe(false);
  await visit({ videoMode: FRAMORA });
  // Not awaited, to look at the camera while it is being put back: the release comes only after
  // the last answer.
  const end = guard.putBack();
  expect(isUsed()).toBe(true);
  await end;
  expect(isUsed()).toBe(false);
});

it('lets no camera turn on for which nobody holds a button any more', async () => {
  // The value doesn't matter, only that the item is there: putting it back sends a stop for pan,
  // tilt and zoom.
  guard.keep({ windowId: PAGE, deviceId: camera, state: { isTurning: false } });
  const turn = { panDirection: enumPanDirection.clockwise, panSpeed: 1, tiltDirection: 0, tiltSpeed: 1 };
  await desk.devices.setPanTiltRelativeActionAsync(camera, turn);
  pageLost$.next({ id: PAGE });
  await guard.putBack();
  const position = await desk.devices.getPanTiltAsync(camera);
  // Long enough for a camera that still turns to show another position.
  await wait(200);
  expect(await desk.devices.getPanTiltAsync(camera)).toEqual(position);
});

it('takes from a page only what a camera has', async () => {
  const refusals = vi.fn();
  onRefused = refusals;
  // The guard goes through its own list of items and not through the keys it is sent, so of these
  // 20,001 only videoMode is kept.
  const items = Array.from({ length: 20_000 }, (_, item) => [`item ${item}`, item]);
  await visit({ ...Object.fromEntries(items), videoMode: FRAMORA });
  expect(await guard.putBack()).toBe(true);
  expect([await mode(), refusals.mock.calls.length]).toEqual([FRAMORA, 0]);
});

it('has the last word over orders that are still under way', async () => {
  const image = { brightness: 1, contrast: 2 };
  await visit({ imageQuality: image, videoMode: FRAMORA });
  for (const call of ['setVideoModeAsync', 'setBrightnessLevelAsync'])
    desk.commands.delayNext(Number(camera), call, 50);
  // Neither order is awaited. The guard lets those under way finish before it writes; otherwise
  // the delayed ones would arrive after its own and win.
  void desk.devices.setVideoModeAsync(camera, FULL_SCREEN);
  void desk.video.settings.setImageSettingsDataAsync(camera, { brightness: 100, contrast: 100 });
  await guard.putBack();
  expect(await mode()).toBe(FRAMORA);
  // Image levels are sent one after another, so contrast 100 goes out only once the delayed
  // brightness is answered. Reading 2 shows that the guard has waited for that one too.
  expect(await desk.devices.getContrastLevelAsync(camera)).toBe(2);
});

it('tells the next page when the camera has gone back, whichever window has left it', async () => {
  await visit({ videoMode: FRAMORA });
  desk.commands.stallNext(Number(camera), 'setVideoModeAsync');
  pageLost$.next({ id: PAGE });
  // This window has no visit, yet the call waits for whatever is ending on the same camera. The
  // mode is right only after the second try, when 1,500 ms have gone by without an answer.
  await guard.putBack({ windowId: PAGE + 1, deviceId: camera });
  expect(await mode()).toBe(FRAMORA);
});

it('lets one silent item keep back no other, and gives it another chance', async () => {
  await visit({ panTilt: { pan: 0, tilt: 0 }, videoMode: FRAMORA });
  desk.commands.stallNext(Number(camera), 'setPanTiltAsync');
  const end = guard.putBack();
  // By default this poll gives up after a second, before the silent item has its second try at
  // 1,500 ms. It passes only because the items are sent side by side.
  await expect.poll(mode).toBe(FRAMORA);
  await end;
  expect(await desk.devices.getPanTiltAsync(camera)).toEqual({ pan: 0, tilt: 0 });
});

it('ends at once with a camera that is pulled out, and goes on when it comes back', async () => {
  await visit({ panTilt: { pan: 0, tilt: 0 }, videoMode: FRAMORA });
  desk.commands.stallNext(Number(camera), 'setPanTiltAsync');
  const end = guard.putBack();
  desk.commands.detach(Number(camera));
  await until(() => !desk.devices.getDevice(camera));
  // The visit has to be closed before the camera returns, as only then is it among the loans that
  // an attached camera is compared with.
  await end;
  camera = await desk.attach('vidora-50');
  await expect.poll(() => desk.devices.getPanTiltAsync(camera)).toEqual({ pan: 0, tilt: 0 });
  expect(await mode()).toBe(FRAMORA);
});

it.each([
  ['goes back, though its page has not closed yet', 0, FRAMORA],
  ['stays as it is by then', 120_000, FULL_SCREEN],
])('a camera that is back after %3$s ms %s', async (_what, away, expected) => {
  await guard.beforeUpdate(camera);
  // Clears the mark of the update. With it the loan would be kept for any length of time, and the
  // second case would fail.
  guard.afterUpdate(); // nothing was written
  await visit({ videoMode: FRAMORA });
  desk.commands.detach(Number(camera));
  await until(() => !desk.devices.getDevice(camera));
  await clock.pass(away);
  camera = await desk.attach('vidora-50');
  await guard.putBack();
  expect(await mode()).toBe(expected);
});

it.each(['after', 'during'])('puts back a camera whose page leaves it %s its restart', async (when) => {
  await visit({ videoMode: FRAMORA, zoom: 2 });
  const leave = () => guard.putBack({ windowId: PAGE, deviceId: camera });
  // Subscribed before the restart is asked for, so that the event can't be missed.
  const gone = firstValueFrom(desk.devices.deviceDetachEvent);
  await desk.devices.restoreDefaultSettings(camera);
  await gone;
  // The camera is away, so nothing can be written: the visit becomes a loan and is taken up when
  // the camera attaches.
  if (when === 'during') await leave();
  expect(await desk.devices.isBackFromRestart(camera)).toBe(true);
  if (when === 'after') {
    // A restart doesn't close the visit, so a change made after it is still put back when the page
    // leaves.
    await desk.devices.setVideoModeAsync(camera, FULL_SCREEN);
    await leave();
  }
  // When the page has left during the restart, the writing is started by the attach event, which
  // nobody here can await.
  await expect.poll(mode).toBe(FRAMORA);
  await expect.poll(() => guard.hasToPutBack).toBe(false);
});

it.each([
  ['setSingleStreamPanoramaViewAsync', false, true], // a refusal that the device service keeps to itself
  ['setVideoModeAsync', true, false],
])(
  'tries again when the camera refuses %s, and tells whether it refuses for good: %s',
  async (call, isForGood, isBack) => {
    await visit({ isPanoramaInSingleStream: true, videoMode: FRAMORA });
    const refuse = () => desk.commands.failNext(Number(camera), call);
    refuse();
    // Called after each failed try and before the next, so refusing anew from here makes all three
    // tries fail.
    onRefused = isForGood ? refuse : () => undefined;
    expect(await guard.putBack()).toBe(isBack);
    // Holds in both cases: a video mode that is refused for good doesn't keep the panorama from
    // being put back.
    expect(await desk.devices.getPanoForSingleStreamModeEnabled(camera)).toBe(true);
  },
);

it('lends no camera in update mode, whose serial number nobody knows', async () => {
  const updated = await desk.attach('vidora-50', { parts: { firmware: { isInUpdateMode: true } } });
  const work = vi.fn(() => Promise.resolve());
  // Fails before a visit begins, so the work is never called and nothing is left to put back.
  await expect(guard.during(updated, { isEthernetOn: true }, 1000, work)).rejects.toThrow('no camera');
  expect(work).not.toHaveBeenCalled();
  expect(guard.hasToPutBack).toBe(false);
});

it('shows a page how a camera was before it went, though the page is quicker than the news of its return', async () => {
  await visit({ videoMode: FRAMORA });
  desk.commands.detach(Number(camera));
  await until(() => !desk.devices.getDevice(camera));
  const announced = vi.fn();
  desk.devices.deviceAttachEvent.subscribe(announced);
  const back = desk.commands.attach('vidora-50');
  // Holds up the attach event, while the device can already be found by its id.
  desk.commands.delayNext(back, 'getRemoteControlBatteryStatusAsync', 500);
  camera = String(back);
  // The first of the two is from the camera attached before the test.
  await vi.waitFor(() => expect(desk.pushed('device-attached')).toHaveLength(2));
  await guard.putBack({ deviceId: camera });
  expect(await mode()).toBe(FRAMORA);
  // Shows that putBack itself has recognized the camera by its serial number, without the event.
  expect(announced).not.toHaveBeenCalled();
});
