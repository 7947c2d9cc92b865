/*
 * Plays whole firmware updates through the update service, with simulated devices, a cloud that
 * fails on demand and a clock that the tests move themselves. Each test gets its own set of these
 * in `updates` and ends it afterwards. A test usually attaches a device, starts an update and
 * waits for a state, because `updateFirmware` resolves while the updater is still at work. What
 * follows the last state, such as a new look-up of the device or the deletion of files, comes
 * later still and has to be polled for.
 */
import {
  appSettingKeys,
  type DeviceFirmware,
  DeviceFirmwareUpdateState as State,
  enumFirmwareOptionGUIDS,
  type ManagedDevice,
} from '@shared/models';
import { powerSaveBlocker } from 'electron';
import { existsSync, readdirSync, writeFileSync } from 'node:fs';
import { setTimeout } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { newestFirmware } from '../../../../tests/support/updater';
import { startUpdates, type Updates } from '../../../../tests/support/updates';

const MINUTE = 60_000;

let updates: Updates;
beforeEach(async () => {
  updates = await startUpdates();
});
afterEach(() => updates.end());

/**
 * Asks for the version that the record itself calls required, without any choice of options. The
 * record must therefore have a required version.
 */
const start = ({ deviceId, serialNumber, requiredFirmVer }: DeviceFirmware) =>
  updates.service.updateFirmware(deviceId, serialNumber, requiredFirmVer!.self, []);

const versionOf = (name: string) =>
  updates.list().find(({ deviceName }) => deviceName === name)?.currentFirmVer?.self;

it('finds a new release and brings it to the device', async () => {
  const device = await updates.attach('altus-75');
  expect(device).toMatchObject({
    isUpdateRequired: true,
    currentFirmVer: { self: '3.10.1' },
    latestFirmVer: { self: '3.12.4' },
    canModUpdateOptions: true,
  });
  expect(updates.notices).toEqual(['new firmware: Morva Altus 75']);

  await start(device);
  // The promise has resolved but the updater still runs, so this is the moment to see the window
  // and the application state marked as writing.
  expect(updates).toMatchObject({ windows: { critical: true }, appState: { isWriting: true } });
  await updates.reaches(State.FinishedWithNoAction);
  // The whole sequence is compared, so a step that is skipped, repeated or added shows up here.
  expect(updates.steps()).toEqual([
    State.None,
    State.Preparing,
    State.Downloading,
    State.Starting,
    State.Progress,
    State.FinishedWithNoAction,
  ]);
  expect(updates).toMatchObject({ windows: { critical: false }, appState: { isWriting: false } });
  // The list changes only after the device has been looked up again, which the final state doesn't
  // wait for.
  await vi.waitFor(() => expect(versionOf('Morva Altus 75')).toBe('3.12.4'));
  expect(updates.list()[0].isUpdateRequired).toBe(false);
  // Downloaded firmware lies in folders with this name pattern. They go after the final state,
  // hence the polling until none is left.
  await expect
    .poll(() => readdirSync(updates.folder('.')).filter((name) => /^firmware-.{6}$/.test(name)))
    .toEqual([]);
});

it('names a device as its user does, also while it is written to', async () => {
  const device = await updates.attach('altus-75');
  // The record in `device` still has the old name, so the update state can only get this one from
  // the device itself.
  updates.devices.getDevice(device.deviceId)!.customName = 'Ada'; // since it was looked up
  await start(device);
  await updates.reaches(State.FinishedWithNoAction);
  expect(updates.service.updateState.deviceFirmware).toMatchObject({ customName: 'Ada' });
});

it('asks a device again that has refused to tell its version, before it calls it outdated', async () => {
  const id = updates.commands.attach('altus-75', { parts: { firmware: { version: '3.12.4' } } });
  // The refusal is for the next question only. The device already has the newest version, so
  // calling it outdated would mean that the unanswered question was taken for an old version.
  updates.commands.failNext(id, 'getFirmwareVersionBundleAsync');
  const record = await updates.known(String(id));
  expect(record).toMatchObject({ currentFirmVer: { self: '3.12.4' }, isUpdateRequired: false });
  expect(updates.devices.getDevice(String(id))?.firmwareVersion?.self).toBe('3.12.4');
});

