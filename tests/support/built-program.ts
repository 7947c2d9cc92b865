import { buildSync } from 'esbuild';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startable } from '../../simulator/kit/startable';

type Name = 'firmware-updater' | 'softphone-helper';

/** Each test has a program of its own, but they are all alike. */
const built = new Map<Name, Uint8Array>();

/** One of the maker's simulated programs, to be started by itself; it lies in a new folder, which is the caller's. */
export function buildProgram(name: Name): { folder: string; program: string } {
  const folder = mkdtempSync(join(tmpdir(), `${name}-`));
  const script = join(folder, `${name}.cjs`);
  if (!built.has(name)) built.set(name, build(name));
  writeFileSync(script, built.get(name)!, { mode: 0o700 });
  return { folder, program: startable(script) };
}

function build(name: Name): Uint8Array {
  const { outputFiles } = buildSync({
    entryPoints: [`simulator/${name}/main.ts`],
    write: false,
    bundle: true,
    platform: 'node',
    format: 'cjs',
    loader: { '.png': 'dataurl' },
  });
  return outputFiles[0].contents;
}
