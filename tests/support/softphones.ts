import { buildSync } from 'esbuild';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startable } from '../../simulator/kit/startable';

export { CallPrograms, openLine } from '../../simulator/softphone-helper/call-programs';

/** The simulated softphone helper as a program of its own; it lies in a new folder, which is the caller's. */
export function buildSoftphoneHelper(): { folder: string; program: string } {
  const folder = mkdtempSync(join(tmpdir(), 'softphones-'));
  const program = join(folder, 'softphone-helper.cjs');
  buildSync({
    entryPoints: ['simulator/softphone-helper/main.ts'],
    outfile: program,
    bundle: true,
    platform: 'node',
    format: 'cjs',
  });
  return { folder, program: startable(program) };
}