it('updates a camera, which needs no tool for it', async () => {
  // Comes before the camera is attached, so that its first look-up already finds the release.
  updates.cloud.releaseFirmware('vidora-20', '9.0.0');
  const camera = await updates.attachCamera('vidora-20');
  expect(camera).toMatchObject({ isUpdateRequired: true, isVideoDevice: true });
  await start(camera);
  await updates.reaches(State.FinishedWithNoAction);
  await vi.waitFor(() => expect(versionOf(camera.deviceName)).toBe('9.0.0'));
});

it.each([
  ['gone', 'NetworkError: Please check internet connection!', 'no network'],
  ['refuse', 'Got an invalid response: Come back later', 'not downloaded'],
  ['nonsense', 'is damaged', 'not downloaded'],
] as const)('tells why the firmware could not be fetched: files %s', async (trouble, text, failure) => {
  const device = await updates.attach('altus-75');
  // Set after the attachment, and for the files alone: the look-up has succeeded, and what fails
  // is the download.
  updates.cloud.trouble(trouble, 'files');
  await expect(start(device)).rejects.toThrow(text);
  expect(updates.service.updateState).toMatchObject({ type: State.Error, failure });
  expect(updates.windows.critical).toBe(false);

  // A failed update must not block the next one: the same record is used again, without attaching
  // the device anew.
  updates.cloud.recover();
  await start(device);
  await updates.reaches(State.FinishedWithNoAction);
});

it('tells that there is no space for the firmware', async () => {
  const device = await updates.attach('altus-75');
  // Carries both the message and the `code` that Node gives such an error, and the download fails
  // with it once.
  const full = Object.assign(new Error('ENOSPC: no space left on device, write'), { code: 'ENOSPC' });
  vi.spyOn(updates.http, 'download').mockRejectedValueOnce(full);
  await expect(start(device)).rejects.toThrow(full);
  expect(updates.service.updateState).toMatchObject({ type: State.Error, failure: 'disk full' });
});

it('updates neither a device that is gone nor to a version that nobody offers', async () => {
  const { deviceId, serialNumber } = await updates.attach('altus-75');
  const update = (id: string, serial: string, version?: string) =>
    updates.service.updateFirmware(id, serial, version, []);
  await expect(update('99', serialNumber, '3.12.4')).rejects.toThrow('Could not find device 99');
  // The id alone isn't enough. The serial number has to match as well, so a request made for one
  // device can't reach another one under the same id.
  await expect(update(deviceId, 'OTHER', '3.12.4')).rejects.toThrow(`Could not find device ${deviceId}`);
  // Checked at this point because both refusals so far must come before the update has taken any
  // step.
  expect(updates.steps()).toEqual([State.None]);
  await expect(update(deviceId, serialNumber, '9.9.9')).rejects.toThrow('Firmware release not found!');
  await expect(update(deviceId, serialNumber)).rejects.toThrow('Firmware not defined!');
});

it('starts no updater once the user has called the update off', async () => {
  const device = await updates.attach('altus-75');
  updates.cloud.trouble('stall', 'files');
  // Not awaited here, as the stalled download would keep the test waiting for good.
  const update = start(device);
  await updates.reaches(State.Downloading);
  updates.service.abortUpdateFirmware();
  // The window is released at once, not only when the stalled request has come to its end.
  expect(updates.windows.critical).toBe(false);
  // Calling off is no failure: the promise resolves, and the state goes back to None.
  await update;
  expect(updates.steps().at(-1)).toBe(State.None);
  expect(updates.steps()).not.toContain(State.Starting);

  updates.cloud.recover();
  await start(device);
  await updates.reaches(State.FinishedWithNoAction);
});

it('never stops an updater that writes to a device, and keeps the computer awake for it', async () => {
  const [keepAwake, letSleep] = [vi.spyOn(powerSaveBlocker, 'start'), vi.spyOn(powerSaveBlocker, 'stop')];
  const device = await updates.attach('altus-75');
  // Keeps the updater in the middle of its work, so that the calls below surely meet it while it
  // writes.
  updates.updater.hold();
  await start(device);
  await updates.reaches(State.Progress);
  // Both ways out are tried. Either of them would leave the application believing that the device
  // is free while the tool still writes to it.
  updates.service.abortUpdateFirmware();
  updates.service.resetUpdateState();
  expect(updates.service.updateState.type).toBe(State.Progress);
  expect(updates.windows.critical).toBe(true);
  // The computer has been kept awake once and not yet let go. The release must follow after the
  // updater's end, and just once.
  expect([keepAwake.mock.calls.length, letSleep.mock.calls.length]).toEqual([1, 0]);
  updates.updater.letGo();
  await updates.reaches(State.FinishedWithNoAction);
  expect(letSleep).toHaveBeenCalledOnce();
});

