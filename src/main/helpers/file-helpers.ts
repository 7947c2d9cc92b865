// eslint-disable-next-line no-restricted-syntax -- the one place that waits for held files
import { rename, rm } from 'node:fs/promises';
import { isAbsolute, relative } from 'node:path';
import { wait } from './time';

/** Nothing stands at the path; every other failure says nothing about what stands there. */
export const isMissing = (error: unknown): boolean =>
  ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException | undefined)?.code ?? '');

/** Whether the path leads into the folder, by its text: a link may lead out again. */
export function isBelow(folder: string, path: string): boolean {
  const way = relative(folder, path); // on Windows "c:" is "C:"
  return way !== '' && !isAbsolute(way) && !/^\.\.([\\/]|$)/.test(way);
}

/** To look up such a path is to log in there, on Windows: whoever owns that computer learns of the user's password. */
export const namesComputer = (path: string): boolean => /^[\\/]{2}/.test(path);

/** In characters. No file system takes more than 255 bytes. */
const LONGEST_NAME = 80;

/** What a device or a server names may hold anything; as the name of a file or folder it leads nowhere else. */
export function plainName(text: string): string {
  const plain = String(text)
    .replace(/[^\p{L}\p{N} ._-]/gu, '_')
    .slice(-LONGEST_NAME); // a file's type stands last
  return /^\.+$/.test(plain) ? plain.replaceAll('.', '_') : plain;
}

/** What Windows answers while somebody holds a file open. */
const heldCodes = ['EBUSY', 'EPERM', 'EACCES', 'ENOTEMPTY'];
const RELEASE_MS = 5_000;
const LOOK_EVERY_MS = 50;

/**
 * On Windows, virus scanners, backups and sync clients open each new file for a moment, and meanwhile it can't be
 * renamed or removed. It looks like a missing right.
 */
export const mayBeHeld = (error: unknown): boolean =>
  process.platform === 'win32' && heldCodes.includes((error as NodeJS.ErrnoException).code ?? '');

async function onceReleased<Result>(work: () => Promise<Result>): Promise<Result> {
  const end = performance.now() + RELEASE_MS;
  for (;;) {
    try {
      return await work();
    } catch (error) {
      if (!mayBeHeld(error) || performance.now() > end) throw error;
      await wait(LOOK_EVERY_MS);
    }
  }
}

/** Holds up the whole program: for its start and its end only. */
export function onceReleasedSync<Result>(work: () => Result): Result {
  const end = performance.now() + RELEASE_MS;
  const pause = new Int32Array(new SharedArrayBuffer(4));
  for (;;) {
    try {
      return work();
    } catch (error) {
      if (!mayBeHeld(error) || performance.now() > end) throw error;
      Atomics.wait(pause, 0, 0, LOOK_EVERY_MS);
    }
  }
}

/** Takes the place of a file that is there already. */
export const move = (from: string, to: string): Promise<void> => onceReleased(() => rename(from, to));

/** Removes a file. What isn't there is removed already. */
export const remove = (file: string): Promise<void> => onceReleased(() => rm(file, { force: true }));

/**
 * Removes a folder with all that it holds, as `remove` does. Only for folders that nobody else may write to: whoever
 * puts a link in the place of one while it is being emptied has the files behind it deleted.
 */
export const removeFolder = (folder: string): Promise<void> =>
  onceReleased(() => rm(folder, { recursive: true, force: true }));

/** Removes what nobody needs any more. What can't be removed stays: the work that needed it is done all the same. */
export const cleanUp = (file: string): Promise<void> => remove(file).catch(() => undefined);
export const cleanUpFolder = (folder: string): Promise<void> => removeFolder(folder).catch(() => undefined);
