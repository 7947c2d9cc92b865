import {
  enumBatteryComponent,
  enumDeviceConnectionType,
  type ExtendedBatteryStatus,
  type FirmwareVersionBundle,
} from '@shared/models';
import { expect, it } from 'vitest';
import { DeviceAdapter } from '../devices/device-adapter';
import { ZorDevice } from '../devices/zor-device';
import { DeviceFirmwareBuilder } from './device-firmware-builder';

const device = new DeviceAdapter(
  new ZorDevice({
    deviceID: 7,
    deviceName: 'Morva  Corvo3 Buds',
    productID: 9690,
    vendorID: 2830,
    variant: '30-C3',
    ESN: 'S1',
    connectionType: enumDeviceConnectionType.NativeBLE,
    errorStatus: 0,
    isDongleDevice: false,
    isNonZorDevice: false,
    isInFirmwareUpdateMode: false,
    isUSBHub: false,
    isBLEDevice: true,
  }),
);

const version = (self: string, child = '', tunePack = ''): FirmwareVersionBundle => ({
  self,
  child,
  components: tunePack ? [{ type: 'headset|none|tunepack', version: tunePack }] : [],
});

it.each([
  ['the same versions', version('1.0.0', '2.0.0', '1'), version('1.0.0', '2.0.0', '1'), false, false],
  ['a newer device', version('1.0.0'), version('1.1.0'), true, false],
  ['a newer headset behind it', version('1.0.0', '2.0.0'), version('1.0.0', '2.1.0'), true, false],
  ['another tune pack', version('1.0.0', '', '1'), version('1.0.0', '', '2'), true, true],
  ['no version', version(''), version('1.0.0'), true, false],
])(
  'knows by its versions whether an update is required: %s',
  (_what, current, required, isUpdateRequired, isInconsistentFirmwareUpdate) => {
    const record = new DeviceFirmwareBuilder(device).withVersions({ current, required }).build();
    expect(record).toMatchObject({ isUpdateRequired, isInconsistentFirmwareUpdate });
  },
);

const battery = (own: number, cradle?: number): ExtendedBatteryStatus => {
  const reading = { isCharging: false, isBatteryLow: false };
  const unit = (component: enumBatteryComponent, levelInPercent: number) => ({
    ...reading,
    component,
    levelInPercent,
  });
  const extraUnits = cradle === undefined ? [] : [unit(enumBatteryComponent.cradle, cradle)];
  return { ...unit(enumBatteryComponent.combined, own), extraUnits };
};

it.each([
  [battery(30, 50), false],
  [battery(29, 50), true],
  [battery(30, 49), true],
  [battery(5), false], // nothing is known of a case
  [null, false],
])('finds the battery too low only for earbuds with their case: %#', (status, isBatteryTooLowToUpdate) => {
  expect(new DeviceFirmwareBuilder(device).withBattery(status).build()).toMatchObject({
    isBatteryTooLowToUpdate,
  });
});

it('offers a choice where there is one', () => {
  const [english, danish] = [
    { id: '1', value: 'English' },
    { id: '5', value: 'Danish' },
  ];
  const offer = (languages: (typeof english)[]) =>
    new DeviceFirmwareBuilder(device).withRelease({ version: '1.0.0', languages }).build();
  expect(offer([english])).toMatchObject({ hasUpdateOptions: true, canModUpdateOptions: false });
  expect(offer([english, danish])).toMatchObject({ canModUpdateOptions: true, mustBeManuallyUpdated: false });
  expect(new DeviceFirmwareBuilder(device).withRelease(undefined).build()).toMatchObject({
    hasUpdateOptions: false,
    mustBeManuallyUpdated: true,
    isDeviceNativeBluetooth: false,
    releaseNotes: expect.stringMatching(/release-note-Morva--Corvo3-Buds$/) as unknown,
  });
});