it("keeps the application's installer and the updates of devices apart", async () => {
  const [first, second] = [await updates.attach('altus-75'), await updates.attach('altus-65')];
  updates.updater.hold();
  await start(first);
  const install = vi.fn(async () => undefined);
  // Asked for during an update, the installer has to wait. The promise is kept so that the test
  // can first see that nothing was installed.
  const installing = updates.service.install(install);
  await updates.reaches(State.Progress);
  expect(install).not.toHaveBeenCalled();
  updates.updater.letGo();
  await installing;
  expect(install).toHaveBeenCalledOnce();

  const forged = () => Promise.reject(new Error('forged'));
  // The installer has run successfully, so this call resolves without beginning an update, and the
  // state still names the first device. After an installation that fails, the same call goes
  // through.
  await start(second);
  expect(updates.service.updateState.deviceId).toBe(first.deviceId);
  await expect(updates.service.install(forged)).rejects.toThrow('forged');
  await start(second);
  expect(updates.service.updateState.deviceId).toBe(second.deviceId);
});

// Whatever the tool ends with apart from success leads to the same state, and the action tells the
// cases apart. A tool that broke off has no code and is shown as -1.
it.each([
  [{ exitCode: 28 }, { code: 28, type: 'info' }],
  [{ exitCode: 22 }, { code: 22, type: 'error' }],
  [{ breaksOff: true }, { code: -1, type: 'error' }],
])('tells the user how the updater ended: %o', async (orders, action) => {
  const device = await updates.attach('altus-75');
  updates.updater.order(orders);
  await start(device);
  await updates.reaches(State.RequirePostInstallAction);
  expect(updates.service.updateState).toMatchObject({ action, deviceId: device.deviceId });
  expect(updates.windows.critical).toBe(false);
  // With the updater gone, the same call that is ignored during writing now clears the state
  // completely, including the action and the device.
  updates.service.abortUpdateFirmware();
  expect(updates.service.updateState).toEqual({ type: State.None });
});

it('survives a device that is unplugged at any time', async () => {
  const device = await updates.attach('altus-75');
  updates.cloud.trouble('stall', 'files');
  const fetching = start(device);
  await updates.reaches(State.Downloading);
  updates.commands.detach(Number(device.deviceId));
  // Unplugging during the download rejects the pending request, even though the cloud hasn't
  // answered.
  await expect(fetching).rejects.toThrow(`Could not find device ${device.deviceId}`);
  expect(updates.service.updateState).toMatchObject({ type: State.Error, failure: 'unplugged' });

  updates.cloud.recover();
  const again = await updates.attach('altus-75');
  updates.updater.hold();
  await start(again);
  // Waits until half of the firmware is written, so that the device goes in the middle of the
  // writing and not before it.
  await vi.waitFor(() => expect(updates.service.updateState.progress).toBe(50));
  for (const { deviceID } of updates.commands.list()) updates.commands.detach(deviceID);
  updates.updater.letGo();
  // Once the tool has begun, losing the device is told as the tool's end, with something for the
  // user to do, and not as the Error state of a failed download.
  await updates.reaches(State.RequirePostInstallAction);
  expect(updates.windows.critical).toBe(false);
  // The interrupted device comes back in update mode, and the look-up must recognise that.
  expect(await updates.attach('altus-75')).toMatchObject({ isInFirmwareUpdateMode: true });
});

