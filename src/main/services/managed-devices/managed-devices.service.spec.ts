import { hybridSettingKeys, type ManagedDevice, type ManagedSetting, OS } from '@shared/models';
import { NEVER } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { type DeviceAdapter } from '../devices/device-adapter';
import { ManagedDevices } from './managed-devices.service';
import { isOfModel } from './prescription';

let desk: DeviceServices;
let device: DeviceAdapter;
let log: string[];
let windows: string[];
const configuration: { managedDevices: ManagedDevice[] } = { managedDevices: [] };

beforeEach(async () => {
  log = [];
  windows = [];
  configuration.managedDevices = [];
  desk = await startDeviceServices();
  device = desk.devices.getDevice(await desk.attach('altus-65'))!;
});
afterEach(() => desk.end());

function managed(convertImageToBMP = () => Promise.reject(new Error('offline'))): ManagedDevices {
  const write =
    (level: string) =>
    (...values: unknown[]) =>
      void log.push([level, ...values].join(' '));
  return new ManagedDevices(
    { currentOS: OS.Unknown },
    { morvaConfiguration: configuration, configurationApplied$: NEVER },
    { info: write('info'), error: write('error') },
    {
      SendUpdateManagedDeviceSettingsUpdating: () => void windows.push('updating'),
      SendUpdateManagedDeviceSettingsUpdatingComplete: () => void windows.push('updated'),
      SendUpdateManagedDeviceSettingsComplete: (devices) => void windows.push(`${devices.length} managed`),
    },
    desk.devices,
    { convertImageToBMP },
    {
      enableFirmwareLock: ({ deviceId }, enable) => desk.devices.enableFirmwareLock(deviceId, enable),
      setHybridDeviceTime: async (_device, isSet) => void log.push(`clock ${isSet ? 'set' : 'left alone'}`),
    },
    desk.activity,
  );
}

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

const rowNamed = async (name: string) =>
  (await desk.devices.getDeviceSettings(device.deviceId)).find((row) => row.name === name)!;

it('writes what is prescribed, past a setting that the device lacks and one that it cannot read', async () => {
  const name = await rowNamed('Headset name');
  const sidetone = await rowNamed('Sidetone');
  prescribe([
    { id: sidetone.guid, value: '1' },
    { id: 'lacking', value: '1' },
    { id: name.guid, value: 'Front desk' },
  ]);
  desk.commands.failNext(Number(device.deviceId), 'getSettingAsync');
  const service = managed();
  await service.checkAllDevicesForManagedSettings();
  expect((await rowNamed('Headset name')).currValue).toBe('Front desk');
  expect(windows).toEqual(['updating', 'updated', '1 managed']);
  expect(service.getManagedDeviceSettings(device)).toHaveLength(3);

  await service.checkAllDevicesForManagedSettings();
  expect((await rowNamed('Sidetone')).currValue).toBe(1);
});

it('writes once for several that ask at the same time', async () => {
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }]);
  const writing = vi.spyOn(desk.devices, 'setDeviceSettings');
  const service = managed();
  await Promise.all([service.checkDeviceOnAttach(device), service.checkAllDevicesForManagedSettings()]);
  expect(writing).toHaveBeenCalledOnce();
});

it('does not call a refused write a success', async () => {
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }]);
  desk.commands.failNext(Number(device.deviceId), 'setSettingsAsync');
  await managed().checkAllDevicesForManagedSettings();
  expect(log.some((line) => line.includes('FAIL: new managed settings'))).toBe(true);
  expect(log.some((line) => line.includes('SUCCESS'))).toBe(false);
});

it('keeps passwords out of the log', async () => {
  const password = (await desk.devices.getDeviceSettings(device.deviceId)).find(
    ({ cntrlType }) => cntrlType === 9,
  )!;
  prescribe([{ id: password.guid, value: 'Secret123' }]);
  await managed().checkAllDevicesForManagedSettings();
  expect(log.some((line) => line.includes(password.guid))).toBe(true);
  expect(log.join('\n')).not.toContain('Secret123');
});

it('goes on with the clock when the device has no firmware lock', async () => {
  prescribe([], {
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
  prescribe([{ id: (await rowNamed('Headset name')).guid, value: 'Front desk' }], {
    managedHybridSettings: [{ id: hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE, value: 'logo.png' }],
  });
  const service = managed(() => new Promise<never>(() => {}));
  void service.checkDeviceOnAttach(device);
  await expect.poll(() => windows).toEqual(['updating', 'updated', '1 managed']);
  expect(service.getManagedDeviceSettings(device)).toHaveLength(1);
});

it('leaves a device alone that runs another firmware', async () => {
  const { guid, currValue } = await rowNamed('Headset name');
  prescribe([{ id: guid, value: 'Front desk' }], { firmwareVersion: '0.0.1' });
  const service = managed();
  await service.checkAllDevicesForManagedSettings();
  expect((await rowNamed('Headset name')).currValue).toBe(currValue);
  expect(windows).toEqual(['updating', 'updated', '0 managed']);
  expect(service.getManagedDeviceSettings(device)).toEqual([]);
});

it.each([
  ['20-1C', '20-1C', true],
  ['20-1C', '', true], // the device doesn't tell its variant
  ['20-1C', '20-2C', false],
])('a prescription for variant "%s" covers a device of variant "%s": %s', (variantType, variant, covered) => {
  expect(isOfModel({ vid: 1, pid: 2, variantType }, 2, variant)).toBe(covered);
});
