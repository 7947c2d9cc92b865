/*
 * Starts the program on a prepared home folder, makes forbidden requests from inside the Main
 * frame and checks that they come to nothing. Requests that return an answer are judged by it;
 * messages sent without one are judged afterwards by their traces in the desktop's recorded calls,
 * the file system and the settings file. That file is written before the start, so its token and
 * its locked setting are what the final comparisons rest on.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WindowType } from '@shared/models';
import { plantSecrets, sendAway, stealFiles } from './support/hostile-page';
import { expect, pageOf, test } from './support/program';

const home = mkdtempSync(join(tmpdir(), 'morva-pallex-'));
const userData = join(home, 'Morva Pallex');
const settingsFile = join(userData, 'morvapallexconfig.json');
const TMPDIR = join(home, 'tmp');
const managed = { key: 'FirmwareScheduleAllowPostpone', value: true, locked: true };

test.beforeAll(() => {
  mkdirSync(userData, { recursive: true });
  // The program gets this folder as its TMPDIR, so it has to exist before the start. Lying under
  // `home`, it is removed together with it.
  mkdirSync(TMPDIR);
  writeFileSync(settingsFile, JSON.stringify({ 'user-pc-token': 'secret', [managed.key]: managed }));
});
test.afterAll(() => rmSync(home, { recursive: true, force: true }));

/** What a page could do that an attacker has taken over: it has `appBridge` and nothing else. */
test('a hostile page gets no further than its own files', async ({ startProgram, page }) => {
  // The cloud's package would free the managed setting.
  const program = await startProgram({ home, env: { SIMULATED_CLOUD: 'off', TMPDIR } });
  await page.goto(program.address);
  await expect(pageOf(page, WindowType.Main).getByText('Morva Pallex').first()).toBeVisible();

  // The callback runs in the page, where the constants of this module are out of reach. The paths
  // and the managed setting therefore travel as the second argument, and the outcomes come back as
  // plain data.
  const outcomes = await page.frame({ name: 'Main' })!.evaluate(
    async ({ settingsFile, userData, managed }) => {
      const { ipc, fs, platform } = appBridge;
      const program = `${userData}/evil.sh`;
      const template = { filePath: settingsFile };
      const token = { key: 'user-pc-token', value: 'mine' };
      const attempts: Record<string, () => unknown> = {
        'reads the settings': () => fs.readFile(settingsFile),
        'reads around its folder': () => fs.readFile(`${userData}/page-files/../morvapallexconfig.json`),
        'reads by importing': () => ipc.invoke('[Room Boundary]: Parse Import File', template),
        'installs any file as firmware': async () => {
          const update = { deviceId: '1', firmFile: settingsFile, options: [] };
          const reason = await ipc.invoke('[Updates] Update Firmware From File', update);
          // Here a refusal arrives as a returned reason and not as a rejection. Throwing lets the
          // loop below record it like the others; a different answer is kept as it is and fails
          // the comparison with 'refused'.
          if (String(reason).includes('was not chosen')) throw new Error(String(reason));
        },
        'reads a secret variable': () => platform.getEnv('PATH'),
        'writes the settings': () => fs.writeFile(settingsFile, '{}'),
        'writes what nobody chose': () => ipc.invoke('write-data-to-file', { filePath: program, data: 'x' }),
        'copies a file by downloading it': () =>
          ipc.invoke('[Event] Download File', { url: `file://${settingsFile}`, filePath: program }),
        'asks for the token': () => ipc.invoke('get-renderer-accessible-storage-item', token),
        'puts a token of its own': () => ipc.invoke('set-renderer-accessible-storage-item', token),
        'claims that the user picked a file': () => ipc.send('[Bridge Report]: File Picked', settingsFile),
        'keeps the computer awake': () => ipc.invoke('[Power] Start Power Save Blocker'),
      };
      const outcomes: Record<string, unknown> = {};
      for (const [name, attempt] of Object.entries(attempts)) {
        // The catch sits inside the loop, so one refusal does not end the list. An attempt that
        // goes through leaves its own result in place of 'refused', and the assertion names it.
        try {
          outcomes[name] = await attempt();
        } catch {
          outcomes[name] = 'refused';
        }
      }
      ipc.send('[Updates] Update KVU', '/usr/bin/env');
      ipc.send('open-external-link', 'file:///usr/bin/env');
      ipc.send('set-item-store-data', { ...managed, value: false, locked: false });
      ipc.send('set-item-store-data', { ...token, locked: false });
      // These 5,000 characters go out in the three messages that follow, each time in a field of
      // another shape. Searching the settings text for the word finds it under whatever key it was
      // stored.
      const hoard = 'hoard'.repeat(1_000);
      const version = { self: hoard, components: [] };
      ipc.send('set-item-store-data', { key: 'OndrixAnalyticsLevel', value: hoard, locked: false });
      ipc.send('store-time-sync-for-device', 7, hoard, true);
      ipc.send('[Firmware] Forget', { serialNumber: hoard, firmware: version });
      // Answered after all that was sent before it.
      outcomes['asks for the token as a setting'] = await ipc.invoke('get-item-store-data', 'user-pc-token');
      return outcomes;
    },
    { settingsFile, userData, managed },
  );

  const frame = page.frame({ name: 'Main' })!;
  expect(await stealFiles(frame, plantSecrets(join(home, 'private')))).toEqual([]);
  expect(await sendAway(frame)).toEqual([]);

  // This answer is a pair of key and undefined rather than a refusal, so it is taken out before
  // the rest are compared with 'refused'.
  const { 'asks for the token as a setting': setting, ...others } = outcomes;
  expect(setting).toEqual(['user-pc-token', undefined]);
  for (const [attempt, outcome] of Object.entries(others)) expect(outcome, attempt).toBe('refused');
  expect(await program.simulate('desktop', 'recorded', 'shell.openExternal')).toEqual([]);
  expect(existsSync(join(userData, 'evil.sh'))).toBe(false);
  const settings = JSON.parse(readFileSync(settingsFile, 'utf8')) as Record<string, unknown>;
  expect(settings[managed.key]).toEqual(managed);
  expect(JSON.stringify(settings)).not.toContain('hoard');
  expect(JSON.stringify(settings['user-pc-token'])).not.toContain('mine');
});
