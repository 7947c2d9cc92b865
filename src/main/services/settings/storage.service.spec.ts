/*
 * Checks the storage on real files in a temporary folder. A second `start` on the same folder
 * shows what has reached the file, while the first storage may also hold values that have not.
 * Failures are played by putting a file or a folder where the other belongs, by making spied calls
 * throw, or by pretending another platform. The last tests steer Electron's `safeStorage` to see
 * when secrets are encrypted, kept in the clear or not stored.
 */
import { writeFileSync as writeAtOnce } from 'atomically';
import { app, safeStorage } from 'electron';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageService } from './storage.service';

// With `spy: true` the real functions keep working, and a test can make single calls fail.
vi.mock('atomically', { spy: true });
vi.mock('node:fs', { spy: true });

let folder: string;
let file: string;
const logging = { error: vi.fn() };

/** Each call is a new start of the program. */
const start = () => new StorageService(logging, folder);

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'storage-'));
  file = join(folder, 'morvapallexconfig.json');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('has each change in the file before the call returns', () => {
  const storage = start();
  storage.setItem('DeviceSyncPcTime', { key: 'DeviceSyncPcTime', value: true, locked: false });
  expect(start().getItem('DeviceSyncPcTime')).toEqual({
    key: 'DeviceSyncPcTime',
    value: true,
    locked: false,
  });

  expect(storage.deleteIfExists('DeviceSyncPcTime')).toBe(true);
  expect(start().contains('DeviceSyncPcTime')).toBe(false);
  // No temporary file may be left beside the settings.
  expect(readdirSync(folder)).toEqual(['morvapallexconfig.json']);
});

it('leads a key with dots into nested objects', () => {
  const storage = start();
  storage.setItem('automaticfirmware.A1', { updateAt: new Date(0) });
  storage.setItem('automaticfirmware.B2', 'later');
  storage.setItem('denyfirmwareupdate.A1.1-2-3', 'today');

  // The `Date` comes back as ISO text even without a new start, so a value reads the same before
  // and after its way through JSON.
  expect(storage.getItem('automaticfirmware')).toEqual({
    A1: { updateAt: '1970-01-01T00:00:00.000Z' },
    B2: 'later',
  });
  expect(storage.contains('automaticfirmware.C3')).toBe(false);
  // `B2` holds the text 'later'; the path must not go on into the string and find its length of 5.
  expect(storage.getItem('automaticfirmware.B2.length')).toBeUndefined();

  // Takes the whole branch with `1-2-3` in it but leaves the parent as an empty object. The second
  // deletion finds nothing and says so.
  expect(storage.deleteIfExists('denyfirmwareupdate.A1')).toBe(true);
  expect(storage.deleteIfExists('denyfirmwareupdate.A1')).toBe(false);
  expect(storage.getItem('denyfirmwareupdate')).toEqual({});
});

it('lists entries by their whole names, also when a name holds dots', () => {
  const storage = start();
  // Tells where an entry ends. `B` holds `2` and `3` but no `updateAt`, so the names go on to
  // 'B.2' and 'B.3.4' instead of stopping at 'B'.
  const isSchedule = (value: unknown): value is { updateAt: string } =>
    Object.hasOwn(value as object, 'updateAt');
  for (const serialNumber of ['A1', 'B.2', 'B.3.4'])
    storage.setItem(`automaticfirmware.${serialNumber}`, { updateAt: serialNumber });
  expect(storage.entriesBelow('automaticfirmware', isSchedule)).toEqual([
    ['A1', { updateAt: 'A1' }],
    ['B.2', { updateAt: 'B.2' }],
    ['B.3.4', { updateAt: 'B.3.4' }],
  ]);
  expect(storage.entriesBelow('denyfirmwareupdate', isSchedule)).toEqual([]);
});

it('takes a name from outside for nothing but a name', () => {
  const storage = start();
  storage.setItem('__proto__.isAdmin', true);
  storage.setItem('list[0]', 'text');
  // A new object would show `isAdmin` if the write had reached `Object.prototype`. Inherited names
  // such as `constructor` don't count as stored, and 'list[0]' is one name, not an index.
  expect(({} as { isAdmin?: boolean }).isAdmin).toBeUndefined();
  expect(storage.contains('constructor')).toBe(false);
  expect([start().getItem('__proto__.isAdmin'), start().getItem('list[0]')]).toEqual([true, 'text']);
});