it('never gives a device the firmware of another model that tells the same serial number', async () => {
  const asked = await updates.attach('altus-75', { ESN: 'S1' });
  const write = vi.spyOn(updates.firmwareUpdater, 'updateFirmware');
  const { devices, cloud, commands } = updates;
  // Puts the exchange of the devices between the download and the writing. This implementation is
  // used up by its first call, so the call inside it reaches the usual one and not itself.
  vi.mocked(devices.fw_downloadFirmware).mockImplementationOnce(async (...request) => {
    const image = await devices.fw_downloadFirmware(...request);
    // Without an answer about firmware, the newcomer can't be found outdated by a look-up of its
    // own.
    cloud.trouble('silent', 'firmware');
    commands.attach('altus-65', { ESN: 'S1' });
    // The id that was asked for now leads to the other model. Id and serial number both match, so
    // only the model can give the exchange away.
    await vi.waitFor(() => expect(devices.getDevice(asked.deviceId)?.deviceName).toBe('Morva Altus 65'));
    commands.detach(Number(asked.deviceId));
    return image;
  });
  await expect(start(asked)).rejects.toThrow('Could not find device');
  expect(write).not.toHaveBeenCalled();
  expect(updates.service.deviceUpdatesList).toMatchObject([
    { deviceName: 'Morva Altus 65', isUpdateRequired: false },
  ]);
});

it('updates one device at a time, and the other one ten minutes later', async () => {
  const [one, other] = [await updates.attach('altus-75'), await updates.attach('altus-65')];
  // Empties the same array in place, so that notices from attaching the two devices don't count
  // below.
  updates.notices.length = 0;
  // Both requests are made in the same moment: the first one gets the updater, and the second one
  // has to wait.
  await Promise.all([start(one), start(other)]);
  expect(updates.service.updateState.deviceId).toBe(one.deviceId);
  await start(other);
  // The other device has been asked for twice by now, yet the user is told only once.
  expect(updates.notices).toEqual([expect.stringContaining('Another update is in progress')]);
  await updates.reaches(State.FinishedWithNoAction);

  // No further request is made: the update that had to wait begins by itself when the time has
  // passed.
  await updates.clock.pass(10 * MINUTE);
  await vi.waitFor(() => expect(versionOf('Morva Altus 65')).toBe('2.9.0'));
});

it('remembers an update that had to wait for another one while its device is away, and while it is in use', async () => {
  const [one, other] = [await updates.attach('altus-75'), await updates.attach('altus-65')];
  await Promise.all([start(one), start(other)]);
  await updates.reaches(State.FinishedWithNoAction);
  updates.commands.detach(Number(other.deviceId));
  // The plan disappears from the schedule together with its device, but it must be remembered
  // elsewhere for its return.
  await vi.waitFor(() => expect(updates.scheduler.currentSchedules).toEqual([]));
  // A loose contact: it goes again before it has been looked up.
  updates.cloud.trouble('stall', 'firmware');
  const loose = updates.commands.attach('altus-65');
  await vi.waitFor(() => expect(updates.service.deviceUpdatesList).toHaveLength(2));
  updates.commands.detach(loose);
  await vi.waitFor(() => expect(updates.service.deviceUpdatesList).toHaveLength(1));
  updates.cloud.recover();
  // More than the ten minutes of waiting pass while the device is away, so the update is overdue
  // when it returns.
  await updates.clock.pass(15 * MINUTE);
  const { deviceId } = await updates.attach('altus-65');
  expect(updates.scheduler.currentSchedules).toMatchObject([{ deviceId }]);

  updates.commands.setLineBusy(Number(deviceId), true);
  // The update would be due within this time, but the busy line holds it back. The version is read
  // from the simulated device itself, so a list that is merely late can't hide a write.
  await updates.live(15 * MINUTE);
  expect(updates.simulated(deviceId).firmware.version).toBe('2.4.0');
  updates.commands.setLineBusy(Number(deviceId), false);
  await updates.live(2 * MINUTE);
  await vi.waitFor(() => expect(versionOf('Morva Altus 65')).toBe('2.9.0'));
});

it('updates from a file without the cloud, and only one device at a time', async () => {
  const { deviceId } = await updates.attach('altus-75');
  const [empty, file] = [updates.folder('empty.zip'), updates.folder('altus.zip')];
  writeFileSync(empty, '');
  writeFileSync(file, await newestFirmware('altus-75'));
  // Comes after the package was fetched, and cuts off the whole cloud: an update from a file must
  // get by without it.
  updates.cloud.trouble('gone');
  const update = (path: string) => updates.service.updateFirmwareFromFile(deviceId, path, undefined, []);
  // No path, a file without content, a file that doesn't exist and a folder are all refused with
  // the same words. The error is thrown at once, not through a promise.
  for (const path of ['', empty, updates.folder('none.zip'), updates.folder('.')])
    expect(() => update(path)).toThrow('Please select valid file');

  update(file);
  expect(() => update(file)).toThrow('Another update is in progress');
  await updates.reaches(State.FinishedWithNoAction);
  expect(updates.steps()).not.toContain(State.Downloading);
  // The file belongs to the user and stays, unlike firmware that the service has downloaded
  // itself.
  expect(existsSync(file)).toBe(true);
});

