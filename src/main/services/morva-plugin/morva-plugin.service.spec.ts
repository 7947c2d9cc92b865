import { type BatteryStatus, enumAPIReturnCode, enumDeviceBtnType } from '@shared/models';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import {
  type DeviceServices,
  resourceArchive,
  startDeviceServices,
  until,
} from '../../../../tests/support/device-services';
import { wait } from '../../helpers/time';

let services: DeviceServices;
beforeEach(async () => (services = await startDeviceServices()));
afterEach(() => services.end());

const listed = () => services.devices.getAllDevices().map(({ deviceName }) => deviceName);

it('lists a headset, passes on what it tells, and forgets it when it goes', async () => {
  const id = await services.attach('altus-75');
  services.commands.setBattery(Number(id), 40);
  services.commands.setLineBusy(Number(id), true);
  await until(() => services.pushed('button').length);
  expect(services.pushed('device-battery-update').at(-1)).toMatchObject([id, { levelInPercent: 40 }]);
  expect(services.pushed('button')).toEqual([[enumDeviceBtnType.LineBusy, true, id]]);

  services.commands.detach(Number(id));
  await until(() => services.pushed('device-dettached').length);
  expect(listed()).toEqual([]);
});

it('leaves no listener behind', async () => {
  const id = await services.attach('altus-75');
  const device = services.zorDevices.getDeviceType(id)!;
  const off = vi.spyOn(device, 'off');
  services.commands.detach(Number(id));
  await until(() => services.pushed('device-dettached').length);
  expect(off.mock.calls.length).toBeGreaterThan(8);
});

it.each([
  // what is odd about the device, what the user is told, listed
  ['nothing', {}, [], true],
  ['resources that nobody may read', { errorStatus: 'FileNotAccessible' }, ['access issue'], false],
  ['a network error', { errorStatus: 'NetworkError' }, ['access issue'], true],
  ['resources that the cloud has neither', { errorStatus: 'FileNotAvailable' }, ['access issue'], true],
  ['any error of a camera', { vendorID: 11155, errorStatus: 'FileNotAccessible' }, [], true],
  ['another maker', { vendorID: 1133 }, [], false],
  [
    'an update that never ended',
    { vendorID: 1133, errorStatus: 'FileNotAccessible', parts: { firmware: { isInUpdateMode: true } } },
    ['update mode'],
    true,
  ],
] as const)('meets %s', async (_oddity, changes, notices, isListed) => {
  services.commands.attach('altus-75', changes as never);
  await services.attach('classic-20');
  expect(listed().includes('Morva Altus 75')).toBe(isListed);
  expect(services.notices.map(([name]) => name)).toEqual(notices);
});

it('replaces a device that attaches again before it has left, but never one without a serial number', async () => {
  const first = await services.attach('altus-75', { ESN: 'S1' });
  const second = await services.attach('altus-75', { ESN: 'S1' });
  const ids = () => services.devices.getAllDevices().map(({ deviceId }) => deviceId);
  expect(ids()).toEqual([second]);
  expect(services.pushed('device-dettached')).toEqual([[first]]);

  const nameless = [
    await services.attach('altus-75', { ESN: '' }),
    await services.attach('altus-75', { ESN: '' }),
  ];
  expect(ids()).toEqual([second, ...nameless]);
});

it.each([
  // which connection goes first, what is listed then
  ['the newer', 1, [true, false]],
  ['the older', 0, [false, true]],
] as const)('keeps a headset with two connections when %s goes', async (_which, first, stay) => {
  const connections = [
    await services.attach('altus-75', { ESN: 'S1' }),
    await services.attach('altus-75', { ESN: 'S1' }),
  ];
  services.commands.detach(Number(connections[first]));
  await until(() => services.pushed('device-dettached').length > 1);
  const left = connections.filter((_id, index) => stay[index]);
  await until(() => services.devices.getAllDevices().length);
  expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual(left);
  services.commands.setBattery(Number(left[0]), 33);
  await until(() => services.devices.getDevice(left[0])?.batteryStatus?.levelInPercent === 33);

  services.commands.detach(Number(left[0]));
  await until(() => services.devices.getAllDevices().length === 0);
});

it('lists a headset once when its cable has a loose contact', async () => {
  const [, cable] = [
    await services.attach('altus-75', { ESN: 'S1' }),
    await services.attach('altus-75', { ESN: 'S1' }),
  ];
  services.commands.detach(Number(cable));
  const again = await services.attach('altus-75', { ESN: 'S1' });
  await wait(300); // the dongle would be there by then
  expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual([again]);
});

it('replaces a device whose number another one takes over', async () => {
  const id = await services.attach('altus-75', { ESN: '' });
  const device = services.zorDevices.getDeviceType(id)!;
  const successor = new Proxy(device, {
    get: (target, name: keyof typeof device) =>
      typeof target[name] === 'function' ? target[name].bind(target) : target[name],
  });
  await services.plugin.onAttach(successor);
  expect(services.pushed('device-dettached')).toEqual([[id]]);
  expect(services.pushed('device-attached')).toHaveLength(2);
  expect(services.zorDevices.getDeviceType(id)).toBe(successor);
});

it.each(['getFirmwareVersionAsync', 'getUserDefinedDeviceNameAsync', 'getBatteryStatusAsync'])(
  "doesn't keep a device that goes while %s is unanswered, nor let others wait for it",
  async (call) => {
    const silent = services.commands.attach('altus-75');
    services.commands.stallNext(silent, call);
    const other = await services.attach('altus-65');
    services.commands.detach(silent);
    await until(() => services.pushed('device-dettached').length);
    expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual([other]);
  },
);

