import { enumAPIReturnCode } from '@shared/models';
import { access, mkdtemp, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, dirname, join, relative } from 'node:path';
import { firstValueFrom, toArray } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';

type Surroundings = NonNullable<Parameters<typeof startDeviceServices>[0]>;

let services: DeviceServices;
afterEach(() => services.end());

async function start(
  changes: Surroundings,
  ...device: Parameters<DeviceServices['attach']>
): Promise<string> {
  services = await startDeviceServices(changes);
  return services.attach(...device);
}

describe('versions', () => {
  it.each([
    // refused calls, versions
    [[], { self: '3.12.0', child: '', components: [] }],
    [['getFirmwareVersionBundleAsync'], { self: '0.0.0', child: '', components: [] }],
  ] as const)('of a headset that refuses %j', async (refused, versions) => {
    const id = await start({}, 'altus-75', { parts: { firmware: { version: '3.12.0', child: '' } } });
    for (const call of refused) services.commands.failNext(Number(id), call);
    await expect(services.zorDevices.fw_getFirmwareVersion(id)).resolves.toEqual(versions);
  });

  it('come from a device without a bundle one by one, and from a dongle without those of its headset', async () => {
    const id = await start({}, 'nexo-400');
    const { zorDevices, commands } = services;
    await expect(zorDevices.fw_getFirmwareVersion(id)).resolves.toEqual({
      self: '2.8.1',
      child: '',
      components: [],
    });
    commands.failNext(Number(id), 'getFirmwareVersionBundleAsync', enumAPIReturnCode.Return_ParameterFail);
    await expect(zorDevices.fw_getFirmwareVersion(id)).resolves.toMatchObject({ self: '2.8.1' });
  });
});

describe('an update', () => {
  const run = async (updateFirmware: Surroundings['firmwareUpdater'], isInUpdateMode = false) => {
    const id = await start({ firmwareUpdater: updateFirmware }, 'altus-75', {
      parts: { firmware: { isInUpdateMode } },
    });
    return firstValueFrom(services.zorDevices.fw_updateFirmware(id, 'devicerom.bin', []).pipe(toArray()));
  };
  const updater = (exitCode: number) => ({
    updateFirmware: vi.fn(async (...[, , , onProgress]: unknown[]) => {
      (onProgress as (percent: number) => void)(40);
      return exitCode;
    }),
  });

  it.each([
    [0, false, 'firmware successfully updated'],
    [25, true, 'firmware successfully updated'],
    [123, true, 'firmware update failed'],
  ])('that ends with %i', async (exitCode, requirePostInstallAction, line) => {
    const tool = updater(exitCode);
    await expect(run(tool)).resolves.toEqual([
      { progress: 40 },
      { progress: 100, requirePostInstallAction, code: expect.objectContaining({ code: exitCode }) },
    ]);
    const [productId, image, serialNumber] = tool.updateFirmware.mock.lastCall!;
    expect([productId, image, serialNumber]).toEqual([
      expect.any(Number),
      'devicerom.bin',
      expect.any(String),
    ]);
    expect(services.log.some(({ values }) => String(values[2]).startsWith(line))).toBe(true);
  });

  it("doesn't name the serial number of a device that has forgotten it", async () => {
    const tool = updater(0);
    await run(tool, true);
    expect(tool.updateFirmware.mock.lastCall![2]).toBeUndefined();
  });

  it('fails with what the updater says', async () => {
    const error = new Error('updater internal error');
    await expect(run({ updateFirmware: () => Promise.reject(error) })).rejects.toBe(error);
  });
});

describe('a download', () => {
  let appDataFolder: string;
  beforeEach(async () => (appDataFolder = await mkdtemp(join(tmpdir(), 'downloads-'))));
  afterEach(() => rm(appDataFolder, { recursive: true }));

  it.each([
    ['devicerom.zip', 'devicerom.zip'],
    ['../../.profile', '.._.._.profile'],
    ['..\\..\\evil.exe', '.._.._evil.exe'],
    ['..', '__'],
    [undefined, 'fw.zip'],
  ])('named %s lands as %s in a folder that is its own', async (fileName, expected) => {
    const downloadFirmware = (_release: object, path: string) => writeFile(path, 'firmware');
    const id = await start(
      { appDataFolder, firmwareInfo: { getFirmwareInfo: vi.fn(), downloadFirmware } },
      'altus-75',
    );
    const path = await services.zorDevices.fw_downloadFirmware(id, { version: '2', fileName });
    const folder = dirname(path);
    expect(basename(path)).toBe(expected);
    expect(relative(appDataFolder, folder)).toMatch(/^firmware-[^/]{6}$/);
    expect((await stat(folder)).mode & 0o077).toBe(0);
    expect(await readFile(path, 'utf8')).toBe('firmware');
  });

  it('that fails passes the failure on and leaves nothing', async () => {
    const error = new Error('offline');
    let folder = '';
    const downloadFirmware = async (_release: object, path: string) => {
      folder = dirname(path);
      throw error;
    };
    const id = await start(
      { appDataFolder, firmwareInfo: { getFirmwareInfo: vi.fn(), downloadFirmware } },
      'altus-75',
    );
    await expect(services.zorDevices.fw_downloadFirmware(id, { version: '2' })).rejects.toBe(error);
    await expect(access(folder)).rejects.toMatchObject({ code: 'ENOENT' });
  });
});

it('asks the firmware service by its address without a path', async () => {
  const getFirmwareInfo = vi.fn(async () => ({ deviceName: '', releases: [{ version: '2' }] }));
  const id = await start({ firmwareInfo: { getFirmwareInfo, downloadFirmware: vi.fn() } }, 'altus-75');
  await expect(services.zorDevices.fw_getLatestFirmwareInformation(id)).resolves.toEqual([{ version: '2' }]);
  expect(getFirmwareInfo.mock.lastCall!.at(-1)).toBe('https://firmware.example');
});
