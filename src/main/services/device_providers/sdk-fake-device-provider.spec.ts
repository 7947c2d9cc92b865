/*
 * Checks the round trip of device recordings: a simulated device is recorded, written to a
 * temporary folder and played back as a fake that gives the same answers. The tests share
 * `appDataFolder`, which is created anew before each test and deleted afterwards, so no recording
 * leaks from one test to the next. Some recordings come from the program's own recorder, others
 * are written by hand through `writeStore` to get edited, damaged or incomplete stores. Two tests
 * also make sure that a password never reaches the file.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import { enumAPIReturnCode } from '@shared/models';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { startDeviceServices } from '../../../../tests/support/device-services';
import { FakeSDKDeviceType } from './fake-sdk-device-type';
import { MimicingDeviceType } from './mimicing-device-type';
import { SDKFakeDeviceProvider } from './sdk-fake-device-provider';

let appDataFolder: string;
beforeEach(async () => (appDataFolder = await mkdtemp(join(tmpdir(), 'fake-devices-'))));
afterEach(() => rm(appDataFolder, { recursive: true }));

/** Plays back what lies in the folder. */
async function playBack(): Promise<DeviceType[]> {
  const attached: DeviceType[] = [];
  // A new provider per call, so its list of attached devices starts empty and the folder is read
  // as it is now.
  const provider = new SDKFakeDeviceProvider({ appDataFolder });
  const onFirstScanDone = vi.fn();
  await provider.initialize(
    onFirstScanDone,
    async (device) => void attached.push(device),
    () => undefined,
  );
  // Checked here and not in one test, so that the signal is proven for empty, damaged and complete
  // folders alike.
  expect(onFirstScanDone).toHaveBeenCalledOnce();
  return attached;
}

async function writeStore(folder: string, file: string, store: unknown): Promise<void> {
  const path = join(appDataFolder, 'fake_devices', folder);
  await mkdir(path, { recursive: true });
  // A string goes to the file as it stands, which lets a test write broken JSON; other values are
  // serialised first.
  await writeFile(join(path, file), typeof store === 'string' ? store : JSON.stringify(store));
}

it('plays back devices as they were recorded', async () => {
  const services = await startDeviceServices({ appDataFolder });
  // The variant becomes part of the folder name. This one would lead out of the recordings folder
  // if its slash were kept; the check below expects `12297_.._..`, a single folder directly inside
  // `fake_devices`.
  await services.attach('vidora-50', { variant: '../..', parts: { password: { text: 'open sesame' } } });
  const [original] = [...services.devices.getAllDevices()];
  const device = services.zorDevices.getDeviceType(original.deviceId)!;
  const settings = await device.getSettingsAsync();
  const password = settings.settingInfo.find(({ name }) => name === 'Password')!;
  // Gives the recorder a chance to see the password as a value that was set, before the stores are
  // built.
  await device.setSettingsAsync({ settingInfo: [{ ...password, currValue: 'open sesame' }] });
  await (globalThis as unknown as { buildDeviceStores(): Promise<void> }).buildDeviceStores();
  await services.end();

  expect(await readdir(join(appDataFolder, 'fake_devices'))).toEqual(['12297_.._..']);
  const [fake, ...others] = await playBack();
  expect(others).toEqual([]);
  expect(fake).toMatchObject({ deviceName: 'Morva Vidora 50', productID: 12297, ESN: device.ESN });
  await expect(fake.getFirmwareVersionAsync()).resolves.toBe(original.firmwareVersion!.self);
  await expect(fake.getSettingsAsync()).resolves.toEqual(settings);
  const [row] = settings.settingInfo;
  await expect(fake.getSettingAsync(row.guid)).resolves.toEqual({ errStatus: 0, settingInfo: [row] });
  // A guid that wasn't recorded is an answer with an error status and no rows, not a rejected
  // promise.
  await expect(fake.getSettingAsync('?')).resolves.toEqual({
    errStatus: enumAPIReturnCode.Not_Supported,
    settingInfo: [],
  });
  const folder = await SDKFakeDeviceProvider.getFakeDevicePath(fake, { appDataFolder });
  // The path already ends in a slash, so the file name follows directly.
  expect(await readFile(`${folder}device-store.default.json`, 'utf8')).not.toContain('open sesame');
});

