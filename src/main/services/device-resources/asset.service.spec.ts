/*
 * Runs the asset service with HTTP requests against a test cloud and with real files in a
 * temporary folder, so that both what was asked and what was left on the disk can be looked at. A
 * new cloud and folder are made before each test, and the shared configuration is pointed at that
 * cloud. Tests put the cloud in trouble afterwards to see what still works.
 */
import { existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openCloud, type TestCloud } from '../../../../tests/support/cloud';
import { AssetService } from './asset.service';
import { HttpService } from '../cloud/http.service';

const altus75 = { pid: 9303, vid: 2830, variant: '20-1C', firmware: '3.10.1' };
let cloud: TestCloud;
let folder: string;
let assets: AssetService;
/**
 * One object for the whole file: the service reads the address anew with each request, so a test
 * can empty it after the service was made.
 */
const configuration = { manifestEndpoint: '' };
const packageConfiguration = { initialize: async () => undefined, morvaConfiguration: configuration };

function create(limits?: ConstructorParameters<typeof AssetService>[4]): AssetService {
  const folders = { assetsResourceFolder: join(folder, 'Resources'), appDataFolder: folder };
  return new AssetService(
    new HttpService(),
    packageConfiguration,
    folders,
    { warn: () => undefined },
    limits,
  );
}

beforeEach(async () => {
  cloud = await openCloud();
  configuration.manifestEndpoint = cloud.address;
  folder = mkdtempSync(join(tmpdir(), 'assets-'));
  assets = create();
});
afterEach(async () => {
  await cloud.close();
  rmSync(folder, { recursive: true });
});

it('downloads a picture once, however many devices want it', async () => {
  const { pid, vid, variant, firmware } = altus75;
  const wanted = () => assets.downloadHiResDeviceImage(pid, vid, variant, firmware);
  const [path] = await Promise.all([wanted(), wanted(), wanted()]);
  expect(path).toBe(join(folder, 'Resources', '9303_20-1C_3.10.1', '9303_1280x1280.png'));
  expect(existsSync(path)).toBe(true);
  // Ids travel in hexadecimal: 9303 is 2457 and 2830 is b0e. One entry for three calls means that
  // two of them waited for the download of the first.
  expect(cloud.heard('assets').map(({ path }) => path)).toEqual([
    '/v4/product/2457/image1280?type=20-1C&vendorId=b0e',
  ]);
  cloud.trouble('gone');
  // The file on the disk is enough here. Without variant and firmware the path is
  // Resources/9303_1280x1280.png, where nothing lies, so the next line needs the service and
  // fails.
  expect(await wanted()).toBe(path);
  expect(await assets.downloadHiResDeviceImage(pid, vid).catch(() => 'none')).toBe('none');
});

it('finds a named picture, and keeps a name from leading out of the folder', async () => {
  const { pid, variant, firmware } = altus75;
  const path = await assets.getDeviceNamedAssetImagePath(pid, variant, 'CLOSED_CRADLE_FWU', firmware);
  expect(path).toBe(join('9303_20-1C_3.10.1', '9303_CLOSED_CRADLE_FWU.png'));
  expect(existsSync(join(folder, 'Resources', path))).toBe(true);
  await expect(assets.getDeviceNamedAssetImagePath(pid, variant, '../../x', firmware)).rejects.toThrow();
  const outside = await assets.downloadHiResDeviceImage(pid, 2830, '../../..', firmware);
  expect(outside.startsWith(join(folder, 'Resources'))).toBe(true);
});

it('tells where the certificates are, if the service answers', async () => {
  const ask = () => assets.getRegulatoryCertificationUrl(altus75.pid, altus75.variant, altus75.firmware);
  expect(await ask()).toMatch(/^https:/);
  cloud.trouble('nonsense');
  await expect(ask()).rejects.toThrow('No certification URL available');
});

it.each([
  ['more than a picture has', { file: 2_000 }],
  ['more time than anybody waits', { resources: 300, picture: 300 }],
])('ends a download that has no end once it takes %s', async (_what, limit) => {
  // Only what the case names is tight; the other limits are so high that they can't be what ends
  // the download.
  const limits = { file: 1_000_000_000, resources: 60_000, picture: 60_000, ...limit };
  const careful = create(limits);
  cloud.trouble('endless');
  const { pid, vid, variant, firmware } = altus75;
  await expect(careful.downloadDeviceResourceZip(pid, vid, variant, firmware)).rejects.toThrow();
  await expect(careful.downloadHiResDeviceImage(pid, vid, variant, firmware)).rejects.toThrow();
  expect(
    readdirSync(folder, { recursive: true }).filter((name) => /\.(zip|png|part)/.test(String(name))),
  ).toEqual([]);
});

it('gives each device its own resource archive, which is gone after use', async () => {
  const { pid, vid, variant, firmware } = altus75;
  cloud.setResourceVersion('42');
  expect(await assets.fetchDeviceResourceVersion(pid, vid, variant, firmware)).toBe('42');
  const download = () => assets.downloadDeviceResourceZip(pid, vid, variant, firmware);
  // Both are under way at once for the same device, and removing one must leave the other in
  // place.
  const [one, other] = await Promise.all([download(), download()]);
  await one.remove();
  expect([existsSync(one.path), existsSync(other.path)]).toEqual([false, true]);
  await other.remove();
  cloud.trouble('break');
  await expect(download()).rejects.toThrow();
  // Nothing at all is left, not even Resources, which is made when a picture is fetched, and none
  // was here.
  expect(readdirSync(folder)).toEqual([]);
  configuration.manifestEndpoint = '';
  await expect(assets.fetchDeviceResourceVersion(pid, vid, variant, firmware)).rejects.toThrow(
    'No configuration URL available',
  );
});
