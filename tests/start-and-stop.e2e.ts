/*
 * Checks the edges of the program's life: ending at a signal, surviving an error once its terminal
 * is gone, giving way to an already running instance, and turning strangers away from its local
 * server. Tests that need their own process call startProgram.
 */
import { request } from 'node:http';
import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import { expect, test, windowOf } from './support/program';

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  test(`ends at ${signal} with everything it started`, async ({ startProgram }) => {
    test.skip(process.platform === 'win32', 'Windows has no signals: it ends a program at once');
    const program = await startProgram();
    let children: number[] = [];
    // Keeps the last list of children for the check after the stop.
    const helperRuns = async () => (children = await program.simulate('desktop', 'children')).length > 1; // with the cloud
    await expect.poll(helperRuns).toBe(true);

    expect(await program.stop(signal)).toBe(0);

    // Signal 0 only asks whether a process exists; ESRCH means there is none.
    for (const child of children) expect(() => process.kill(child, 0)).toThrow('ESRCH');
    await expect(fetch(program.address)).rejects.toThrow();
  });
}

test('goes on when something fails after its terminal was closed', async ({ startProgram }) => {
  test.skip(process.platform === 'win32', 'Windows has no signals');
  // NODE_OPTIONS reaches the Node processes started below as well, so the script name picks the
  // one that gets the handler.
  const failing = `if (process.argv[1].endsWith('desktop.cjs')) process.on('SIGUSR2', () => { throw 'planted'; })`;
  const planting = `--import=data:text/javascript,${encodeURIComponent(failing)}`;
  const program = await startProgram({ env: { NODE_OPTIONS: planting } });
  // Closes the reading end, so what the program writes there from now on fails.
  program.process.stderr?.destroy();
  const giveUp = setTimeout(() => program.process.kill('SIGKILL'), 30_000); // one that spins hears nothing else

  await expect(async () => {
    program.process.kill('SIGUSR2');
    expect(await program.logs()).toContain('planted');
  }).toPass();

  // An answer proves that the program still runs and serves requests.
  expect(await program.simulate('desktop', 'children')).not.toEqual([]);
  clearTimeout(giveUp);
});

test('a second start on the same user data shows the running program and ends', async ({
  startProgram,
  program,
  desktop,
  bridge,
}) => {
  const main = windowOf(desktop, WindowType.Main);
  await expect(main).toBeVisible();
  // A window that has just loaded is shown once more.
  await expect(async () => {
    await bridge.send(EventsDescriptor.HideWindow);
    await expect(main).toBeHidden({ timeout: 1_000 });
  }).toPass();

  // startProgram rejects when the process ends early; code 0 marks an orderly end.
  await expect(startProgram({ home: program.home })).rejects.toThrow('ended with 0');

  await expect(main).toBeVisible();
});

test('the server answers only the page that has its key', async ({ startProgram }) => {
  const program = await startProgram();
  const address = new URL(program.address);
  const status = (path: string, headers: Record<string, string> = {}) =>
    new Promise<number>((resolve, reject) => {
      request({ host: '127.0.0.1', port: address.port, path, headers }, (response) => {
        // An unread body would keep the connection busy.
        response.resume();
        resolve(response.statusCode ?? 0);
      })
        .on('error', reject)
        .end();
    });

  expect(await status(address.pathname + address.search)).toBe(200);
  expect(await status('/')).toBe(403);
  expect(await status('/?key=wrong')).toBe(403);
  // The right key isn't enough: a foreign Origin or Host is refused too.
  expect(await status(address.pathname + address.search, { origin: 'http://elsewhere.example' })).toBe(403);
  expect(await status(address.pathname + address.search, { host: 'elsewhere.example' })).toBe(403);
});
