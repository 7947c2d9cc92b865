/*
 * Checks that settings are kept, refused, applied with a restart and forgotten as a whole. The
 * tests go through read and write, which find settings by name, as the guids would say little
 * here. Memory is switched on and pointed at a temporary folder, which is removed after each test,
 * so no test finds the settings of another.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { commands } from '../controls';
import { type DeviceType, enumAPIReturnCode } from '../index';
import { startProgram, type ToldProgram } from '../testing';

let program: ToldProgram;
const home = mkdtempSync(join(tmpdir(), 'simulated-devices-'));

beforeEach(async () => {
  // The environment has to be set before the program starts, as a desk reads its conditions once,
  // when it is made.
  vi.stubEnv('XDG_CONFIG_HOME', home);
  vi.stubEnv('SIMULATED_DEVICES_MEMORY', 'on');
  program = await startProgram();
});
afterEach(async () => {
  // The program ends first, while its folder and environment still stand.
  await program.end();
  vi.unstubAllEnvs();
  rmSync(home, { recursive: true, force: true });
});

const read = async (device: DeviceType, name: string) => {
  const { settingInfo } = await device.getSettingsAsync();
  return settingInfo.find((setting) => setting.name === name)!;
};

/**
 * Sends back the device's own rows with new values. A name that the device doesn't have is left
 * out without an error, so a misspelt one writes nothing.
 */
async function write(device: DeviceType, values: Record<string, string | number>): Promise<unknown> {
  const { settingInfo } = await device.getSettingsAsync();
  const changed = settingInfo.filter(({ name }) => name in values);
  return device.setSettingsAsync({
    settingInfo: changed.map((row) => ({ ...row, currValue: values[row.name] })),
  });
}

it('keeps what was written, also when the program starts anew', async () => {
  const headset = await program.attach('altus-75');
  await write(headset, { Sidetone: 3, 'Headset name': 'Mine' });
  expect(await read(headset, 'Sidetone')).toMatchObject({ currValue: 3 });

  // The same folder serves both programs, so the 3 can only come from what the first one stored.
  await program.end();
  program = await startProgram();
  const again = await program.attach('altus-75');
  expect(await read(again, 'Sidetone')).toMatchObject({ currValue: 3 });
  expect(await again.getUserDefinedDeviceNameAsync()).toBe('Mine');

  // A reset clears the memory, and the headset is back at 2, its value from the factory.
  commands.reset();
  expect(await read(await program.attach('altus-75'), 'Sidetone')).toMatchObject({ currValue: 2 });
});

it.each<Record<string, string | number>>([
  { 'Auto sleep timer': 99 },
  { 'Headset name': '' },
  { 'Headset name': 'é'.repeat(16) }, // 32 bytes
])('writes nothing when one value is wrong: %o', async (wrong) => {
  const headset = await program.attach('altus-75');
  const refused = { code: enumAPIReturnCode.Device_WriteFail };
  // Sidetone 0 is a good value, so that it stays at 2 shows that the wrong row stopped the whole
  // write.
  await expect(write(headset, { Sidetone: 0, ...wrong })).rejects.toMatchObject(refused);
  expect(await read(headset, 'Sidetone')).toMatchObject({ currValue: 2 });
});

it('restarts for a setting that needs it, and says so', async () => {
  const headset = await program.attach('altus-75');
  const language = { 'Voice guidance language': 1 };
  // The rejection doesn't mean that the write failed: the value is stored before the restart, as
  // the read below shows.
  await expect(write(headset, language)).rejects.toMatchObject({ code: enumAPIReturnCode.Device_Rebooted });
  await program.quiet();
  expect(program.told.slice(-2)).toEqual(['detach Morva Altus 75', 'attach Morva Altus 75']);
  // The headset was detached and attached again, so it is looked up anew.
  expect(await read(program.device('Morva Altus 75'), 'Voice guidance language')).toMatchObject({
    currValue: 1,
  });
  await expect(write(program.device('Morva Altus 75'), language)).resolves.toBeDefined(); // unchanged
});

it('forgets settings with a factory reset, but not its firmware', async () => {
  // A version set by the test can be told from a restored one after the reset.
  const camera = await program.attach('vidora-50', { parts: { firmware: { version: '6.0.0' } } });
  await camera.setPasswordProvisioningAsync('secret');
  await camera.setZoomAsync(2);
  await camera.resetSettingsAsync();
  await program.quiet();
  const again = program.device('Morva Vidora 50');
  expect(await again.isSettingProtectionEnabledAsync()).toBe(false);
  expect(await again.getZoomAsync()).toBe(1);
  expect(await again.getFirmwareVersionAsync()).toBe('6.0.0');
  await expect(
    (await program.attach('vidora-control', { features: [] })).resetSettingsAsync(),
  ).rejects.toMatchObject({
    code: enumAPIReturnCode.No_FactorySupported,
  });
});
