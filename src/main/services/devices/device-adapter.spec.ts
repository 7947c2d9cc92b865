/*
 * Checks how DeviceAdapter turns two kinds of device source into one set of fields. Two builders
 * wrap a full source in a real ZorDevice or UvcDevice, and a test overrides just what it is about.
 * The cases read the copies meant for windows, the parent id, the connection name and the filter
 * for setting rows.
 */
import { deviceSettingGuids, OS } from '@shared/models';
import { expect, it } from 'vitest';

import { DeviceAdapter } from './device-adapter';
import { UvcDevice, type UvcDeviceSource } from './uvc-device';
import { ZorDevice, type ZorDeviceSource } from './zor-device';

const headset = (changes: Partial<ZorDeviceSource> = {}) =>
  new DeviceAdapter(
    new ZorDevice({
      deviceID: 7,
      deviceName: 'Morva Altus 65',
      productID: 9288,
      vendorID: 2830,
      variant: '20-1C',
      ESN: '50C27502A41F',
      connectionType: 0,
      errorStatus: 0,
      isDongleDevice: false,
      isNonZorDevice: false,
      isInFirmwareUpdateMode: false,
      isUSBHub: false,
      isBLEDevice: false,
      ...changes,
    }),
  );

const camera = (changes: Partial<UvcDeviceSource> = {}) =>
  new DeviceAdapter(
    new UvcDevice({
      deviceID: '/dev/video0',
      devicePath: '/dev/video0',
      name: 'Morva Vidora 20',
      pid: 12288,
      vid: 11155,
      serial: 'CAM-1',
      connectionType: 0,
      isInFirmwareUpdateMode: false,
      isResetSupported: true,
      micEnabled: false,
      streaming: true,
      usbState: '3.0',
      ...changes,
    }),
  );

it('tells a window the fields that it expects of a new device, and as plain data', () => {
  const record = headset().toJSON();
  // A new adapter has no own extendedBatteryStatus or pairedWithName yet; toJSON still writes both
  // keys, with undefined as the value.
  expect(Object.keys(record)).toEqual(
    expect.arrayContaining(['extendedBatteryStatus', 'pairedWithName', 'customName', 'isVideoController']),
  );
  // toJSON copies the keys of serializedFields and no others, so these two stay behind although
  // the adapter declares them.
  expect(record).not.toHaveProperty('deviceImageThumbnailUrl');
  expect(record).not.toHaveProperty('networkInterfaces');
  expect(structuredClone(record)).toEqual(record);
  expect(structuredClone({ ...headset() })).toMatchObject({ deviceId: '7', device: { esn: '50C27502A41F' } });
});

it('reads a camera and a device of the SDK into the same words', () => {
  expect(camera()).toMatchObject({
    deviceId: '/dev/video0',
    serialNumber: 'CAM-1',
    variant: '',
    isZorDevice: false,
    isNonZorDevice: false,
    bt: null,
    batteryStatus: null,
    isVideoSupported: true,
    secureConnectionMode: 0,
    streamingStatus: { isStreaming: true, peopleCount: 0 },
  });
  // The undefined mode shows that a key which the device carries wins over the 0 in unreported,
  // even without a value.
  expect(headset({ isNonZorDevice: true })).toMatchObject({
    serialNumber: '50C27502A41F',
    isZorDevice: false,
    isNonZorDevice: true,
    canReadDeviceSettings: false,
    secureConnectionMode: undefined,
  });
});

it('takes device number 0 for a parent like any other', () => {
  // The number 0 is falsy, so a plain truth test would lose this parent; the string '0' is truthy.
  expect(headset({ parentDeviceId: 0 }).parentDeviceId).toBe('0');
  expect(headset().parentDeviceId).toBeUndefined();
});

// 7 has no name in the enum, so the lookup gives undefined and both Bluetooth flags stay false.
it.each([
  [0, 'USB', false, false],
  [3, 'NativeBT', true, false],
  [4, 'NativeBLE', false, true],
  [7, undefined, false, false],
])('names connection %s "%s"', (connectionType, name, isNative, isLowEnergy) => {
  expect(headset({ connectionType })).toMatchObject({
    connectionType: name,
    isDeviceBluetoothNative: isNative,
    isDeviceBluetoothNativeLowEnergy: isLowEnergy,
  });
});

// 12305 is in vidora50ProductIds and 9288 is not: the row goes only when product and system both
// match.
it.each([
  [12305, OS.Mac, false],
  [12305, OS.Windows, true],
  [9288, OS.Mac, true],
])('product %s on system %s keeps the whiteboard sharing setting: %s', (productID, os, kept) => {
  const keeps = headset({ productID }).filterSettings(os);
  expect(keeps({ guid: deviceSettingGuids.WHITEBOARD_SHARING_MODE })).toBe(kept);
  expect(keeps({ guid: deviceSettingGuids.FOV })).toBe(true);
});
