import { readFileSync } from 'node:fs';
import { join, resolve, sep } from 'node:path';

const root = resolve(__dirname, '../..');

/** Where the built program lies. */
export const program = {
  root,
  /** The benchmark puts a program of its own here. */
  main: process.env.SIMULATED_PROGRAM ?? join(root, 'dist/main/main.cjs'),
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
