/*
 * Plays the updater and the program in one process: news is written as a file into a temporary
 * folder, the desk's mailbox takes it, and the SDK then reports the device in its new state. Each
 * step waits for the devices to be quiet before it looks.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { startProgram } from './testing';
import { tellDevice } from './updater-mailbox';

const home = mkdtempSync(join(tmpdir(), 'simulated-devices-'));
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(home, { recursive: true, force: true });
});

it('lets the updater put a device into update mode and give it a new version', async () => {
  // Both variables must be set before the desk is built, as it reads them only then.
  vi.stubEnv('XDG_CONFIG_HOME', home);
  vi.stubEnv('SIMULATED_DEVICES_MEMORY', 'on');
  const program = await startProgram();
  const { productID, ESN } = await program.attach('altus-75');

  expect(await tellDevice({ productID, serial: ESN, isInUpdateMode: true })).toBe(true);
  await program.quiet();
  expect(program.device('Morva Altus 75')).toMatchObject({ isInFirmwareUpdateMode: true, ESN: 'UNKNOWN' });

  expect(await tellDevice({ productID, isInUpdateMode: false, version: '4.0.0' })).toBe(true);
  await program.quiet();
  expect(program.device('Morva Altus 75')).toMatchObject({ isInFirmwareUpdateMode: false, ESN });
  expect(await program.device('Morva Altus 75').getFirmwareVersionAsync()).toBe('4.0.0');

  // Nobody takes this news, so the call gives up after 100 ms and removes its file.
  expect(await tellDevice({ productID: 1, isInUpdateMode: true }, 100)).toBe(false);
  await program.end();
});
