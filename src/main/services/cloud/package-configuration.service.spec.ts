/*
 * Checks how the package service takes what a test cloud prescribes, brings it into force, and
 * goes on when no package comes. `beforeEach` makes a new cloud, folder, storage, log and clock,
 * and `installation` builds a service over them with a real `HttpService`. A test usually
 * configures or troubles the cloud, lets the service download, and then looks at settings,
 * storage, log or what the cloud has heard. Services built within one test share storage and
 * settings, so a second one stands for the next start of the program. Pauses between attempts pass
 * only when a test moves the clock.
 */
import { enumWLANProtocol, type MorvaAppSetting, OS, timing } from '@shared/models';
import { net } from 'electron';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, type MockInstance, vi } from 'vitest';
import { appSettingsOver } from '../../../../tests/support/app-settings';
import { TestClock } from '../../../../tests/support/clock';
import { openCloud, type TestCloud } from '../../../../tests/support/cloud';
import { type AppSettingsService } from '../settings/app-settings.service';
import { HttpService } from './http.service';
import { StorageService } from '../settings/storage.service';
import { PackageConfigurationService } from './package-configuration.service';

let cloud: TestCloud;
let folder: string;
let log: unknown[][];
let clock: TestClock;
let storage: StorageService;
let settings: AppSettingsService;
/**
 * The spy lets the calls through, so requests do go out; it is there for the promises that
 * `allAnswered` waits for.
 */
let asked: MockInstance<HttpService['getOndrix']>;
let power: { computerWakeUp$: BehaviorSubject<boolean> };

beforeEach(async () => {
  cloud = await openCloud();
  folder = mkdtempSync(join(tmpdir(), 'package-'));
  log = [];
  clock = new TestClock();
  // A `BehaviorSubject` hands its present value to whoever subscribes. `rest` skips that one, so
  // this `false` wakes nobody; only a later `next` does.
  power = { computerWakeUp$: new BehaviorSubject(false) };
  storage = new StorageService(logging(), folder);
  settings = appSettingsOver(storage);
  asked = vi.spyOn(HttpService.prototype, 'getOndrix');
});
afterEach(async () => {
  await cloud.close();
  rmSync(folder, { recursive: true });
});

/**
 * All levels land in one list, as the bare arguments: source, operation, message, details. The
 * storage writes there as well as the service, so a search through `log` covers both.
 */
function logging() {
  const write = (...values: unknown[]) => void log.push(values);
  return { info: write, warn: write, error: write, clearOldLogs: async () => true };
}

/**
 * The default address is read at each call, when `beforeEach` has already opened the cloud. With
 * `managedByOndrix: false` the service turns to `environment.defaultOndrixUrl` instead of
 * `address`, so such an installation suits only what needs no download.
 */
function installation({
  system = OS.Windows,
  address = cloud.address,
  managedByOndrix = true,
} = {}): PackageConfigurationService {
  const deployment = {
    initialize: () => undefined,
    managedByOndrix,
    ondrixUrl: address,
    packageToken: 'PACKAGE-1',
    operatingSystem: system,
  };
  const http = new HttpService();
  // Notes the name that is stored at the moment of the call. An entry with the new name therefore
  // proves that `apply` stored the package before it had the title updated.
  const windows = { updateTitle: () => void log.push(['title', storage.getItem('OndrixPackageName')]) };
  return new PackageConfigurationService(
    deployment,
    settings,
    http,
    logging(),
    storage,
    windows,
    power,
    clock,
  );
}

/** Whatever has been asked until now has had its answer, and what follows from that is done. */
async function allAnswered(): Promise<void> {
  const { results } = asked.mock;
  // An answer can lead to another question, so one round of waiting isn't enough. With three calls
  // it waits for three and gives the service a turn; if there are four by then it goes round
  // again, otherwise it ends. Starting at -1 gives even an empty list one turn.
  for (let answered = -1; answered < results.length; await nextTurn()) {
    answered = results.length;
    await Promise.allSettled(results.map(({ value }) => value));
  }
}

const prescribe = (...prescribed: [key: string, value: string][]) =>
  cloud.configure({ managedAppSettings: prescribed.map(([key, value]) => ({ key, value })) });

