/*
 * Drives cabled pairing through the simulated device services and checks how it ends: success, the
 * texts of its errors, and a dongle that never answers. Most cases go through `pair`, which
 * attaches both devices, arranges at most one failing call and only then starts. One test builds
 * `DectPairing` by itself, to control the stream of attached devices directly. `desk` is started
 * anew before a test and ended after it, so arranged failures don't leak into the next one.
 */
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { FakeSDKDeviceType } from '../device_providers/fake-sdk-device-type';
import { DectPairing } from './dect-pairing';
import { type DeviceAdapter } from './device-adapter';

let desk: DeviceServices;
beforeEach(async () => {
  desk = await startDeviceServices();
});
afterEach(() => desk.end());

type Ending = 'attach' | 'battery event' | 'failure event';

/**
 * `ending` tells the simulated dongle by which sign it closes the pairing. With `trouble` left at
 * 'none', `call` has no effect.
 */
async function pair(ending: Ending, trouble: 'dongle' | 'headset' | 'none' = 'none', call = '') {
  const dongle = await desk.attach('nexo-dect', { parts: { dectBase: { cabledPairing: ending } } });
  const headset = await desk.attach('corda-75');
  // Has to come after both attaches, which give the ids, and before the pairing makes the call
  // that is to fail.
  if (trouble !== 'none') desk.commands.failNext(Number(trouble === 'dongle' ? dongle : headset), call);
  return desk.devices.pairViaCable(dongle, headset);
}

it('tells a DECT dongle and a DECT headset from other devices', async () => {
  const [dongle, headset, other] = await Promise.all(
    ['nexo-dect', 'corda-75', 'altus-75'].map((name) => desk.attach(name)),
  );
  expect(desk.devices.getDevice(dongle)?.isDectDongleDevice).toBe(true);
  expect(desk.devices.getDevice(other)?.isDectDongleDevice).toBe(false);
  expect(await desk.devices.isDectHeadset(headset)).toBe(true);
  expect(await desk.devices.isDectHeadset(other)).toBe(false);
  // An id that belongs to no device is answered with false, not with an error.
  expect(await desk.devices.isDectHeadset('99')).toBe(false);
});

it.each<Ending>(['attach', 'battery event'])(
  'pairs a headset whose success shows in an %s',
  async (ending) => {
    await expect(pair(ending)).resolves.toBeUndefined();
  },
);

// Two dongle rows expect the same text because starting the pairing and fetching the key are one
// step in `pair`.
it.each<[string, Ending, 'dongle' | 'headset' | 'none', string]>([
  ['Pairing failed, please try again', 'failure event', 'none', ''],
  ['Device (dongle) does not support pairing', 'attach', 'dongle', 'triggerDECTPairingSecureAsync'],
  ['Device (dongle) does not support pairing', 'attach', 'dongle', 'getDECTPairingKeyAsync'],
  ['Device (headset) does not support pairing', 'attach', 'headset', 'setDECTPairingKeyAsync'],
  ['Failed to perform secure headset pairing', 'attach', 'headset', 'triggerDECTPairingSecureAsync'],
  [
    'Failed to verify pairing. If headset was not paired reattach the Dongle and try one more time',
    'attach',
    'dongle',
    'getConnectedHeadsetNamesAsync',
  ],
])('says "%s" (%s, %s %s)', async (text, ending, trouble, call) => {
  await expect(pair(ending, trouble, call)).rejects.toThrow(text);
});

it('gives up a dongle that stays silent', async () => {
  const dongle = await desk.attach('nexo-dect');
  const headset = await desk.attach('corda-75');
  desk.commands.stallNext(Number(dongle), 'triggerDECTPairingSecureAsync');
  // Only these two are faked, so promises and other kinds of timers in the simulation go on by
  // themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The expectation is attached before time moves. Otherwise the rejection would come while nobody
  // handles it.
  const outcome = expect(desk.devices.pairViaCable(dongle, headset)).rejects.toThrow(
    'does not support pairing',
  );
  // Exactly the 20 s one step may take.
  await vi.advanceTimersByTimeAsync(20_000);
  vi.useRealTimers();
  await outcome;
});

it('waits for a recorded dongle, which calls its listeners whenever they come or go', async () => {
  const dongle = Object.assign(FakeSDKDeviceType.create(), { deviceID: 7 });
  const attached = new Subject<DeviceAdapter>();
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  // Listening begins within this call, so the event on the next line isn't missed; a plain
  // `Subject` doesn't repeat it for latecomers.
  const finish = new DectPairing(desk.zorDevices, attached, log).listenForCabledPairingFinish(dongle);
  attached.next({ parentDeviceId: '7' } as DeviceAdapter);
  await finish;
  expect(log.info).toHaveBeenCalledExactlyOnceWith('[Cabled pairing] Finished by device attach event');
});

it('names what is missing', async () => {
  const dongle = await desk.attach('nexo-dect');
  await expect(desk.devices.pairViaCable(dongle, '99')).rejects.toThrow('Check Headset connection');
  await expect(desk.devices.pairViaCable('98', '99')).rejects.toThrow('Check Dongle and Headset connection');
});
