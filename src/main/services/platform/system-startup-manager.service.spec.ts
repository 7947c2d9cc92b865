/*
 * Checks how the login item and the stored setting are brought in step at a start, on an update of
 * the settings and on a choice of the user. Storage is real and lies in a fresh folder for each
 * test, while Electron's reading and writing of login items is replaced, so a write never changes
 * what the next read answers. On Windows the constructor alone does the work of a start; on macOS
 * the tests call setAutoStartDependentOnManaged themselves.
 */
import { app, dialog, type LoginItemSettings } from 'electron';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageService } from '../settings/storage.service';
import { SystemStartupManagerService } from './system-startup-manager.service';

const SETTING = 'StartMorvaPallexAtSystemStartup';
const DATA = 'system-startup-data';

let folder: string;
let storage: StorageService;
let onApplicationSettingsUpdated: Subject<void>;
let setLoginItem: ReturnType<typeof vi.spyOn>;

/**
 * What the constructor is to find must be in storage before this is called. A second call in one
 * test replaces the login item but keeps the storage and the record of writes.
 */
function start(system: 'windows' | 'mac', loginItem: object, managedByOndrix = false) {
  vi.spyOn(app, 'getLoginItemSettings').mockReturnValue(loginItem as never);
  return new SystemStartupManagerService(
    { managedByOndrix },
    storage,
    { isMacOS: () => system === 'mac', isWindowsOS: () => system === 'windows' },
    { info: vi.fn(), error: vi.fn() },
    { onApplicationSettingsUpdated },
  );
}

const item = (scope: string, starts: boolean) => ({
  executableWillLaunchAtLogin: starts,
  launchItems: [{ scope }],
});
const isOn = () => storage.getItem<{ value: boolean }>(SETTING)?.value;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'startup-'));
  storage = new StorageService({ error: vi.fn() }, folder);
  // On and not locked: where a test stores nothing else, a result of false shows that the system's
  // state has won over the setting.
  storage.setItem(SETTING, { key: SETTING, value: true, locked: false });
  onApplicationSettingsUpdated = new Subject();
  setLoginItem = vi.spyOn(app, 'setLoginItemSettings').mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

describe('Windows', () => {
  // The stored '1.0' has to differ from this version, as only the difference makes a start count
  // as an upgrade.
  const version = app.getVersion();
  const nothing = { executableWillLaunchAtLogin: false, launchItems: [] };
  it.each([
    // what happens, stored before, login item, setting, stored after, login item written
    [
      'first run, item for all users',
      undefined,
      item('machine', true),
      true,
      ['machine', version],
      undefined,
    ],
    ['first run, no item', undefined, nothing, false, ['user', version], false],
    ['upgrade keeps the choice', ['user', '1.0'], item('user', false), true, ['user', version], true],
    [
      'upgrade, now for all users',
      ['user', '1.0'],
      item('machine', false),
      true,
      ['user', version],
      undefined,
    ],
    ['switched off in the system', ['user', version], item('user', false), false, ['user', version], false],
  ])('%s', (_what, before, loginItem, setting, after, written) => {
    // In the upgrade that finds an item for all users, the stored scope stays 'user', as only the
    // version is renewed. Still nothing is written, because the scope of the item found now
    // decides about that.
    if (before) storage.setItem(DATA, before);
    start('windows', loginItem);
    expect(isOn()).toBe(setting);
    expect(storage.getItem(DATA)).toEqual(after);
    // No write at all is something other than a write of false: an item with the scope 'machine'
    // is left alone.
    if (written === undefined) expect(setLoginItem).not.toHaveBeenCalled();
    else
      expect(setLoginItem).toHaveBeenCalledExactlyOnceWith({
        path: `"${process.execPath}"`,
        args: ['/minimized'],
        name: 'Morva Pallex',
        openAtLogin: written,
        enabled: true,
      });
  });
});

// The second row shows that the true stored by beforeEach doesn't count without a new
// installation. The fourth finds the same state of the system, but as a new installation it
// switches the item on.
it.each([
  // managed, open at login, a new installation with this choice of the user before, open at login afterwards
  [true, false, undefined, true],
  [false, false, undefined, false],
  [false, true, undefined, true],
  [false, false, true, true],
  [false, false, false, false],
])('on macOS, managed %s, open at login %s and installed over %s give %s', (...row) => {
  const [managed, openAtLogin, chosen, expected] = row;
  if (chosen !== undefined) storage.setItem(SETTING, { key: SETTING, value: chosen, locked: false });
  start('mac', { openAtLogin }, managed).setAutoStartDependentOnManaged(chosen !== undefined);
  expect(isOn()).toBe(expected);
  // A write is expected only where the wanted state differs from the one found: managed with
  // openAtLogin false gives one, openAtLogin already true gives none.
  expect(setLoginItem.mock.calls).toEqual(expected && !openAtLogin ? [[{ openAtLogin: true }]] : []);
});

describe('a start at login that is prescribed', () => {
  const prescribe = (value: boolean) => storage.setItem(SETTING, { key: SETTING, value, locked: true });
  const written = () => setLoginItem.mock.calls.map((call: LoginItemSettings[]) => call[0].openAtLogin);

  it.each([
    // the login item starts the program, prescribed, written
    ['windows', item('user', true), false, [false]],
    ['windows', item('user', true), true, []],
    ['windows', item('machine', true), false, []],
    ['mac', { openAtLogin: false }, true, [true]],
    ['mac', { openAtLogin: true }, false, [false]],
  ] as const)('is written on %s with %o as soon as it comes: %s', (system, loginItem, value, expected) => {
    start(system, loginItem);
    // On Windows the constructor has already written an item with the scope 'user'; only what
    // follows counts here.
    setLoginItem.mockClear();
    onApplicationSettingsUpdated.next();
    expect(written()).toEqual([]);
    prescribe(value);
    onApplicationSettingsUpdated.next();
    expect(written()).toEqual(expected);
  });

  it('holds at the next start, whatever the system says', () => {
    prescribe(false);
    start('windows', item('user', true));
    expect([isOn(), written()]).toEqual([false, [false]]);
    // The record still holds the write from Windows, so the second false is the one from macOS,
    // where the lock outweighs both the managed installation and an item that is on.
    start('mac', { openAtLogin: true }, true).setAutoStartDependentOnManaged();
    expect([isOn(), written()]).toEqual([false, [false, false]]);
  });
});

it('says where macOS wants its approval, to the user who has just chosen', () => {
  const told = vi.spyOn(dialog, 'showMessageBox');
  const mac = start('mac', { openAtLogin: false, status: 'requires-approval' }, true);
  // This switches the item on for the managed installation and the status asks for approval, yet
  // the message is left to chooseAutoStart, and there to enabling.
  mac.setAutoStartDependentOnManaged();
  mac.chooseAutoStart(false);
  expect(told).not.toHaveBeenCalled();
  mac.chooseAutoStart(true);
  expect(told).toHaveBeenCalledOnce();
});
