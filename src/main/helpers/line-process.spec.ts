/*
 * Runs short scripts as real Node processes through `startLineProcess` and checks what callers
 * build on: whole lines, the exit code, and failures to start or to write. `lines` is complete
 * only once `ended` has resolved, so the tests await that first.
 */
import { expect, it } from 'vitest';
import { startLineProcess } from './line-process';

/** Runs a few lines of script as a program of its own. */
async function run(script: string) {
  const lines: string[] = [];
  const program = await startLineProcess(process.execPath, ['-e', script], (line) => void lines.push(line));
  return { ...program, lines };
}

it('joins lines that come in pieces, whatever ends them', async () => {
  // The return after `first` ends that line, and the newline opening the next piece adds only an
  // empty one, which is dropped. 0xc3 and 0xb6 are the two UTF-8 bytes of ö, sent apart.
  const pieces = ['first\r', '\nsec', 'ond\n\n  10 %\r  20 %\r', 'Gr', [0xc3], [0xb6], 'ße', '\nlast'];
  const program = await run(`
    const pieces = ${JSON.stringify(pieces)};
    const next = () => {
      const piece = pieces.shift();
      if (piece) process.stdout.write(typeof piece === 'string' ? piece : Buffer.from(piece), () => setTimeout(next, 5));
      else process.exitCode = 7;
    };
    next();`);
  expect(await program.ended).toBe(7);
  expect(program.lines).toEqual(['first', 'second', '  10 %', '  20 %', 'Größe', 'last']);
});

it('is not held up by a program that complains a lot', async () => {
  // Standard error is ignored from the start, so a million characters can't fill a pipe that
  // nobody reads.
  const program = await run(`process.stderr.write('x'.repeat(1e6), () => console.log('done'))`);
  expect(await program.ended).toBe(0);
  expect(program.lines).toEqual(['done']);
});

it('fails to start what is no program', async () => {
  await expect(startLineProcess('/no/such/program', [], () => undefined)).rejects.toThrow('ENOENT');
  await expect(startLineProcess(__filename, [], () => undefined)).rejects.toThrow('EACCES');
});

it('tells the writer when the program no longer listens', async () => {
  const program = await run(`process.stdin.once('data', (text) => console.log('heard ' + text))`);
  await program.write('a word\n');
  program.kill();
  await program.ended;
  await expect(program.write('another\n')).rejects.toThrow();
});
