import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { type FileHandle, open } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { cleanUpFolder } from '../../helpers/file-helpers';
import { readLines } from '../../helpers/line-process';
import { wait } from '../../helpers/time';
import { makeWorkFolder } from '../../helpers/work-folder';
import { isRunning } from './process-start';

const LOOK_EVERY_MS = 100;

/** How often the system is asked for a program that is no child of this one. */
const ASK_EVERY_MS = 2_000;

export interface RunningProcess {
  readonly pid: number;
  /** See `startOf`. */
  readonly start?: string;
  /** The file that its lines go to. */
  readonly output: string;
}

/**
 * Starts a program that must reach its end whatever becomes of this one. Its lines travel through a file, since a pipe
 * that nobody reads any more would end it. Resolves once it runs.
 *
 * @param parent as for `makeWorkFolder`
 */
export async function startIndependentProcess(
  path: string,
  args: readonly string[],
  parent: string,
  onLine: (line: string) => void,
): Promise<
  RunningProcess & {
    /** Resolves the exit code once the last line has been heard; none after a signal. */
    readonly ended: Promise<number | null>;
  }
> {
  const folder = await makeWorkFolder(parent, 'output');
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
    const ended = Promise.all([exit, hear(file, exit, onLine)]).then(([[code]]) => code);
    return {
      pid: child.pid!,
      output: file,
      ended: ended.finally(() => cleanUpFolder(folder)),
    };
  } catch (error) {
    await cleanUpFolder(folder);
    throw error;
  } finally {
    await output.close();
  }
}

/** Goes on with a program that an earlier run of this one has started; answers nothing if that has ended. */
export async function rejoinIndependentProcess(
  { pid, start, output }: RunningProcess,
  onLine: (line: string) => void,
): Promise<{ readonly ended: Promise<unknown> } | undefined> {
  if (!(await isRunning(pid, start))) return undefined;
  const end = (async () => {
    while (await isRunning(pid, start)) await wait(ASK_EVERY_MS);
  })();
  return { ended: Promise.allSettled([end, hear(output, end, onLine)]) };
}

async function hear(file: string, end: Promise<unknown>, onLine: (line: string) => void): Promise<void> {
  const lines = Readable.from(follow(await open(file), end), { objectMode: false });
  readLines(lines, onLine);
  await once(lines, 'end');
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
