/*
 * Runs whole reports through DiagnosticsService, with simulated devices, a test clock and real
 * files in a temporary folder that is new for each test. What the windows are told and what is
 * logged goes into two lists, and the finished zip is read back. The tests watch those lists to
 * learn how far a report has come, then cancel it, let a device answer or let time pass. They
 * cover which files are taken, how devices are described, and how a report ends when it is
 * cancelled, can't be written or has to wait.
 */
import { enumAPIReturnCode } from '@shared/models';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestClock } from '../../../../tests/support/clock';
import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { readZip } from '../../../../tests/support/zip';
import { DiagnosticsService } from './diagnostics.service';

let folder: string;
let target: string;
let services: DeviceServices;
let clock: TestClock;
/**
 * What the windows were told, in order; the last entry shows how far a report has come.
 */
let told: string[];
let log: string[];

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'diagnostics-'));
  target = join(folder, 'report.zip');
  services = await startDeviceServices();
  clock = new TestClock();
  told = [];
  log = [];
});
afterEach(async () => {
  await services.end();
  rmSync(folder, { recursive: true });
});

/**
 * Writes a file below the test folder, with its own path as text unless another is given, and
 * returns the whole path.
 */
const file = (path: string, text = path) => {
  const whole = join(folder, path);
  mkdirSync(dirname(whole), { recursive: true });
  writeFileSync(whole, text);
  return whole;
};

/**
 * Pass a promise that never settles to play a device SDK that doesn't start.
 */
function create(providerReady = Promise.resolve()): DiagnosticsService {
  const write = (...values: unknown[]) => void log.push(values.join(' '));
  const tell = (text: string) => () => void told.push(text);
  mkdirSync(join(folder, 'logs'), { recursive: true });
  return new DiagnosticsService(
    {
      debug: write,
      info: write,
      warn: write,
      error: write,
      // The first log is written at the moment it is asked for. The second never exists, so each
      // report that gets this far has one unreadable file to leave out.
      getLogFiles: () => [file('logs/MorvaPallex.main.log'), join(folder, 'logs/gone.log')],
    },
    {
      SendDiagnosticsStatusCollecting: tell('collecting'),
      SendDiagnosticsCountLogIncr: (count) => void told.push(`written ${count}`),
      SendDiagnosticsCountLogTotal: () => undefined,
      SendDiagnosticStatusPacking: tell('packing'),
      SendDiagnosticStatusComplete: tell('complete'),
      SendDiagnosticStatusCancel: tell('cancelled'),
      SendDiagnosticStatusFailed: tell('failed'),
    },
    services.devices,
    {
      appDataFolder: folder,
      sdkLogPath: join(folder, 'sdk/'),
      sdkResourcePath: join(folder, 'sdk/Resources/'),
      softphoneIntegratorLogsPath: '',
      commandLineUpdaterLogPath: join(folder, 'updater/'),
      deviceSystemLogOutputFileName: join(folder, 'logs/device-system-log.tgz'),
    },
    { getProviderReady: () => providerReady },
    { getIsDeviceTimeSyncValue: () => true },
    clock,
  );
}

it('collects the logs of all that takes part', async () => {
  // Only the first three belong in the report: .json isn't among the endings, a leading dot hides
  // a file, and this folder is read without its subfolders.
  for (const name of ['sdk.log', 'api.txt', 'old.bak', 'state.json', '.hidden.log', 'Devices/device.log'])
    file(`sdk/${name}`);
  // Here subfolders count, but a name needs a dot in it, which leaves out LICENSE.
  for (const name of ['manifest.xml', 'pictures/headset.png', 'pictures/LICENSE'])
    file(`sdk/Resources/${name}`);
  file('updater/2026/update.log');
  file('updater/settings.ini');
  // The device in the middle has no log of its own. Its place in the list still counts, so the
  // device folders below end in _0 and _2.
  await services.attach('vidora-50', { ESN: 'first' });
  await services.attach('altus-65');
  await services.attach('vidora-50', { ESN: 'second' });
  await create().generateDiagnosticsReport(target);

  const entries = await readZip(target);
  // The order is part of the check: entries are written in the order in which the collectors add
  // them.
  expect([...entries.keys()]).toEqual([
    'Devices.txt',
    'MorvaPallex/MorvaPallex.main.log',
    'MorvaSDK/api.txt',
    'MorvaSDK/old.bak',
    'MorvaSDK/sdk.log',
    'Resources/manifest.xml',
    'Resources/pictures/headset.png',
    'FirmwareUpdater/2026/update.log',
    expect.stringMatching(/^DeviceLogs\/\d+_00-50_0\/device-system-log.tgz$/),
    expect.stringMatching(/^DeviceLogs\/\d+_00-50_2\/device-system-log.tgz$/),
  ]);
  // Both logs have the same file name, so their content must show that neither device's log took
  // the place of the other's.
  const [first, second] = [...entries.values()].slice(-2).map((archive) => gunzipSync(archive).toString());
  expect([first, second]).toEqual([expect.stringContaining('first'), expect.stringContaining('second')]);
  expect(told.slice(0, 2)).toEqual(['collecting', 'written 1']);
  expect(told.slice(-2)).toEqual(['packing', 'complete']);
  expect(log).toContainEqual(expect.stringContaining('gone.log')); // left out
  // Only the name of the configured device log is used. The file itself passes through a work
  // folder, so none turns up here.
  expect(readdirSync(join(folder, 'logs'))).toEqual(['MorvaPallex.main.log']);
});