it('lets a device that was there at the start tell its events once', async () => {
  await services.end();
  const starting = startDeviceServices();
  const id = services.commands.attach('altus-75');
  services = await starting;
  await until(() => services.pushed('device-attached').length);
  services.computerWakeUp$.next(true);
  services.commands.setBoomArm(id, true);
  await until(() => services.pushed('device log').length);
  expect(services.pushed('device log')).toEqual([[{ 'Raw data': '01 01 01' }]]);
});

it('tells each battery level in its order, also when the device leaves a question unanswered', async () => {
  const id = Number(await services.attach('altus-75'));
  const levels = () =>
    services.pushed('device-battery-update').map(([, status]) => (status as BatteryStatus).levelInPercent);
  await until(() => levels().length);
  services.commands.stallNext(id, 'isFeatureSupportedAsync');
  for (const level of [50, 49]) services.commands.setBattery(id, level);
  await until(() => levels().length > 2);
  expect(levels().slice(1)).toEqual([50, 49]);
});

it('takes the sign that a pairing by cable has failed for no battery of the dongle', async () => {
  const id = await services.attach('nexo-dect');
  services.commands.raise(Number(id), 'onBatteryStatusUpdate', 0, false, true);
  services.commands.setLineBusy(Number(id), true);
  await until(() => services.pushed('button').length);
  expect(services.notices).toEqual([]);
  expect(services.pushed('device-battery-update')).toEqual([]);
});

it('goes on when analytics fail', async () => {
  await services.end();
  const fail = () => Promise.reject(new Error('offline'));
  services = await startDeviceServices({
    analytics: {
      postDeviceDetectionEventsAsync: fail,
      postDeviceNetworkInterfacesAsync: fail,
      postDeviceBatteryEventsAsync: fail,
    },
  });
  const id = await services.attach('altus-75');
  services.commands.setBattery(Number(id), 9);
  await until(() => services.notices.length);
  expect(services.pushed('device-battery-update').at(-1)).toMatchObject([id, { levelInPercent: 9 }]);
});

describe('resources from the cloud', () => {
  const cloud = (version: () => Promise<unknown>, path = '/tmp/resources.zip') => ({
    downloadHiResDeviceImage: () => Promise.reject(new Error('none')),
    getDeviceNamedAssetImagePath: () => Promise.reject(new Error('none')),
    getRegulatoryCertificationUrl: () => Promise.reject(new Error('none')),
    fetchDeviceResourceVersion: version,
    downloadDeviceResourceZip: vi.fn(async () => ({ path, remove: async () => undefined })),
  });
  const start = async (assets: ReturnType<typeof cloud>) => {
    await services.end();
    services = await startDeviceServices({ assets });
  };

  it('are loaded into the device when they are newer, before the device is listed', async () => {
    const assets = cloud(async () => 'newer');
    await start(assets);
    await services.attach('altus-75');
    expect(assets.downloadDeviceResourceZip).toHaveBeenCalledOnce();
    expect(services.notices).toEqual([]);
  });

  it('are fetched once the program knows where they are, without a word to the user', async () => {
    const folder = await mkdtemp(join(tmpdir(), 'resources-'));
    const archive = join(folder, 'resources.zip');
    await writeFile(archive, await resourceArchive('2'));
    const assets = cloud(async () => '2', archive);
    assets.downloadDeviceResourceZip.mockRejectedValueOnce(new Error('No configuration URL available'));
    await start(assets);
    const { packageConfiguration } = services.around;
    packageConfiguration.morvaConfiguration.id = '';
    const id = await services.attach('altus-75', { errorStatus: 'FileNotAvailable' });
    packageConfiguration.morvaConfiguration.id = '1';
    packageConfiguration.configurationApplied$.next();
    await until(() => services.pushed('device-attached').length === 2);
    expect(services.pushed('device-dettached')).toEqual([[id]]);
    expect(services.notices).toEqual([]);
    await rm(folder, { recursive: true });
  });

  it.each([
    ['the cloud', () => new Promise(() => {}), ''],
    ['the device SDK', async () => 'another', 'getLocalManifestVersionAsync'],
  ])('are not waited for when %s is silent', async (_who, version, silentCall) => {
    const assets = cloud(version);
    await start(assets);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      services.commands.stallNext(services.commands.attach('altus-75'), silentCall);
      await vi.advanceTimersByTimeAsync(6_000);
      await vi.waitFor(() => expect(services.pushed('device-attached')).toHaveLength(1));
    } finally {
      vi.useRealTimers();
    }
    expect(assets.downloadDeviceResourceZip).not.toHaveBeenCalled();
  });

  it('are given up when the device SDK never ends reading them', async () => {
    await start(cloud(async () => 'another', 'resources.zip'));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      services.commands.stallNext(services.commands.attach('altus-75'), 'preloadAttachedDeviceInfoAsync');
      await vi.advanceTimersByTimeAsync(40_000);
      await vi.waitFor(() => expect(services.pushed('device-attached')).toHaveLength(1), 5_000);
    } finally {
      vi.useRealTimers();
    }
  });
});

it('says that a device keeps no log of events, without calling it an error', async () => {
  const id = services.commands.attach('altus-75');
  services.commands.failNext(id, 'enableDevLogAsync', enumAPIReturnCode.Not_Supported);
  await until(() =>
    services.log.some(({ values }) => values.includes('Device does not support Device Events Logging')),
  );
});
