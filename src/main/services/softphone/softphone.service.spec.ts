import { appSettingKeys, enumHidState, type MorvaAppSetting } from '@shared/models';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { buildProgram } from '../../../../tests/support/built-program';
import { TestClock } from '../../../../tests/support/clock';
import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { CallPrograms, openLine } from '../../../../tests/support/softphones';
import { AppSettingsService } from '../settings/app-settings.service';
import { StorageService } from '../settings/storage.service';
import { UtilityService } from '../platform/utility.service';
import { SoftphoneService } from './softphone.service';

const { KEY_PREFERRED_SOFTPHONE, KEY_SET_PRESENCE } = appSettingKeys;

let folder: string;
let program: string;
let callPrograms: CallPrograms;
let line: Awaited<ReturnType<typeof openLine>>;
let services: DeviceServices;
let storage: StorageService;
let settings: AppSettingsService;
let clock: TestClock;
let softphones: SoftphoneService;
/** What windows, devices, analytics and the log are told. */
let told: unknown[][];

beforeAll(() => ({ folder, program } = buildProgram('softphone-helper')));
afterAll(() => rmSync(folder, { recursive: true }));

beforeEach(async () => {
  callPrograms = new CallPrograms();
  line = await openLine(callPrograms);
  vi.stubEnv('SIMULATED_SOFTPHONES', String(line.port));
  services = await startDeviceServices();
  await services.attach('altus-65');
  clock = new TestClock();
  told = [];
  // Loads the settings file in its constructor, so a new one for each test starts from what lies
  // in the folder at that moment.
  storage = new StorageService({ error: tell('storage') }, folder);
  softphones = create(program);
});
afterEach(async () => {
  // A helper that doesn't answer would leave `stop` waiting for a limit on a clock that nobody
  // moves any more.
  callPrograms.manner = 'well';
  await softphones.stop();
  line.close();
  await services.end();
  vi.unstubAllEnvs();
  // The next test's storage reads the same path and would begin with this test's choices.
  rmSync(join(folder, 'morvapallexconfig.json'), { force: true });
});

/**
 * Puts the name before the values, so calls to different receivers stand in one array in the order
 * they came. It looks up `told` at the call, which is why the array may be replaced before each
 * test.
 */
const tell =
  (name: string) =>
  (...values: unknown[]) =>
    void told.push([name, ...values]);

/**
 * Also replaces the shared `settings`, while storage, devices and clock stay the same. A second
 * call in a test therefore acts like the next run of the program on the same stored data.
 */
function create(helper: string): SoftphoneService {
  const logging = {
    info: () => undefined,
    warn: tell('warning'),
    error: tell('error'),
    clearOldLogs: async () => true,
  };
  const windows = {
    setTrayMode: async () => undefined,
    UpdateShowFeedback: () => undefined,
    SendSoftphoneServiceReady: tell('ready'),
    sendSoftphoneData: () => undefined,
    SendUpdateManagedAppSettings: tell('settings changed'),
  };
  settings = new AppSettingsService(storage, logging, windows, windows, { allowFeedback: true });
  const devices = {
    getAllDevices: () => services.devices.getAllDevices(),
    deviceAttachEvent: services.devices.deviceAttachEvent,
    // Leaves out the device id: two devices that get the same state give two equal rows, which
    // tests can count.
    setSoftphoneOnAttach: async (_id: string, state: enumHidState) => tell('buttons')(enumHidState[state]),
  };
  const analytics = {
    postSoftphoneEventsAsync: async ([{ softphoneId }]: readonly { softphoneId: string }[]) =>
      tell('analytics')(softphoneId),
  };
  const platform = new UtilityService();
  return new SoftphoneService(
    windows,
    storage,
    settings,
    devices,
    services.activity,
    logging,
    analytics,
    platform,
    clock,
    helper,
  );
}

/**
 * Leaves out the request for the call programs, which the helper's own `Start` answer triggers,
 * and puts type and values on one line: a SetPresence with true reads "SetPresence true".
 */
const heard = () =>
  callPrograms.heard
    .filter(({ type }) => type !== 'RequestActiveSoftphoneIntegrations')
    .map(({ type, ...values }) => [type, ...Object.values(values)].join(' '));

async function start(): Promise<void> {
  softphones.start();
  // The wait of 5,000 ms before `Start` is set once the process runs. Time passed earlier wouldn't
  // count, and `Start` would never be sent.
  await expect.poll(() => callPrograms.isHelperRunning).toBe(true);
  await clock.pass(5_000);
}

const isReady = () => expect.poll(() => softphones.getReadyState()).toBe(true);
const valueOf = (key: string) => storage.getItem<MorvaAppSetting>(key)?.value;
/**
 * The odd key and the lock are deliberate defaults: a choice from a page must change neither the
 * stored key nor its lock.
 */
const setting = (value: MorvaAppSetting['value'], key = 'any') => ({ key, value, locked: true });

