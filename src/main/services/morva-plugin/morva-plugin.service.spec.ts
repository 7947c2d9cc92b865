/*
 * Attaches, unplugs and restarts simulated devices and checks what the services then list, push
 * and notify. Each test works on the set of services in `services`, which is started before it and
 * ended after it. Commands address a connection by its number, while the services use ids as text,
 * hence the conversions between the two. Effects arrive later than the commands that cause them,
 * so a test first waits for a visible sign and then compares. Where nothing is supposed to happen,
 * a later event or another device serves as that sign.
 */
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
// Ends whichever set the variable holds by then. A test that needs a set of its own therefore ends
// the first one itself and assigns the new one, or the wrong set would be ended here.
afterEach(() => services.end());

const listed = () => services.devices.getAllDevices().map(({ deviceName }) => deviceName);

it('lists a headset, passes on what it tells, and forgets it when it goes', async () => {
  const id = await services.attach('altus-75');
  services.commands.setBattery(Number(id), 40);
  services.commands.setLineBusy(Number(id), true);
  await until(() => services.pushed('button').length);
  // The level a device starts with is pushed as well, so the last push is the one that has to
  // carry the 40.
  expect(services.pushed('device-battery-update').at(-1)).toMatchObject([id, { levelInPercent: 40 }]);
  // Compares the whole list, so a second listener for the same event would show up as a second
  // entry.
  expect(services.pushed('button')).toEqual([
    [enumDeviceBtnType.LineBusy, true, expect.objectContaining({ deviceId: id })],
  ]);

  services.commands.detach(Number(id));
  await until(() => services.pushed('device-dettached').length);
  expect(listed()).toEqual([]);
});

it('leaves no listener behind', async () => {
  const id = await services.attach('altus-75');
  const device = services.zorDevices.getDeviceType(id)!;
  // The subscription looks up `off` on the device only when it ends, so a spy that is set after
  // the listening began still counts the calls.
  const off = vi.spyOn(device, 'off');
  services.commands.detach(Number(id));
  await until(() => services.pushed('device-dettached').length);
  // `listen` calls `off` once for each name it listened to. `deviceListeners` has seven names, so
  // releasing that set once isn't enough to get above eight.
  expect(off.mock.calls.length).toBeGreaterThan(8);
});

// Notice and listing are independent: the first three errors give the same notice, but only
// unreadable resources keep the headset out. The last row combines a maker and an error that each
// prevent listing in a row of their own, and the unfinished update outweighs both.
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
  // Two of the rows expect that the device isn't listed, so its listing can't be awaited. The
  // ordinary device attached after it is awaited instead, which gives the odd one time to be
  // judged.
  services.commands.attach('altus-75', changes as never);
  await services.attach('classic-20');
  expect(listed().includes('Morva Altus 75')).toBe(isListed);
  expect(services.notices.map(([name]) => name)).toEqual(notices);
});

