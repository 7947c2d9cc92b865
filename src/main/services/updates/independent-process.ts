import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { type FileHandle, mkdtemp, open, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { readLines } from '../../helpers/line-process';

const LOOK_EVERY_MS = 100;

/**
 * Starts a program that must reach its end whatever becomes of this one. Its lines travel through a file, since a pipe
 * that nobody reads any more would end it. Resolves once it runs.
 */
export async function startIndependentProcess(
  path: string,
  args: readonly string[],
  onLine: (line: string) => void,
): Promise<{
  /** Resolves the exit code once the last line has been heard; none after a signal. */
  readonly ended: Promise<number | null>;
}> {
  const folder = await mkdtemp(join(tmpdir(), 'output-'));
  const file = join(folder, 'lines');
  const output = await open(file, 'w');
  try {
    const child = spawn(path, args, {
      stdio: ['ignore', output.fd, 'ignore'],
      detached: true,
      windowsHide: true,
    });
    await once(child, 'spawn');
    const exit = once(child, 'exit') as Promise<[code: number | null]>;
    const lines = Readable.from(follow(await open(file), exit), { objectMode: false });
    readLines(lines, onLine);
    const ended = Promise.all([exit, once(lines, 'end')]).then(([[code]]) => code);
    return { ended: ended.finally(() => rm(folder, { recursive: true, force: true })) };
  } catch (error) {
    await rm(folder, { recursive: true, force: true });
    throw error;
  } finally {
    await output.close();
  }
}

/** What is written to a file until its writer has ended. */
async function* follow(file: FileHandle, end: Promise<unknown>): AsyncGenerator<Buffer> {
  let hasEnded = false;
  const ending = end.then(() => (hasEnded = true));
  try {
    for (;;) {
      const isWhole = hasEnded;
      const { buffer, bytesRead } = await file.read();
      if (bytesRead > 0) yield buffer.subarray(0, bytesRead);
      else if (isWhole) return;
      else await Promise.race([ending, wait(LOOK_EVERY_MS)]);
    }
  } finally {
    await file.close();
  }
}
