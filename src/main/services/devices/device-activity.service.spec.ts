import { enumDeviceBtnType } from '@shared/models';
import { afterEach, beforeEach, expect, it } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';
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
  expect(await activity.isDeviceBusy(id)).toBe(false);
  activity.onDeviceBtnPress(LineBusy, true, id);
  activity.onDeviceBtnPress(Mute, false, id);
  expect(await activity.isDeviceBusy(id)).toBe(true);
  await desk.devices.detachDevice(id);
  expect(await activity.isDeviceBusy(id)).toBe(false);
});

it.each([
  ['Bluetooth', 'nexo-400', {}],
  ['DECT', 'nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } }],
])('counts a call over %s for the headset and for what it is behind', async (_way, name, changes) => {
  const dongle = await desk.attach(name, changes);
  const behind = () => desk.devices.getAllDevices().find((device) => device.parentDeviceId === dongle);
  await until(behind);
  const headset = behind()!.deviceId;
  const other = await desk.attach('altus-75');
  const busy = () => Promise.all([dongle, headset, other].map((id) => activity.isDeviceBusy(id)));
  for (const teller of [dongle, headset]) {
    activity.onDeviceBtnPress(LineBusy, true, teller);
    expect(await busy()).toEqual([true, true, false]);
    activity.onDeviceBtnPress(LineBusy, false, teller);
    expect(await busy()).toEqual([false, false, false]);
  }
});

it('counts a call over the dongle for a headset that is plugged in to be charged meanwhile', async () => {
  const dongle = await desk.attach('nexo-400');
  const behind = () => desk.devices.getAllDevices().find((device) => device.parentDeviceId === dongle);
  await until(behind);
  const { serialNumber } = behind()!;
  desk.commands.setLineBusy(Number(dongle), true);
  const cable = await desk.attach('piro-55', { ESN: serialNumber });
  await until(() => !behind());
  expect(await desk.activity.isDeviceBusy(cable)).toBe(true);
  desk.commands.setLineBusy(Number(dongle), false);
  await expect.poll(() => desk.activity.isDeviceBusy(cable)).toBe(false);
});

it('is busy while a camera shows video', async () => {
  const id = await desk.attach('vidora-50');
  desk.commands.setStreaming(Number(id), true);
  expect(await activity.isDeviceBusy(id)).toBe(true);
  desk.commands.setStreaming(Number(id), false);
  expect(await activity.isDeviceBusy(id)).toBe(false);
});

it('is busy with a desk camera that showed video before the program knew it', async () => {
  const id = await desk.attachCamera('vidora-20');
  desk.cameraCommands.setStreaming(id, true);
  desk.cameraCommands.detach(id);
  await until(() => !desk.devices.getDevice(id));
  await desk.attachCamera('vidora-20');
  await until(() => desk.devices.getDevice(id));
  expect(await activity.isDeviceBusy(id)).toBe(true);
  desk.cameraCommands.setStreaming(id, false);
  await until(() => !desk.devices.getDevice(id)?.streamingStatus?.isStreaming);
  expect(await activity.isDeviceBusy(id)).toBe(false);
});
