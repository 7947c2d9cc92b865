/*
 * Drives ManagedDevices against simulated devices, with recorders and stubs in place of the
 * windows, the log, the clock and the picture converter. Before each test a fresh desk is started
 * with one altus-65 attached. A test then fills the configuration through prescribe(), builds the
 * service with managed() and awaits a check or polls for its effect. What the service did is read
 * back from the rows of the device, from the two recorded lists and from what the desk has pushed.
 */
import { hybridSettingKeys, type ManagedDevice, type ManagedSetting, OS } from '@shared/models';
import { mkdtemp, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';
import { type DeviceAdapter } from '../devices/device-adapter';
import { ManagedDevices } from './managed-devices.service';
import { isOfModel } from './prescription';

let desk: DeviceServices;
let device: DeviceAdapter;
let log: string[];
let windows: string[];
/**
 * managed() hands this very object to the service, so a test withdraws or replaces a prescription
 * by assigning managedDevices and needs no new service for it.
 */
let configuration: { managedDevices: ManagedDevice[] };
let configurationApplied$: Subject<void>;

beforeEach(async () => {
  log = [];
  windows = [];
  configuration = { managedDevices: [] };
  configurationApplied$ = new Subject();
  desk = await startDeviceServices();
  device = desk.devices.getDevice(await desk.attach('altus-65'))!;
});
afterEach(() => desk.end());

/**
 * The constructor subscribes to attaches and to new configurations, so a device that is plugged in
 * later is checked without a call. The default converter rejects: a test in which a picture should
 * arrive has to pass its own.
 */
function managed(convertImageToBMP = () => Promise.reject(new Error('offline'))): ManagedDevices {
  const write =
    (level: string) =>
    (...values: unknown[]) =>
      void log.push([level, ...values].join(' '));
  return new ManagedDevices(
    { currentOS: OS.Unknown },
    { morvaConfiguration: configuration, configurationApplied$ },
    { info: write('info'), error: write('error') },
    {
      SendUpdateManagedDeviceSettingsUpdating: () => void windows.push('updating'),
      SendUpdateManagedDeviceSettingsUpdatingComplete: () => void windows.push('updated'),
      // A message without a device id concerns all devices and is recorded as "all changed", one
      // with an id as "this one changed".
      SendUpdateManagedDeviceSettingsComplete: (devices, deviceId) =>
        void windows.push(
          `${devices.length} managed, ${deviceId === undefined ? 'all' : 'this one'} changed`,
        ),
    },
    desk.devices,
    { convertImageToBMP },
    {
      enableFirmwareLock: ({ deviceId }, enable) => desk.devices.enableFirmwareLock(deviceId, enable),
      // Leaves a mark in the log instead of setting a clock; the mark has no level in front,
      // unlike the lines of write().
      setHybridDeviceTime: async (_device, isSet) => void log.push(`clock ${isSet ? 'set' : 'left alone'}`),
    },
    desk.activity,
  );
}

/**
 * Replaces the whole list with one entry that fits the current device in product, variant and
 * firmware, unless more overrides that. It makes a new object at each call, which matters to the
 * service: it compares prescriptions by identity and remembers restarts per object.
 */
function prescribe(settings: ManagedSetting[], more: Partial<ManagedDevice> = {}): void {
  const prescription: ManagedDevice = {
    vid: device.vendorId,
    pid: device.productId,
    variantType: device.variant,
    firmwareVersion: device.firmwareVersion!.self,
    variantIdentifications: [],
    managedDeviceSettings: settings,
    managedHybridSettings: [],
    managedFirmwareSettings: [],
    isNewSettingsAvailable: false,
    hasManagedDeviceSettings: false,
    isSettingsApplying: false,
    ...more,
  };
  configuration.managedDevices = [prescription];
}

/** Headsets take no pictures. */
const useBase = async () => (device = desk.devices.getDevice(await desk.attach('corda-base'))!);

const prescribePicture = (value: string) =>
  prescribe([], { managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE, value }] });

/**
 * The default is read at the time of the call, so after useBase() it means the base. A missing row
 * comes out as undefined in spite of the assertion, and valueOf() relies on that.
 */