it('tells the helper what is stored, once it knows the call programs', async () => {
  await start();
  await expect.poll(heard).toEqual(['Start', 'SetPresence true', 'SetPreferredSoftphone parley']);
  expect(valueOf(KEY_PREFERRED_SOFTPHONE)).toBe('parley');
  // Compares the whole array, so a stray warning or error, or a second setting of the buttons,
  // fails the test too.
  expect(told).toEqual([
    ['ready', true],
    ['analytics', 'parley'],
    ['analytics', 'deskcircle'],
    ['analytics', 'ringwell'],
    ['settings changed'],
    ['buttons', 'QX_HID'],
  ]);
  await expect.poll(() => softphones.getSoftphoneUpdateList()).toHaveLength(3);
  callPrograms.start('ringwell');
  await expect
    .poll(() => softphones.getSoftphoneUpdateList().map(({ connected }) => connected))
    .toEqual([true, true, true]);
});

it('tells the helper what is stored also where the first call program comes later', async () => {
  // Empties the list and keeps its first program, so the helper begins with none to report.
  const [parley] = callPrograms.programs.splice(0);
  await start();
  await isReady();
  callPrograms.programs.push(parley);
  callPrograms.start('parley');
  await expect.poll(heard).toEqual(['Start', 'SetPresence true', 'SetPreferredSoftphone parley']);
});

it('tells the helper and the devices which call program is there also while the disk is full', async () => {
  const settingsFile = join(folder, 'morvapallexconfig.json');
  // Without `force` this throws if the file is missing, so it relies on the setup having written
  // one.
  rmSync(settingsFile);
  mkdirSync(settingsFile); // nothing can take its place
  await start();
  await expect.poll(heard).toContain('SetPreferredSoftphone parley');
  await expect.poll(() => told.at(-1)).toEqual(['buttons', 'QX_HID']);
  // The cleanup after each test removes a plain file and would fail on a directory.
  rmSync(settingsFile, { recursive: true });
});

it('passes on what the user chooses, also to a helper that has died', async () => {
  await start();
  await isReady();
  await softphones.choosePreference(setting('deskcircle'));
  await softphones.choosePresence(setting(false));
  await expect.poll(heard).toHaveLength(5);
  // The first three messages are the greeting of the start; the two choices follow in the order
  // they were made.
  expect(heard().slice(3)).toEqual(['SetPreferredSoftphone deskcircle', 'SetPresence false']);
  expect(told.at(-1)).toEqual(['buttons', 'STD_HID']);
  told.length = 0;
  await services.attach('altus-75'); // learns it too
  await expect.poll(() => told).toEqual([['buttons', 'STD_HID']]);

  // Empties both arrays in place, so what follows belongs to the second run of the helper.
  callPrograms.heard.length = told.length = 0;
  callPrograms.breakLine();
  await expect.poll(() => told).toEqual([['warning', expect.anything(), expect.anything(), 'ended with 1']]);
  // A message that finds no helper starts one and is itself lost. Both choices must therefore
  // reach the new run by being told again after `Start`.
  await Promise.all([
    softphones.choosePresence(setting(true)),
    softphones.choosePreference(setting('ringwell')),
  ]);
  await expect.poll(() => callPrograms.isHelperRunning).toBe(true);
  await clock.pass(5_000);
  await expect
    .poll(() => heard().slice(-3))
    .toEqual(['Start', 'SetPresence true', 'SetPreferredSoftphone ringwell']);
  // The call programs were reported in the first run, and a restarted helper doesn't report them
  // again.
  expect(told.map(([what]) => what)).not.toContain('analytics');
});

it('leaves a call the buttons that it has, and sets them once when it has ended', async () => {
  await start();
  await isReady();
  const release = services.activity.take(services.devices.getAllDevices()[0]);
  told.length = 0;
  // Ends on a program other than the initial parley, so the buttons do have to change after the
  // call.
  for (const choice of ['deskcircle', 'parley', 'deskcircle'])
    await softphones.choosePreference(setting(choice));
  expect(told.map(([what]) => what)).not.toContain('buttons');
  release();
  await services.attach('altus-75');
  // One row is for the device whose call has ended and one for the device just attached. Had the
  // three choices been queued, there would be more.
  await expect.poll(() => told.filter(([what]) => what === 'buttons')).toHaveLength(2);
  expect(told.at(-1)).toEqual(['buttons', 'STD_HID']);
});

it('takes nothing but an allowed value from a page', async () => {
  await softphones.choosePresence(setting(false));
  expect(valueOf(KEY_SET_PRESENCE)).toBe(true); // nobody would have told the helper
  await start();
  await isReady();
  // The key in the message is ignored: the choice goes to the preferred call program, and the
  // presence setting stays true.
  await softphones.choosePreference(setting('deskcircle', KEY_SET_PRESENCE));
  await softphones.choosePreference(setting(7));
  await softphones.choosePreference(null as never);
  const chosen = { key: KEY_PREFERRED_SOFTPHONE, value: 'deskcircle', locked: false };
  expect(storage.getItem(KEY_PREFERRED_SOFTPHONE)).toEqual(chosen);
  expect(valueOf(KEY_SET_PRESENCE)).toBe(true);

  // The same value, now locked: from here on a choice of the user is refused.
  storage.setItem(KEY_PREFERRED_SOFTPHONE, { ...chosen, locked: true });
  await softphones.choosePreference(setting('parley'));
  expect(valueOf(KEY_PREFERRED_SOFTPHONE)).toBe('deskcircle');
});

