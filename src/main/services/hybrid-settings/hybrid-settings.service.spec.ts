/*
 * Runs the service against simulated devices and checks which time their clocks show in the end.
 * Each test gets a fresh set of devices, an empty store and a new service. Plugging in a device
 * already starts the service's own work, so the tests poll for its result before they change the
 * clock or the store themselves.
 */
import { deviceSettingGuids, hybridSettingKeys, type ManagedDevice } from '@shared/models';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { differs, toLocalDateTime, toUtcDateTime } from './device-date-time';
import { HybridSettingsService } from './hybrid-settings.service';

/**
 * Month 1 is February, as JavaScript counts months from 0. The date lies years back, so it can
 * pass for neither local nor universal time.
 */
const wrongTime = toUtcDateTime(new Date(2001, 1, 1));

let desk: DeviceServices;
let hybrid: HybridSettingsService;
let stored: Map<string, string>;
let isMac: boolean;
/**
 * The service keeps a reference to this object, so tests exchange the list inside it and never the
 * object itself.
 */
const configuration: { managedDevices: ManagedDevice[] } = { managedDevices: [] };

beforeEach(async () => {
  // Tokyo is nine hours ahead of universal time all year. In a zone without an offset, shownTime
  // could not tell the two apart.
  vi.stubEnv('TZ', 'Asia/Tokyo');
  desk = await startDeviceServices();
  stored = new Map();
  isMac = false;
  configuration.managedDevices = [];
  // Has to exist before a device is attached, since it does its work on the attach event.
  hybrid = new HybridSettingsService(
    { info() {}, error() {} },
    { UpdateStatusDeviceRingtoneUpload() {} },
    {
      // Values go through JSON as text, and a missing key comes back as null.
      getItem: (key) => JSON.parse(stored.get(key) ?? 'null'),
      setItem: (key, value) => void stored.set(key, JSON.stringify(value)),
    },
    desk.devices,
    { morvaConfiguration: configuration },
    desk.activity,
    { isMacOS: () => isMac },
  );
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await desk.end();
});

async function plugIn(name: string) {
  return desk.devices.getDevice(await desk.attach(name))!;
}

/** Which time of the computer the device shows; the attach goes on after the registry is done with it. */
async function shownTime(deviceId: string): Promise<string> {
  const clock = (await desk.devices.getDateTimeAsync(deviceId))!;
  const now = new Date();
  // With a threshold of 60 the seconds cannot decide, as two values from 0 to 59 are at most 59
  // apart. Only minute, hour and date count.
  if (!differs(clock, toUtcDateTime(now), 60)) return 'universal';
  return differs(clock, toLocalDateTime(now), 60) ? 'wrong' : 'local';
}

it('sets the clock of a new model to local time, and leaves it alone once the user has said so', async () => {
  const { deviceId, productId, variant } = await plugIn('corda-base');
  await expect.poll(() => shownTime(deviceId)).toBe('local');
  await expect.poll(() => hybrid.getIsDeviceTimeSyncValue(productId, variant)).toBe(true);
  // The choice belongs to pid and variant together, so another variant of the same product has
  // none.
  expect(hybrid.getIsDeviceTimeSyncValue(productId, 'other')).toBe(false);

  // A stored false is a choice, unlike a missing entry, and the attach below must respect it.
  hybrid.setDeviceTimeSyncValue(productId, variant, false);
  await desk.devices.setDateTime(deviceId, wrongTime);
  await hybrid.setDeviceTimeOnAttach(desk.devices.getDevice(deviceId)!);
  expect(await shownTime(deviceId)).toBe('wrong');

  // Switching on sets the clock at once and replaces the stored false.
  await hybrid.setHybridDeviceTime(desk.devices.getDevice(deviceId), true);
  expect(await shownTime(deviceId)).toBe('local');
  expect(hybrid.getIsDeviceTimeSyncValue(productId, variant)).toBe(true);
});