const rowNamed = async (name: string, { deviceId } = device) =>
  (await desk.devices.getDeviceSettings(deviceId)).find((row) => row.name === name)!;

/** Nothing while the device restarts. */
const valueOf = async (...which: Parameters<typeof rowNamed>) => (await rowNamed(...which))?.currValue;

it('writes what is prescribed, past a setting that the device lacks and one that it cannot read', async () => {
  const name = await rowNamed('Headset name');
  const sidetone = await rowNamed('Sidetone');
  prescribe([
    { id: sidetone.guid, value: '1' },
    { id: 'lacking', value: '1' },
    { id: name.guid, value: 'Front desk' },
  ]);
  // Sidetone stands first in the prescription, so its read is the one that fails. The failure is
  // used up by then, and the second check below writes the 1.
  desk.commands.failNext(Number(device.deviceId), 'getSettingAsync');
  const service = managed();
  await service.checkAllDevicesForManagedSettings();
  expect((await rowNamed('Headset name')).currValue).toBe('Front desk');
  expect(windows).toEqual(['updating', 'updated', '1 managed, this one changed']);
  // Three, although one id fits no row: pages get the prescription as it stands, not what could be
  // written of it.
  expect(service.getManagedDeviceSettings(device)).toHaveLength(3);

  await service.checkAllDevicesForManagedSettings();
  expect((await rowNamed('Sidetone')).currValue).toBe(1);
});

it('protects a device with the password that is prescribed, whatever its user has set, and tells nobody', async () => {
  const sidetone = await rowNamed('Sidetone');
  prescribe([
    { id: (await rowNamed('Password')).guid, value: 'Secret-1' },
    { id: sidetone.guid, value: '0' },
  ]);
  const protect = vi.spyOn(desk.devices, 'protectSettings');
  const service = managed();
  const { deviceId } = device;
  // The password is tried before the other rows. Its refusal is logged and doesn't keep Sidetone
  // from being written in the same check.
  desk.commands.failNext(Number(deviceId), 'setPasswordProvisioningAsync');
  await service.checkAllDevicesForManagedSettings();
  expect([device.isSettingProtectionEnabled, (await rowNamed('Sidetone')).currValue]).toEqual([false, 0]);
  expect(log.some((line) => line.includes('FAIL: new managed settings'))).toBe(true);

  // With the one above these are three checks but two calls: the refused one and the one that
  // succeeded. The third check finds the password in place and has nothing to write.
  for (let check = 0; check < 2; check++) await service.checkAllDevicesForManagedSettings();
  expect(protect).toHaveBeenCalledTimes(2);
  expect(device.isSettingProtectionEnabled).toBe(true);
  // The user's own password differs from the prescribed one, so the next check puts the prescribed
  // one back.
  await desk.devices.protectSettings(deviceId, 'Sesame-1');
  await service.checkAllDevicesForManagedSettings();
  expect(await desk.devices.getDevicePassword(deviceId)).toBe('Secret-1');
  expect(JSON.stringify([log, desk.log, service.getManagedDevicesList()])).not.toContain('Secret-1');

  // Nobody can know whether it was withdrawn by mistake: whoever knows it can remove it.
  configuration.managedDevices = [];
  await service.checkAllDevicesForManagedSettings();
  expect(await desk.devices.getDevicePassword(deviceId)).toBe('Secret-1');
});

it('locks what is prescribed at once, and restarts no headset in a call for it', async () => {
  // A second headset of the same model that is free: it must get its value while the first is
  // still in a call.
  const other = desk.devices.getDevice(await desk.attach('altus-65', { ESN: 'other' }))!;
  const { guid } = await rowNamed('Voice guidance language');
  const service = managed();
  const inCall = Number(device.deviceId);
  desk.commands.setLineBusy(inCall, true);
  // Waits until the activity service has noticed the call. A check that began earlier could find
  // the headset free and restart it.
  await expect.poll(() => desk.activity.isInUse(device)).toBe(true);
  prescribe([{ id: guid, value: '3' }]);
  configurationApplied$.next();
  // A Subject calls its subscribers synchronously, and the service tells the windows before it
  // starts the checks, so this message is there as soon as next() returns.
  expect(windows[0]).toBe('1 managed, all changed');
  expect(service.getManagedDeviceSettings(device)).toHaveLength(1);
  await expect.poll(() => valueOf('Voice guidance language', other)).toBe(3);
  expect(await valueOf('Voice guidance language')).toBe(0);

  // No new check is asked for here: the end of the call lets the waiting one go on.
  desk.commands.setLineBusy(inCall, false);
  await expect.poll(() => valueOf('Voice guidance language')).toBe(3);
});

