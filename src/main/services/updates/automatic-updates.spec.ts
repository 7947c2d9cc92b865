/*
 * Tests when firmware updates start by themselves, how they are announced, what holds them up and
 * how often they are repeated. Every test gets a fresh set of simulated devices and services with
 * the automatic update switched on. It attaches devices, causes trouble or puts them to use, lets
 * the time of the test clock pass, and then looks at written(), the notices and the current
 * schedules. As written() counts the Starting states, an update that is dropped during its
 * download doesn't appear there.
 */
import {
  appSettingKeys,
  DeviceFirmwareUpdateState as State,
  type ManagedDevice,
  timing,
  WindowType,
} from '@shared/models';
import { readdirSync } from 'node:fs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startUpdates, type Updates } from '../../../../tests/support/updates';
import { UpdateRests } from './update-rests';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

let updates: Updates;
beforeEach(async () => {
  updates = await startUpdates();
  updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE, true);
});
afterEach(() => updates.end());

/** The devices that were written to, in order. */
const written = () =>
  updates.states
    .filter(({ type }) => type === State.Starting)
    .map(({ deviceFirmware }) => deviceFirmware?.deviceName);

// The hours are traced from the setting 20-06: nine hours lead to seven in the evening, so the
// test starts at ten. The two hours after that reach 21 o'clock and thus the first allowed hour.
it('brings each device its new version once in two nights, whatever comes in between', async () => {
  const { cloud, commands, power, windows } = updates;
  updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL, '20-06');
  cloud.releaseFirmware('nexo-400', '3.0.0', { childVersion: '1.23.0' }); // its headset is away
  cloud.releaseFirmware('piro-buds', '9.0.0');
  cloud.releaseFirmware('vidora-control', '9.0.0');
  const withdrawn = { firmwareVersion: '2.10.0', managedFirmwareSettings: [] as object[] } as ManagedDevice;
  updates.managedDevices.findManagedDevice = ({ productId }) => (productId === 9302 ? withdrawn : undefined);
  commands.attach('vidora-control');
  const desk = [await updates.attach('altus-65'), await updates.attach('altus-75')];
  const dongle = await updates.attach('nexo-400', { parts: { bluetooth: { pairings: [] } } });
  const buds = await updates.attach('piro-buds');
  expect(desk[0]).toMatchObject({ isUpdateRequired: false });
  await updates.live(9 * HOUR);
  expect(written()).toEqual([]);

  // The first evening, from seven o'clock on.
  updates.fillDisk();
  // The dongle is on a call and the battery of the earbuds is at 25, so the Altus 75 alone gets
  // its update before 21 o'clock.
  commands.setLineBusy(Number(dongle.deviceId), true);
  commands.setBattery(Number(buds.deviceId), 25);
  await updates.live(2 * HOUR);
  expect(written()).toEqual(['Morva Altus 75']);
  // The computer sleeps from 21 to 22 o'clock. The call ends after it has woken, and the dongle
  // gets its turn within the next hour.
  power.sleeps$.next(true);
  await updates.live(HOUR);
  power.wakes$.next(true);
  commands.setLineBusy(Number(dongle.deviceId), false);
  await updates.live(HOUR);
  expect(written()).toEqual(['Morva Altus 75', 'Morva Nexo 400']);
  updates.clearDisk();
  commands.setBattery(Number(buds.deviceId), 80);
  await updates.live(12 * HOUR);
  expect(written()).toEqual(['Morva Altus 75', 'Morva Nexo 400', 'Morva Piro Buds']);

  // The second one. Somebody changes the headset's settings.
  cloud.releaseFirmware('altus-75', '4.0.0');
  // It is eleven in the morning by now, so nine hours lead to 20 o'clock, just as the allowed
  // hours begin. The page then holds the update up until 21.
  await updates.live(9 * HOUR);
  windows.isPageAtWork = true;
  await updates.live(HOUR);
  windows.isPageAtWork = false;
  await updates.live(15 * HOUR);
  expect(written()).toEqual(['Morva Altus 75', 'Morva Nexo 400', 'Morva Piro Buds', 'Morva Altus 75']);
  await vi.waitFor(() => expect(updates.count()).toBe(0)); // windows are told a moment later
  // Sorted, so that the order of the notices doesn't matter. The Altus 75 is announced with 5
  // minutes twice, once for each of its two versions, but its firmware is called new once.
  expect(updates.notices.toSorted()).toEqual([
    'new firmware: Morva Altus 75',
    'new firmware: Morva Nexo 400',
    'new firmware: Morva Piro Buds',
    expect.stringContaining('put off: Charge the device'),
    expect.stringContaining('is on a call'),
    'soon: Morva Altus 75: 5 minutes',
    'soon: Morva Altus 75: 5 minutes',
    'soon: Morva Nexo 400: 1 minute',
    'soon: Morva Nexo 400: 5 minutes',
    'soon: Morva Piro Buds: 1 minute',
    'soon: Morva Piro Buds: 5 minutes',
  ]);
});

