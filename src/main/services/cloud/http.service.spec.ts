/*
 * Tests the HTTP service against a small cloud that is opened for a test and can be told to
 * misbehave by cloud.trouble. Besides the answers, the tests look at three things: the online
 * states that the service reports, the kind of error that a failure becomes, and the temporary
 * folder, which shows whether a download left anything behind. Cloud and folder are removed
 * afterwards.
 */
import { mkdtemp, readdir, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pathToFileURL } from 'node:url';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openCloud, type TestCloud } from '../../../../tests/support/cloud';
import { ConnectionError, HttpService, NetworkError } from './http.service';

const token = { packageTokenValue: 'PACKAGE-1' };
let cloud: TestCloud;
let folder: string;
let online: boolean[];
let http: HttpService;
/**
 * Gives up after 300 ms of silence, so that tests of silent servers end soon.
 */
const impatient = new HttpService(300);

beforeEach(async () => {
  cloud = await openCloud();
  folder = await mkdtemp(join(tmpdir(), 'http-'));
  http = new HttpService();
  online = [];
  http.onlineStatus.subscribe((status) => online.push(status));
});
afterEach(async () => {
  await cloud.close();
  await rm(folder, { recursive: true });
});

it('tells whether anybody answers, whatever the answer', async () => {
  const url = `${cloud.address}/api/application`;
  // Subscribing alone tells nothing; the first state comes with the first request.
  expect(online).toEqual([]);
  expect(await http.get(url)).toMatchObject({ version: expect.any(String) as unknown });
  cloud.trouble('refuse');
  await expect(http.get(url)).rejects.toMatchObject({
    statusCode: 503,
    message: 'Got an invalid response: Come back later',
  });
  cloud.trouble('reject');
  await expect(http.get(url)).rejects.toMatchObject({ statusCode: 403, message: 'Unknown package' });
  cloud.trouble('nonsense');
  // The server did answer, so an unreadable body is a failure of another kind than a NetworkError.
  await expect(http.get(url)).rejects.not.toBeInstanceOf(NetworkError);
  // One entry for a request: the good answer, the 503, the 403 and the nonsense all prove that
  // somebody is there. Only the lost connection below turns it to false.
  expect(online).toEqual([true, true, true, true]);
  cloud.trouble('gone');
  await expect(http.get(url)).rejects.toBeInstanceOf(ConnectionError);
  expect(online.at(-1)).toBe(false);
});

it.each(['silent', 'stall', 'break'] as const)(
  'ends a request whose answer is in trouble: %s',
  async (trouble) => {
    cloud.trouble(trouble);
    await expect(impatient.get(`${cloud.address}/api/application`)).rejects.toBeInstanceOf(ConnectionError);
  },
);

it('takes no answer that would fill the memory, and no download that would fill the disk', async () => {
  // The second argument limits answers held in memory, here to 1,000; undefined leaves the
  // patience at its default.
  const careful = new HttpService(undefined, 1_000);
  const url = `${cloud.address}/files/application/MorvaPallex.run`;
  const file = join(folder, 'installer');
  await expect(careful.get(url)).rejects.toThrow('too large');
  // One byte less than the 300,000 of the file, to test the edge of the limit.
  await expect(careful.download(url, file, { largest: 299_999 })).rejects.toThrow('too large');
  expect(await readdir(folder)).toEqual([]);
  // The limit for answers doesn't hold for downloads, so the whole file arrives although it is 300
  // times as large.
  expect(await careful.download(url, file)).toBe(300_000);
});

it('takes no more of a text than a window can show', async () => {
  // The name is cut to its first 100,000 characters, and the answer is still accepted.
  cloud.configure({ name: 'x'.repeat(1_000_000) });
  const answer = await http.getOndrix(`${cloud.address}/api/packages/default`, token);
  expect(answer).toMatchObject({ name: 'x'.repeat(100_000) });
});

it('reads no file of this computer for a server that names one as an address', async () => {
  const secret = join(folder, 'secret.json');
  await writeFile(secret, '{}');
  const { href } = pathToFileURL(secret);
  await expect(http.get(href)).rejects.toThrow('only web addresses are asked');
  await expect(http.download(href, join(folder, 'copy'))).rejects.toBeInstanceOf(ConnectionError);
  // The refused download hasn't even created its target file.
  expect(await readdir(folder)).toEqual(['secret.json']);
});

it('does not count the time that the computer sleeps', async () => {
  const answer = impatient.get(`${cloud.address}/api/application`);
  // Blocks the whole thread for 500 ms, longer than the patience of 300 ms, as sleep would. The
  // request must still get its answer.
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500); // every timer is overdue afterwards
  await expect(answer).resolves.toBeDefined();
});

it('leaves no half of a download behind', async () => {
  const url = `${cloud.address}/files/application/MorvaPallex.run`;
  const file = join(folder, 'installer');
  expect(await http.download(url, file)).toBe(300_000);
  expect((await stat(file)).size).toBe(300_000);
  // The good download goes first, so that the empty folder at the end speaks for the failed ones.
  await rm(file);

  // A checksum of the right length that doesn't fit the file: the data arrives in full and is
  // refused afterwards.
  await expect(http.download(url, file, { sha256: 'a'.repeat(64) })).rejects.toThrow('damaged');
  cloud.trouble('break');
  await expect(http.download(url, file)).rejects.toBeInstanceOf(ConnectionError);
  cloud.trouble('stall');
  const user = new AbortController();
  const stopped = http.download(url, file, { signal: user.signal });
  // The reason given to abort is the error that the caller gets, not a general one about the
  // connection.
  user.abort(new Error('Enough'));
  await expect(stopped).rejects.toThrow('Enough');
  await expect(impatient.download(url, file)).rejects.toThrow('silent for 0.3 s');
  // Checked once for a wrong checksum, a broken connection, a stop by the user and a silent
  // server.
  expect(await readdir(folder)).toEqual([]);
});

it('takes any success of the collector for a delivery, and names nobody but to it', async () => {
  const records = [{ documentType: 'systeminfo' }];
  await http.postAnalytics(
    `${cloud.address}/api/v2/analytics/client-info`,
    token,
    { clientTokenValue: 'CLIENT-1' },
    records,
  );
  expect(cloud.analytics()).toEqual([{ kind: 'client-info', records }]);
  // The tokens of package and client travel as headers and are not mixed into the records, which
  // arrive unchanged.
  expect(cloud.heard('analytics')[0].headers).toMatchObject({
    'package-token': 'PACKAGE-1',
    'client-token': 'CLIENT-1',
    'client-version': expect.stringMatching(/^\d/) as unknown,
  });
});

it('has media converted', async () => {
  // The media is sent as a stream. The simulated converter puts RIFF before what it received, so
  // the answer shows that the bytes arrived whole.
  const answer = await http.postMedia(`${cloud.address}/convert/wav`, Readable.from([Buffer.from('la la')]));
  expect(await answer.text()).toBe('RIFFla la');
});