it('gives nothing any more that was withdrawn while the headset was in use', async () => {
  const service = managed();
  // Keeps the headset in use until release() is called, so the check below has to wait.
  const release = desk.activity.take(device);
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }], {
    managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME, value: 'On' }],
  });
  const check = service.checkAllDevicesForManagedSettings();
  // Withdrawn before the headset is free. The service compares the prescription in force with the
  // one that the work was meant for, and skips the work when they differ.
  configuration.managedDevices = [];
  release();
  await check;
  expect(await valueOf('Headset name')).toBe('Morva Altus 65');
  expect(log).not.toContain('clock set');
});

it('sends nothing to a device in update mode', async () => {
  const headset = desk.simulated('altus-75');
  // Set before the attach, so the adapter under test comes up in this mode.
  headset.state.firmware.isInUpdateMode = true;
  device = desk.devices.getDevice(await desk.attach('altus-75'))!;
  prescribe([{ id: 'any', value: '1' }], {
    managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME, value: 'On' }],
  });
  // Spying starts after the attach, so whatever the attach itself asked the device doesn't count.
  const calls = vi.spyOn(headset.link!, 'call');
  await managed().checkDeviceOnAttach(device);
  expect(calls).not.toHaveBeenCalled();
  expect(log).not.toContain('clock set');
});

it('loses nothing but the one value that a device refuses, and restarts it once', async () => {
  const [name, language, sidetone] = await Promise.all(
    ['Headset name', 'Voice guidance language', 'Sidetone'].map((name) => rowNamed(name)),
  );
  prescribe([
    { id: language.guid, value: '3' },
    { id: name.guid, value: 'é'.repeat(16) }, // more bytes than the headset has room for
    { id: sidetone.guid, value: '0' },
  ]);
  // When the device refuses the rows together, PrescribedSettings sends them in parts: those that
  // need no restart first, then those that do, and single rows where a part is refused again. So
  // the name is lost alone, and the language costs one restart.
  await managed().checkAllDevicesForManagedSettings();
  await expect.poll(() => valueOf('Voice guidance language')).toBe(3);
  expect(await valueOf('Sidetone')).toBe(0);
  expect(await valueOf('Headset name')).toBe('Morva Altus 65');
  // One from beforeEach and one from the restart for the language.
  expect(desk.pushed('device-attached')).toHaveLength(2);
});

it('sends no headset from restart to restart for a value that it does not keep', async () => {
  const { guid } = await rowNamed('Voice guidance language');
  // The simulated headset accepts a write of this setting but goes on reading 0, so each check
  // finds it different from the prescribed 3.
  Object.defineProperty(desk.simulated('altus-65').state.values, guid, { get: () => 0, set: () => {} });
  const service = managed();
  // Each round has a prescription object of its own, whose memory of restarts begins empty, so one
  // more restart is due. The attaches then number 2 after the first round and 3 after the second.
  for (const restarts of [1, 2]) {
    prescribe([{ id: guid, value: '3' }]);
    configurationApplied$.next();
    await until(() => desk.pushed('device-attached').length === 1 + restarts);
    // The setting is noted by now as one that the headset has restarted for without keeping it, so
    // further checks under the same prescription leave it out.
    await service.checkAllDevicesForManagedSettings();
    await service.checkAllDevicesForManagedSettings();
    expect(desk.pushed('device-attached')).toHaveLength(1 + restarts);
  }
});

