import { enumDeviceBtnType } from '@shared/models';
import { afterEach, beforeEach, expect, it } from 'vitest';

import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { DeviceActivityService } from './device-activity.service';

const { LineBusy, Mute } = enumDeviceBtnType;

let desk: DeviceServices;
let activity: DeviceActivityService;
beforeEach(async () => {
  desk = await startDeviceServices();
  activity = new DeviceActivityService(desk.devices);
});
afterEach(() => desk.end());

it('is busy while the line is, and forgets it with the device', async () => {
  const id = await desk.attach('altus-75');
  expect(await activity.isDeviceBusy(id, 'Headset')).toBe(false);
  activity.onDeviceBtnPress(LineBusy, true, id);
  activity.onDeviceBtnPress(Mute, false, id);
  expect(await activity.isDeviceBusy(id, 'Headset')).toBe(true);
  await desk.devices.detachDevice(id);
  expect(await activity.isDeviceBusy(id, 'Headset')).toBe(false);
});

it('finds the call of a headset through its dongle, past a dongle that cannot answer', async () => {
  const mute = await desk.attach('nexo-370');
  const dongle = await desk.attach('nexo-400');
  activity.onDeviceBtnPress(LineBusy, false, mute);
  activity.onDeviceBtnPress(LineBusy, true, dongle);
  const headset = await desk.devices.bt_getConnectedBTDeviceName(dongle);
  desk.commands.failNext(Number(mute), 'getConnectedBTDeviceNameAsync');
  expect(await activity.isDeviceBusy('99', headset)).toBe(true);
  expect(await activity.isDeviceBusy('99', 'Another headset')).toBe(false);
});

it('is busy while a camera shows video', async () => {
  const id = await desk.attach('vidora-50');
  desk.commands.setStreaming(Number(id), true);
  expect(await activity.isDeviceBusy(id, '')).toBe(true);
  desk.commands.setStreaming(Number(id), false);
  expect(await activity.isDeviceBusy(id, '')).toBe(false);
});
