/*
 * Runs the settings service on a storage in a temporary folder, with fakes for logging, windows
 * and tray. `store` and `storage.setItem` place entries past the service's own checks, `start`
 * plays a start of the program, and the tests compare what the service answers with what is
 * stored. The two can differ, since some answers are worked out while reading. `storage` outlives
 * repeated starts within a test, so a later start finds what an earlier one left.
 */
import { type MorvaAppSetting } from '@shared/models';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { defaultSettings } from './default-settings';
import { AppSettingsService } from './app-settings.service';
import { StorageService } from './storage.service';

let folder: string;
let storage: StorageService;
let oldLogsAreGone: boolean;
/**
 * Reads the flag at the time of the call, so a test has to set `oldLogsAreGone` before `start`,
 * whose constructor may already call this.
 */
const clearOldLogs = vi.fn(async () => oldLogsAreGone);
const windowEvents = { UpdateShowFeedback: vi.fn() };
const windows = { setTrayMode: vi.fn(async () => undefined) };
const tray = { allowFeedback: false };

const start = () =>
  new AppSettingsService(storage, { warn: vi.fn(), clearOldLogs }, windows, windowEvents, tray);
const setting = (key: string, value: MorvaAppSetting['value'], locked = false) => ({ key, value, locked });
const find = (settings: readonly MorvaAppSetting[], name: string) => settings.find(({ key }) => key === name);
const store = (key: string, value: MorvaAppSetting['value'], locked = false) =>
  storage.setItem(key, setting(key, value, locked));

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'settings-'));
  storage = new StorageService({ error: vi.fn() }, folder);
  oldLogsAreGone = true;
  // Forgets the calls but keeps the implementations; otherwise the exact call counts would include
  // those of earlier tests.
  vi.clearAllMocks();
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('stores the missing defaults at the first start and keeps what the user chose', () => {
  store('PallexShowTray', false);
  // A bare `false` has no `key`, so `mended` puts the whole default in its place: the entry ends
  // up with true, not with the false found there.
  storage.setItem('EnableFeedback', false); // no setting: somebody has edited the file
  const settings = start();
  for (const { key, value } of defaultSettings)
    expect(storage.getItem(key)).toEqual(setting(key, key === 'PallexShowTray' ? false : value));
  expect(settings.getDefaultSettings()).toHaveLength(21);
  expect(settings.getAllAppSettings()).toHaveLength(19);
  expect(settings.getSetting('AnalyticsEndpoint')).toBeUndefined();
  expect(storage.contains('AnalyticsEndpoint')).toBe(false);
});

it('empties an old proxy password at once and remembers it until the old logs are gone', async () => {
  storage.setItem('morva-pallex-online-proxy-username', 'me');
  storage.setItem('morva-pallex-online-proxy-password', 'secret');

  // The first start empties the password and gets false for the logs, so the empty entry stays.
  // The second finds it, gets true and deletes it. The third returns before `clearOldLogs`, which
  // leaves the count at 2.
  oldLogsAreGone = false;
  start();
  await vi.waitFor(() => expect(clearOldLogs).toHaveResolvedTimes(1));
  expect(storage.contains('morva-pallex-online-proxy-username')).toBe(false);
  expect(storage.getItem('morva-pallex-online-proxy-password')).toBe('');

  oldLogsAreGone = true;
  start();
  await vi.waitFor(() => expect(storage.contains('morva-pallex-online-proxy-password')).toBe(false));

  start();
  expect(clearOldLogs).toHaveBeenCalledTimes(2);
});

it('starts all the same when the settings file cannot be written', () => {
  storage.setItem('morva-pallex-online-proxy-password', 'secret');
  // With a file in the folder's place no write can succeed. `keepItems` bears that, and the
  // failing `setItem` for the password is caught in `forgetProxyLogin`, so the constructor gets
  // through.
  rmSync(folder, { recursive: true });
  writeFileSync(folder, 'a file where the folder was');
  expect(start().getAllAppSettings()).toHaveLength(19);
});