it('releases each model that an entry names when its firmware has changed', async () => {
  // The entry's own product and variant are made up, so the headset has to be found through
  // variantIdentifications. The vid plays no part in this: the search is given the product id and
  // the variant.
  const other = { vid: 1, pid: 2, variantType: '' };
  const { productId: pid, variant: variantType } = device;
  const settings = [{ id: 'any', value: '1' }];
  prescribe(settings, { ...other, variantIdentifications: [{ vid: 1, pid, variantType }] });
  const service = managed();
  await service.checkAllDevicesForManagedSettings();
  expect(service.getManagedDeviceSettings(device)).toEqual(settings);

  const headset = desk.simulated('altus-65');
  headset.state.firmware.version = '9.9.9';
  headset.restart();
  await until(() => desk.pushed('device-attached').length === 2);
  // Taken from the registry after the restart, to ask about the headset with its new version. The
  // prescription still names the version from before, so it is no longer in force.
  const [updated] = desk.devices.getAllDevices();
  expect(service.getManagedDeviceSettings(updated)).toEqual([]);
  expect(service.getManagedDevicesList()).toEqual([]);
});

// The service compares with the one value for off, so "1" sets the clock just as "On" does.
it.each([
  ['On', 'set'],
  ['1', 'set'],
  ['Off', 'left alone'],
])('a prescribed clock of "%s" is %s', async (value, outcome) => {
  prescribe([], { managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME, value }] });
  await managed().checkAllDevicesForManagedSettings();
  expect(log).toContain(`clock ${outcome}`);
});

it('writes once for several that ask at the same time', async () => {
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }]);
  const writing = vi.spyOn(desk.devices, 'setDeviceSettings');
  const service = managed();
  // The second request comes while the first check is running: it gets the same promise and marks
  // the device for another round. That round finds the name already in place, so one write
  // remains.
  await Promise.all([service.checkDeviceOnAttach(device), service.checkAllDevicesForManagedSettings()]);
  expect(writing).toHaveBeenCalledOnce();
});

it('does not call a refused write a success', async () => {
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }]);
  // One failure is enough, because a single row that was refused is not split and sent again.
  desk.commands.failNext(Number(device.deviceId), 'setSettingsAsync');
  await managed().checkAllDevicesForManagedSettings();
  expect(log.some((line) => line.includes('FAIL: new managed settings'))).toBe(true);
  expect(log.some((line) => line.includes('SUCCESS'))).toBe(false);
});

it('goes on with the clock when the device takes neither settings nor a firmware lock', async () => {
  desk.commands.failNext(Number(device.deviceId), 'isFeatureSupportedAsync');
  // The clock stands last, so its mark in the log shows that the loop went on past the lock and
  // the picture.
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }], {
    managedHybridSettings: [
      { id: hybridSettingKeys.KEY_ONDRIX_FWLOCK, value: '1' },
      { id: hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE, value: 'logo.png' },
      { id: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME, value: 'On' },
    ],
  });
  const service = managed();
  await service.checkAllDevicesForManagedSettings();
  expect(log).toContain('clock set');
  expect(service.getManagedHybridSettings(device)).toHaveLength(3);
});

it('has windows lock the settings while a picture is still on its way', async () => {
  await useBase();
  prescribePicture('logo.png');
  // This promise is never settled, so the check can't end; hence the void and the polling below
  // instead of an await.
  const service = managed(() => new Promise<never>(() => {}));
  void service.checkDeviceOnAttach(device);
  // The list goes out before the hybrid settings are applied. If it came after them, it would wait
  // for the picture.
  await expect.poll(() => windows).toEqual(['updating', 'updated', '1 managed, this one changed']);
  expect(service.getManagedHybridSettings(device)).toHaveLength(1);
});