it('updates a device by itself five minutes after telling the user', async () => {
  await updates.attach('altus-75');
  // The announcement and the plan are there within a minute; five more minutes are enough for the
  // start.
  await updates.clock.pass(MINUTE);
  expect(updates.notices).toContain('soon: Morva Altus 75: 5 minutes');
  expect(updates.scheduler.currentSchedules).toHaveLength(1);
  await updates.clock.pass(5 * MINUTE);
  await updates.reaches(State.FinishedWithNoAction);
  expect(updates.service.updateState.isForcedUpdate).toBe(true);
  expect(updates.scheduler.currentSchedules).toEqual([]);
});

it('brings a version by itself once in a week to a device that goes on telling another one', async () => {
  // Code 0 without any writing: the update counts as done while the simulated device keeps its old
  // version, and so still looks as if it were due.
  vi.spyOn(updates.firmwareUpdater, 'updateFirmware').mockResolvedValue(0);
  const { deviceId: formerId } = await updates.attach('altus-65');
  await updates.live(6 * DAY);
  updates.cloud.trouble('refuse', 'firmware');
  // Six days and one more make the week. A device that is plugged in anew while the cloud refuses
  // its firmware must not be written to again within it.
  updates.commands.detach(Number(formerId));
  const { deviceId, serialNumber } = await updates.attach('altus-65');
  updates.cloud.recover();
  await updates.live(DAY);
  expect(written()).toHaveLength(1);
  // The user isn't bound by the week: this is the second write, and the day after it brings no
  // third.
  await updates.service.updateFirmware(deviceId, serialNumber, '2.9.0', []);
  await updates.live(DAY);
  expect(written()).toHaveLength(2);
  // A version that hasn't been tried yet doesn't have to wait for the week to end.
  updates.cloud.releaseFirmware('altus-65', '2.9.1');
  await updates.live(DAY);
  expect(written()).toHaveLength(3);
});

it('writes a base once whose headset keeps its version, however often that is taken away', async () => {
  vi.spyOn(updates.firmwareUpdater, 'updateFirmware').mockResolvedValue(0);
  updates.cloud.releaseFirmware('corda-base', '2.15.0', { childVersion: '4.3.0' });
  const { firmware } = updates.simulated((await updates.attach('corda-base')).deviceId);
  // The child version is that of the headset, and an empty one means that it is away. Five times
  // twelve hours of coming and going must give a single write.
  for (const child of ['4.2.0', '', '4.2.0', '', '4.2.0']) {
    firmware.child = child;
    await updates.live(12 * HOUR);
  }
  expect(written()).toEqual(['Morva Corda Base']);
  // The base's own version stays at 2.15.0: a new version for the headset is enough for another
  // write.
  updates.cloud.releaseFirmware('corda-base', '2.15.0', { childVersion: '4.4.0' });
  await updates.live(DAY);
  expect(written()).toHaveLength(2);
});