// `apply` hands the settings to `setManagedAppSettings` before it stores them, so they hold
// although nothing can be written. A storage that threw here would make the download count as
// failed, and `false` would not be announced.
it('puts a package in force that a full disk has no room for', async () => {
  prescribe(['PallexShowTray', '0']);
  const service = installation();
  const troubles: boolean[] = [];
  service.isConfigServerError.subscribe((isInTrouble) => troubles.push(isInTrouble));
  // A plain file in the folder's place makes every write below that path fail, whatever rights the
  // user of the tests has.
  rmSync(folder, { recursive: true });
  writeFileSync(folder, 'a file where the folder was');
  await service.updateMorvaConfiguration();
  expect(settings.getSetting('PallexShowTray')).toMatchObject({ value: false, locked: true });
  expect(troubles).toEqual([false]);
});

it('locks what is prescribed and gives it back when that ends', async () => {
  prescribe(
    ['PallexShowTray', '0'],
    ['FirmwareScheduleAllowedTime', '20-06'],
    ['SoftphonePreferred_windows', 'TeamTalk'],
    ['SoftphonePreferred_mac', 'Other'],
    ['FirmwareUrl', '{cloud}/v3'],
    ['SendUserNameToAnalytics', '1'],
    ['roomBoundaryTemplates', '[]'],
  );
  storage.setItem('roomBoundaryTemplates', ['the user’s']);
  const service = installation();
  await service.updateMorvaConfiguration();

  const valueOf = (key: string) => settings.getSetting(key);
  expect(valueOf('PallexShowTray')).toEqual({ key: 'PallexShowTray', value: false, locked: true });
  expect(valueOf('FirmwareScheduleAllowedTime')).toMatchObject({ value: '20-06', locked: true });
  // The installation runs Windows, so the entry with `_windows` counts, under the key without the
  // ending and in lower case. The one for the other system isn't even stored.
  expect(valueOf('SoftphonePreferred')).toMatchObject({ value: 'teamtalk', locked: true });
  expect(storage.contains('SoftphonePreferred_mac')).toBe(false);
  // The user's own templates share their key with a prescribed entry. Storing that entry would
  // overwrite them.
  expect(storage.getItem('roomBoundaryTemplates')).toEqual(['the user’s']);
  expect(log).toContainEqual(['title', 'Ostrel Office']);
  expect(service.morvaConfiguration).toMatchObject({
    firmwareEndpoint: `${cloud.address}/v3`,
    manifestEndpoint: '',
    sendUserAndPCToAnalytics: true,
  });

  // The empty package has to come with another `lastModified`, since `download` doesn't apply one
  // whose `lastModified` is already in force.
  prescribe();
  await service.updateMorvaConfiguration();
  expect(valueOf('PallexShowTray')).toMatchObject({ value: true, locked: false });
  expect(valueOf('FirmwareScheduleAllowedTime')).toMatchObject({ value: '00-23', locked: false });
  expect(service.morvaConfiguration.firmwareEndpoint).toBe('');
});

it('gives back what an organisation has locked when the computer has left it, also without a network', async () => {
  prescribe(['PallexShowTray', '0']);
  await installation().updateMorvaConfiguration();
  // Empties what the settings hold in memory, as a new start would. What is locked from here on
  // comes from the storage.
  settings.setManagedAppSettings([]); // the program starts anew
  // Still managed, so this returns at once and the lock stays. The next installation is not
  // managed but finds a package name in the storage, and that pair is what releases the locks.
  installation().forgetFormerOrganisation();
  expect(settings.getSetting('PallexShowTray')).toMatchObject({ value: false, locked: true });
  installation({ managedByOndrix: false }).forgetFormerOrganisation();
  expect(settings.getSetting('PallexShowTray')).toMatchObject({ value: true, locked: false });
});

