import { readFile } from 'node:fs/promises';
import { runProgram } from '../../helpers/run-program';
import { powershell } from '../platform/powershell';

/** Each answers a text that stays the same as long as the process lives, however the clock is set. */
const readers: Partial<Record<NodeJS.Platform, (id: number) => Promise<string>>> = {
  // The time of somebody else's process is a secret.
  win32: (id) =>
    powershell(
      `$start = (Get-Process -Id $env:ID -ErrorAction SilentlyContinue).StartTime
      if ($start) { $start.ToFileTimeUtc() }`,
      { ID: String(id) },
    ),
  darwin: async (id) =>
    (await runProgram('ps', ['-o', 'lstart=', '-p', String(id)], { env: { TZ: 'UTC', LC_ALL: 'C' } })).stdout,
  linux: async (id) => {
    // The program's name comes first, in brackets, and may hold anything.
    const [state, ...fields] = (await readFile(`/proc/${id}/stat`, 'utf8')).split(') ').at(-1)!.split(' ');
    return state === 'Z' ? 'ended' : fields[18];
  },
};

/** When a process has started. Its number alone says little: the system gives it to others later. */
export async function startOf(id: number): Promise<string | undefined> {
  return (await readers[process.platform]?.(id))?.trim() || undefined;
}

/** Whether it is still that process. One that the system tells nothing of is taken for it. */
export async function isRunning(id: number, start: string | undefined): Promise<boolean> {
  try {
    process.kill(id, 0);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') return false;
  }
  const now = await startOf(id).catch(() => start);
  return start === undefined || now === start;
}