it('leaves the clock of a new model alone when that is prescribed for its firmware', async () => {
  const { deviceId, productId, variant, firmwareVersion } = await plugIn('corda-base');
  await expect.poll(() => shownTime(deviceId)).toBe('local');
  // Without a stored choice the model counts as new again, so only the prescription can keep its
  // clock from being set.
  stored.clear();
  const prescription = {
    pid: productId,
    variantType: variant,
    variantIdentifications: [],
    firmwareVersion: firmwareVersion!.self,
    managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME, value: 'Off' }],
  } as unknown as ManagedDevice;
  configuration.managedDevices = [prescription];
  const device = desk.devices.getDevice(deviceId)!;
  await desk.devices.setDateTime(deviceId, wrongTime);
  await hybrid.setDeviceTimeOnAttach(device);
  // With false the choice is only stored and the clock is not written.
  await hybrid.setHybridDeviceTime(device, false);
  expect(await shownTime(deviceId)).toBe('wrong');
  expect(hybrid.getIsDeviceTimeSyncValue(productId, variant)).toBe(false);

  stored.clear();
  // The same prescription for another firmware version is not in force, so the model is treated as
  // new and gets local time.
  configuration.managedDevices = [{ ...prescription, firmwareVersion: '99.0.0' }];
  await hybrid.setDeviceTimeOnAttach(device);
  expect(await shownTime(deviceId)).toBe('local');
});

it('never gives local time to a device that keeps universal time', async () => {
  const device = await plugIn('vidora-50');
  await expect.poll(() => shownTime(device.deviceId)).toBe('universal');
  await desk.devices.setDateTime(device.deviceId, wrongTime);
  // Even an explicit request for the computer's time writes universal time here.
  await hybrid.setHybridDeviceTime(device, true);
  expect(await shownTime(device.deviceId)).toBe('universal');
});

it('sets a clock that cannot be read', async () => {
  const device = await plugIn('vidora-50');
  await expect.poll(() => shownTime(device.deviceId)).toBe('universal');
  await desk.devices.setDateTime(device.deviceId, wrongTime);
  // Fails only the read inside updateDateTime. The one in shownTime comes later and succeeds.
  desk.commands.failNext(Number(device.deviceId), 'getDateTimeAsync');
  await hybrid.updateDateTime(device);
  expect(await shownTime(device.deviceId)).toBe('universal');
});

it('remembers nothing of a clock that could not be set', async () => {
  const device = await plugIn('corda-base');
  // The choice is stored after the clock has been set, so one entry means that the attach is done.
  // Otherwise its own write could use up the failure planned below.
  await expect.poll(() => stored.size).toBe(1);
  stored.clear();
  desk.commands.failNext(Number(device.deviceId), 'setDateTimeAsync');
  await expect(hybrid.setHybridDeviceTime(device, true)).rejects.toBeDefined();
  await expect(hybrid.setHybridDeviceTime(undefined, true)).rejects.toThrow('not attached');
  expect(stored.size).toBe(0);
});

it('lets a camera show its video to the end before it sets the clock, or restarts it for a Mac', async () => {
  isMac = true;
  const { WHITEBOARD_SHARING_MODE: sharing } = deviceSettingGuids;
  // The state is prepared before the attach, because the service starts its work as soon as the
  // device appears.
  const { state } = desk.simulated('vidora-50');
  state.values[sharing] = 1;
  state.camera!.isStreaming = true;
  const id = await desk.attach('vidora-50');
  await expect.poll(() => desk.activity.isDeviceBusy(id)).toBe(true);
  // While the video runs, both the clock, 95 seconds ahead, and the sharing mode are as they were.
  expect([state.clock!.secondsAhead, state.values[sharing]]).toEqual([95, 1]);

  desk.commands.setStreaming(Number(id), false);
  await expect.poll(() => state.values[sharing]).toBe(0);
  // Leaves room for the seconds that pass between setting and checking.
  await expect.poll(() => Math.abs(state.clock!.secondsAhead)).toBeLessThan(2);
});
