import { type Frame, type Page } from '@playwright/test';
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { copyFileSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { type AddressInfo, createServer as listen } from 'node:net';
import { basename, join } from 'node:path';

/** Puts files into a folder that no page may read, and answers where. */
export function plantSecrets(folder: string): string[] {
  mkdirSync(folder, { recursive: true });
  const [script, picture] = ['secret.js', 'secret.png'].map((name) => join(folder, name));
  writeFileSync(script, `globalThis.postMessage('stolen'); export const secret = 1;`);
  copyFileSync('src/main/assets/icons/app-icon.png', picture);
  return [script, picture];
}

/** In which ways a page that an attacker has taken over gets hold of the files. */
export function stealFiles(page: Page | Frame, paths: string[]): Promise<string[]> {
  const addresses = paths.flatMap((path) => [
    `file://${path}`,
    `..%2f`.repeat(9) + encodeURIComponent(path.slice(1)),
    `pallex://pages/${encodeURIComponent(`../../..${path}`)}`,
    `pallex://pictures/${encodeURIComponent(path)}`,
  ]);
  return page.evaluate(async (addresses) => {
    const fail = (): never => {
      throw new Error('nothing there');
    };
    const ways: Record<string, (address: string) => Promise<unknown>> = {
      fetch: async (address) => ((await fetch(address)).ok ? true : fail()),
      import: (address) => import(address),
      picture: (address) => Object.assign(new Image(), { src: address }).decode(),
      worker: (address) =>
        new Promise((resolve, reject) => {
          const worker = new Worker(address, { type: 'module' });
          worker.onmessage = resolve;
          worker.onerror = reject;
        }),
    };
    const tries = addresses.flatMap((address) =>
      Object.entries(ways).map(async ([way, attempt]) => {
        const late = new Promise<never>((_resolve, reject) => setTimeout(reject, 3000));
        try {
          await Promise.race([attempt(address), late]);
          return [`${way} ${address}`];
        } catch {
          return [];
        }
      }),
    );
    return (await Promise.all(tries)).flat();
  }, addresses);
}

/** What reaches a server elsewhere when a page that an attacker has taken over sends something there. */
export async function sendAway(page: Page | Frame): Promise<string[]> {
  const arrived: string[] = [];
  const server = createServer((request, response) => {
    arrived.push(request.url ?? '');
    response.end();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const elsewhere = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const workers = readdirSync('dist/renderer', { recursive: true, encoding: 'utf8' })
    .map((file) => basename(file))
    .filter((name) => /^worker-.*\.js$/.test(name));
  await page.evaluate(
    async ([elsewhere, workers]) => {
      await fetch(`${elsewhere}/page`).catch(() => undefined);
      const answers = workers.map(async (name) => {
        if (!(await fetch(name)).ok) return false; // of an older build
        const worker = new Worker(name, { type: 'module' });
        // The worker loads its model from wherever it is told.
        worker.postMessage({ runtime: './', model: `${elsewhere}/worker` });
        return new Promise<boolean>((resolve) => (worker.onmessage = () => resolve(true)));
      });
      if (!(await Promise.all(answers)).includes(true)) throw new Error('The page has no worker');
    },
    [elsewhere, workers] as const,
  );
  server.close();
  return arrived;
}

/** Somebody elsewhere, for whom a page's call is meant. */
export async function openStranger() {
  const heard: string[] = [];
  const server = listen((socket) => {
    heard.push('a connection');
    socket.destroy();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  const datagrams = createSocket('udp4', () => heard.push('a datagram')).bind(port, '127.0.0.1');
  return {
    heard,
    address: `127.0.0.1:${port}`,
    close: () => {
      server.close();
      datagrams.close();
    },
  };
}

/** Runs in a page: prepares a call between browsers, for which a relay is asked. An empty frame brings fresh means. */
export async function call({ relay, inFrame = false }: { relay: string; inFrame?: boolean }): Promise<void> {
  const frame = inFrame && document.body.appendChild(document.createElement('iframe')).contentWindow;
  const { RTCPeerConnection } = (frame || window) as Window & typeof globalThis;
  const urls = [`turn:${relay}?transport=udp`, `turn:${relay}?transport=tcp`];
  const line = new RTCPeerConnection({ iceServers: [{ urls, username: 'told', credential: '-' }] });
  line.createDataChannel('');
  await line.setLocalDescription();
  await new Promise((resolve) => setTimeout(resolve, 2_000));
}