it('writes nothing to a device before the program has ended its own work on it', async () => {
  const { deviceId } = await updates.attach('altus-75');
  const file = updates.folder('altus.zip');
  writeFileSync(file, await newestFirmware('altus-75'));
  let wasWritten: boolean | undefined;
  // Resolves only when the work on the device has begun, so the update below surely finds the
  // device occupied.
  await new Promise<void>((begun) => {
    void updates.activity.whenFree(deviceId, async () => {
      begun();
      await setTimeout(50);
      // Read at the very end of that work: had the updater not waited, the application would be
      // marked as writing by now.
      wasWritten = updates.appState.isWriting;
    });
  });
  updates.service.updateFirmwareFromFile(deviceId, file, undefined, []);
  await updates.reaches(State.FinishedWithNoAction);
  expect(wasWritten).toBe(false);
});

it('is over at once for a device that goes in the middle of the work of the program', async () => {
  const { deviceId } = await updates.attach('altus-75');
  const file = updates.folder('altus.zip');
  writeFileSync(file, await newestFirmware('altus-75'));
  await new Promise<void>((begun) => {
    // A promise that never settles. The update can't get its turn, so only the loss of the device
    // can end its waiting.
    const neverEnds = () => new Promise(() => begun());
    void updates.activity.whenFree(deviceId, neverEnds);
  });
  updates.service.updateFirmwareFromFile(deviceId, file, undefined, []);
  await updates.reaches(State.Preparing);
  updates.commands.detach(Number(deviceId));
  // Reached although the work above is still pending, so the end must not depend on it.
  await updates.reaches(State.Error);
});

it('refuses what the organisation forbids, whoever asks', async () => {
  const { deviceId, serialNumber } = await updates.attach('altus-75');
  const file = updates.folder('altus.zip');
  writeFileSync(file, await newestFirmware('altus-75'));
  updates.set(appSettingKeys.KEY_FIRMWARE_FROM_FILE, false, true);
  // This call refuses by throwing at once, whereas postponing refuses through its promise, hence
  // the different checks.
  expect(() => updates.service.updateFirmwareFromFile(deviceId, file, undefined, [])).toThrow(
    'Your organization',
  );
  updates.set(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_POSTPONE, false, true);
  await expect(updates.service.postponeUpdate(240, serialNumber)).rejects.toThrow('Your organization');
});

it('lists a headset once when the connection goes that carries firmware', async () => {
  const { deviceId } = await updates.attach('altus-75', { ESN: 'S1' });
  // The same serial number over a second connection is the same headset, so it must not get a
  // record of its own.
  updates.commands.attach('altus-75', { ESN: 'S1', connectionType: 'NativeBT' });
  await updates.live(0);
  const listed: string[][] = [];
  // Takes down the list as it is at each attach event, because a double entry might exist for that
  // moment only.
  updates.devices.deviceAttachEvent.subscribe(() =>
    listed.push(updates.service.deviceUpdatesList.map((record) => record.deviceId)),
  );
  updates.commands.detach(Number(deviceId));
  await vi.waitFor(() => expect(updates.service.deviceUpdatesList[0].isDeviceNativeBluetooth).toBe(true));
  // There was one event, and the headset stood in the list once, still under the id of the
  // connection that has gone.
  expect(listed).toEqual([[deviceId]]);
});

it('counts what waits, and forgets a device that goes', async () => {
  updates.cloud.releaseApplication('99.0.0');
  await updates.service.checkCloudForUpdate();
  expect(updates.notices).toEqual(['application']);
  const { deviceId } = await updates.attach('altus-75');
  await updates.attach('solva-710');
  await updates.attach('vidora-bar'); // managed elsewhere
  // The application and the Altus make two. The other two devices add nothing, and once the Altus
  // is gone, the application alone remains.
  await vi.waitFor(() => expect(updates.count()).toBe(2));
  updates.commands.detach(Number(deviceId));
  await vi.waitFor(() => expect(updates.count()).toBe(1));
});