it('holds the microphone alerts back while notifications are off', () => {
  const settings = start();
  store('MicrophonePositioningAlerts', true);
  store('PallexShowNotification', false);
  // The lock and the false are worked out in `underNotifications`. The stored true isn't touched,
  // so it shows again once notifications are back.
  expect(settings.getSetting('MicrophonePositioningAlerts')).toEqual(
    setting('MicrophonePositioningAlerts', false, true),
  );

  store('PallexShowNotification', true);
  expect(settings.getSetting('MicrophonePositioningAlerts')).toEqual(
    setting('MicrophonePositioningAlerts', true),
  );
});

describe('what a page sends', () => {
  // A row holds a name, whether the change is accepted, and what is sent. To be accepted, the key
  // must be open to pages, the setting must not be locked and the value must fit. Infinity, for
  // instance, is a number but exceeds 2 ** 31 - 1.
  it.each([
    ['a change', true, setting('PallexShowNotification', false)],
    ['a lock of its own', true, setting('PallexShowNotification', false, true)],
    ['a value of another kind', false, setting('PallexShowNotification', 'no')],
    ['a text that is no setting', false, setting('OndrixAnalyticsLevel', 'x'.repeat(1_001))],
    ['a number that cannot be stored', false, setting('PeopleCountInterval', Infinity)],
    ['a managed setting', false, setting('FirmwareScheduleAllowPostpone', false)],
    ['alerts without notifications', false, setting('MicrophonePositioningAlerts', true)],
    ['a key of the program', false, setting('ManifestCopiedDevicePids', '[1]')],
    ['an entry that pages keep for themselves', true, setting('ShouldOpenRoomBoundaryInstructions', false)],
    ['a client token', false, setting('user-pc-token', 'mine')],
    ['nothing', false, undefined],
  ])('%s is stored: %s', (what, stored, sent) => {
    const settings = start();
    store('FirmwareScheduleAllowPostpone', true, true);
    // Locks the alerts as they are read, so the sent true is refused although the stored entry has
    // no lock.
    if (what.startsWith('alerts')) store('PallexShowNotification', false);
    const valueOf = (key: string) => storage.getItem<MorvaAppSetting>(key)?.value;
    const before = sent && valueOf(sent.key);

    const saved = settings.savePageSetting(sent);

    expect(saved?.locked).toBe(stored ? false : undefined);
    // A refusal has to leave the old value. For a key without an entry, such as the client token,
    // both sides are undefined.
    if (sent) expect(valueOf(sent.key)).toBe(stored ? sent.value : before);
  });

  it('is told as lost when it cannot be written', () => {
    const settings = start();
    const told: unknown[] = [];
    settings.notStored$.subscribe((how) => told.push(how));
    rmSync(folder, { recursive: true });
    writeFileSync(folder, 'a file where the folder was');
    expect(() => settings.savePageSetting(setting('PallexShowTray', false))).toThrow();
    expect(settings.getSetting('PallexShowTray')?.value).toBe(true);
    // `store` announces the loss and throws the error on, so it doesn't get as far as 'until the
    // end'.
    expect(told).toEqual(['lost']);
  });

  it('gets no stored key but the settings of the settings page', () => {
    const settings = start();
    storage.setItem('user-pc-token', 'secret');
    expect(settings.getPageSetting('user-pc-token')).toBeUndefined();
    expect(settings.getPageSetting('PallexShowTray')).toEqual(setting('PallexShowTray', true));
  });
});

