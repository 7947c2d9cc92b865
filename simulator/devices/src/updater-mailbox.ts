import { randomUUID } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  watch,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { sdkFolder } from '../../kit/memory';

/** What the firmware updater, a program of its own, has done to a device. */
export interface FirmwareNews {
  productID: number;
  /** Not known of a device in update mode. */
  serial?: string;
  isInUpdateMode: boolean;
  /** The versions that it and the device behind it run now, if they have changed. */
  version?: string;
  child?: string;
}

const CHECK_EVERY_MS = 10;

const folder = () => join(sdkFolder(), 'Updates');

/** For the updater: resolves with whether the device has taken the news in time. It restarts then. Else they are taken back. */
export async function tellDevice(news: FirmwareNews, timeoutMs = 5000): Promise<boolean> {
  if (!existsSync(folder())) return false; // the user's data have gone, and nobody would clean up new ones
  const file = join(folder(), `${randomUUID()}.json`);
  writeFileSync(`${file}.new`, JSON.stringify(news));
  renameSync(`${file}.new`, file);
  for (let waited = 0; waited < timeoutMs && existsSync(file); waited += CHECK_EVERY_MS)
    await wait(CHECK_EVERY_MS);
  const isTaken = !existsSync(file);
  rmSync(file, { force: true });
  return isTaken;
}

export interface Mailbox {
  /** Looks for news that nobody has taken yet. */
  check(): void;
  close(): void;
}

/** @param take answers false while the device isn't there; the news wait for it */
export function openMailbox(take: (news: FirmwareNews) => boolean): Mailbox {
  mkdirSync(folder(), { recursive: true });
  const check = () => {
    for (const name of readdirSync(folder()).filter((name) => name.endsWith('.json'))) {
      const file = join(folder(), name);
      if (take(JSON.parse(readFileSync(file, 'utf8')) as FirmwareNews)) rmSync(file);
    }
  };
  const watcher = watch(folder(), { persistent: false }, check);
  return { check, close: () => watcher.close() };
}