it.each([
  ['fall silent', 'stallNext'],
  ['refuse', 'failNext'],
] as const)('goes by the last known battery of earbuds that %s when asked for it', async (_what, trouble) => {
  const components = { left: 70, right: 68, cradle: 20 };
  const { deviceId } = await updates.attach('piro-buds', { parts: { battery: { components } } });
  // Set after the attachment, when the battery has already been read once. The earbuds themselves
  // have about 70 percent, so the low value is the 20 of the cradle.
  updates.commands[trouble](Number(deviceId), 'getExtendedBatteryStatusAsync');
  updates.cloud.releaseFirmware('piro-buds', '9.0.0');
  const check = updates.service.checkCloudForUpdate();
  // The check isn't awaited, as a silent device answers only by running out of time. Each attempt
  // moves the clock a little further until the record is complete.
  await vi.waitFor(async () => {
    await updates.clock.pass(3_000);
    expect(updates.list()[0]).toMatchObject({
      latestFirmVer: { self: '9.0.0' },
      isBatteryTooLowToUpdate: true,
    });
  });
  await check;
});

it("looks for firmware without the organisation's service when that is silent", async () => {
  await updates.attach('altus-75');
  updates.cloud.releaseFirmware('altus-75', '4.0.0');
  updates.cloud.trouble('silent', 'application');
  const check = updates.service.checkCloudForUpdate();
  // The clock may move only once the request is on its way, or the time limit might begin after
  // the five seconds have passed.
  await vi.waitFor(() => expect(updates.cloud.heard('application')).not.toEqual([]));
  await updates.clock.pass(5_000);
  await check;
  expect(updates.service.deviceUpdatesList[0].latestFirmVer?.self).toBe('4.0.0');
});

it('keeps what it knows while the cloud is away, and makes up for the rest once it is back', async () => {
  await updates.attach('altus-75');
  updates.cloud.trouble('gone');
  await updates.service.checkCloudForUpdate();
  await vi.waitFor(() =>
    expect(updates.list()[0]).toMatchObject({ isUpdateRequired: true, latestFirmVer: { self: '3.12.4' } }),
  );
  // Nothing could be looked up for this newcomer, so no update is claimed for it, and it is marked
  // for a manual one instead. The device known before keeps its release.
  expect(await updates.attach('altus-65')).toMatchObject({
    isUpdateRequired: false,
    mustBeManuallyUpdated: true,
  });

  updates.cloud.recover();
  updates.cloud.releaseApplication('99.0.0');
  // Any successful answer shows that the cloud is back and sets off the look-ups that are still
  // missing.
  await updates.http.get(`${updates.cloud.address}/api/application`); // anything that is answered
  await vi.waitFor(() => {
    expect(updates.list()).toMatchObject([{}, { latestFirmVer: { self: '2.9.0' } }]);
    // The two devices and the application, whose release was made known only after the outage.
    expect(updates.count()).toBe(3);
  });
});

it('makes up for the rest within minutes when the network goes and comes again and again', async () => {
  const { cloud, http } = updates;
  // Swallows the failure, since these requests serve only to let the application notice whether
  // the network is there.
  const ask = () => http.get(`${cloud.address}/api/application`).catch(() => undefined);
  cloud.trouble('gone');
  await updates.attach('altus-65');
  cloud.recover();
  cloud.trouble('refuse', 'firmware');
  await ask();
  await vi.waitFor(() => expect(cloud.heard('firmware')).toHaveLength(2));
  cloud.trouble('gone');
  await ask();
  cloud.recover();
  await ask();
  await updates.live(3 * MINUTE);
  await vi.waitFor(() => expect(updates.list()).toMatchObject([{ latestFirmVer: { self: '2.9.0' } }]));
  // One more request than before the last outage: the network's quick coming and going must not
  // cost a request each time.
  expect(cloud.heard('firmware')).toHaveLength(3);
});