it('gives back to the user what is no longer managed, and tells when all is stored', () => {
  const settings = start();
  store('PallexShowTray', false); // the user's own choice
  store('FirmwareScheduleAllowAutomaticStart', true, true);
  store('EnableFeedback', false);
  store('PallexShowNotification', false, true);
  store('DeviceSyncPcTime', true, true);
  store('MicrophonePositioningAlerts', true, true); // shown as off, as long as there are no notifications
  // Reading inside the subscriber shows the order: it can see true, the default of
  // `EnableFeedback`, because the released values are stored before the announcement.
  const seen: unknown[] = [];
  settings.onApplicationSettingsUpdated.subscribe(() =>
    seen.push(settings.getSetting('EnableFeedback')?.value),
  );

  settings.setManagedAppSettings([setting('DeviceSyncPcTime', true, true)]);
  expect(seen).toEqual([]);
  settings.cleanLocksManagedSettings();

  expect(seen).toEqual([true]);
  // Marked 'goes back', but it had no lock, so the user's false stays.
  expect(storage.getItem('PallexShowTray')).toEqual(setting('PallexShowTray', false));
  expect(storage.getItem('FirmwareScheduleAllowAutomaticStart')).toEqual(
    setting('FirmwareScheduleAllowAutomaticStart', false),
  );
  // Marked 'stays': the lock goes, the prescribed false remains.
  expect(storage.getItem('PallexShowNotification')).toEqual(setting('PallexShowNotification', false));
  expect(storage.getItem('DeviceSyncPcTime')).toEqual(setting('DeviceSyncPcTime', true, true));
  // The release works on the stored entry. Taking the answer of `getSetting` instead would have
  // written false over this true.
  expect(storage.getItem('MicrophonePositioningAlerts')).toEqual(
    setting('MicrophonePositioningAlerts', true),
  );
});

it('gives what no page can change its default when the management ends', () => {
  const settings = start();
  // These values differ from the defaults and are locked. With no managed settings given, all
  // eight are released and go back, `PeopleCountInterval` for instance from 1 to 300000.
  const prescribed = [
    setting('FirmwareUpdateFromFile', true, true),
    setting('FirmwareScheduleAllowPostpone', false, true),
    setting('FirmwareScheduleAllowedTime', '02-04', true),
    setting('FirmwareScheduleAllowOnlyOnPower', false, true),
    setting('NPSDAYSBETWEEN_1st', 1, true),
    setting('NPSDAYSBETWEEN_2nd', 1, true),
    setting('PeopleCountInterval', 1, true),
    setting('KvuAnalyticsHeartbeatFrequency', 60_000, true),
  ];
  for (const one of prescribed) storage.setItem(one.key, one);
  settings.cleanLocksManagedSettings();
  expect(settings.getAllAppSettings().filter(({ key }) => find(prescribed, key))).toEqual(
    defaultSettings.filter(({ key }) => find(prescribed, key)),
  );
});

it('mends what older versions have stored as it was prescribed', () => {
  store('PallexShowTray', '', true);
  store('PeopleCountInterval', '60000', true);
  store('FirmwareScheduleAllowedTime', 'at night', true);
  // `mended` reads '60000' as a number and keeps the rest of the entry, lock included. The empty
  // text and 'at night' give no usable value, so the whole unlocked default replaces them.
  const settings = start();
  expect(settings.getSetting('PallexShowTray')?.value).toBe(true);
  expect(settings.getSetting('FirmwareScheduleAllowedTime')?.value).toBe('00-23');
  expect(settings.getSetting('PeopleCountInterval')).toMatchObject({ value: 60_000, locked: true });
});

it('opens no dashboard by itself after a start without windows', async () => {
  vi.spyOn(process, 'argv', 'get').mockReturnValue(['node', '--noui']);
  const settings = start();
  // The flag holds back a true alone; the false further down reaches `setTrayMode` in spite of it.
  await settings.updateShowTray();
  expect(windows.setTrayMode).not.toHaveBeenCalled();
  store('PallexShowTray', false);
  await settings.updateShowTray();
  expect(windows.setTrayMode).toHaveBeenCalledWith(false);
  vi.restoreAllMocks();
});

it('fills a missing setting with its managed value before its default', () => {
  const settings = start();
  settings.setManagedAppSettings([setting('EnableFeedback', false, true)]);
  storage.deleteIfExists('EnableFeedback');
  // With the entry gone, `getRestoreAppSetting` looks at the managed settings first and finds a
  // locked false; the default would be an unlocked true.
  expect(settings.getSetting('EnableFeedback')).toEqual(setting('EnableFeedback', false, true));
  expect(storage.contains('EnableFeedback')).toBe(false); // a question writes nothing
  settings.updateShowFeedback();
  expect(windowEvents.UpdateShowFeedback).toHaveBeenCalledWith(false);
  expect(tray.allowFeedback).toBe(false);
});