it('hands out copies', () => {
  const storage = start();
  storage.setItem('list', { devices: ['one'] });
  storage.getItem<{ devices: string[] }>('list')!.devices.push('two');
  expect(storage.getItem('list')).toEqual({ devices: ['one'] });
});

it('never deletes the cookie of an earlier installation', () => {
  writeFileSync(file, '{"morva-pallex-online-client-cookie":"kept"}');
  const storage = start();
  expect(storage.deleteIfExists('morva-pallex-online-client-cookie')).toBe(false);
  expect(storage.getItem('morva-pallex-online-client-cookie')).toBe('kept');
});

// Half an object, an empty file, and two valid JSON texts that are no settings object. The old
// text has to survive the next write in the `.damaged` file.
it.each(['{"PallexShowTray":', '', '[]', 'null'])(
  'keeps the damaged file %j aside and starts anew',
  (text) => {
    writeFileSync(file, text);
    const storage = start();
    expect(storage.contains('PallexShowTray')).toBe(false);
    storage.setItem('PallexShowTray', false);
    expect(readFileSync(`${file}.damaged`, 'utf8')).toBe(text);
    expect(start().getItem('PallexShowTray')).toBe(false);
  },
);

it('leaves an unreadable file alone and keeps the settings of this run in memory', () => {
  // A folder under the file's name makes reading fail without telling anything about the content,
  // so it must be neither moved nor replaced.
  mkdirSync(join(file, 'not a file'), { recursive: true });
  const storage = start();
  storage.setItem('PallexShowTray', false);
  expect(storage.getItem('PallexShowTray')).toBe(false);
  expect(existsSync(join(file, 'not a file'))).toBe(true);
  expect(start().contains('PallexShowTray')).toBe(false);
});

it('keeps the old value when the new one cannot be written', () => {
  const storage = start();
  storage.setItem('PallexShowTray', true);
  rmSync(folder, { recursive: true });
  writeFileSync(folder, 'a file where the folder was');
  expect(() => storage.setItem('PallexShowTray', false)).toThrow();
  expect(storage.getItem('PallexShowTray')).toBe(true);
});

it('keeps a value that has to hold, and writes it when there is room again', () => {
  const storage = start();
  rmSync(folder, { recursive: true });
  writeFileSync(folder, 'a file where the folder was');
  // Where `setItem` throws and keeps the old value, `keepItems` holds the new one. The later
  // `setItem` of another key then writes both.
  storage.keepItems([['PallexShowTray', false]]);
  expect(storage.getItem('PallexShowTray')).toBe(false);
  rmSync(folder);
  mkdirSync(folder);
  storage.setItem('DeviceSyncPcTime', true);
  expect(start().getItem('PallexShowTray')).toBe(false);
});

it.runIf(process.platform === 'linux')('says once that it may not write, and goes on in memory', () => {
  // The tests share this mock, so errors from earlier ones would spoil the count of one.
  logging.error.mockClear();
  const storage = new StorageService(logging, '/sys'); // not even root may write there
  const begin = Date.now();
  for (const value of [1, 2, 3]) storage.setItem('PeopleCountInterval', value);
  expect(Date.now() - begin).toBeLessThan(500);
  expect([storage.getItem('PeopleCountInterval'), storage.isLasting]).toEqual([3, false]);
  expect(logging.error).toHaveBeenCalledOnce();
});

