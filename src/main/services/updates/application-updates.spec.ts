/*
 * Checks ApplicationUpdates against a test cloud opened anew for each test, with a real
 * HttpService and a temporary folder for what is fetched. A check has to come before a download,
 * as it stores the address and the checksum that the download is held to. The last cases compare
 * versions without the cloud.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openCloud, type TestCloud } from '../../../../tests/support/cloud';
import { HttpService } from '../cloud/http.service';
import { ApplicationUpdates, isNewer } from './application-updates';

let cloud: TestCloud;
let folder: string;
let updates: ApplicationUpdates;

beforeEach(async () => {
  cloud = await openCloud();
  folder = mkdtempSync(join(tmpdir(), 'application-'));
  updates = new ApplicationUpdates(new HttpService(), { managementUrl: cloud.address });
});
afterEach(async () => {
  await cloud.close();
  rmSync(folder, { recursive: true });
});

it('offers a newer version and takes its installer as it was made', async () => {
  await updates.check();
  expect(updates.status.updateAvailable).toBe(false);
  cloud.releaseApplication('99.0.0');
  await updates.check();
  expect(updates.status).toMatchObject({ updateAvailable: true, latestVersion: '99.0.0' });

  const { downloadUrl } = updates.status;
  const file = join(folder, 'installer');
  expect(await updates.download(downloadUrl, file)).toBeGreaterThan(0);
  rmSync(file);
  cloud.releaseApplication('99.0.1'); // another file at the same address
  // The checksum still comes from the check before this release, so the new file doesn't match it.
  await expect(updates.download(downloadUrl, file)).rejects.toThrow('damaged');
  await expect(updates.download(`${downloadUrl}?serial=1`, file)).rejects.toThrow('Only the installer');
  expect(readdirSync(folder)).toEqual([]);
});

it.each(['http://updates.example/x.exe', 'file:///etc/passwd'])(
  'takes no installer over a way that anybody may have changed: %s',
  async (url) => {
    const installers = { [process.platform]: { url } };
    // Both answers are made up here: the version counts as newer, so the refusal has to come from
    // the address.
    const http = { get: async () => ({ version: '99.0.0', installers }) as never, download: async () => 1 };
    const offered = new ApplicationUpdates(http, { managementUrl: cloud.address });
    await offered.check();
    await expect(offered.download(url, join(folder, 'installer'))).rejects.toThrow('not taken from');
  },
);

// Parts count as numbers: 10 is above 9, and 9 is below 26701, though as text it would be the
// other way round.
it.each([
  ['8.10.0', '8.9.9', true],
  ['8.3.26701', '8.3.26701', false],
  ['8.3.9', '8.3.26701', false],
])('takes %s for newer than %s: %s', (offered, installed, newer) => {
  expect(isNewer(offered, installed)).toBe(newer);
});
