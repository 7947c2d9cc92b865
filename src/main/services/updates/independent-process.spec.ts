/*
 * Runs real Node processes through `startIndependentProcess` to check how lines, exit codes and
 * start failures come back, and that the started program outlives its starter. Output folders and
 * the files that processes signal each other with share one temporary folder per test.
 */
import { spawn } from 'node:child_process';
import { buildSync } from 'esbuild';
import { existsSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startIndependentProcess } from './independent-process';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'independent-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

it('hands over each line and the way the program ended', async () => {
  const lines: string[] = [];
  const run = async (script: string) => {
    const program = await startIndependentProcess(process.execPath, ['-e', script], folder, (line) =>
      lines.push(line),
    );
    return program.ended;
  };
  // The 150 ms pause is longer than the 100 ms between two looks at the output file, so the reader
  // has to carry on past an end of file to hear "last".
  expect(
    await run(`console.log('first'); setTimeout(() => { console.log('last'); process.exitCode = 7 }, 150)`),
  ).toBe(7);
  expect(lines).toEqual(['first', 'last']);
  expect(await run(`process.kill(process.pid, 'SIGKILL')`)).toBe(null);
  await expect(startIndependentProcess('/no/such/program', [], folder, () => undefined)).rejects.toThrow(
    'ENOENT',
  );
  // Covers all three runs: the folder goes when `ended` settles, and also when the spawn fails.
  expect(readdirSync(folder)).toEqual([]);
});

it('lets a program reach its end after this one has gone', async () => {
  const [order, proof] = [join(folder, 'order'), join(folder, 'done')];
  const child = join(folder, 'child.cjs');
  writeFileSync(
    child,
    `const { existsSync, writeFileSync } = require('fs');
    setInterval(() => {
      console.log('still here');
      if (!existsSync(${JSON.stringify(order)})) return;
      writeFileSync(${JSON.stringify(proof)}, '');
      process.exit();
    }, 20);`,
  );
  const parent = join(folder, 'parent.cjs');
  // The parent is run by plain Node, so the TypeScript module is bundled into it first.
  buildSync({
    stdin: {
      contents: `import { startIndependentProcess } from './src/main/services/updates/independent-process';
        const [child, folder] = ${JSON.stringify([child, folder])};
        startIndependentProcess(process.execPath, [child], folder, () => process.exit());`,
      resolveDir: process.cwd(),
    },
    outfile: parent,
    bundle: true,
    platform: 'node',
  });
  const code = await new Promise((resolve) => spawn(process.execPath, [parent]).once('exit', resolve));
  expect(code).toBe(0);
  // Given only after the parent has exited, so `proof` can come only from a child that kept
  // printing without it.
  writeFileSync(order, '');
  await vi.waitFor(() => expect(existsSync(proof)).toBe(true));
});
