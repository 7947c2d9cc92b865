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

describe('a headset with two connections', () => {
  const ids = () => services.devices.getAllDevices().map(({ deviceId }) => deviceId);
  const exchanges = () =>
    services
      .pushed('device-attached')
      .map(([device]) => device as { deviceId: string; formerId?: string })
      .map(({ deviceId, formerId }) => [deviceId, formerId]);

  it('is one device, which nobody loses while its cable comes and goes', async () => {
    const wireless = await services.attach('altus-75', { ESN: 'S1' });
    const heard: string[] = [];
    services.devices.deviceAttachEvent.subscribe(({ deviceId }) => heard.push(`+${deviceId}`));
    services.devices.deviceDetachEvent.subscribe((deviceId) => heard.push(`-${deviceId}`));
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    expect(ids()).toEqual([cable]);
    services.commands.setBattery(Number(wireless), 40); // the headset tells this once
    services.commands.detach(Number(cable));
    await until(() => exchanges().length === 3);
    expect(ids()).toEqual([wireless]);
    expect(exchanges()).toEqual([
      [wireless, undefined],
      [cable, wireless],
      [wireless, cable],
    ]);
    expect(heard).toEqual([`+${cable}`, `-${wireless}`, `+${wireless}`, `-${cable}`]);
    expect(services.pushed('device-dettached')).toEqual([]);
    services.commands.setBattery(Number(wireless), 33);
    await until(() => services.devices.getDevice(wireless)?.batteryStatus?.levelInPercent === 33);
  });

  it('stays as it is when the connection goes that stands by', async () => {
    const wireless = await services.attach('altus-75', { ESN: 'S1' });
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    services.commands.detach(Number(wireless));
    await until(() => !services.zorDevices.getDeviceType(wireless));
    expect([ids(), exchanges().length, services.pushed('device-dettached')]).toEqual([[cable], 2, []]);
  });

  it('is behind its base and can be updated by its cable, whichever comes last', async () => {
    const base = await services.attach('nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } });
    await until(() => ids().length === 2);
    const [, wireless] = ids();
    const cable = String(services.commands.plugCable(Number(wireless)));
    await until(() => ids().includes(cable));
    services.commands.detach(Number(base));
    await until(() => ids().length === 1);
    expect(services.devices.getDevice(cable)?.parentDeviceId).toBeUndefined();
    const baseAgain = await services.attach('nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } });
    await until(() => services.devices.getDevice(cable)?.parentDeviceId === baseAgain);
    expect(services.devices.getDevice(baseAgain)?.pairedWithName).toBe('Morva Corda 75');
    expect(ids()).toEqual([cable, baseAgain]);
    services.commands.detach(Number(cable));
    await until(() => !ids().includes(cable));
    expect(services.devices.getDevice(baseAgain)?.pairedWithName).toBe('Morva Corda 75');
  });

  it('has its name though one of them refused to tell it', async () => {
    const wireless = services.commands.attach('altus-75', { ESN: 'S1' });
    services.commands.failNext(wireless, 'getUserDefinedDeviceNameAsync');
    await until(() => ids().length === 1);
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    expect(services.devices.getDevice(cable)?.customName).toBe('Morva Altus 75');
  });

  it('keeps its password and its picture, both of which came while its cable was in', async () => {
    const [wireless, cable] = [
      await services.attach('altus-65', { ESN: 'S1' }),
      await services.attach('altus-65', { ESN: 'S1' }),
    ];
    const { assets, packageConfiguration } = services.around;
    assets.downloadHiResDeviceImage = async () => '/pictures/altus.png';
    packageConfiguration.configurationApplied$.next();
    await services.devices.protectSettings(cable, '1234');
    services.commands.detach(Number(cable));
    await until(() => ids().includes(wireless));
    expect(services.pushed('device-attached').at(-1)).toMatchObject([
      { deviceId: wireless, isSettingProtectionEnabled: true, deviceImageUrl: '/pictures/altus.png' },
    ]);
  });

  it.each(['stays', 'goes'])('is announced once if its cable comes and %s while it starts', async (end) => {
    let announced: string[] = [];
    services.devices.deviceAttachEvent.subscribe(({ deviceId }) => announced.push(deviceId));
    services.devices.deviceDetachEvent.subscribe((id) => (announced = announced.filter((one) => one !== id)));
    const wireless = services.commands.attach('nexo-400') + 1;
    services.commands.delayNext(wireless, 'isBatterySupportedAsync', 200);
    await vi.waitFor(() => expect(services.pushed('device-attached')).toHaveLength(2));
    const cable = services.commands.plugCable(wireless);
    if (end === 'goes') {
      await vi.waitFor(() => expect(ids()).toContain(String(cable)));
      services.commands.detach(cable);
    }
    await until(() => announced.length === 2); // and until all questions are answered
    expect(announced.sort()).toEqual(ids().sort());
  });

  it('tells a window that has opened while it starts whose place its cable takes', async () => {
    const wireless = services.commands.attach('nexo-400') + 1;
    services.commands.delayNext(wireless, 'isFactoryResetSupportedAsync', 500);
    await vi.waitFor(() => expect(ids()).toContain(String(wireless)));
    const known = services.devices.getShownDevices().map(({ deviceId }) => deviceId);
    const cable = String(services.commands.plugCable(wireless));
    await until(() => exchanges().some(([id]) => id === cable));
    expect(known).toContain(exchanges().find(([id]) => id === cable)?.[1]);
  });

  it.each(['first', 'last'])('comes back from a restart once, its dongle %s', async (place) => {
    await services.attach('nexo-400');
    await until(() => ids().length === 2);
    const cable = String(services.commands.plugCable(Number(ids()[1])));
    await until(() => ids().includes(cable));
    services.simulated('nexo-400').desk.events.once('attach', ({ deviceID }) => {
      if (place === 'last') services.commands.delayNext(deviceID, 'getUserDefinedDeviceNameAsync', 50);
    });
    await services.devices.restoreDefaultSettings(cable);
    expect(await services.devices.isBackFromRestart(cable)).toBe(true);
    await until(() => services.commands.list().length === 3);
    const [, { deviceId }] = services.devices.getAllDevices();
    expect(services.pushed('device-dettached')).toEqual([]);
    expect(exchanges().filter(([, formerId]) => formerId === cable)).toHaveLength(1);
    expect(Number(deviceId)).toBeGreaterThan(Number(cable));
  });
});

it('lists devices without a serial number each by itself', async () => {
  const nameless = [
    await services.attach('altus-75', { ESN: '' }),
    await services.attach('altus-75', { ESN: '' }),
  ];
  expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual(nameless);
});

it('lists a headset once when its cable has a loose contact', async () => {
  const [, cable] = [
    await services.attach('altus-75', { ESN: 'S1' }),
    await services.attach('altus-75', { ESN: 'S1' }),
  ];
  services.commands.detach(Number(cable));
  const again = await services.attach('altus-75', { ESN: 'S1' });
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

it('waits for a device that is back from its restart, but slow to tell of itself', async () => {
  const { commands, devices, zorDevices } = services;
  const id = await services.attach('altus-75');
  vi.spyOn(zorDevices, 'restoreDefaultSettings').mockResolvedValue(enumAPIReturnCode.Device_Rebooted);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    await devices.restoreDefaultSettings(id);
    commands.detach(Number(id));
    const isBack = devices.isBackFromRestart(id);
    await vi.advanceTimersByTimeAsync(50_000);
    commands.stallNext(commands.attach('altus-75'), 'getUserDefinedDeviceNameAsync');
    await vi.advanceTimersByTimeAsync(20_000);
    expect(services.pushed('device-dettached')).toEqual([]);
    await vi.advanceTimersByTimeAsync(20_000);
    await expect(isBack).resolves.toBe(true);
  } finally {
    vi.useRealTimers();
  }
});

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
