/*
 * Runs the updater service against a tool built once for all tests and against simulated devices
 * that start anew for each one. Most tests attach a device, hand its numbers to updateFirmware
 * together with a real firmware package, and compare the exit code and the progress with what the
 * device tells afterwards. The order of setup matters: the package is written into the folder that
 * the build has made, and the environment is stubbed before the devices' program starts.
 */
import { enumFirmwareOptionGUIDS, type FirmwareUpdateOption, ReturnCodeType } from '@shared/models';
import { chmodSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { buildProgram } from '../../../../tests/support/built-program';
import { TestClock } from '../../../../tests/support/clock';
import { newestFirmware, order, startProgram, type ToldProgram } from '../../../../tests/support/updater';
import { PallexFirmwareUpdaterServiceMock } from './pallex-firmware-updater-mock.service';
import { PallexFirmwareUpdaterService } from './pallex-firmware-updater.service';
import { UpdateReturnCodeService } from './update-return-code.service';
import { UtilityService } from '../platform/utility.service';

let folder: string;
let tool: string;
let image: string;
let devices: ToldProgram;

beforeAll(async () => {
  ({ folder, program: tool } = buildProgram('firmware-updater'));
  image = join(folder, 'altus-75.zip');
  writeFileSync(image, await newestFirmware('altus-75'));
});
afterAll(() => rmSync(folder, { recursive: true }));

beforeEach(async () => {
  vi.stubEnv('XDG_CONFIG_HOME', folder);
  vi.stubEnv('SIMULATED_DEVICES_MEMORY', 'on');
  devices = await startProgram();
});
afterEach(async () => {
  await devices.end();
  vi.unstubAllEnvs();
});

const updater = (path = tool) =>
  new PallexFirmwareUpdaterService(
    new UtilityService(),
    { began: async () => undefined },
    { appDataFolder: folder },
    path,
  );

it('gives a device new firmware and tells how far it is', async () => {
  const { productID, ESN } = await devices.attach('altus-75');
  const progress: number[] = [];
  const code = await updater().updateFirmware(productID, image, ESN, (percent) => progress.push(percent));
  expect(code).toBe(0);
  // Only the beginning and the end are pinned down, so the tool may report other steps in between.
  expect(progress.slice(0, 3)).toEqual([0, 5, 10]);
  expect(progress.at(-1)).toBe(100);
  await devices.quiet();
  expect(await devices.device('Morva Altus 75').getFirmwareVersionAsync()).toBe('3.12.4');
});

it('passes on how the tool ended, also when it broke off', async () => {
  const { productID, ESN } = await devices.attach('altus-75');
  const update = () => updater().updateFirmware(productID, image, ESN, () => undefined);
  order({ exitCode: 28 });
  // An exit code other than 0 is no exception here: updateFirmware resolves with it, and its
  // caller decides what 28 means.
  expect(await update()).toBe(28);
  order({ breaksOff: true });
  expect(await update()).toBe(undefined);
  await devices.quiet();
  // Breaking off leaves the device in update mode, which shows that the second run had really
  // begun on it.
  expect(devices.device('Morva Altus 75').isInFirmwareUpdateMode).toBe(true);
});

it('tells the tool the choices in the numbers that it knows', async () => {
  const echo = join(folder, 'echo');
  // Stands in the tool's place and writes its arguments into a file, which is complete once
  // updateFirmware has resolved, as that waits for the process to end.
  writeFileSync(echo, `#!/bin/sh\necho "$@" > ${folder}/heard\n`);
  chmodSync(echo, 0o755);
  const { LANG, REGION, TUNE, MICROPHONE } = enumFirmwareOptionGUIDS;
  const choose = (guid: enumFirmwareOptionGUIDS, value: FirmwareUpdateOption['value']) => ({
    guid,
    name: guid,
    value,
  });
  // The order differs on purpose from the one expected below. The microphone has no argument of
  // the tool, so its choice is dropped.
  const options = [choose(TUNE, 7), choose(LANG, '26'), choose(REGION, 12), choose(MICROPHONE, true)];
  await updater(echo).updateFirmware(4325, image, 'S1', () => undefined, options);
  const heard = readFileSync(join(folder, 'heard'), 'utf8').trim();
  // Product 4325 becomes 10e5 and language 26 becomes 1a, both hexadecimal, while region 12 and
  // tune 7 stay decimal.
  expect(heard).toBe(`-p 10e5 -f ${image} -alltargets -d -l -esn S1 -region 12 -lang 1a -tuneregion 7`);
});

it('says what is missing', async () => {
  const update = (path: string, file: string) => updater(path).updateFirmware(1, file, '', () => undefined);
  await expect(update(tool, '/no/image')).rejects.toThrow(
    "The specified firmware image file '/no/image' cannot be found",
  );
  await expect(update('/no/tool', image)).rejects.toThrow('The firmware updater tool cannot be found');
  // The package exists, so it passes the check for the tool, but the system can't start it as a
  // program. That error comes back wrapped.
  await expect(update(image, image)).rejects.toThrow('The firmware updater tool interoperability issue (');
  expect([updater('').isFwuToolInstalledOnSystem(), updater().isFwuToolInstalledOnSystem()]).toEqual([
    false,
    true,
  ]);
  expect(await updater().getFirmwareUpdaterVersion()).toBe('7.4.2');
});

it('has a double for development that ends as the developer wishes', async () => {
  const end = async (switches: string) => {
    const clock = new TestClock();
    const progress: number[] = [];
    const double = new PallexFirmwareUpdaterServiceMock({ getEnvVariable: () => switches }, clock);
    // Not awaited yet: the double waits for the test's clock, which moves only in the next step.
    const code = double.updateFirmware(1, image, '', (percent) => progress.push(percent));
    await clock.pass(60_000);
    expect(progress.at(-1)).toBe(100);
    return code;
  };
  expect([await end('-mock:PFWU'), await end('-mock:PFWU=28 -mock:Devices')]).toEqual([0, 28]);
});

// A code without an entry, such as 123, keeps its number but gets the general error. No code at
// all becomes -1.
it.each([
  [0, 0, ReturnCodeType.Success],
  [28, 28, ReturnCodeType.Info],
  [22, 22, ReturnCodeType.Error],
  [123, 123, ReturnCodeType.Error],
  [undefined, -1, ReturnCodeType.Error],
])('words exit code %s as %s of kind %s', (exitCode, code, type) => {
  expect(new UpdateReturnCodeService().onUpdateReturnCode(exitCode)).toMatchObject({ code, type });
});
