import { type Frame, type Page } from '@playwright/test';
import { once } from 'node:events';
import { copyFileSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { type AddressInfo } from 'node:net';
import { basename, join } from 'node:path';

const secret = 'stolen';

/** Puts files into a folder that no page may read, and answers where. */
export function plantSecrets(folder: string): string[] {
  mkdirSync(folder, { recursive: true });
  const [script, picture] = ['secret.js', 'secret.png'].map((name) => join(folder, name));
  writeFileSync(script, `globalThis.postMessage('${secret}'); export const secret = 1;`);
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
  return page.evaluate(
    async ([addresses, secret]) => {
      const fail = (): never => {
        throw new Error('nothing there');
      };
      const ways: Record<string, (address: string) => Promise<unknown>> = {
        fetch: async (address) => ((await fetch(address)).ok ? true : fail()),
        import: (address) => import(address),
        picture: (address) => Object.assign(new Image(), { src: address }).decode(),
        frame: (address) =>
          new Promise((resolve, reject) => {
            const frame = Object.assign(document.createElement('iframe'), { src: address });
            frame.onload = () => {
              const text = frame.contentDocument?.documentElement.outerHTML ?? '';
              if (text.includes(secret) || text.includes('<img')) resolve(text);
              else reject(new Error('an empty frame'));
            };
            document.body.append(frame);
          }),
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
    },
    [addresses, secret] as const,
  );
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