it('takes a device away ever more rarely for an update that fails, also by the next runs of the program', async () => {
  vi.spyOn(updates.firmwareUpdater, 'updateFirmware').mockResolvedValue(22);
  const device = await updates.attach('altus-75');
  const tries: number[] = [];
  updates.service.updateState$.subscribe(({ type }) => {
    if (type === State.Starting) tries.push(updates.clock.now());
  });
  await updates.live(4 * DAY);
  // The first entry of the shortened list is the second try, so tries[index] is the one before it.
  // The expected pauses add up to 77 hours; one more of 24 would end at 101, after the 96 hours of
  // the test.
  const pauses = tries.slice(1).map((time, index) => Math.round((time - tries[index]) / HOUR));
  expect(pauses).toEqual([1, 4, 8, 16, 24, 24]);

  // In the morning the services may not answer yet.
  updates.cloud.trouble('gone');
  updates.commands.detach(Number(device.deviceId));
  const again = await updates.attach('altus-75');
  expect(again).toMatchObject({ isUpdateRequired: false });
  await expect(
    updates.service.updateFirmware(again.deviceId, again.serialNumber, '3.12.4', []),
  ).rejects.toThrow();
  // A new UpdateRests on the same storage is what the next run of the program would have. It still
  // knows of the failure, which the attempt without a cloud just now has not wiped out.
  expect(new UpdateRests(updates.storage, updates.clock).reasonFor(device)).toContain('failed');
});

it('leaves a device whose update has failed alone until the next regular check', async () => {
  const { deviceId } = await updates.attach('altus-75');
  vi.spyOn(updates.firmwareUpdater, 'updateFirmware').mockResolvedValue(22);
  await updates.clock.pass(5 * MINUTE);
  await updates.reaches(State.RequirePostInstallAction);

  // Neither a check in between nor plugging the device in again makes a new plan; it takes the
  // passing of UPDATE_INTERVAL.
  await updates.service.checkCloudForUpdate();
  updates.commands.detach(Number(deviceId));
  await updates.attach('altus-75');
  expect(updates.scheduler.currentSchedules).toEqual([]);
  await updates.clock.pass(timing.UPDATE_INTERVAL);
  await vi.waitFor(() => expect(updates.scheduler.currentSchedules).toHaveLength(1));
});

it('comes twice to a device whose user has to complete it, also after one that failed', async () => {
  const failed = 22;
  const waitsToBeUnplugged = 25;
  vi.spyOn(updates.firmwareUpdater, 'updateFirmware')
    .mockResolvedValueOnce(failed)
    .mockResolvedValue(waitsToBeUnplugged);
  // On the first day a failed try and one that ends with 25 make 2. Plugged in again, the device
  // gets its second try that ends with 25, which makes 3. The third time it gets none.
  for (const expected of [2, 3, 3]) {
    const { deviceId } = await updates.attach('altus-75');
    await updates.live(DAY);
    expect(written()).toHaveLength(expected);
    updates.commands.detach(Number(deviceId));
  }
});

// Five fits the pauses after failed updates, 1, 4, 8 and 16 hours: tries come at about 0, 1, 5, 13
// and 29 hours, and the next at 53 would be after the two days. A server that refuses or is gone
// is asked once an hour, thus 48 times.
it.each([
  ['break', 5], // half of it comes each time
  ['nonsense', 5],
  ['refuse', 48],
  ['gone', 48],
] as const)(
  'fetches firmware from a file server in trouble no more often than that is worth: %s, %i times in two days',
  async (trouble, times) => {
    updates.cloud.trouble(trouble, 'files');
    await updates.attach('altus-75');
    await updates.live(2 * DAY);
    expect(updates.cloud.heard('files')).toHaveLength(times);
  },
);

it('comes within the next hours when the user has called it off, or had no network, however often', async () => {
  const { deviceId, serialNumber } = await updates.attach('altus-75');
  const begin = () => updates.service.updateFirmware(deviceId, serialNumber, '3.12.4', []);
  // Six attempts without a result, three called off and three without a network. If they counted
  // as failures, the next one would be many hours away.
  for (let time = 0; time < 3; time++) {
    updates.cloud.trouble('stall', 'files');
    const calledOff = begin();
    // The download has to be under way before it can be called off. The promise then resolves,
    // while the attempt without a network rejects.
    await updates.reaches(State.Downloading);
    updates.service.abortUpdateFirmware();
    await calledOff;
    updates.cloud.trouble('gone', 'files');
    await expect(begin()).rejects.toThrow('internet connection');
  }
  updates.cloud.recover();
  await updates.live(30 * MINUTE);
  expect(written()).toEqual([]);
  await updates.live(90 * MINUTE);
  expect(written()).toEqual(['Morva Altus 75']);
});

