/*
 * Starts the program under different conditions and compares what the page is told with what lies
 * on disk. One test kills it repeatedly while settings are being changed; the others check that a
 * deployment file and an environment variable take effect at the start. `home` is replaced before
 * each test, which is why the paths are worked out at the time of each call.
 */
import { type MorvaAppSetting, WindowType } from '@shared/models';
import { type FrameLocator, type Page } from '@playwright/test';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, pageOf, test } from './support/program';

/** What an installation remembers, and what an IT department or a developer can tell it. */

let home: string;
const userData = () => join(home, 'Morva Pallex');
/**
 * Reads the file as it stands on disk. A half-written one would make `JSON.parse` throw, so
 * reading it after a kill is itself a check.
 */
const stored = async () =>
  JSON.parse(await readFile(join(userData(), 'morvapallexconfig.json'), 'utf8')) as Record<
    string,
    MorvaAppSetting
  >;

test.beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), 'morva-pallex-'));
});
test.afterEach(() => rm(home, { recursive: true, force: true }));

async function mainPage(page: Page, address: string): Promise<ReturnType<FrameLocator['locator']>> {
  await page.goto(address);
  return pageOf(page, WindowType.Main).locator('app-root');
}

test('the settings exist after the first start, and a change survives a kill at any moment', async ({
  startProgram,
  page,
}) => {
  const interval = async () => (await stored()).PeopleCountInterval.value;
  // The first round expects this initial value; each later one expects the number that the killed
  // run before it left in the file.
  let last: unknown = 300_000;
  for (let round = 0; round < 3; round++) {
    const program = await startProgram({ home });
    const main = await mainPage(page, program.address);
    expect(await interval()).toBe(last);
    await main.evaluate(() => {
      let value = 0;
      const change = () => ({ key: 'PeopleCountInterval', value: ++value, locked: false });
      // Without a delay the interval fires as often as the page allows, sending 1, 2, 3 and so on,
      // so that changes keep coming when the kill strikes.
      setInterval(() => appBridge.ipc.send('set-item-store-data', change()));
    });
    await expect.poll(interval).not.toBe(last);
    // A random wait of less than 50 ms moves the kill to another point of the writing in each
    // round.
    await page.waitForTimeout(Math.random() * 50);
    await program.stop('SIGKILL');
    // Read after the program has ended, so nothing changes the number before the next start, which
    // must leave it as it is.
    last = await interval();
    expect(Object.keys(await stored()).length).toBeGreaterThanOrEqual(21);
  }
  expect((await readdir(userData())).filter((name) => name.includes('damaged'))).toEqual([]);
});

test('a deployment file makes the installation managed, and its token stays out of the logs', async ({
  startProgram,
  page,
}) => {
  await mkdir(userData());
  const deployment = { PackageToken: 'TOKEN-7F3A', OndrixUrl: 'http://127.0.0.1:9' };
  // The file has to lie in the user data folder before the start, and that folder is made by hand
  // because the program has not run yet.
  await writeFile(join(userData(), 'morvapallex.json'), JSON.stringify(deployment));
  const program = await startProgram({ home });
  const main = await mainPage(page, program.address);

  expect(await main.evaluate(() => appBridge.ipc.invoke('[Event] Is Ondrix Managed'))).toBe(true);
  expect(await main.evaluate(() => appBridge.ipc.invoke('get-ondrix-url'))).toBe(deployment.OndrixUrl);
  // Gives the page something to report before the logs are examined, as a log of the renderer is
  // expected beside that of the main process.
  await main.evaluate(() => appBridge.ipc.send('log-error', ['a page', 'reports', 'something']));
  await program.stop();

  const names = await readdir(join(userData(), 'logs'));
  expect(names).toEqual(expect.arrayContaining(['MorvaPallex.main.log', 'MorvaPallex.renderer.log']));
  expect(await program.logs()).not.toContain(deployment.PackageToken);
});

test('the development switches put doubles in the place of devices and updater', async ({
  startProgram,
  page,
}) => {
  const updaterVersion = async (switches: string) => {
    // Each call starts a program of its own, because the switches are handed over in its
    // environment.
    const program = await startProgram({ env: { MORVA_PALLEX_DEV_SWITCHES: switches } });
    const main = await mainPage(page, program.address);
    const [versions] = (await main.evaluate(() => appBridge.ipc.invoke('get-app-version-info'))) as [
      { fwuToolVersion: string; zorSdkVersion: string },
    ];
    return versions;
  };
  expect(await updaterVersion('-mock:Devices -mock:PFWU')).toMatchObject({
    fwuToolVersion: 'FWU-mock',
    zorSdkVersion: '0.0.0',
  });
  expect((await updaterVersion('')).zorSdkVersion).not.toBe('0.0.0');
});
