import { enumAPIReturnCode as code } from '@shared/models';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceAdapter } from './device-adapter';
import { DeviceRestarts } from './restarts';

const headset = (deviceId: string, serialNumber = 'A1') =>
  ({ deviceId, productId: 1, serialNumber, isRestarting: false }) as DeviceAdapter;

let told: string[];
let restarts: DeviceRestarts;
beforeEach(() => {
  vi.useFakeTimers();
  told = [];
  const windows = {
    deviceUpdated: ({ isRestarting }: DeviceAdapter) =>
      void told.push(isRestarting ? 'restarts' : 'is there'),
    deviceDettached: () => void told.push('is gone'),
  };
  restarts = new DeviceRestarts(windows, () => false);
});
afterEach(() => vi.useRealTimers());

it.each<[string, number, (device: DeviceAdapter) => void, string[]]>([
  ['comes back', code.Device_Rebooted, () => restarts.leaves('1'), ['restarts']],
  ['restarts in its place', code.Return_Ok, () => undefined, ['restarts', 'is there']],
  ['refuses', code.Device_WriteFail, () => undefined, []],
])('follows a device that %s', async (_case, answer, goes, expected) => {
  const device = headset('1');
  await restarts.during(device, async () => answer);
  goes(device);
  const over = restarts.isBack('1');
  if (restarts.arrives(device)) restarts.returns(headset('1'));
  await vi.advanceTimersByTimeAsync(10_000);

  expect([told, await over, restarts.away]).toEqual([expected, true, []]);
});

it('gives up a device that has not come back after a minute', async () => {
  const device = headset('1');
  // It is gone before it has answered.
  await restarts.during(device, async () => (restarts.leaves('1'), code.Device_Rebooted));
  const over = restarts.isBack('1');
  await vi.advanceTimersByTimeAsync(59_000);
  expect([told, restarts.away]).toEqual([['restarts'], [device]]);
  await vi.advanceTimersByTimeAsync(1000);
  expect([told, await over]).toEqual([['restarts', 'is gone'], false]);
});

it('tells of a device that was unplugged while it was given the order', async () => {
  const device = headset('1');
  const order = () => (restarts.leaves('1'), Promise.reject(new Error('gone')));
  await expect(restarts.during(device, order)).rejects.toThrow('gone');
  expect(told.at(-1)).toBe('is gone');
});

it('tells devices that come back together apart, also without serial numbers', async () => {
  for (const id of ['1', '2']) {
    const device = headset(id, '');
    await restarts.during(device, async () => code.Device_Rebooted);
    restarts.leaves(id);
  }
  const arrivals = [headset('8', 'B2'), headset('3', ''), headset('4', ''), headset('5', '')];
  expect(arrivals.map((device) => restarts.arrives(device))).toEqual([undefined, '1', '2', undefined]);
});

it.each([
  ['before it was listed', () => undefined],
  ['right before one of its connections went', () => restarts.leaves('1')],
])('expects a device back that was told to restart %s', async (_when, goes) => {
  const device = headset('1');
  await restarts.during(device, async () => code.Device_Rebooted);
  goes();
  restarts.returns(device);
  expect(restarts.leaves('1')).toBe(true);
});

it('waits another minute for a device that goes again before it is listed', async () => {
  const device = headset('1');
  await restarts.during(device, async () => code.Device_Rebooted);
  restarts.leaves('1');
  await vi.advanceTimersByTimeAsync(50_000);
  restarts.arrives(device);
  restarts.leaves('1');
  await vi.advanceTimersByTimeAsync(50_000);
  expect(restarts.arrives(headset('7'))).toBe('1');
  restarts.leaves('1');
  await vi.advanceTimersByTimeAsync(60_000);
  expect([told, restarts.away]).toEqual([['restarts', 'is gone'], []]);
});

it('takes a camera that comes back by another path for a new one', async () => {
  const camera = headset('/dev/video0');
  await restarts.during(camera, async () => code.Device_Rebooted);
  restarts.leaves('/dev/video0');
  expect(restarts.arrives(camera, '/dev/video2')).toBeUndefined();
  expect([told, restarts.away]).toEqual([['restarts', 'is gone'], []]);
});