it('leaves the settings and the log alone while the package is the same one', async () => {
  prescribe(['PallexShowNotification', '0']);
  const service = installation();
  await service.updateMorvaConfiguration();
  // Stands for a change made after the first download. Applying the same package again would
  // overwrite it with the locked `false`.
  const changed: MorvaAppSetting = { key: 'PallexShowNotification', value: true, locked: false };
  storage.setItem(changed.key, changed);
  await service.updateMorvaConfiguration();
  expect(settings.getSetting(changed.key)).toEqual(changed);
  expect(log.filter((values) => values.join().includes('the package "Ostrel Office" of 20'))).toHaveLength(1);
});

it('passes over the entries that make no sense, says so and takes the rest', async () => {
  const identification = { vid: 1, pid: 2 };
  cloud.configure({
    managedAppSettings: [
      null,
      { key: 'PallexShowTray' },
      { key: 'ManifestUrl', value: null },
      { key: 'AnalyticsEndpoint', value: [] },
      { key: 'EnableFeedback', value: '' },
      { key: 'PallexShowNotification', value: '0' },
    ],
    managedDevices: [
      null,
      { firmwareVersion: '1' },
      { identification, firmwareVersion: 2.1 },
      { identification },
    ],
    unsecuredNetworkProtocols: [null, 'WPA2_PERSONAL'],
  });
  const service = installation();
  await service.updateMorvaConfiguration();
  expect(settings.getSetting('PallexShowTray')).toMatchObject({ value: true, locked: false });
  expect(settings.getSetting('PallexShowNotification')).toMatchObject({ value: false, locked: true });
  // The device left over is the fourth entry: a missing `firmwareVersion` is accepted, whereas the
  // number 2.1 in the third costs that entry its place.
  expect(service.morvaConfiguration.managedDevices).toEqual([expect.objectContaining({ pid: 2 })]);
  expect(service.getUnsecuredNetworkProtocols()).toEqual([enumWLANProtocol.WPA2_PERSONAL]);
  // `apply` warns of the entries it passed over before it reports the package, so the first record
  // of this operation is the warning, and its last value is the list.
  expect(log.find(([, operation]) => operation === 'apply')?.at(-1)).toEqual([
    'managedAppSettings[0]',
    'managedAppSettings[1].value',
    'managedAppSettings[2].value',
    'managedAppSettings[3].value',
    'managedAppSettings[4].value',
    'managedDevices[0]',
    'managedDevices[1].identification',
    'managedDevices[2].firmwareVersion',
    'unsecuredNetworkProtocols[0]',
  ]);
});

it('takes nothing from a list that is none', async () => {
  prescribe(['PallexShowNotification', '0']);
  cloud.configure({ managedDevices: 'none' as never });
  const service = installation();
  await service.updateMorvaConfiguration();
  expect(settings.getSetting('PallexShowNotification')?.locked).toBe(true);
  expect(service.morvaConfiguration.managedDevices).toEqual([]);
});

it('takes a package whose id and name are no texts', async () => {
  cloud.configure({ id: 17, name: null } as object);
  const service = installation();
  await service.updateMorvaConfiguration();
  expect(service.morvaConfiguration).toMatchObject({ id: '17', name: '' });
});

it('takes no more of a name than the title of a window can show', async () => {
  cloud.configure({ name: 'Marketing '.repeat(1_000) });
  const service = installation();
  await service.updateMorvaConfiguration();
  // The name sent has 10,000 characters, and the first 100 are kept, the closing blank included.
  expect(service.morvaConfiguration.name).toBe('Marketing '.repeat(10));
});

// A `null` value becomes an empty text here, unlike in `managedAppSettings`, where it makes the
// entry invalid. A number becomes text, so 1 turns into '1'. A setting without any value is
// dropped, and so is a variant whose `pid` is a text.
it('takes what a device has as `null` for empty, and passes over single settings and variants', async () => {
  const identification = { vid: 1, pid: 2, variantType: null };
  const lists = {
    managedDeviceSettings: null,
    managedHybridSettings: [
      null,
      { key: 'HybridSyncPcTime', value: null },
      { key: 'HybridFwLock', value: 1 },
    ],
    managedFirmwareSettings: [{ key: 'LANG' }],
    variantIdentifications: [{ vid: 1, pid: '3' }, identification],
  };
  cloud.configure({ managedDevices: [{ identification, ...lists }] });
  const service = installation();
  await service.updateMorvaConfiguration();
  expect(service.morvaConfiguration.managedDevices).toEqual([
    expect.objectContaining({
      pid: 2,
      managedDeviceSettings: [],
      managedHybridSettings: [
        { id: 'HybridSyncPcTime', value: '' },
        { id: 'HybridFwLock', value: '1' },
      ],
      managedFirmwareSettings: [],
      variantIdentifications: [{ vid: 1, pid: 2, variantType: '' }],
    }),
  ]);
});

