import { spawn } from 'node:child_process';
import { once } from 'node:events';

/** A running program that is talked to in lines of text. */
export interface LineProcess {
  /** Resolves the exit code once the last line has been heard; none after a signal. Never fails. */
  readonly ended: Promise<number | null>;
  /** Fails when the program no longer listens. */
  write(text: string): Promise<void>;
  /** Not for a program that writes to a device. */
  kill(): void;
}

/** Resolves once the program runs. `onLine` gets whole lines without their ends, and no empty ones. */
export async function startLineProcess(
  path: string,
  args: readonly string[],
  onLine: (line: string) => void,
): Promise<LineProcess> {
  const child = spawn(path, args, { stdio: ['pipe', 'pipe', 'ignore'], windowsHide: true });
  const ended = new Promise<number | null>((resolve) => child.once('close', resolve));
  child.stdin.on('error', () => undefined); // whoever writes is told
  readLines(child.stdout, onLine);
  await once(child, 'spawn');
  return {
    ended,
    write: (text) =>
      new Promise((resolve, reject) =>
        child.stdin.write(text, (error) => (error ? reject(error) : resolve())),
      ),
    kill: () => void child.kill(),
  };
}

/** A line can come in several pieces, and a single return ends it too: so a progress line is written anew. */
export function readLines(output: NodeJS.ReadableStream, onLine: (line: string) => void): void {
  let begun = '';
  output.setEncoding('utf8');
  output.on('data', (piece: string) => {
    const lines = (begun + piece).split(/[\r\n]+/);
    begun = lines.pop() ?? '';
    lines.filter(Boolean).forEach(onLine);
  });
  output.on('end', () => begun && onLine(begun));
}