it.each([
  ['there is no network', 'gone', []],
  ['the file server is away', 'refuse', ['files']],
] as const)('puts off without a word what cannot be fetched: %s', async (_what, trouble, about) => {
  await updates.attach('altus-75');
  await updates.live(MINUTE);
  // The announcement has been made by now; from here on the number of notices must not grow.
  const { length } = updates.notices;
  updates.cloud.trouble(trouble, ...about);
  await updates.live(64 * MINUTE);
  expect(updates.steps()).toEqual([State.None]);
  expect(updates.notices).toHaveLength(length);
  updates.cloud.recover();
  await updates.live(HOUR);
  expect(written()).toEqual(['Morva Altus 75']);
});

/** Lets something happen while the firmware is fetched. */
const duringDownload = (happen: () => void) => {
  const { devices } = updates;
  // The replacement holds for one call and is used up when it runs, so the call inside it reaches
  // the usual download and doesn't come back here.
  vi.mocked(devices.fw_downloadFirmware).mockImplementationOnce((...request) => {
    // A microtask waits until the code that runs now is through, so the download has been asked
    // for before anything happens to it.
    queueMicrotask(happen);
    return devices.fw_downloadFirmware(...request);
  });
};

/** Hours that are far from now. */
const nightly = () => {
  // At 10 o'clock this gives "22-22", at 15 o'clock "03-03".
  const hour = (new Date(updates.clock.now()).getHours() + 12) % 24;
  return `${String(hour).padStart(2, '0')}-${String(hour).padStart(2, '0')}`;
};

// Each case has a function that begins the hindrance during the download and one that ends it. The
// last one needs no end, as its delay runs out by itself.
it.each([
  [
    'a call that begins',
    (id: number) => updates.commands.setLineBusy(id, true),
    (id: number) => updates.commands.setLineBusy(id, false),
  ],
  [
    'a page that begins to write to a device',
    () => (updates.windows.isPageAtWork = true),
    () => (updates.windows.isPageAtWork = false),
  ],
  [
    'the end of the allowed hours',
    () => updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL, nightly()),
    () => {
      updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL, '00-23');
      // Five minutes from now, and so within the ten that the test still waits.
      void updates.service.postponeUpdate(5, updates.list()[0].serialNumber);
    },
  ],
  [
    'the sleep of the computer',
    () => updates.power.sleeps$.next(true),
    () => updates.power.wakes$.next(true),
  ],
  [
    'a user who puts it off',
    () => void updates.service.postponeUpdate(15, updates.list()[0].serialNumber),
    () => undefined,
  ],
])('gives way to %s during the download', async (_what, begin, end) => {
  const id = Number((await updates.attach('altus-75')).deviceId);
  duringDownload(() => begin(id));
  // The download begins about five minutes in. Put off by 15 there, the update is due at about
  // minute 20: after the 14 that are checked here and before the 24 at the end.
  await updates.live(14 * MINUTE);
  expect(written()).toEqual([]);
  expect(updates.service.updateState).toEqual({ type: State.None });
  // The download is dropped but the plan stays, so that the update comes once the hindrance is
  // over.
  expect(updates.scheduler.currentSchedules).toHaveLength(1);
  end(id);
  await updates.live(10 * MINUTE);
  expect(written()).toEqual(['Morva Altus 75']);
  // The folders of the fetched firmware have to go as well, perhaps a moment after the update,
  // hence the polling.
  await expect
    .poll(() => readdirSync(updates.folder('.')).filter((name) => /^firmware-.{6}$/.test(name)))
    .toEqual([]);
});

it('fetches its firmware unseen, and lets the user update another device meanwhile', async () => {
  await updates.attach('altus-75');
  const { deviceId, serialNumber } = await updates.attach('altus-65');
  let begun: Promise<void> | undefined;
  // The user's update starts while the firmware of the other device is on its way, and gets ahead
  // of it. The first device has to follow within the ten minutes below.
  duringDownload(() => {
    begun = updates.service.updateFirmware(deviceId, serialNumber, '2.9.0', []);
  });
  await updates.live(6 * MINUTE);
  await begun;
  expect(written()).toEqual(['Morva Altus 65']);
  await updates.live(10 * MINUTE);
  expect(written()).toEqual(['Morva Altus 65', 'Morva Altus 75']);
});

