/*
 * Checks how resource sets shipped in sdkInitialResources get to the folder of the SDK, and how
 * packaged templates become archives for a single device. The paths lie below one temporary root,
 * new for each test, and ship fills it before the copying or the making of an archive that depends
 * on it. The list of served products is read back through the same setup.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { InitialFileSetupService } from './initial-file-setup.service';
import { StorageService } from '../settings/storage.service';
import { UtilityService } from '../platform/utility.service';

let root: string;
let resources: string;
let setup: InitialFileSetupService;
const logging = { log: vi.fn(), error: vi.fn() };

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'resources-'));
  resources = join(root, 'MorvaSDK', 'Resources');
  setup = new InitialFileSetupService(
    new StorageService(logging, root),
    logging,
    { sdkResourcePath: resources, appDataFolder: root },
    { getExecDirectory: () => root },
  );
  // The two loggers outlive a test, so their calls are cleared; one test counts exactly one error.
  vi.clearAllMocks();
});
afterEach(() => rmSync(root, { recursive: true, force: true }));

function put(path: string, text = path): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
}
/**
 * Each file holds its own path as text, so that what comes out of an archive shows which file it
 * was.
 */
const ship = (...paths: string[]) =>
  paths.forEach((path) => put(join(root, 'sdkInitialResources', path), path));

it('copies the shipped sets over old ones and lists every product that it serves', async () => {
  ship('123_dev1/manifest.xml', '123_dev1/a.png', '321_dev2/manifest.xml', '400_00-00_version_packaged/a');
  mkdirSync(join(root, 'sdkInitialResources', '500_empty'));
  put(join(resources, '321_dev2', 'old.xml'));

  await setup.copyInitialManifestFiles();

  // The packaged set of 400 isn't copied, but its product is listed below; with the empty set of
  // 500 it's the other way round. The file old.xml is gone because a set is replaced as a whole,
  // not merged.
  expect(readdirSync(resources).sort()).toEqual(['123_dev1', '321_dev2', '500_empty']);
  expect(readdirSync(join(resources, '321_dev2'))).toEqual(['manifest.xml']);
  expect(setup.getManifestCopiedDevicesPids().sort()).toEqual([123, 321, 400]);
});

it('leaves out a set that cannot be copied, so that its device gets a download', async () => {
  ship('123_dev1/manifest.xml', '321_dev2/manifest.xml');
  writeFileSync(join(root, 'sdkInitialResources', '200_broken'), 'a file, not a folder');
  await setup.copyInitialManifestFiles();
  expect(setup.getManifestCopiedDevicesPids().sort()).toEqual([123, 321]);
  expect(logging.error).toHaveBeenCalledTimes(1);
});

it('forgets what an earlier installation shipped', async () => {
  setup.setManifestCopiedDevicesPids([1234, 12345]);
  expect(setup.getManifestCopiedDevicesPids()).toEqual([1234, 12345]);
  // Nothing was shipped in this test, so the list must end empty whatever was set before.
  await setup.copyInitialManifestFiles();
  expect(setup.getManifestCopiedDevicesPids()).toEqual([]);
  expect(existsSync(resources)).toBe(false);
});

it('makes an archive for a device from the template of exactly its variant', async () => {
  // 00-001 begins with 00-00, so a search by the beginning of the name could take the wrong set.
  ship('1111_00-001_version_packaged/wrong', '1111_00-00_version_packaged/1111_00-00_version_Forms.dat');
  ship('1111_00-00_version_packaged/manifest.xml');
  await setup.copyInitialManifestFiles();

  const [one, other] = await Promise.all([
    setup.getPathToPreloadResource(1111, '00-00', '1.0.0'),
    setup.getPathToPreloadResource(1111, '00-00', '2.0.0'),
  ]);

  const utility = new UtilityService();
  // The word version in the names of the template gives way to the firmware version:
  // 1111_00-00_version_Forms.dat becomes 1111_00-00_1.0.0_Forms.dat.
  expect(await utility.getFileFromZip(one.path, '1111_00-00_1.0.0/1111_00-00_1.0.0_Forms.dat')).toContain(
    'Forms',
  );
  expect(await utility.getFileFromZip(one.path, '1111_00-00_1.0.0/manifest.xml')).toContain('manifest');
  expect(await utility.getFileFromZip(other.path, '1111_00-00_2.0.0/manifest.xml')).toContain('manifest');
  await expect(setup.getPathToPreloadResource(2222, '00-00', '1')).rejects.toThrow('file not found');
  ship('3333_00-00_version_packaged/folder/file');
  await expect(setup.getPathToPreloadResource(3333, '00-00', '1')).rejects.toThrow('not a file');
  // The version goes into names. Even one with ../ in it has to leave the archive directly in a
  // work folder of its own, whose name ends in six characters.
  const liar = await setup.getPathToPreloadResource(1111, '00-00', '/../../../outside');
  expect(basename(dirname(liar.path))).toMatch(/^resources-.{6}$/);
  expect(existsSync(liar.path)).toBe(true);
  await Promise.all([one.remove(), other.remove(), liar.remove()]);
  expect(readdirSync(root).filter((name) => name.startsWith('resources-'))).toEqual([]);
});
