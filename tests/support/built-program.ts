import { buildSync } from 'esbuild';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startable } from '../../simulator/kit/startable';

/** One of the maker's simulated programs, to be started by itself; it lies in a new folder, which is the caller's. */
export function buildProgram(name: 'firmware-updater' | 'softphone-helper'): {
  folder: string;
  program: string;
} {
  const folder = mkdtempSync(join(tmpdir(), `${name}-`));
  const script = join(folder, `${name}.cjs`);
  buildSync({
    entryPoints: [`simulator/${name}/main.ts`],
    outfile: script,
    bundle: true,
    platform: 'node',
    format: 'cjs',
    loader: { '.png': 'dataurl' },
  });
  return { folder, program: startable(script) };
}