// The last entry tells what is going on before the update is asked for. A picture that is there
// from the start doesn't stop the user's update; the call that begins later does.
it.each([
  ['call', 'altus-75', 'setLineBusy', []],
  ['meeting', 'vidora-50', 'setStreaming', []],
  ['call beside a picture', 'vidora-50', 'setLineBusy', ['setStreaming']],
] as const)(
  'lets an update that the user has asked for wait for a %s that begins during its download',
  async (_what, name, begins, before) => {
    updates.cloud.releaseFirmware(name, '9.0.0');
    const { deviceId, serialNumber, deviceName } = await updates.attach(name);
    const turn = (what: 'setLineBusy' | 'setStreaming', isOn: boolean) =>
      updates.commands[what](Number(deviceId), isOn);
    for (const one of before) turn(one, true);
    duringDownload(() => turn(begins, true));
    // Giving way isn't an error: the promise resolves, and the state is back at None.
    await updates.service.updateFirmware(deviceId, serialNumber, '9.0.0', []);
    expect(updates.service.updateState).toEqual({ type: State.None });
    await updates.live(30 * MINUTE);
    expect(written()).toEqual([]);
    for (const one of [begins, ...before]) turn(one, false);
    // The update is announced with one minute once the device is free, so two minutes cover the
    // notice and the start.
    await updates.live(2 * MINUTE);
    expect(updates.notices.at(-1)).toBe(`soon: ${deviceName}: 1 minute`);
    expect(written()).toEqual([deviceName]);
  },
);

it('brings a version, too, that is released while the one before it is fetched', async () => {
  await updates.attach('altus-75');
  // The download under way is for the version before. That one is still written, and the new one
  // follows as a second update within the two hours.
  duringDownload(() => {
    updates.cloud.releaseFirmware('altus-75', '4.0.0');
    void updates.service.checkCloudForUpdate();
  });
  await updates.live(2 * HOUR);
  expect(written()).toEqual(['Morva Altus 75', 'Morva Altus 75']);
});

it('comes a minute after a device is free, which is told, unless the user has decided otherwise', async () => {
  const [first, second] = [await updates.attach('altus-75'), await updates.attach('altus-65')];
  // Both devices are taken as if somebody used them, which holds their updates up beyond the five
  // minutes.
  const releases = [first, second].map((device) => updates.activity.take(device));
  await updates.live(5 * MINUTE);
  await updates.service.postponeUpdate(60, second.serialNumber);
  // Emptied in place, so that the check below sees just what is told after the release.
  updates.notices.length = 0;
  for (const release of releases) release();
  await updates.live(2 * MINUTE);
  expect(updates.notices).toEqual([expect.stringContaining('soon')]);
  expect(written()).toEqual(['Morva Altus 75']);
});

it.each([
  ['tells of a device that its update has left in update mode', { exitCode: 22 }, ['update mode']],
  ['says nothing of one that waits to be unplugged', { exitCode: 25 }, []],
  ['says nothing of one that has been updated', {}, []],
])('%s', async (_promise, orders, expected) => {
  // Here the exit code comes from the updater and updateFirmware isn't replaced, unlike in several
  // tests above.
  updates.updater.order(orders);
  await updates.attach('altus-75');
  await updates.live(6 * MINUTE);
  expect(written()).toEqual(['Morva Altus 75']);
  expect(updates.notices.filter((text) => text.startsWith('update mode'))).toEqual(expected);
});

