/*
 * Tries `cleanUp` and `move` on real temporary folders, where a folder that holds something stands
 * in for a file kept open. Renaming onto it fails with a code that `move` takes for a passing hold
 * on Windows only, so the platform name each test sets decides between retrying and failing.
 */
import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { cleanUp, move } from './file-helpers';

it('leaves a folder that somebody has put in the place of a file', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'exchanged-'));
  await mkdir(join(folder, 'report.part', 'papers'), { recursive: true });
  // `rm` without `recursive` refuses a folder, and `cleanUp` swallows the refusal, so this
  // resolves and `papers` stays.
  await cleanUp(join(folder, 'report.part'));
  expect(await readdir(join(folder, 'report.part'))).toEqual(['papers']);
  await rm(folder, { recursive: true });
});

describe('a file in whose place another one is held', () => {
  const ownPlatform = process.platform;
  let folder: string;
  const from = () => join(folder, 'new');
  const to = () => join(folder, 'old');

  beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), 'held-'));
    await mkdir(from());
    await mkdir(to());
    await writeFile(join(to(), 'held'), ''); // every system refuses to replace a folder that holds something
  });

  afterEach(async () => {
    Object.defineProperty(process, 'platform', { value: ownPlatform });
    await rm(folder, { recursive: true });
  });

  it('moves on Windows as soon as it is released', async () => {
    Object.defineProperty(process, 'platform', { value: 'win32' });
    const moving = move(from(), to());
    // With a new try every 50 ms, `move` fails about three times before the release, far within
    // its limit of 5 s.
    await wait(120);
    await rm(join(to(), 'held'));
    await moving;
    expect(await readdir(folder)).toEqual(['old']);
  });

  it('is refused at once on other systems', async () => {
    Object.defineProperty(process, 'platform', { value: 'linux' });
    await expect(move(from(), to())).rejects.toThrow('ENOTEMPTY');
  });
});
