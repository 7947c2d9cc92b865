import { storageKeys } from '@shared/models';
import { writeFileSync } from 'atomically';
import { app, safeStorage } from 'electron';
import { readFileSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { isMissing, mayBeHeld, onceReleasedSync } from '../../helpers/file-helpers';
import { inTimeOrFail } from '../../helpers/time';
import { type LoggingService } from '../logging/logging.service';

type Tree = { readonly [name: string]: unknown };

/** Whoever holds the file for longer won't let go of it. */
const LONGEST_HOLD_MS = 30_000;
const WRITE_AGAIN_MS = 200;

/** The system may ask the user whether the program may read its own secrets. */
const KEY_RING_MS = 10_000;

/** A text that only this user on this computer can read. */
interface Encrypted {
  readonly encrypted: string;
}

/**
 * The settings file: all that the program remembers. A dot in a key leads into nested objects. Every change is in
 * the file when the call returns, unless Windows lets somebody hold the file for a moment, and a kill at any moment
 * leaves the old file or the new one.
 */
export class StorageService {
  private readonly file: string;
  private data: Tree = {};
  /** A file that can't be read or written to may be fine tomorrow: this run keeps its settings in memory. */
  private inMemory: boolean;
  /** The library removes the temporary file of each of them a little later, so the next write takes another name. */
  private failedWrites = 0;
  /** The file can't be replaced just now: a later write takes along what changes meanwhile. */
  private isHeld = false;
  /** Secrets are stored in turn, or an older one could replace a newer. */
  private lastSecret = Promise.resolve();

  constructor(
    private readonly logging: Pick<LoggingService, 'error'>,
    folder = app.getPath('userData'),
  ) {
    this.file = join(folder, 'morvapallexconfig.json');
    this.inMemory = !this.load();
  }

  /** Whether what is stored outlives the program. */
  get isLasting(): boolean {
    return !this.inMemory;
  }

  getItem<Value = unknown>(key: string): Value | undefined {
    return structuredClone(find(this.data, key.split('.'))) as Value | undefined;
  }

  contains(key: string): boolean {
    return find(this.data, key.split('.')) !== undefined;
  }

  /** The entries below a key by their whole names, which a dot may have split on their way into the store. */
  entriesBelow<Entry>(
    key: string,
    isEntry: (value: unknown) => value is Entry,
  ): [name: string, entry: Entry][] {
    const entriesOf = (tree: unknown, path: string): [string, Entry][] =>
      Object.entries(isTree(tree) ? tree : {}).flatMap(([name, value]) =>
        isEntry(value) ? [[path + name, value]] : entriesOf(value, `${path}${name}.`),
      );
    return entriesOf(this.getItem(key), '');
  }

  setItem(key: string, value: unknown): void {
    this.setItems([[key, value]]);
  }

  /** Stores all or none of them, and writes the file once; what is stored already costs no writing. */
  setItems(items: readonly (readonly [key: string, value: unknown])[]): void {
    const data = items.reduce(withStored, this.data);
    if (data !== this.data) this.save(data);
  }

  /** For values that hold also while the disk is full: the next write that succeeds takes them along. */
  keepItems(items: readonly (readonly [key: string, value: unknown])[]): void {
    this.keep(items.reduce(withStored, this.data));
  }

  /** Holds also while the disk is full, as with `keepItems`. */
  deleteIfExists(key: string): boolean {
    if (!this.allowDeletion(key) || !this.contains(key)) return false;
    this.keep(withoutItem(this.data, key.split('.')));
    return true;
  }

  /** The cookie belongs to an earlier installation that may come back. */
  allowDeletion(key: string): boolean {
    return key !== storageKeys.KEY_CLIENT_COOKIE;
  }

  /** A text written with `setSecret`; one that an older version left in the clear is encrypted now. */
  async getSecret(key: string): Promise<string | undefined> {
    const stored = this.getItem<string | Encrypted>(key);
    if (typeof stored === 'string') void this.setSecret(key, stored);
    if (typeof stored !== 'object') return stored;
    try {
      const decrypted = safeStorage.decryptStringAsync(Buffer.from(stored.encrypted, 'base64'));
      const { result, shouldReEncrypt } = await inTimeOrFail(KEY_RING_MS, decrypted, 'no answer in time');
      if (shouldReEncrypt) void this.setSecret(key, result);
      return result;
    } catch (error) {
      this.logging.error('StorageService', 'getSecret', 'the system does not decrypt a stored secret', error);
      return undefined;
    }
  }

  /**
   * For the next run of the program, which may have to do without it: the system may ask the user before it encrypts a
   * text, or the program may end meanwhile. So nobody needs to wait for it. Never fails.
   */
  setSecret(key: string, secret: string): Promise<void> {
    return (this.lastSecret = this.lastSecret.then(() => this.storeSecret(key, secret)));
  }

  private async storeSecret(key: string, secret: string): Promise<void> {
    try {
      const sealed = await seal(secret);
      if (sealed === undefined) this.deleteIfExists(key);
      else this.keepItems([[key, sealed]]);
    } catch (error) {
      this.logging.error('StorageService', 'setSecret', 'the system does not encrypt a secret', error);
    }
  }

  /** False when the file may not be written to, because nobody knows what it holds. */
  private load(): boolean {
    let text: string;
    try {
      text = onceReleasedSync(() => readFileSync(this.file, 'utf8'));
    } catch (error) {
      if (isMissing(error)) return true;
      this.logging.error(
        'StorageService',
        'load',
        'settings are kept in memory: the file is unreadable',
        error,
      );
      return false;
    }
    const data = parseTree(text);
    if (data) this.data = data;
    return data !== undefined || this.keepAside();
  }

  private keepAside(): boolean {
    const aside = `${this.file}.damaged`;
    this.logging.error('StorageService', 'load', `the settings file is damaged and moves to ${aside}`);
    try {
      onceReleasedSync(() => renameSync(this.file, aside));
      return true;
    } catch (error) {
      this.logging.error('StorageService', 'load', 'settings are kept in memory', error);
      return false;
    }
  }

  private save(data: Tree): void {
    if (!this.inMemory && !this.isHeld) this.write(data);
    this.data = data;
  }

  private keep(data: Tree): void {
    this.attempt(() => data !== this.data && this.save(data));
    this.data = data;
  }

  private attempt(write: () => void): void {
    try {
      write();
    } catch (error) {
      this.logging.error('StorageService', 'attempt', 'settings could not be written yet', error);
    }
  }

  private write(data: Tree, heldSince = performance.now()): void {
    try {
      this.replaceFile(data);
    } catch (error) {
      this.failedWrites++;
      const isHeld = mayBeHeld(error);
      if (isHeld && performance.now() - heldSince < LONGEST_HOLD_MS) return this.writeLater(heldSince);
      if (!isHeld && !isForbidden(error)) throw error;
      this.inMemory = true;
      this.logging.error('StorageService', 'write', 'settings are kept in memory from now on', error);
    }
  }

  private replaceFile(data: Tree): void {
    writeFileSync(this.file, JSON.stringify(data, null, 2), {
      // The next write overwrites what a kill leaves behind.
      tmpCreate: (file) => `${file}.${this.failedWrites}.tmp`,
      mode: 0o600,
      timeout: 0, // the library waits in a busy loop
    });
  }

  private writeLater(heldSince: number): void {
    this.isHeld = true;
    const writeAtLast = () => this.attempt(() => onceReleasedSync(() => this.replaceFile(this.data)));
    process.once('exit', writeAtLast);
    setTimeout(() => {
      process.off('exit', writeAtLast);
      this.isHeld = false;
      this.attempt(() => this.write(this.data, heldSince));
    }, WRITE_AGAIN_MS);
  }
}

/** Where the system can't encrypt a text it stays as it is. On a Mac the user has refused that, so it isn't stored. */
async function seal(secret: string): Promise<Encrypted | string | undefined> {
  if (await safeStorage.isAsyncEncryptionAvailable())
    return { encrypted: (await safeStorage.encryptStringAsync(secret)).toString('base64') };
  return process.platform === 'darwin' ? undefined : secret;
}

const isForbidden = (error: unknown): boolean =>
  ['EACCES', 'EPERM', 'EROFS'].includes((error as NodeJS.ErrnoException).code ?? '');

const isTree = (value: unknown): value is Tree =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parseTree(text: string): Tree | undefined {
  try {
    const data: unknown = JSON.parse(text.replace(/^\uFEFF/, '')); // editors put a byte-order mark there
    return isTree(data) ? data : undefined;
  } catch {
    return undefined;
  }
}

const member = (value: unknown, name: string): unknown =>
  isTree(value) && Object.hasOwn(value, name) ? value[name] : undefined;

const find = (data: Tree, path: string[]): unknown => path.reduce<unknown>(member, data);

function withStored(data: Tree, [key, value]: readonly [string, unknown]): Tree {
  const path = key.split('.');
  const stored = JSON.stringify(value);
  if (stored === undefined) throw new TypeError(`Nothing to store under "${key}"`);
  return stored === JSON.stringify(find(data, path)) ? data : withItem(data, path, JSON.parse(stored));
}

/** The changed tree shares what hasn't changed, so a write that fails leaves the old one as it was. */
function withItem(tree: unknown, [name, ...rest]: string[], value: unknown): Tree {
  const inner = rest.length > 0 ? withItem(member(tree, name), rest, value) : value;
  return { ...(isTree(tree) ? tree : {}), [name]: inner };
}

function withoutItem(tree: Tree, [name, ...rest]: string[]): Tree {
  const { [name]: old, ...others } = tree;
  return rest.length > 0 && isTree(old) ? { ...tree, [name]: withoutItem(old, rest) } : others;
}