it('keeps the dongle from restarting while firmware passes it', async () => {
  updates.cloud.releaseFirmware('piro-55', '9.0.0');
  const dongle = await updates.attach('nexo-400');
  await updates.known('Morva Piro 55');
  // The headset's firmware goes through the dongle, so a dongle in use holds up the update of the
  // headset.
  const release = updates.activity.take(dongle); // somebody edits its settings
  await updates.live(6 * MINUTE);
  expect(written()).toEqual([]);
  release();
  updates.updater.hold();
  await updates.clock.pass(2 * MINUTE);
  await updates.reaches(State.Progress);
  const prescribed = vi.fn(async () => undefined);
  // This work on the dongle has to wait for the update of the headset. After 20 minutes it still
  // hasn't run; once the updater is let go, it runs exactly once.
  const given = updates.activity.whenFree(dongle.deviceId, prescribed);
  await updates.clock.pass(20 * MINUTE);
  expect([prescribed.mock.calls.length, updates.activity.isBeingUpdated(dongle.deviceId)]).toEqual([0, true]);
  updates.updater.letGo();
  await given;
  expect([prescribed.mock.calls.length, updates.activity.isBeingUpdated(dongle.deviceId)]).toEqual([
    1,
    false,
  ]);
});

it('has the device to itself from its start to its end', async () => {
  const device = await updates.attach('altus-75');
  updates.cloud.trouble('stall', 'files');
  const { deviceId, serialNumber } = device;
  const update = () => updates.service.updateFirmware(deviceId, serialNumber, '3.12.4', []);
  const calledOff = update();
  // Nothing has been awaited yet: the device is taken in the same step in which the update is
  // asked for.
  expect(updates.activity.isInUse(device)).toBe(true);
  await updates.reaches(State.Downloading);
  updates.service.abortUpdateFirmware();
  await calledOff;
  expect(updates.activity.isInUse(device)).toBe(false);

  updates.cloud.recover();
  updates.updater.hold();
  // This resolves although the updater is still held, so the end of the promise isn't the end of
  // the update. The device stays in use until the state says that it is finished.
  await update();
  await updates.reaches(State.Progress);
  expect(updates.activity.isInUse(device)).toBe(true);
  updates.updater.letGo();
  await updates.reaches(State.FinishedWithNoAction);
  expect(updates.activity.isInUse(device)).toBe(false);
});

it('goes on when a headset changes its connection, as a plan and as a download', async () => {
  const { commands, cloud } = updates;
  cloud.releaseFirmware('piro-55', '9.0.0');
  await updates.attach('nexo-400');
  const wireless = await updates.known('Morva Piro 55');
  await updates.live(MINUTE);
  // Kept for comparison: once the cable is in, the plan must still have this device id and this
  // time.
  const [plan] = updates.scheduler.currentSchedules;
  expect(plan).toMatchObject({ deviceId: wireless.deviceId });
  const lengths: number[] = [];
  updates.scheduler.scheduled$.subscribe(({ length }) => lengths.push(length));
  const notices = [...updates.notices];

  const cable = commands.plugCable(Number(wireless.deviceId));
  // Asked anew at each call: the deviceId of the headset stays, while the deviceID behind it
  // changes to that of the cable.
  const speaker = () => updates.devices.getDeviceType(wireless.deviceId)?.deviceID;
  await vi.waitFor(() => expect(speaker()).toBe(cable));
  await updates.live(MINUTE);
  expect(updates.scheduler.currentSchedules).toMatchObject([
    { deviceId: wireless.deviceId, updateAt: plan.updateAt },
  ]);
  // A plan that is taken out and put back would show here as a length of 0, even if the list looks
  // right at the end.
  expect(lengths).not.toContain(0);
  expect(updates.notices).toEqual(notices);

  updates.updater.hold();
  // Now the other way round: the cable goes during the download, and the update has to reach
  // Progress under the same device id.
  duringDownload(() => commands.detach(cable));
  await updates.clock.pass(4 * MINUTE);
  await updates.reaches(State.Progress);
  expect(updates.service.updateState.deviceId).toBe(wireless.deviceId);
});

it('comes later when a headset changes its connection right before the start', async () => {
  const { commands, cloud, http } = updates;
  cloud.releaseFirmware('piro-55', '9.0.0');
  await updates.attach('nexo-400');
  const wireless = await updates.known('Morva Piro 55');
  const cable = commands.plugCable(Number(wireless.deviceId));
  const speaker = () => updates.devices.getDeviceType(wireless.deviceId)?.deviceID;
  await vi.waitFor(() => expect(speaker()).toBe(cable));
  await updates.live(MINUTE);
  // The next request takes the cable away and then fails, but not before the change has been
  // noticed, so that both troubles meet in one start.
  vi.mocked(http.get).mockImplementationOnce(async () => {
    commands.detach(cable);
    await vi.waitFor(() => expect(speaker()).not.toBe(cable));
    throw new Error('No answer');
  });
  await updates.live(2 * HOUR);
  expect(written()).toEqual(['Morva Piro 55']);
});

