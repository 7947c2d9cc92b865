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

/** Asks them to end, and ends those that don't. */
export async function endChildren(): Promise<void> {
  const ended = [...running].map(
    (child) =>
      new Promise<void>((resolve) => {
        if (child.pid === undefined) return resolve(); // it never started
        child.once('exit', () => resolve());
        child.kill();
        setTimeout(() => child.kill('SIGKILL'), graceMs);
      }),
  );
  await Promise.all(ended);
}