// Four folders give three devices. `1_A/1.0` plays the recorded store and `1_A/2.0` the edited
// one. `2_B/1.0` yields nothing but one printed error: a damaged edited store is not replaced by
// the recorded one beside it. `3_C/1.0` is attached although it has neither a name nor the two
// lists of promises.
it('prefers the store that a developer edited, and survives damaged ones', async () => {
  const lists = { __promises: ['getFirmwareVersionAsync'], __promises_rejected: [] };
  const store = (deviceName: string) => ({ deviceName, getFirmwareVersionAsync: '1.0', ...lists });
  await writeStore('1_A/1.0', 'device-store.default.json', store('recorded'));
  await writeStore('1_A/2.0', 'device-store.default.json', store('recorded'));
  await writeStore('1_A/2.0', 'device-store.json', store('edited'));
  await writeStore('2_B/1.0', 'device-store.default.json', store('recorded'));
  await writeStore('2_B/1.0', 'device-store.json', '{ damaged');
  await writeStore('3_C/1.0', 'device-store.json', { getFirmwareVersionAsync: '1.0' });
  const print = vi.spyOn(process.stdout, 'write').mockReturnValue(true);
  const devices = await playBack();
  expect(print).toHaveBeenCalledOnce();
  print.mockRestore();
  // Folder order isn't guaranteed, hence the sorting, which puts `undefined` last.
  expect(devices.map(({ deviceName }) => deviceName).sort()).toEqual(['edited', 'recorded', undefined]);
});

// `fake_devices` doesn't exist here, as the temporary folder is still empty.
it('reports the end of the first scan also without recordings', async () => {
  await expect(playBack()).resolves.toEqual([]);
});

describe('a fake device', () => {
  // The lists decide how a stored value comes back. `getZoomAsync` is in both and resolves, so
  // `__promises` wins; `getPanTiltAsync` is only among the rejected; `isBatterySupportedAsync` is
  // in neither and returns its plain value. The tests below share this one object.
  const fake = FakeSDKDeviceType.create({
    deviceID: 4,
    getZoomAsync: 100,
    getPanTiltAsync: { code: 3 },
    isBatterySupportedAsync: true,
    __promises: ['getZoomAsync'],
    __promises_rejected: ['getZoomAsync', 'getPanTiltAsync'],
  });

  it('answers as recorded, later or at once', async () => {
    await expect(fake.getZoomAsync()).resolves.toBe(100);
    await expect(fake.getPanTiltAsync()).rejects.toEqual({ code: 3 });
    expect(fake.isBatterySupportedAsync()).toBe(true);
    // A method without a recorded answer throws at once instead of rejecting, so the call has to
    // be wrapped in a function.
    expect(() => fake.getSettingsAsync()).toThrow('Method not implemented.');
  });

  it('streams when a developer says so', async () => {
    await expect(fake.isVideoDeviceStreamingAsync()).resolves.toMatchObject({ videoStreamingStatus: false });
    // Changes the shared fake for good: it still streams in the tests that follow.
    Object.assign(fake, { isStreaming: true });
    await expect(fake.isVideoDeviceStreamingAsync()).resolves.toEqual({
      videoStreamingStatus: true,
      audioStreamingStatus: true,
    });
  });

  it('calls each listener once', () => {
    // Has to come before `on`, which schedules the later event; a timer started on the real clock
    // would not move with `advanceTimersByTime`.
    vi.useFakeTimers();
    const [button, management] = [vi.fn(), vi.fn()];
    fake.on('btnPress', button);
    fake.on('onondrixConnectionStatusEvent', management);
    expect(button.mock.calls).toEqual([[]]);
    expect(management).not.toHaveBeenCalled();
    vi.advanceTimersByTime(2_000);
    expect(management.mock.calls).toEqual([[true]]);
    vi.useRealTimers();
  });
});

it('records a device while the program works with it, but not its password', async () => {
  const services = await startDeviceServices();
  const id = await services.attach('vidora-50', { parts: { password: { text: 'open sesame' } } });
  // Only intervals are faked, so that the recorder's periodic saving can be triggered by hand
  // while promises, timeouts and file access go on as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const device = services.zorDevices.getDeviceType(id)!;
  const copy = await MimicingDeviceType.mimicDevice(device, '/nowhere/', appDataFolder);
  await expect(copy.getZoomAsync()).resolves.toBe(1);
  services.commands.failNext(Number(id), 'getPanTiltAsync', 9);
  await expect(copy.getPanTiltAsync()).rejects.toMatchObject({ code: 9 });
  // The caller still gets the real password; it is kept out of the store alone.
  await expect(copy.getPasswordProvisioningAsync()).resolves.toBe('open sesame');
  expect(copy.deviceName).toBe(device.deviceName);
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();

  const file = join(appDataFolder, 'fake_devices/12297_00-50/5.21.3/device-store.default.json');
  // The file is written some time after the interval fires. Until it exists and holds complete
  // JSON, reading or parsing fails and `waitFor` tries again.
  const store = await vi.waitFor(async () => JSON.parse(await readFile(file, 'utf8')));
  expect(store).toMatchObject({ getZoomAsync: 1, getPanTiltAsync: { code: 9 }, getSettingsAsync: null });
  expect(store.__promises_rejected).toEqual(['getPanTiltAsync']);
  expect(JSON.stringify(store)).not.toContain('open sesame');
  await services.end();
});
