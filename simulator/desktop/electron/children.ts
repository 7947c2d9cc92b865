import type { ChildProcess } from 'node:child_process';
import { subscribe } from 'node:diagnostics_channel';

const running = new Set<ChildProcess>();

/** Remembers the programs that the program starts, so that none is left behind. */
export function watchChildren(): void {
  subscribe('child_process', (message) => {
    const child = (message as { process: ChildProcess }).process;
    running.add(child);
    child.once('exit', () => running.delete(child));
  });
}

export const runningChildren = (): number[] => [...running].flatMap(({ pid }) => pid ?? []);

const graceMs = 1000;

/** What leads a process group of its own is meant to outlive the program: nobody may cut off a firmware update. */
function isIndependent(pid: number): boolean {
  try {
    return process.kill(-pid, 0);
  } catch {
    return false;
  }
}

/** Asks them to end, and ends those that don't. */
export async function endChildren(): Promise<void> {
  const ended = [...running].map(
    (child) =>
      new Promise<void>((resolve) => {
        if (child.pid === undefined || isIndependent(child.pid)) return resolve();
        child.once('exit', () => resolve());
        child.kill();
        setTimeout(() => child.kill('SIGKILL'), graceMs);
      }),
  );
  await Promise.all(ended);
}