describe('on Windows, while a backup holds the file', () => {
  const ownPlatform = process.platform;
  const hold = () => {
    throw Object.assign(new Error('EBUSY'), { code: 'EBUSY' });
  };
  beforeEach(() => void Object.defineProperty(process, 'platform', { value: 'win32' }));
  afterEach(() => {
    Object.defineProperty(process, 'platform', { value: ownPlatform });
    // Drops failures that a test has set up but not used, so they can't hit the next one.
    vi.mocked(writeAtOnce).mockReset();
  });

  it('goes on with what was changed, and writes it soon', async () => {
    const storage = start();
    // One failure for each of the two changes. `isLasting` stays true, since both are still due to
    // be written, though another start can't see them yet.
    vi.mocked(writeAtOnce).mockImplementationOnce(hold).mockImplementationOnce(hold);
    storage.setItem('PallexShowTray', false);
    storage.setItem('DeviceSyncPcTime', true);
    expect([storage.getItem('PallexShowTray'), storage.isLasting]).toEqual([false, true]);
    expect(start().contains('PallexShowTray')).toBe(false);
    await vi.waitFor(() => expect(start().getItem('DeviceSyncPcTime')).toBe(true));
    expect(start().getItem('PallexShowTray')).toBe(false);
  });

  it('writes it at the end of the program at the latest', () => {
    const storage = start();
    const before = process.listeners('exit');
    vi.mocked(writeAtOnce).mockImplementationOnce(hold);
    storage.setItem('PallexShowTray', false);
    // The listener is added during the failed `setItem`, so comparing the lists finds it. Calling
    // it directly plays the end without ending the test run.
    const [atExit] = process.listeners('exit').filter((listener) => !before.includes(listener));
    // Lets the first try at the end fail too; since nothing asynchronous runs after an exit
    // listener, it has to try again within the same call.
    vi.mocked(writeAtOnce).mockImplementationOnce(hold);
    atExit(0);
    expect(start().getItem('PallexShowTray')).toBe(false);
  });

  it('waits for the file at the start', () => {
    start().setItem('PallexShowTray', false);
    // Two reads fail and the third gets through; giving up after the first would start without the
    // stored setting.
    vi.mocked(readFileSync).mockImplementationOnce(hold).mockImplementationOnce(hold);
    expect(start().getItem('PallexShowTray')).toBe(false);
  });
});

it('reads a file that an editor has marked', () => {
  // `JSON.parse` rejects a leading byte order mark, so the mark has to go first, or good settings
  // would count as damaged.
  writeFileSync(file, '\uFEFF{"PallexShowTray":false}');
  expect(start().getItem('PallexShowTray')).toBe(false);
});

it('keeps a secret in the clear nowhere but where the system offers nothing better', async () => {
  app.setPath('userData', folder); // where the simulated key ring lies
  const key = 'user-pc.domain-id';
  const available = vi.spyOn(safeStorage, 'isAsyncEncryptionAvailable').mockResolvedValue(false);
  await start().setSecret(key, 'token');
  expect(await start().getSecret(key)).toBe('token');
  expect(readFileSync(file, 'utf8')).toContain('token');

  available.mockResolvedValue(true);
  // Reading a secret kept in the clear also sets off its encryption, which may end after the
  // answer; hence the wait for the file.
  expect(await start().getSecret(key)).toBe('token');
  await vi.waitFor(() => expect(readFileSync(file, 'utf8')).not.toContain('token'));
  expect(await start().getSecret(key)).toBe('token');

  // another computer, or a new key ring
  vi.spyOn(safeStorage, 'decryptStringAsync').mockRejectedValueOnce(new Error('wrong key'));
  // A secret that can't be decrypted counts as missing instead of making the call fail.
  expect(await start().getSecret(key)).toBeUndefined();
});

it('ends up with the newest secret, however long the system takes for an older one', async () => {
  app.setPath('userData', folder);
  const encrypt = safeStorage.encryptStringAsync;
  // The first encryption alone takes 20 ms longer. Run side by side, 'new' would be finished first
  // and 'old' would then overwrite it.
  vi.spyOn(safeStorage, 'encryptStringAsync').mockImplementationOnce(async (text) => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    return encrypt(text);
  });
  const storage = start();
  await Promise.all([storage.setSecret('id', 'old'), storage.setSecret('id', 'new')]);
  expect(await storage.getSecret('id')).toBe('new');
});

it('stores no secret of a user who refuses the keychain of a Mac', async () => {
  const key = 'user-pc-id';
  writeFileSync(file, JSON.stringify({ [key]: 'token' })); // as earlier versions did
  const ownPlatform = process.platform;
  Object.defineProperty(process, 'platform', { value: 'darwin' });
  try {
    vi.spyOn(safeStorage, 'isAsyncEncryptionAvailable').mockResolvedValue(false);
    expect(await start().getSecret(key)).toBe('token');
    // On this platform a refusal doesn't lead to clear text: the new secret isn't stored and the
    // old one leaves the file. Both contain 'token', so one check covers them.
    await start().setSecret(key, 'new token');
    expect(readFileSync(file, 'utf8')).not.toContain('token');
    expect(await start().getSecret(key)).toBeUndefined();
  } finally {
    Object.defineProperty(process, 'platform', { value: ownPlatform });
  }
});
