import { readFileSync } from 'node:fs';
import { join, resolve, sep } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const root = resolve(__dirname, '../..');

/** Where the built program lies. */
export const program = {
  root,
  /** The benchmark puts a program of its own here. */
  main: process.env.SIMULATED_PROGRAM ?? join(root, 'dist/main/main.cjs'),
  renderer: join(root, 'dist/renderer'),
  desktopPage: join(root, 'dist/simulator/page'),
};

interface PackageRecord {
  readonly name: string;
  readonly productName?: string;
  readonly version: string;
}

export const packageRecord = (): PackageRecord =>
  JSON.parse(readFileSync(join(program.root, 'package.json'), 'utf8')) as PackageRecord;

export const isInside = (folder: string, path: string): boolean =>
  path === folder || path.startsWith(folder + sep);

/** The address under which the desktop's server shows a page of the program; none for other files. */
export function webAddress(url: string, page: number): string | undefined {
  const address = new URL(url);
  if (address.protocol === 'http:' || address.protocol === 'https:') return url;
  if (address.protocol !== 'file:') return undefined;
  const path = fileURLToPath(new URL(address.pathname, 'file:'));
  if (!isInside(program.renderer, path)) return undefined;
  address.searchParams.set('page', String(page));
  const below = address.pathname.slice(pathToFileURL(program.renderer).pathname.length);
  return `/renderer${below}${address.search}${address.hash}`;
}

/** The way back from `webAddress`, for links in the pages. */
export function programUrl(address: string, desktop: string): string {
  const { host, pathname, search, hash } = new URL(address);
  if (host !== new URL(desktop).host || !pathname.startsWith('/renderer/')) return address;
  return pathToFileURL(program.root).href + `/dist${pathname}${search}${hash}`;
}