it('lets the last of two values for one setting count', async () => {
  prescribe(
    ['PallexShowTray', '0'],
    ['FirmwareUrl', '{cloud}/v2'],
    ['PallexShowTray', '1'],
    ['FirmwareUrl', '{cloud}/v3'],
  );
  const service = installation();
  await service.updateMorvaConfiguration();
  // Without the stored copy the value has to come from the managed settings in memory, so the last
  // one must win there too. `true` is also the value without a package; `locked` tells the two
  // apart.
  storage.deleteIfExists('PallexShowTray');
  expect(settings.getSetting('PallexShowTray')).toMatchObject({ value: true, locked: true });
  expect(service.morvaConfiguration.firmwareEndpoint).toBe(`${cloud.address}/v3`);
});

it('knows the protocols that count as unsecured', async () => {
  const service = installation();
  expect(service.getUnsecuredNetworkProtocols()).toEqual([]);
  cloud.configure({ unsecuredNetworkProtocols: ['WPA2_PERSONAL', 'WEP', '1'] });
  await service.updateMorvaConfiguration();
  expect(service.getUnsecuredNetworkProtocols()).toEqual([enumWLANProtocol.WPA2_PERSONAL]);
  cloud.configure({ unsecuredNetworkProtocols: undefined });
  await service.updateMorvaConfiguration();
  // A package without the list brings three protocols, whereas before the first package there are
  // none.
  expect(service.getUnsecuredNetworkProtocols()).toHaveLength(3);
});

// The entries arrive as language 1, other 1, language 2, other 2. The later language replaces the
// value but keeps the earlier place, hence the order expected below.
it('takes the last of several values for one setting of a device', async () => {
  const managedDeviceSettings = ['1', '2'].flatMap((value) => [
    { key: 'language', value },
    { key: `other ${value}`, value },
  ]);
  cloud.configure({ managedDevices: [{ identification: { vid: 1, pid: 2 }, managedDeviceSettings }] });
  const service = installation();
  await service.updateMorvaConfiguration();
  const [device] = service.morvaConfiguration.managedDevices;
  expect(device.managedDeviceSettings.map(({ id, value }) => `${id}: ${value}`)).toEqual([
    'language: 2',
    'other 1: 1',
    'other 2: 2',
  ]);
});

// A refusal that is sure to be repeated is blamed on the token; whatever may pass is blamed on the
// server. One failure that may pass is enough for the latter, as `tellTrouble` looks at all of
// them.
it.each([
  ['reject', ['token valid: false']],
  ['refuse', ['server error: true']],
  ['nonsense', ['server error: true']],
  ['gone', ['server error: true']],
] as const)('says what is wrong once a trouble lasts: %s', async (trouble, said) => {
  const service = installation();
  const told: string[] = [];
  service.isPackageTokenValid.subscribe((valid) => told.push(`token valid: ${valid}`));
  service.isConfigServerError.subscribe((error) => told.push(`server error: ${error}`));
  cloud.trouble(trouble);
  await expect(service.initialize()).rejects.toThrow();
  // The second call gets the promise of the first, so it fails alike without asking the cloud
  // again.
  await expect(service.initialize()).rejects.toThrow();
  expect(told).toEqual([]);
  // Moving the clock only ends a pause; the answer takes its own time. So the clock is moved again
  // and again until enough attempts have failed.
  await vi.waitFor(async () => {
    await clock.pass(timing.CONFIG_DOWNLOAD_RETRY_DELAY_MS);
    expect(told).toEqual(said);
  });

  cloud.recover();
  await service.updateMorvaConfiguration();
  expect(told.slice(1)).toEqual(['token valid: true', 'server error: false']);
  // One question from `initialize`, three attempts in the background and one from the last update.
  expect(cloud.heard('configuration')).toHaveLength(5);
});