// The variant becomes part of a folder name in the zip. Its slashes have to turn into underscores,
// or the entry would point outside the archive when it is unpacked.
it('holds the log of a device that tells a way out of the archive for its variant', async () => {
  await services.attach('vidora-50', { variant: '../../../x' });
  await create().generateDiagnosticsReport(target);
  expect(told.at(-1)).toBe('complete');
  expect([...(await readZip(target)).keys()].at(-1)).toMatch(
    /^DeviceLogs\/\d+_\.\._\.\._\.\._x_0\/device-system-log.tgz$/,
  );
});

it('describes each device, also one that refuses a question, and keeps its password', async () => {
  const id = await services.attach('altus-65');
  const settings = await services.devices.getDeviceSettings(id);
  const password = settings.find(({ name }) => name === 'Password')!;
  await services.devices.setDeviceSettings(id, [{ ...password, currValue: 'open sesame' }]);
  // The refused question falls back to an empty list, which is why the snapshot has "Panic Codes:
  // {}" while the other answers are there.
  services.commands.failNext(Number(id), 'getPanicsAsync', enumAPIReturnCode.System_Error);
  await create().generateDiagnosticsReport(target);

  const text = (await readZip(target)).get('Devices.txt')!.toString();
  // Starts at 1 to skip the creation date, which isn't fixed here.
  expect(text.split('\r\n').slice(1, 20)).toMatchInlineSnapshot(`
    [
      "KVU Version: 8.3.26701",
      "Device Count: 1",
      "",
      "[Connected Device]",
      "Product Name: Morva Altus 65",
      "ProductID: 9302 (0x2456)",
      "VariantType: 20-1C",
      "ESN number: 50C27501B7D2",
      "Serial Number: 50C27501B7D2",
      "Firmware Version: 2.4.0",
      "Device Connection: USB 2.0",
      "Panic Codes: {}",
      "Remote Control Firmware Version: Device has no remote control ",
      "",
      "[Device Settings]",
      "[General]",
      "Headset name = Morva Altus 65",
      "Department = ",
      "Voice guidance language = English",
    ]
  `);
  expect(text).toContain('\r\nPassword = •••\r\n');
  expect(text).not.toContain('open sesame');
});

it('says so when there is no device', async () => {
  await create().generateDiagnosticsReport(target);
  expect((await readZip(target)).get('Devices.txt')!.toString()).toMatch(
    /^Date Created:\w{3}, .* GMT\r\nKVU Version: [\d.]+\r\nDevice Count: 0\r\n\r\n\[No devices detected\]$/,
  );
});

it('leaves an earlier report alone when it is cancelled, whatever it waits for', async () => {
  file('report.zip', 'the earlier one');
  const id = await services.attach('vidora-50');
  // The device never finishes this step, so the report can end only because cancelling breaks off
  // the wait.
  services.commands.stallNext(Number(id), 'triggerDiagnosticLogGenerationAsync');
  const diagnostics = create();
  // With no report under way this does nothing, and doesn't even log.
  diagnostics.cancelOperation();
  expect(log).toEqual([]);

  const report = diagnostics.generateDiagnosticsReport(target);
  // The two are Devices.txt and the program's own log; gone.log is left out and doesn't raise the
  // number.
  await expect.poll(() => told.at(-1)).toBe('written 2');
  diagnostics.cancelOperation();
  await report;
  expect(told.at(-1)).toBe('cancelled');
  expect(readFileSync(target, 'utf8')).toBe('the earlier one');
  // Neither the unfinished .part file nor a work folder for the device may be left.
  expect(readdirSync(folder).sort()).toEqual(['logs', 'report.zip']);
  // Cancelling is no failure, so it must not be logged as one.
  expect(log.join('\n')).not.toContain('file archiving failed');
});

it("doesn't fetch the log that a device has ready once the report is cancelled", async () => {
  await services.attach('vidora-50');
  // Set by the promise below, so that the test decides when the device has its log ready.
  let finish = () => {};
  vi.spyOn(services.zorDevices, 'triggerDeviceDiagnostics').mockReturnValue(
    new Promise((resolve) => (finish = resolve)),
  );
  const fetch = vi.spyOn(services.zorDevices, 'getDeviceSystemLogs');
  const diagnostics = create();
  const report = diagnostics.generateDiagnosticsReport(target);
  await expect.poll(() => told.at(-1)).toBe('written 2');
  diagnostics.cancelOperation();
  // Comes after the cancelling on purpose: the collector goes on from its wait and has to notice
  // that the archive is over before it asks for the file.
  finish();
  await report;
  expect(fetch).not.toHaveBeenCalled();
});

it('tells the windows when the archive can not be written', async () => {
  // The archive can't open its file in a folder that doesn't exist. That error must end the report
  // even though the collectors themselves have no trouble.
  await create().generateDiagnosticsReport(join(folder, 'no such folder', 'report.zip'));
  expect(told.at(-1)).toBe('failed');
  expect(log).toContainEqual(expect.stringContaining('file archiving failed'));
});

it('does not wait long for a device, or for a device SDK that never starts', async () => {
  const id = await services.attach('altus-65');
  services.commands.stallNext(Number(id), 'getPanicsAsync');
  // Not awaited, as the report can't go on until the clock is moved below.
  const report = create(new Promise(() => undefined)).generateDiagnosticsReport(target);
  await clock.pass(10_000);
  // The wait for the SDK starts only after that for the device has ended, so the time has to pass
  // in two steps: 10 seconds for the question, then 5 for the SDK.
  await expect.poll(() => told.at(-1)).toBe('written 2');
  await clock.pass(5_000);
  await report;
  expect(told.at(-1)).toBe('complete');
  expect((await readZip(target)).get('Devices.txt')!.toString()).toContain('Panic Codes: {}');
});