it.each(['by itself', 'for the user'])('begins nothing any more %s once the program ends', async (who) => {
  const device = await updates.attach('altus-75');
  await updates.attach('altus-65');
  const install = vi.fn(async () => undefined);
  duringDownload(() => {
    // In this case one installation is asked for before the stop and one after it; neither may
    // run.
    if (who === 'for the user') void updates.service.install(install); // waits for the update
    updates.service.stop();
    void updates.service.install(install);
  });
  if (who === 'for the user')
    await updates.service.updateFirmware(device.deviceId, device.serialNumber, '3.12.4', []);
  await updates.live(20 * MINUTE);
  // Without this the test would also pass if the download, and with it the stop, had not come
  // about.
  expect(updates.devices.fw_downloadFirmware).toHaveBeenCalled();
  expect(written()).toEqual([]);
  expect(install).not.toHaveBeenCalled();
});

it.each([
  [
    'a call',
    (id: number) => updates.commands.setLineBusy(id, true),
    (id: number) => updates.commands.setLineBusy(id, false),
    ['on a call'],
  ],
  [
    'a low battery',
    (id: number) => updates.commands.setBattery(id, 5),
    (id: number) => updates.commands.setBattery(id, 80),
    ['Charge the device'],
  ],
  [
    'a computer on battery',
    () => (updates.power.isOnBattery = true),
    () => (updates.power.isOnBattery = false),
    ['Connect the computer'],
  ],
  [
    'another device in the hands of the user',
    () => updates.service.setFocusedDeviceId('other'),
    () => updates.service.setFocusedDeviceId(null),
    ['Another update'],
  ],
  [
    'a page that writes to a device',
    () => (updates.windows.isPageAtWork = true),
    () => (updates.windows.isPageAtWork = false),
    [],
  ],
])('waits for %s to end, and stays announced all the while', async (_reason, begin, end, notices) => {
  const id = Number((await updates.attach('altus-75')).deviceId);
  // The time of the first plan has to survive the delay: the plan is moved and not made anew.
  const [{ firstScheduleUpdate }] = updates.scheduler.currentSchedules;
  const planned: number[] = [];
  updates.scheduler.scheduled$.subscribe(({ length }) => planned.push(length));
  begin(id);
  await updates.live(16 * MINUTE);
  // One notice for each reason, however long it lasts; a page that writes to a device causes none.
  expect(updates.notices.filter((text) => text.startsWith('put off'))).toEqual(
    notices.map((text) => expect.stringContaining(text) as unknown),
  );
  expect(updates.scheduler.currentSchedules).toMatchObject([{ firstScheduleUpdate }]);
  // Two lists come through, each with the one plan. An empty one in between would mean that the
  // update was not announced for a while.
  expect(planned).toEqual([1, 1]);
  expect(updates.log.filter((line) => line.includes('is not updated to 3.12.4 now'))).toHaveLength(1);
  expect(written()).toEqual([]);
  end(id);
  await updates.live(10 * MINUTE);
  expect(written()).toEqual(['Morva Altus 75']);
});

it.each([
  ['puts off the update of a device that does not tell whether it is in use', () => undefined, 1],
  ['plans nothing for one that is unplugged meanwhile', (id: number) => updates.commands.detach(id), 0],
])('%s', async (_promise, then, planned) => {
  const deviceId = Number((await updates.attach('altus-75')).deviceId);
  // The next question about the battery gets no answer, so the start after five minutes hangs on
  // it. In the second case the device is unplugged while the question is open.
  updates.commands.stallNext(deviceId, 'isBatterySupportedAsync');
  await updates.live(5 * MINUTE);
  then(deviceId);
  await updates.live(MINUTE);
  expect(updates.scheduler.currentSchedules).toHaveLength(planned);
  expect(written()).toEqual([]);
});