// The same `ESN` makes two attachments one device. The first connection gives the id that stays in
// the list, and `speaker` tells the number of the connection that answers for it. If 1 is joined
// by cable 2, the id remains "1" while `speaker` changes to "2".
describe('a headset with two connections', () => {
  const ids = () => services.devices.getAllDevices().map(({ deviceId }) => deviceId);
  /** By which of them the device is asked. */
  const speaker = (id: string) => String(services.zorDevices.getDeviceType(id)?.deviceID);

  it('is one device with one id, which nobody loses while its cable comes and goes', async () => {
    const id = await services.attach('altus-75', { ESN: 'S1' });
    const heard: string[] = [];
    // Subscribed after the first listing, so the two entries expected below belong to the two
    // changes of connection: cable in and cable out. Inside the program a change is an attachment
    // again, but the pushes below must stay at one.
    services.devices.deviceAttachEvent.subscribe(({ deviceId }) => heard.push(`+${deviceId}`));
    services.devices.deviceDetachEvent.subscribe((deviceId) => heard.push(`-${deviceId}`));
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    await until(() => speaker(id) === cable);
    services.commands.setBattery(Number(id), 40); // the headset tells this once
    services.commands.detach(Number(cable));
    await until(() => speaker(id) === id);
    expect([ids(), heard]).toEqual([[id], [`+${id}`, `+${id}`]]);
    expect([services.pushed('device-attached').length, services.pushed('device-dettached')]).toEqual([1, []]);
    // 33 differs from the 40 told while the cable was in, so it has to come from the first
    // connection after that took over again.
    services.commands.setBattery(Number(id), 33);
    await until(() => services.devices.getDevice(id)?.batteryStatus?.levelInPercent === 33);

    services.commands.detach(Number(id));
    await until(() => services.pushed('device-dettached').length);
    expect([ids(), heard.at(-1)]).toEqual([[], `-${id}`]);
  });

  it('stays as it is when the connection goes that stands by', async () => {
    const id = await services.attach('altus-75', { ESN: 'S1' });
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    await until(() => speaker(id) === cable);
    services.commands.detach(Number(id));
    // No push marks the loss of a connection that stands by. The test waits until the simulation
    // itself no longer lists the number, and then checks that nothing else has changed.
    await until(() => !services.commands.list().some(({ deviceID }) => deviceID === Number(id)));
    expect([ids(), speaker(id), services.pushed('device-dettached')]).toEqual([[id], cable, []]);
  });

  it('keeps its id when the number of its first connection is given to another device', async () => {
    const id = await services.attach('altus-75', { ESN: 'S1' });
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    services.commands.detach(Number(id));
    await until(() => !services.commands.list().some(({ deviceID }) => deviceID === Number(id)));
    // Sets the counter back so that the next device gets the number just given up: if that was 5,
    // the counter becomes 4 and the next attachment is 5. The expectation after it makes sure that
    // this worked.
    services.simulated('altus-65').desk['lastId' as never] = (Number(id) - 1) as never;
    expect(services.commands.attach('altus-65')).toBe(Number(id));
    await until(() => ids().length === 2);
    // The number now belongs to the other device while the headset still has it as its id. Two
    // different ids in the list show that the newcomer didn't take over that entry.
    expect([speaker(id), new Set(ids()).size]).toEqual([cable, 2]);
  });

  it('is behind its base and can be updated by its cable, whichever comes last', async () => {
    const base = await services.attach('nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } });
    await until(() => ids().length === 2);
    // The base is listed before the headset behind it, so the second id is that of the headset.
    const [, id] = ids();
    const cable = services.commands.plugCable(Number(id));
    await until(() => speaker(id) === String(cable));
    services.commands.detach(Number(base));
    await until(() => ids().length === 1);
    // The cable keeps the headset in the list without its base. The parent has to be cleared along
    // with the base, or it would name a device that is gone.
    expect(services.devices.getDevice(id)?.parentDeviceId).toBeUndefined();
    const baseAgain = await services.attach('nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } });
    await until(() => services.devices.getDevice(id)?.parentDeviceId === baseAgain);
    expect(services.devices.getDevice(baseAgain)?.pairedWithName).toBe('Morva Corda 75');
    // The headset comes first because it stayed in the list all the while, and the base that
    // returned was added behind it.
    expect(ids()).toEqual([id, baseAgain]);
    services.commands.detach(cable);
    // The headset got a new connection when the base returned, and the test doesn't know its
    // number. Any number other than that of the cable will do.
    await until(() => speaker(id) !== String(cable));
    expect(services.devices.getDevice(baseAgain)?.pairedWithName).toBe('Morva Corda 75');
  });

  it('is listed by its cable after it was paired by that, and can be paired with another dongle', async () => {
    const dongle = await services.attach('nexo-dect');
    const features = ['DECTOTAFWUSupported'] as const;
    const id = await services.attach('corda-75', { features: [...features] });
    await services.devices.pairViaCable(dongle, id);
    await until(() => services.devices.getDevice(id)?.parentDeviceId === dongle);
    // Pairing gives the headset a parent, but the cable is still in and goes on answering. That is
    // why it has a dongle and the connection type USB at the same time.
    expect([ids(), services.devices.getDevice(id)?.connectionType]).toEqual([[dongle, id], 'USB']);
  });

  it('has its name though one of them refused to tell it', async () => {
    const id = services.commands.attach('altus-75', { ESN: 'S1' });
    // `commands.attach` returns the number at once, so the refusal is in place before the device
    // is asked for its name. After `services.attach` the device would be listed already, and the
    // question would be over.
    services.commands.failNext(id, 'getUserDefinedDeviceNameAsync');
    await until(() => ids().length === 1);
    const cable = await services.attach('altus-75', { ESN: 'S1' });
    await until(() => speaker(String(id)) === cable);
    expect(services.devices.getDevice(String(id))?.customName).toBe('Morva Altus 75');
  });

  it('keeps its password and its picture, both of which came while its cable was in', async () => {
    const id = await services.attach('altus-65', { ESN: 'S1' });
    const cable = await services.attach('altus-65', { ESN: 'S1' });
    await until(() => speaker(id) === cable);
    const { assets, packageConfiguration } = services.around;
    assets.downloadHiResDeviceImage = async () => '/pictures/altus.png';
    // The download is replaced first, because this announcement makes the services ask for the
    // picture again. Picture and password then arrive while the cable answers, and have to outlive
    // the change back to the first connection.
    packageConfiguration.configurationApplied$.next();
    await services.devices.protectSettings(id, '1234');
    services.commands.detach(Number(cable));
    await until(() => speaker(id) === id);
    expect(services.devices.getDevice(id)).toMatchObject({
      isSettingProtectionEnabled: true,
      deviceImageUrl: '/pictures/altus.png',
    });
  });

  it.each(['stays', 'goes'])('is announced once if its cable comes and %s while it starts', async (end) => {
    const announced: string[] = [];
    services.devices.deviceAttachEvent.subscribe(({ deviceId }) => announced.push(deviceId));
    // The headset behind the dongle gets the number after it. Its battery question is delayed to
    // leave 200 ms in which it is already pushed but still starting.
    const id = services.commands.attach('nexo-400') + 1;
    services.commands.delayNext(id, 'isBatterySupportedAsync', 200);
    await vi.waitFor(() => expect(services.pushed('device-attached')).toHaveLength(2));
    const cable = services.commands.plugCable(id);
    if (end === 'goes') {
      // The cable goes only after it has taken over, or the case would merely test a cable that
      // nobody had noticed.
      await vi.waitFor(() => expect(speaker(String(id))).toBe(String(cable)));
      services.commands.detach(cable);
    }
    await until(() => new Set(announced).size === 2); // and until all questions are answered
    // An id may be announced again when the connection changes, so repeats are folded before the
    // comparison. The pushes are counted as they are and must stay at one for the dongle and one
    // for the headset.
    expect([...new Set(announced)].sort()).toEqual(ids().sort());
    expect(services.pushed('device-attached')).toHaveLength(2);
  });

  it.each(['first', 'last'])('comes back from a restart as the same, its dongle %s', async (place) => {
    const dongle = await services.attach('nexo-400');
    await until(() => ids().length === 2);
    const [, id] = ids();
    const cable = services.commands.plugCable(Number(id));
    await until(() => speaker(id) === String(cable));
    // The numbers after the restart aren't known yet, so the delay is set from within the
    // attachment. In the case "last" the first device to return has to wait 50 ms for its name,
    // which lets the others be listed before it.
    services.simulated('nexo-400').desk.events.once('attach', ({ deviceID }) => {
      if (place === 'last') services.commands.delayNext(deviceID, 'getUserDefinedDeviceNameAsync', 50);
    });
    await services.devices.restoreDefaultSettings(id);
    expect(await services.devices.isBackFromRestart(id)).toBe(true);
    // Three connections have to be back: the dongle, the headset behind it and the cable.
    // Comparing earlier could miss a device that is listed a second time.
    await until(() => services.commands.list().length === 3);
    expect([ids().sort(), services.pushed('device-dettached')]).toEqual([[dongle, id].sort(), []]);
  });

  it('stays in the windows when its cable comes right before its restart', async () => {
    await services.attach('nexo-400');
    await until(() => ids().length === 2);
    const [, id] = ids();
    // Taken before the spy replaces it. The replacement plugs in the cable, waits until that
    // answers, and only then passes the restart on, so the connection changes between the request
    // and the restart.
    const restore = services.zorDevices.restoreDefaultSettings;
    vi.spyOn(services.zorDevices, 'restoreDefaultSettings').mockImplementation(async (deviceId) => {
      const cable = services.commands.plugCable(Number(id));
      await until(() => speaker(id) === String(cable));
      return restore(deviceId);
    });
    await services.devices.restoreDefaultSettings(id);
    expect(await services.devices.isBackFromRestart(id)).toBe(true);
    expect(services.pushed('device-dettached')).toEqual([]);
  });

  it('is still behind its dongle when that has restarted', async () => {
    const dongle = await services.attach('nexo-400');
    await until(() => ids().length === 2);
    // Restarts the dongle in the simulation and gives the answer that announces a restart, on
    // which the services wait for its return.
    vi.spyOn(services.zorDevices, 'restoreDefaultSettings').mockImplementation(async () => {
      const device = services.simulated('nexo-400');
      device.desk.restart(device);
      return enumAPIReturnCode.Device_Rebooted;
    });
    await services.devices.restoreDefaultSettings(dongle);
    expect(await services.devices.isBackFromRestart(dongle)).toBe(true);
    await until(() => ids().length === 2);
    // The dongle answers under a new number but keeps its id. The parent of the headset has to be
    // that id, since the new number isn't one that the list knows.
    expect(speaker(dongle)).not.toBe(dongle);
    expect(services.devices.getAllDevices().map(({ parentDeviceId }) => parentDeviceId)).toContain(dongle);
  });
});

it('lists devices without a serial number each by itself', async () => {
  // The awaits within the array run one after the other, so the numbers stand in the order of
  // attachment, which the list has to match.
  const nameless = [
    await services.attach('altus-75', { ESN: '' }),
    await services.attach('altus-75', { ESN: '' }),
  ];
  expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual(nameless);
});

it('lists a headset once when its cable has a loose contact', async () => {
  const id = await services.attach('altus-75', { ESN: 'S1' });
  const cable = await services.attach('altus-75', { ESN: 'S1' });
  // Nothing waits between the loss of the cable and its return, so the return can meet the
  // departure while that is still being handled.
  services.commands.detach(Number(cable));
  await services.attach('altus-75', { ESN: 'S1' });
  expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual([id]);
});

it('replaces a device whose number another one takes over', async () => {
  const id = await services.attach('altus-75', { ESN: '' });
  const device = services.zorDevices.getDeviceType(id)!;
  // Another object with the same number and the same answers. Methods are bound to the real
  // device, because with the proxy as `this` they could fail on private fields.
  const successor = new Proxy(device, {
    get: (target, name: keyof typeof device) =>
      typeof target[name] === 'function' ? target[name].bind(target) : target[name],
  });
  await services.plugin.onAttach(successor);
  // One detachment for the old object and a second attachment for the new one. That both have the
  // same id mustn't make the service take the successor for a device it already has, so the last
  // line compares the objects themselves.
  expect(services.pushed('device-dettached')).toEqual([[id]]);
  expect(services.pushed('device-attached')).toHaveLength(2);
  expect(services.zorDevices.getDeviceType(id)).toBe(successor);
});

it.each(['getFirmwareVersionAsync', 'getUserDefinedDeviceNameAsync', 'getBatteryStatusAsync'])(
  "doesn't keep a device that goes while %s is unanswered, nor let others wait for it",
  async (call) => {
    const silent = services.commands.attach('altus-75');
    services.commands.stallNext(silent, call);
    // Listed while the question to the first device is still open, which shows that devices are
    // taken in independently of each other.
    const other = await services.attach('altus-65');
    services.commands.detach(silent);
    await until(() => services.pushed('device-dettached').length);
    expect(services.devices.getAllDevices().map(({ deviceId }) => deviceId)).toEqual([other]);
  },
);

describe('a device that is away for its restart', () => {
  let id: string;
  // Runs after the outer hook, so `services` is there. The restart is only claimed by the mocked
  // answer, and each test decides itself when the device returns. Timers are faked after the
  // listing, which thus still runs in real time.
  beforeEach(async () => {
    const { commands, devices, zorDevices } = services;
    id = await services.attach('altus-75');
    vi.spyOn(zorDevices, 'restoreDefaultSettings').mockResolvedValue(enumAPIReturnCode.Device_Rebooted);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    await devices.restoreDefaultSettings(id);
    commands.detach(Number(id));
  });
  // Runs before the outer hook, so the services are ended with real timers again.
  afterEach(() => vi.useRealTimers());

  it('leaves the windows when it is unplugged before it is listed again', async () => {
    const { commands, devices } = services;
    const again = commands.attach('altus-75');
    commands.stallNext(again, 'getFirmwareVersionAsync');
    await vi.advanceTimersByTimeAsync(1000);
    commands.detach(again);
    // The returning connection went before it told its firmware and so was never listed. The wait
    // for the old id then runs out, and the windows lose that id, with a single push.
    await vi.advanceTimersByTimeAsync(60_000);
    expect([devices.getShownDevices(), services.pushed('device-dettached')]).toEqual([[], [[id]]]);
  });

  it('is waited for while it is back, but slow to tell of itself', async () => {
    const { commands, devices } = services;
    const isBack = devices.isBackFromRestart(id);
    await vi.advanceTimersByTimeAsync(50_000);
    commands.stallNext(commands.attach('altus-75'), 'getUserDefinedDeviceNameAsync');
    await vi.advanceTimersByTimeAsync(20_000);
    // 70 seconds have passed since the device went, longer than the 61 after which the test above
    // finds it gone. The difference is that it is attached again here, if only half answered.
    // After 90 seconds it has to count as back, even without its name.
    expect(services.pushed('device-dettached')).toEqual([]);
    await vi.advanceTimersByTimeAsync(20_000);
    await expect(isBack).resolves.toBe(true);
  });
});

it('lets a device that was there at the start tell its events once', async () => {
  await services.end();
  // Not awaited, so that the device is attached while the services are still starting. The
  // commands of the ended set reach the new one, as both work on the same simulation.
  const starting = startDeviceServices();
  const id = services.commands.attach('altus-75');
  services = await starting;
  await until(() => services.pushed('device-attached').length);
  // Waking up makes the services look at devices that they already know. A second round of
  // listening would put the boom arm into the log twice.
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
  // The question for level 50 stays open until `inTime` gives up after 3 seconds. That for 49 is
  // answered long before, but its push is chained behind the one for 50. The level from the start
  // is cut off by the slice.
  services.commands.stallNext(id, 'isFeatureSupportedAsync');
  for (const level of [50, 49]) services.commands.setBattery(id, level);
  await until(() => levels().length > 2);
  expect(levels().slice(1)).toEqual([50, 49]);
});

it('takes the sign that a pairing by cable has failed for no battery of the dongle', async () => {
  const id = await services.attach('nexo-dect');
  // Level 0, not charging, low: taken at its word, this would warn of an empty battery. A push
  // that doesn't come can't be awaited, so the button raised after it marks the moment to look.
  services.commands.raise(Number(id), 'onBatteryStatusUpdate', 0, false, true);
  services.commands.setLineBusy(Number(id), true);
  await until(() => services.pushed('button').length);
  expect(services.notices).toEqual([]);
  expect(services.pushed('device-battery-update')).toEqual([]);
});

it('goes on when analytics fail', async () => {
  await services.end();
  // Makes a new rejection for each call. A single rejected promise shared by the three would count
  // as unhandled before anyone had asked for it.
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
  // What a test doesn't need is rejected, and `version` decides how the cloud answers or whether
  // it does. Removing the download does nothing, so an archive made by a test is left for that
  // test to delete.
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
    // Looked at right after the listing and without further waiting, so the download must have
    // been asked for before the device was listed.
    expect(assets.downloadDeviceResourceZip).toHaveBeenCalledOnce();
    expect(services.notices).toEqual([]);
  });

  it('are fetched once the program knows where they are and nobody uses the device, without a word', async () => {
    const folder = await mkdtemp(join(tmpdir(), 'resources-'));
    const archive = join(folder, 'resources.zip');
    await writeFile(archive, await resourceArchive('2'));
    const assets = cloud(async () => '2', archive);
    // Only the first download fails, later ones deliver the archive. The resources thus have to
    // come from another attempt, after the configuration has been announced.
    assets.downloadDeviceResourceZip.mockRejectedValueOnce(new Error('No configuration URL available'));
    await start(assets);
    const { packageConfiguration } = services.around;
    packageConfiguration.morvaConfiguration.id = '';
    const id = await services.attach('altus-75', { errorStatus: 'FileNotAvailable' });
    packageConfiguration.morvaConfiguration.id = '1';
    // Marks the device as in use before the configuration is announced. Fetching takes the device
    // out of the list for a moment, which has to wait for `release`.
    const release = services.activity.take(services.devices.getDevice(id)!);
    packageConfiguration.configurationApplied$.next();
    services.commands.setBattery(Number(id), 40);
    // The first push is the level from the start, so a second one shows that the services went on
    // working while the device stayed in the list.
    await until(() => services.pushed('device-battery-update').length > 1);
    expect(services.pushed('device-dettached')).toEqual([]);
    release();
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
    // The real timers return even if an expectation fails, or the hook that ends the services
    // would wait on a clock that stands still.
    try {
      services.commands.stallNext(services.commands.attach('altus-75'), silentCall);
      await vi.advanceTimersByTimeAsync(6_000);
      await vi.waitFor(() => expect(services.pushed('device-attached')).toHaveLength(1));
    } finally {
      vi.useRealTimers();
    }
    // Without both versions there is nothing to compare, so no download may begin.
    expect(assets.downloadDeviceResourceZip).not.toHaveBeenCalled();
  });

  it('are given up when the device SDK never ends reading them', async () => {
    await start(cloud(async () => 'another', 'resources.zip'));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      // Here the versions differ and the archive is fetched, but the step of the SDK that reads it
      // never ends. Within 40 seconds the device has to be listed all the same.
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
  // Sets the return code of the refusal. This one means that the device can't do it, and has to
  // lead to the message awaited below.
  services.commands.failNext(id, 'enableDevLogAsync', enumAPIReturnCode.Not_Supported);
  await until(() =>
    services.log.some(({ values }) => values.includes('Device does not support Device Events Logging')),
  );
});