it('sends a picture once, whatever else is prescribed, and again when its file has changed', async () => {
  await useBase();
  // A real file is needed, because the service tells a changed picture by its modification time.
  const folder = await mkdtemp(join(tmpdir(), 'picture-'));
  const value = join(folder, 'logo.png');
  await writeFile(value, 'a logo');
  // The first upload fails and is tried again, the second succeeds and is remembered. Three checks
  // therefore make 1, 2 and again 2 calls; the last two answers are for the changed file and for
  // the base that comes back.
  const answers = [false, true, true, true];
  const convert = vi.fn(() => Promise.resolve(answers.shift()));
  const service = managed(convert as never);
  // Makes a new prescription object for the same path, so what prevents another upload is the
  // memory of the picture and not that of the prescription.
  const checkAfterPackage = async () => {
    prescribePicture(value);
    await service.checkAllDevicesForManagedSettings();
  };
  for (const calls of [1, 2, 2]) {
    await checkAfterPackage();
    expect(convert).toHaveBeenCalledTimes(calls);
  }
  // The content stays the same and the modification time becomes 0, which is enough to count as
  // another picture.
  await utimes(value, 0, 0);
  await checkAfterPackage();
  expect(convert).toHaveBeenCalledTimes(3);

  // The memory hangs on the adapter of the device. The base that is plugged in again has a new
  // one, and its attach alone starts the check that sends the picture.
  desk.commands.detach(Number(device.deviceId));
  await useBase();
  await expect.poll(() => convert.mock.calls).toHaveLength(4);
  await rm(folder, { recursive: true });
});

it('sends a picture once to a device that restarts for another setting', async () => {
  // Lets the headset pass as a device that takes pictures, since this test needs a restart and a
  // picture on the same one.
  vi.spyOn(desk.devices, 'getDeviceIsImageUploadSupported').mockResolvedValue(true);
  const convert = vi.fn(() => Promise.resolve(true));
  const service = managed(convert as never);
  prescribe([{ id: (await rowNamed('Voice guidance language')).guid, value: '3' }], {
    managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE, value: 'logo.png' }],
  });
  // The restart falls into the settings part of the first check. The picture goes afterwards to
  // the adapter that the registry holds by then, so the later checks find it remembered.
  await service.checkAllDevicesForManagedSettings();
  await service.checkAllDevicesForManagedSettings();
  expect(desk.pushed('device-attached')).toHaveLength(2);
  expect(convert).toHaveBeenCalledOnce();
});

it.each([
  ['/home/anna/.ssh/id_ed25519', useBase],
  ['C:\\Users\\anna\\passwords.txt', useBase],
  ['logo.png', async () => undefined], // for a headset
])('sends %s nowhere, whatever a package says', async (file, plugIn) => {
  // Has to come first, because prescribePicture() builds its entry from the current device.
  await plugIn();
  prescribePicture(file);
  const convert = vi.fn(() => Promise.reject(new Error('offline')));
  await managed(convert).checkAllDevicesForManagedSettings();
  expect(log).toContainEqual(expect.stringContaining(`failed converting image ${file}`));
  // A conversion that rejects would leave the same line in the log, so this is what shows that the
  // file was turned down before it got to the converter.
  expect(convert).not.toHaveBeenCalled();
});

it('leaves a device alone that runs another firmware', async () => {
  const { guid, currValue } = await rowNamed('Headset name');
  prescribe([{ id: guid, value: 'Front desk' }], { firmwareVersion: '0.0.1' });
  const service = managed();
  await service.checkAllDevicesForManagedSettings();
  expect((await rowNamed('Headset name')).currValue).toBe(currValue);
  // The windows get their messages for an unmanaged device, too, here with an empty list.
  expect(windows).toEqual(['updating', 'updated', '0 managed, this one changed']);
  expect(service.getManagedDeviceSettings(device)).toEqual([]);
  expect(log.join()).toContain('its firmware is 2.4.0, settings are prescribed for "0.0.1"');
});

it.each([
  ['20-1C', '20-1C', true],
  ['20-1C', '', true], // the device doesn't tell its variant
  ['20-1C', '20-2C', false],
])('a prescription for variant "%s" covers a device of variant "%s": %s', (variantType, variant, covered) => {
  // The product id is 2 on both sides, so the variant alone decides.
  expect(isOfModel({ vid: 1, pid: 2, variantType }, 2, variant)).toBe(covered);
});