it('exchanges a prescribed call program that is not there, and lets the user choose again', async () => {
  await start();
  await isReady();
  await softphones.choosePreference(setting('ringwell'));
  storage.setItem(KEY_PREFERRED_SOFTPHONE, setting('no-such-program', KEY_PREFERRED_SOFTPHONE));
  await softphones.updateSoftphoneIntegration();
  // Falls back to the user's last choice, not to parley, the first in the list. That comes below,
  // when ringwell is gone as well.
  expect(storage.getItem(KEY_PREFERRED_SOFTPHONE)).toMatchObject({ value: 'ringwell', locked: false });

  callPrograms.uninstall('ringwell');
  await expect.poll(() => softphones.getSoftphoneActiveList()).toHaveLength(2);
  await softphones.updateSoftphoneIntegration();
  expect(valueOf(KEY_PREFERRED_SOFTPHONE)).toBe('parley');
});

it('keeps what the user chose while the prescribed call program is missing, and takes that once it is there', async () => {
  // Writes the prescription to the managed settings and over the stored value. It uses the current
  // `settings`, so it has to run again after `create`.
  const prescribe = () => {
    const prescribed = setting('ringwell', KEY_PREFERRED_SOFTPHONE);
    settings.setManagedAppSettings([prescribed]);
    storage.setItem(KEY_PREFERRED_SOFTPHONE, prescribed);
  };
  const [ringwell] = callPrograms.programs.splice(2);
  prescribe();
  await start();
  await expect.poll(() => valueOf(KEY_PREFERRED_SOFTPHONE)).toBe('parley');
  await softphones.choosePreference(setting('deskcircle'));
  await softphones.stop();

  softphones = create(program);
  prescribe();
  await start();
  const stored = () => storage.getItem(KEY_PREFERRED_SOFTPHONE);
  // `prescribe` has just overwritten this key with ringwell, so the user's choice must have
  // survived somewhere other than in this entry.
  await expect.poll(stored).toMatchObject({ value: 'deskcircle', locked: false });

  callPrograms.programs.push(ringwell);
  callPrograms.start('ringwell');
  await expect.poll(stored).toMatchObject({ value: 'ringwell', locked: true });
});

it('understands a helper whose lines come in pieces, and skips what is no message', async () => {
  callPrograms.manner = 'stammering';
  await start();
  await isReady();
  // Of these three lines just this one is no JSON and logs an error. `null` parses to an object
  // without a type, and the third has an object where a list belongs; both pass without an error
  // and leave the list at three.
  callPrograms.say('Warning: low on memory');
  callPrograms.say('null');
  callPrograms.say('{"type":"ActiveSoftphoneIntegrationsResponse","softphoneIntegrations":{"id":"odd"}}');
  callPrograms.start('ringwell');
  await expect.poll(() => softphones.getSoftphoneUpdateList().at(-1)?.connected).toBe(true);
  expect(told.filter(([what]) => what === 'error')).toHaveLength(1);
  expect(softphones.getSoftphoneActiveList()).toHaveLength(3);
});

it('survives a helper that can not be started or does not listen', async () => {
  const missing = create(join(folder, 'nothing'));
  missing.start();
  await expect.poll(() => told.at(-1)?.[2]).toContain('Unable to access softphone integrator app at');
  await missing.stop();

  const deaf = join(folder, 'deaf.cjs');
  // Closes its input and stays alive, so it starts well but writing to it fails.
  writeFileSync(deaf, '#!/bin/sh\nexec <&-\nexec sleep 9', {
    mode: 0o755,
  });
  const unheard = create(deaf);
  unheard.start();
  const warnings = () => told.filter(([what]) => what === 'warning');
  // Repeats the choice as well as the check, because a message sent before the script has closed
  // its input may still be accepted.
  await vi.waitFor(async () => {
    await unheard.choosePreference(setting('parley'));
    expect(warnings()).toHaveLength(1);
  });
  const stopping = unheard.stop();
  await clock.pass(1_000);
  await stopping;
});

it('waits for the helper to stop, but not long', async () => {
  await start();
  await isReady();
  callPrograms.manner = 'stubborn';
  const stopping = softphones.stop();
  // The time limit is set before `Stop` is sent, so once the helper has heard it, passing 1,000 ms
  // is sure to reach the limit.
  await expect.poll(() => heard().at(-1)).toBe('Stop');
  expect(told.map(([what]) => what)).not.toContain('error');
  await clock.pass(1_000);
  await stopping;
  expect(told.at(-1)).toEqual([
    'error',
    'softphone.service',
    'Softphone application did not exit gracefully',
    expect.any(Error),
  ]);
});
