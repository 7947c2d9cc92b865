/*
 * Checks when a device counts as used and who gets it next, with calls, pages, cameras and the
 * program's own work as the users. The tests change the simulated devices through `desk.commands`,
 * and the events reach `activity` with a delay, hence the polling before many expectations. Time
 * limits are passed by moving `desk.clock`, not by waiting. `activity` normally belongs to `desk`;
 * the test of a new program start replaces it with further instances on the same storage and
 * clock.
 */
import { enumDeviceBtnType, enumDeviceConnectionType, enumStreamType } from '@shared/models';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';
import { DeviceActivityService } from './device-activity.service';

let desk: DeviceServices;
let activity: DeviceActivityService;
beforeEach(async () => {
  desk = await startDeviceServices();
  ({ activity } = desk);
});
afterEach(() => desk.end());

/**
 * The answers keep the order of the ids, which the expected arrays rely on.
 */
const isBusy = (...ids: string[]) => Promise.all(ids.map((id) => activity.isDeviceBusy(id)));

it('is busy while the line is, from the first moment of its connection until its end', async () => {
  const number = desk.commands.attach('altus-75');
  const id = String(number);
  // Set right after the attach, without waiting until the device is known: the call has to be
  // noticed that early.
  desk.commands.setLineBusy(number, true);
  await until(() => desk.devices.getDevice(id));
  expect(await isBusy(id)).toEqual([true]);
  // The line is still busy here and no end of the call is told, so the end of the connection has
  // to count as one.
  desk.commands.detach(number);
  await until(() => !desk.devices.getDevice(id));
  // `isDeviceBusy` would say false for any device that is gone. `isInUse` still looks at the
  // calls, so it shows whether one was left behind.
  expect(activity.isInUse({ deviceId: id, serialNumber: '' })).toBe(false);
});

