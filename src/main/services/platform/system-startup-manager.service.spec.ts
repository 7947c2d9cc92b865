import { app } from 'electron';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageService } from '../settings/storage.service';
import { SystemStartupManagerService } from './system-startup-manager.service';

const SETTING = 'StartMorvaPallexAtSystemStartup';
const DATA = 'system-startup-data';

let folder: string;
let storage: StorageService;
let setLoginItem: ReturnType<typeof vi.spyOn>;

function start(system: 'windows' | 'mac', loginItem: object, managedByOndrix = false) {
  vi.spyOn(app, 'getLoginItemSettings').mockReturnValue(loginItem as never);
  return new SystemStartupManagerService(
    { managedByOndrix },
    storage,
    { isMacOS: () => system === 'mac', isWindowsOS: () => system === 'windows' },
    { info: vi.fn(), error: vi.fn() },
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
  storage.setItem(SETTING, { key: SETTING, value: true, locked: false });
  setLoginItem = vi.spyOn(app, 'setLoginItemSettings').mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

describe('Windows', () => {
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
    if (before) storage.setItem(DATA, before);
    start('windows', loginItem);
    expect(isOn()).toBe(setting);
    expect(storage.getItem(DATA)).toEqual(after);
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

it.each([
  [true, false, true],
  [false, false, false],
  [false, true, true],
])('on macOS, managed %s and open at login %s give %s', (managed, openAtLogin, expected) => {
  start('mac', { openAtLogin }, managed).setAutoStartDependentOnManaged();
  expect(isOn()).toBe(expected);
  expect(setLoginItem.mock.calls).toEqual(expected && !openAtLogin ? [[{ openAtLogin: true }]] : []);
});