it('asks for the version and the language that the IT department prescribes', async () => {
  const prescription = {
    firmwareVersion: '2.4.0',
    managedFirmwareSettings: [
      { id: enumFirmwareOptionGUIDS.LANG, value: '2' },
      { id: enumFirmwareOptionGUIDS.REGION, value: '77' },
    ],
  } as ManagedDevice;
  updates.managedDevices.findManagedDevice = () => prescription;
  // The device is newer than the prescribed version. An update is required all the same, since the
  // prescription decides and not the higher number.
  const device = await updates.attach('altus-65', { parts: { firmware: { version: '2.9.0' } } });
  expect(device).toMatchObject({
    isUpdateRequired: true,
    requiredFirmVer: { self: '2.4.0' },
    latestFirmVer: { self: '2.9.0' },
    isFirmwareOndrixManaged: true,
    isLanguagesOndrixManaged: true,
    isRegionGroupsOndrixManaged: false,
  });

  const run = vi.spyOn(updates.firmwareUpdater, 'updateFirmware');
  const file = updates.folder('altus.zip');
  writeFileSync(file, await newestFirmware('altus-65'));
  updates.service.updateFirmwareFromFile(device.deviceId, file, undefined, []);
  await updates.reaches(State.FinishedWithNoAction);
  // The options are the last argument. Nobody has chosen any, so the language comes from the
  // prescription, while the region, which isn't in force, is left out.
  expect(run.mock.calls[0].at(-1)).toMatchObject([{ guid: enumFirmwareOptionGUIDS.LANG, value: '2' }]);

  // The function above hands out this same object, so the change applies to the next device that
  // is attached.
  prescription.firmwareVersion = '';
  const other = await updates.attach('altus-65', { ESN: 'S2' });
  expect(other).toMatchObject({ isFirmwareOndrixManaged: false, requiredFirmVer: { self: '2.9.0' } });
});

it('brings a stuck device the newest version when the prescribed one is not to be had', async () => {
  // No such version is on offer. A working device is then left as it is, but one in update mode
  // can't wait for it and gets the newest.
  updates.managedDevices.findManagedDevice = () =>
    ({ firmwareVersion: '9.9.9', managedFirmwareSettings: [] as object[] }) as ManagedDevice;
  expect(await updates.attach('altus-65')).toMatchObject({ isUpdateRequired: false });
  const stuck = await updates.attach('altus-75', { parts: { firmware: { isInUpdateMode: true } } });
  expect(stuck).toMatchObject({ isUpdateRequired: true, requiredFirmVer: { self: '3.12.4' } });
});

it('finds a headset outdated only while its base has it', async () => {
  updates.cloud.releaseFirmware('corda-base', '2.15.0', { childVersion: '4.3.0' });
  const base = await updates.attach('corda-base', { parts: { firmware: { child: '' } } });
  expect(base.isUpdateRequired).toBe(false);
  // This is the simulated device's own data, so an assignment in the loop changes what it answers
  // to the next check, without attaching it again.
  const { firmware } = updates.simulated(base.deviceId);
  // The headset appears with 4.2.0, below the 4.3.0 on offer, and goes again. The base must follow
  // in both directions.
  for (const [child, isUpdateRequired] of [
    ['4.2.0', true],
    ['', false],
  ] as const) {
    firmware.child = child;
    await updates.service.checkCloudForUpdate();
    await vi.waitFor(() => expect(updates.list()).toMatchObject([{ isUpdateRequired }]));
  }
});

it('says nothing of a device before that has told its version', async () => {
  // The stall is set in the same step as the attachment, so that the first question for the
  // version already runs into it.
  updates.commands.stallNext(updates.commands.attach('altus-75'), 'getFirmwareVersionBundleAsync');
  // The device itself is known by now, so the empty list below isn't due to a late attachment.
  await vi.waitFor(() => expect(updates.devices.getAllDevices()).toHaveLength(1));
  await updates.service.checkCloudForUpdate();
  expect([updates.list(), updates.count()]).toEqual([[], 0]);
});

it('never takes a device in update mode for one that is up to date', async () => {
  // With the cloud away there is no version to compare with, so the update mode alone has to make
  // the update required.
  updates.cloud.trouble('gone');
  const stuck = await updates.attach('altus-75', { parts: { firmware: { isInUpdateMode: true } } });
  expect(stuck).toMatchObject({ isUpdateRequired: true, mustBeManuallyUpdated: true });
});
