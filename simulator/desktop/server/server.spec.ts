/*
 * Starts the server once, on a port the system picks, and questions it over plain HTTP as a
 * browser or a stranger would. The address that `listen` answers carries the key, so a test
 * appends `address.search` to a path to be let in and leaves it out to be turned away. The tests
 * share that one server.
 */
import { request } from 'node:http';
import { beforeAll, expect, it } from 'vitest';
import { registerDesktop } from '../part';
import { listen } from './server';

let address: URL;

beforeAll(async () => {
  registerDesktop();
  address = new URL(await listen(0));
});

interface Answer {
  status?: number;
  body: string;
  cookie?: string;
}

/**
 * Uses `node:http` so that a test can set Host, Origin and Upgrade itself. The body is gathered
 * piece by piece and resolves at the end of the response, whatever its status; only a failed
 * connection rejects.
 */
const ask = (path: string, headers: Record<string, string> = {}, method = 'GET'): Promise<Answer> =>
  new Promise((resolve, reject) => {
    const asked = request({ host: '127.0.0.1', port: address.port, path, headers, method }, (response) => {
      let body = '';
      response.setEncoding('utf8').on('data', (piece: string) => (body += piece));
      // Drops attributes such as HttpOnly and keeps `name=value`, the form in which a browser
      // sends a cookie back.
      const cookie = response.headers['set-cookie']?.[0].split(';')[0];
      response.on('end', () => resolve({ status: response.statusCode, body, cookie }));
    });
    asked.on('error', reject).end();
  });

it('gives nothing without the key, to another origin or under another name', async () => {
  const withKey = `/${address.search}`;
  const answers = await Promise.all([
    ask('/'),
    ask('/?key=guess'),
    ask('/window/1/program/pages/'),
    ask('/simulator/desktop/scene', {}, 'POST'),
    ask(withKey, { origin: 'http://evil.example' }),
    ask(withKey, { host: 'evil.example' }),
    ask(`/desktop${address.search}`, {
      connection: 'Upgrade',
      upgrade: 'websocket',
      origin: 'http://evil.example',
    }),
  ]);
  expect(answers.map(({ status, body }) => [status, body])).toEqual(answers.map(() => [403, '']));
});

it('lets a cookie, which other servers see too, read and nothing else', async () => {
  const { cookie: own } = await ask(`/${address.search}`);
  const cookie = `other=1; ${own}`;
  const answers = await Promise.all([
    ask('/', { cookie }),
    ask('/simulator/desktop/windows', { cookie }, 'POST'),
    ask('/desktop', { cookie, connection: 'Upgrade', upgrade: 'websocket' }),
  ]);
  expect(answers.map(({ status }) => status)).toEqual([200, 403, 403]);
  const key = address.searchParams.get('key')!;
  // The cookie holds a secret of its own, so neither a body nor a renewed cookie may give away the
  // key.
  expect(answers.filter(({ body, cookie: next }) => `${body} ${next}`.includes(key))).toEqual([]);
});

it('keeps files outside the program and its data to itself', async () => {
  const { search } = address;
  // A URL parser leaves `%2f` alone, so the first path reaches the server whole and becomes
  // `../../package.json` once decoded.
  const paths = ['/desktop/..%2f..%2fpackage.json', '/package.json', '/etc/passwd', '/usr/share/x.png'];
  for (const path of paths) expect((await ask(path + search)).status, path).toBe(404);
});

it('runs the commands of the simulator', async () => {
  const command = (name: string) => ask(`/simulator/desktop/${name}${address.search}`, {}, 'POST');
  expect(JSON.parse((await command('windows')).body)).toEqual([]);
  expect(await command('dance')).toMatchObject({ status: 500, body: expect.stringContaining('dance') });
});