it.each([
  ['Bluetooth', 'nexo-400', {}],
  ['DECT', 'nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } }],
])(
  'counts a call over %s for the headset, however it is connected, and for what it is behind',
  async (...way) => {
    const [, name, changes] = way;
    const dongle = await desk.attach(name, changes);
    const behind = () => desk.devices.getAllDevices().find((device) => device.parentDeviceId === dongle);
    await until(behind);
    const { deviceId: headset, serialNumber } = behind()!;
    const other = await desk.attach('altus-75');
    // Either end may tell of the call. Both must become busy and free together, while the
    // unrelated device stays free.
    for (const teller of [dongle, headset]) {
      desk.commands.setLineBusy(Number(teller), true);
      await expect.poll(() => isBusy(dongle, headset, other)).toEqual([true, true, false]);
      desk.commands.setLineBusy(Number(teller), false);
      await expect.poll(() => isBusy(dongle, headset, other)).toEqual([false, false, false]);
    }

    desk.commands.setLineBusy(Number(dongle), true);
    // The same serial number now turns up a second time under another name. The call told by the
    // dongle must still count for the headset.
    await desk.attach('piro-55', { ESN: serialNumber, deviceName: 'Whatever its user calls it' });
    expect(await isBusy(headset)).toEqual([true]);
    desk.commands.setLineBusy(Number(dongle), false);
    await expect.poll(() => isBusy(headset)).toEqual([false]);
  },
);

it('knows of a call that goes on while the program is started anew, and forgets it in time', async () => {
  const id = await desk.attach('altus-75');
  const { serialNumber } = desk.devices.getDevice(id)!;
  const { USB, NativeBT } = enumDeviceConnectionType;
  const cable = { deviceId: id, serialNumber, connectionType: USB };
  // A second connection of the same device. Its end below closes the call for this connection
  // alone and must not wipe out the one kept for the cable.
  const switchOff = activity.connect({ ...cable, connectionType: NativeBT });
  desk.commands.setLineBusy(Number(id), true);
  await expect.poll(() => isBusy(id)).toEqual([true]);
  switchOff();
  // The new instance has only the storage to learn of the call from. It must be given the
  // connection, since calls are looked up through the connections it knows.
  const startAnew = () => {
    const next = new DeviceActivityService(desk.devices, desk, desk.storage, desk.clock);
    next.connect(cable);
    return next;
  };
  activity = startAnew();
  expect(await isBusy(id)).toEqual([true]);
  // Told to the new instance directly. The next start finds no call, so the end was stored as
  // well.
  activity.onDeviceBtnPress(enumDeviceBtnType.LineBusy, false, cable);
  expect([await isBusy(id), startAnew().isInUse({ deviceId: id, serialNumber })]).toEqual([[false], false]);

  activity.onDeviceBtnPress(enumDeviceBtnType.LineBusy, true, cable);
  activity = startAnew();
  // Nobody tells the end of this call. After 3 × 3,600,000 ms, three hours, it no longer counts.
  await desk.clock.pass(3 * 3_600_000);
  expect(await isBusy(id)).toEqual([false]);
});

it('gives a device to one at a time of those who act by themselves', async () => {
  const id = await desk.attach('altus-75');
  const device = desk.devices.getDevice(id)!;
  // The page holds the device, so both pieces of work have to wait until the page is lost.
  activity.usedByPage(7, id, true);
  const steps: string[] = [];
  const work = (name: string) =>
    activity.whenFree(id, async () => {
      steps.push(`${name} begins`);
      // Gives the other work an opening. If both held the device, 'other begins' would come before
      // 'one ends'.
      await new Promise(setImmediate);
      steps.push(`${name} ends`);
    });
  const all = [work('one'), work('other')];
  await new Promise(setImmediate);
  expect(steps).toEqual([]);
  desk.pageLost$.next({ id: 7 });
  await Promise.all(all);
  expect(steps).toEqual(['one begins', 'one ends', 'other begins', 'other ends']);

  const release = activity.take(device);
  // For others the device is busy, but whoever passes its own release doesn't count itself.
  expect([await isBusy(id), activity.isInUse(device, release)]).toEqual([[true], false]);
  const late = work('late');
  // The detach wakes the waiting work, which finds no device and resolves without running. That is
  // why `steps` stays at four entries although the device is still taken.
  desk.commands.detach(Number(id));
  await late;
  expect(steps).toHaveLength(4);
  release();
  expect(activity.isInUse(device)).toBe(false);
});

it('takes a dongle together with all headsets behind it, since the way to one is the way to the others', async () => {
  const id = await desk.attach('nexo-400');
  const dongle = desk.devices.getDevice(id)!;
  const behind = () => desk.devices.getAllDevices().find((device) => device.parentDeviceId === id);
  await until(behind);
  const headset = behind()!;
  // Known only as a connection, not as an attached device; the shared `parentDeviceId` puts it
  // behind the dongle.
  const second = { deviceId: 'second', serialNumber: 'S2', parentDeviceId: id };
  const switchOff = activity.connect(second);
  const stranger = desk.devices.getDevice(await desk.attach('altus-75'))!;
  const isInUse = () => [dongle, headset, second, stranger].map((device) => activity.isInUse(device));
  for (const taken of [dongle, headset, second]) {
    const release = activity.take(taken);
    // Waits for the dongle even where only a headset was taken. It lets go before its promise
    // resolves, so the next round starts with everything free.
    const work = activity.whenFree(id, async () => 'done');
    expect(isInUse()).toEqual([true, true, true, false]);
    release();
    expect(await work).toBe('done');
  }
  activity.onDeviceBtnPress(enumDeviceBtnType.LineBusy, true, second);
  expect(isInUse()).toEqual([true, true, true, false]);
  // Ends the connection in the middle of its call, which frees the others, too.
  switchOff();
  expect(isInUse()).toEqual([false, false, false, false]);

  // Firmware passes the dongle, and nobody sees the headset meanwhile.
  desk.commands.plugCable(Number(headset.deviceId));
  // What is used together is noted at this moment. The dongle therefore stays marked after the
  // headset has gone.
  const release = activity.take(headset, 'firmware');
  desk.commands.detach(Number(headset.deviceId));
  expect([dongle, stranger].map(({ deviceId }) => activity.isBeingUpdated(deviceId))).toEqual([true, false]);
  release();
});

it('begins nothing with a device that is about to restart', async () => {
  const id = await desk.attach('altus-75');
  const { serialNumber } = desk.devices.getDevice(id)!;
  // The device is still there but restarting, so it counts as busy. The work waits until it
  // leaves, and is then dropped, not carried over to its return.
  await desk.devices.restoreDefaultSettings(id);
  const work = vi.fn(async () => undefined);
  await activity.whenFree(id, work);
  expect(work).not.toHaveBeenCalled();
  await until(() => desk.devices.getDevice(id)?.serialNumber === serialNumber);
  expect(await isBusy(id)).toEqual([false]);
});

it('lets go of a device that leaves the work of the program without an answer', async () => {
  const id = await desk.attach('altus-75');
  // This work never settles, and `next` queues behind it.
  const silent = activity.whenFree(id, () => new Promise(() => {}));
  const next = activity.whenFree(id, async () => 'done');
  const failure = expect(silent).rejects.toThrow('does not answer');
  // Exactly the limit for one piece of work. The failure releases the device, and only then can
  // `next` begin.
  await desk.clock.pass(5 * 60_000);
  await failure;
  expect(await next).toBe('done');
});

it('is busy while a camera shows video, and free at its end', async () => {
  const id = await desk.attach('vidora-50');
  desk.commands.setStreaming(Number(id), true);
  const work = activity.whenFree(id, async () => 'done');
  expect(await isBusy(id)).toEqual([true]);
  // The simulated clock stands still here, so the work can't be waiting for the repeated question
  // after a minute: the end of the video has to wake it.
  desk.commands.setStreaming(Number(id), false);
  expect(await work).toBe('done');
  expect(await isBusy(id)).toEqual([false]);
});

it('leaves a video bar that cannot tell whether it films to its user only while a page shows its picture', async () => {
  const id = await desk.attach('vidora-bar', { features: ['Video', 'AndroidVideo'] });
  // A failing question counts as filming. The false below shows that this bar isn't judged by such
  // an answer.
  desk.commands.failNext(Number(id), 'isVideoDeviceStreamingAsync');
  expect(await isBusy(id)).toEqual([false]);
  desk.video.requestStream(id, enumStreamType.Main, 'preview', 7);
  desk.video.requestStream(id, enumStreamType.Content, 'other', 7);
  expect(await isBusy(id)).toEqual([true]);
  // One of two streams of the same page ends. The bar stays taken by the other until the page
  // itself is lost.
  desk.video.endStream(id, enumStreamType.Main, 'preview');
  expect(await isBusy(id)).toEqual([true]);
  desk.pageLost$.next({ id: 7 });
  expect(await isBusy(id)).toEqual([false]);
});

it('is busy with a desk camera that showed video before the program knew it', async () => {
  const id = await desk.attachCamera('vidora-20');
  desk.cameraCommands.setStreaming(id, true);
  // Detached while it still films. Once it is back, the service has to find out by asking, as
  // nobody tells it of a beginning.
  desk.cameraCommands.detach(id);
  await until(() => !desk.devices.getDevice(id));
  await desk.attachCamera('vidora-20');
  await until(() => desk.devices.getDevice(id));
  expect(await activity.isDeviceBusy(id)).toBe(true);
  desk.cameraCommands.setStreaming(id, false);
  await until(() => !desk.devices.getDevice(id)?.streamingStatus?.isStreaming);
  expect(await activity.isDeviceBusy(id)).toBe(false);
});
