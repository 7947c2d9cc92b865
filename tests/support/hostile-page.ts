import { type Frame, type Page } from '@playwright/test';
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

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
