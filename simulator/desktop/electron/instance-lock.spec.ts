/*
 * Tests the instance lock with real processes, since it must survive their being killed. A small
 * program is bundled once into a temporary folder and then started repeatedly on data folders
 * there. What it prints tells whether it became the first instance, was greeted by a running one,
 * or failed.
 */
import { buildSync } from 'esbuild';
import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, mkdirSync, mkdtempSync, rmSync, utimesSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, it } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'lock-'));
const script = join(folder, 'start.cjs');
const started: ChildProcess[] = [];

/** A program that takes the lock and tells what it found; the first instance tells of later ones, too. */
const source = `
  import { InstanceLock } from './instance-lock';
  const lock = new InstanceLock(process.argv[2], ({ argv }) => console.log('again', argv.at(-1)), () => 'hello');
  const found = lock.acquire({ argv: process.argv, workingDirectory: '' });
  console.log(found ?? 'first');
  if (found === undefined) setInterval(() => undefined, 1000);
`;

beforeAll(() => {
  // Bundled to plain JavaScript so that the children can run it with Node alone.
  buildSync({
    stdin: { contents: source, resolveDir: __dirname, loader: 'ts' },
    bundle: true,
    platform: 'node',
    outfile: script,
  });
});

afterAll(() => {
  // First instances keep themselves alive with a timer, so they have to be killed.
  for (const child of started) child.kill('SIGKILL');
  rmSync(folder, { recursive: true, force: true });
});

function start(data: string, argument = '', options: SpawnOptions = {}): ChildProcess {
  const child = spawn(process.execPath, [script, data, argument], {
    stdio: ['ignore', 'pipe', 'inherit'],
    ...options,
  });
  started.push(child);
  return child;
}

/**
 * Takes the first piece of output that arrives from now on; anything printed earlier must have
 * been read already.
 */
const nextLine = async (child: ChildProcess): Promise<string> =>
  String((await once(child.stdout!, 'data'))[0]).trim();

it.each([
  ['a usual place', 'data'],
  ['a path too long for a socket', `data-${'x'.repeat(120)}`],
])(
  'lets one instance run, tells it of later ones, and outlives its violent end: %s',
  async (_where, name) => {
    const data = join(folder, name);
    const first = start(data, 'one');
    expect(await nextLine(first)).toBe('first');

    // Listens before the second start, or its message could arrive unheard.
    const toldAgain = nextLine(first);
    // Reading to the end of the output also shows that the later instance exits by itself.
    expect((await text(start(data, 'two').stdout!)).trim()).toBe('hello');
    expect(await toldAgain).toBe('again two');

    first.kill('SIGKILL');
    await once(first, 'exit');
    // The killed instance may leave its socket file behind; the next start must find it unanswered
    // and take over.
    expect(await nextLine(start(data, 'three'))).toBe('first');
  },
);

it('lets one of several run that start at once after a crash, even one in the middle of a start', async () => {
  const data = join(folder, 'crashed');
  const crashed = start(data);
  await nextLine(crashed);
  crashed.kill('SIGKILL');
  await once(crashed, 'exit');
  mkdirSync(join(data, 'Instance.turn'));
  // Dates the leftover turn to 1970, far beyond the ten seconds after which a start clears it
  // away; a fresh one would make the starts wait.
  utimesSync(join(data, 'Instance.turn'), 0, 0);

  const found = await Promise.all(Array.from({ length: 6 }, () => nextLine(start(data))));

  // The other five must have been greeted by the winner, not have replaced its socket.
  expect(found.filter((line) => line === 'first')).toHaveLength(1);
});

it('ends a start that may not write to the folder, or not speak to the one that runs there', async () => {
  const nobody = process.getuid?.() === 0 ? { uid: 65534 } : {}; // root may do everything
  const refusal = (data: string) =>
    text(start(data, '', { stdio: ['ignore', 'ignore', 'pipe'], ...nobody }).stderr!);
  const data = join(folder, 'of-somebody-else');
  await nextLine(start(data));
  // `mkdtempSync` makes the folder for its owner only; the other user has to get through it to the
  // script and the data.
  chmodSync(folder, 0o755);
  chmodSync(join(data, 'Instance'), 0);

  // Here making the turn directory fails already, before the socket is tried.
  chmodSync(data, 0o555);
  expect(await refusal(data)).toContain('EACCES');
  // Now the turn can be taken, and the refusal comes from connecting to the socket without
  // permissions.
  chmodSync(data, 0o777);
  expect(await refusal(data)).toContain('EACCES');
});