it('gives way to the user, who updates the device before it does', async () => {
  const { deviceId, serialNumber } = await updates.attach('altus-75');
  // The held updater keeps the user's update going through all of the 20 minutes. The check in the
  // middle of it must neither plan the same device again nor tell that anything is put off.
  updates.updater.hold();
  await updates.service.updateFirmware(deviceId, serialNumber, '3.12.4', []);
  await updates.service.checkCloudForUpdate(); // as the updates page does
  await updates.clock.pass(20 * MINUTE);
  expect(updates.scheduler.currentSchedules).toEqual([]);
  expect(updates.notices.filter((text) => text.startsWith('put off'))).toEqual([]);
});

it('leaves a device alone that waits to be unplugged or put into its case', async () => {
  // Code 28 allows one try in three hours and one more after the device is plugged in anew. The
  // third time it stays at two, even over two days.
  const update = vi.spyOn(updates.firmwareUpdater, 'updateFirmware').mockResolvedValue(28);
  const { deviceId } = await updates.attach('altus-75');
  await updates.live(3 * HOUR);
  expect(update).toHaveBeenCalledOnce();
  updates.commands.detach(Number(deviceId));
  await updates.attach('altus-75');
  await updates.live(10 * MINUTE);
  expect(update).toHaveBeenCalledTimes(2);
  // The id of the second attachment wasn't kept, so it is read from the list.
  updates.commands.detach(updates.commands.list()[0].deviceID);
  await updates.attach('altus-75');
  await updates.live(2 * DAY);
  expect(update).toHaveBeenCalledTimes(2);
});

it.each([
  ['the setting is off', () => updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE, false), {}],
  ['the hour is wrong', () => updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL, '20-06'), {}],
  ['its version is unknown', () => undefined, { parts: { firmware: { version: '0.0.0' } } }],
  ['an update has failed', () => undefined, { parts: { firmware: { isInUpdateMode: true } } }],
])('starts nothing by itself when %s', async (_reason, prepare, changes) => {
  // This has to come before the device does, as a plan is made when a device is attached.
  prepare();
  await updates.attach('altus-75', changes);
  expect(updates.scheduler.currentSchedules).toEqual([]);
});

const attachBehindBase = async () => {
  // With a newer version for the headset behind the base, its connection is what keeps the update
  // from being planned.
  updates.cloud.releaseFirmware('corda-75', '9.0.0');
  updates.commands.attach('nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } });
  return updates.known('Morva Corda 75');
};
it.each([
  ['native Bluetooth', () => updates.attach('altus-75', { connectionType: 'NativeBT' })],
  ['native Bluetooth Low Energy', () => updates.attach('altus-75', { connectionType: 'NativeBLE' })],
  ['a base that carries no firmware', attachBehindBase],
])('asks for another connection than %s', async (_connection, attach) => {
  updates.platform.isWindows10OrEarlier = true;
  const device = await attach();
  // The device is listed here instead of being planned, and unplugging it takes it off the list
  // again.
  expect(updates.scheduler.unableToUpdateDevices$.value).toEqual([device]);
  expect(updates.scheduler.currentSchedules).toEqual([]);
  updates.commands.detach(Number(device.deviceId));
  await vi.waitFor(() => expect(updates.scheduler.unableToUpdateDevices$.value).toEqual([]));
});

// Each function ends the focus in its own way, the last one by letting 20 minutes go by without an
// answer. A focus that stayed would put the other device off, as the case with 'Another update'
// above shows.
it.each([
  ['its page is gone', () => updates.windows.pageLost$.next({ type: WindowType.Main } as never)],
  ['it is unplugged', (id: string) => updates.commands.detach(Number(id))],
  ['the question about it is left open', () => updates.clock.pass(20 * MINUTE)],
])('holds nobody up for a focused device when %s', async (_reason, lose) => {
  const focused = await updates.attach('solva-710');
  updates.service.setFocusedDeviceId(focused.deviceId);
  await lose(focused.deviceId);
  await updates.attach('altus-75');
  await updates.clock.pass(5 * MINUTE);
  await updates.reaches(State.FinishedWithNoAction);
});