// The last column follows from the longest pauses: 60 / 15 = 4 questions an hour when the service
// is in trouble, 60 / 3 = 20 otherwise. A refused token gets the short pause although the computer
// is online.
it.each([
  ['the service is in trouble', 'gone', true, 4],
  ['the computer has no network', 'gone', false, 20],
  ['the token is refused', 'reject', true, 20],
] as const)(
  'asks until a package comes, and at once when the computer wakes: while %s',
  async (_what, trouble, isOnline, hourly) => {
    vi.spyOn(net, 'isOnline').mockReturnValue(isOnline);
    const service = installation();
    let applied = 0;
    service.configurationApplied$.subscribe(() => applied++);
    cloud.trouble(trouble);
    await service.initialize().catch(() => undefined);
    const questions = () => cloud.heard('configuration').length;
    const askedWithinAnHour = async () => {
      const before = questions();
      // Small steps with a wait after each, because the next pause begins only when an answer is
      // in. One leap of an hour would end a single pause.
      for (let minute = 0; minute < 60; minute++) {
        await clock.pass(60_000);
        await allAnswered();
      }
      return questions() - before;
    };
    // The first hour isn't counted: the pause is still doubling towards its longest. In the second
    // a question may fall just beyond either end, so one more or less is allowed.
    await askedWithinAnHour();
    expect(Math.abs((await askedWithinAnHour()) - hourly)).toBeLessThan(2);

    cloud.recover();
    // The service listens for waking only while it rests, so a signal during a request is lost and
    // has to be repeated. Once a package has come the loop is over, and further signals can't
    // apply it twice.
    await vi.waitFor(() => {
      power.computerWakeUp$.next(true);
      expect(applied).toBe(1);
    });
    const last = questions();
    await clock.pass(timing.UPDATE_INTERVAL);
    expect(questions()).toBe(last);
  },
);

it('knows addresses that end in a slash or a blank', async () => {
  cloud.configure({ managedAppSettings: [{ key: 'FirmwareUrl', value: '{cloud}/v3/ ' }] });
  const service = installation({ address: ` ${cloud.address}/ ` });
  await service.updateMorvaConfiguration();
  // The address in the configuration is trimmed, but the setting keeps the text as it was
  // prescribed, with slash and blank.
  expect(service.morvaConfiguration.firmwareEndpoint).toBe(`${cloud.address}/v3`);
  expect(settings.getSetting('FirmwareUrl')?.value).toBe(`${cloud.address}/v3/ `);
});

it('keeps one client token for a user, out of sight', async () => {
  await installation().initialize();
  const again = installation();
  await again.initialize();
  // The second service finds the token that the first one stored, so the cloud is asked for just
  // one.
  expect(cloud.heard('token')).toHaveLength(1);
  const { clientTokenValue } = again.clientToken;
  expect(clientTokenValue).not.toBe('');
  expect(JSON.stringify([log, storage.getItem('')])).not.toContain(clientTokenValue);

  // Both calls share the request under way, which makes two tokens in all and not three.
  await Promise.all([again.requestNewClientToken(), again.requestNewClientToken()]);
  expect(cloud.heard('token')).toHaveLength(2);
  const renewed = again.clientToken.clientTokenValue;
  expect(renewed).not.toBe(clientTokenValue);
  cloud.trouble('gone');
  // A failed renewal is logged and not thrown, and the token held until then stays in use.
  await again.requestNewClientToken();
  expect(again.clientToken.clientTokenValue).toBe(renewed);
});

it('announces the start of the program also when the package fails', async () => {
  const service = installation();
  const announced: unknown[] = [];
  // This subject repeats nothing to late subscribers, so the subscription has to come before
  // `initialize`.
  service.applicationAnalyticsEventReady.subscribe((record) => announced.push(record));
  cloud.trouble('gone');
  await service.initialize().catch(() => undefined);
  // The record is sent even as `initialize` fails. No configuration has been applied by then, so
  // the names of user and computer stay empty.
  expect(announced).toEqual([expect.objectContaining({ kvuStatus: 'started', username: '', pcname: '' })]);
});
