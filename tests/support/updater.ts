import { buildSync } from 'esbuild';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { firmwareArchive } from '../../simulator/cloud/archives';
import { FirmwareShelf } from '../../simulator/cloud/shelf';
import { startable } from '../../simulator/kit/startable';

export { startProgram, type ToldProgram } from '../../simulator/devices/src/testing';
export { hold, letGo, order } from '../../simulator/firmware-updater/orders';

/** The simulated firmware updater as a program of its own; it lies in a new folder, which is the caller's. */
export function buildUpdater(): { folder: string; tool: string } {
  const folder = mkdtempSync(join(tmpdir(), 'updater-'));
  const tool = join(folder, 'updater.cjs');
  buildSync({
    entryPoints: ['simulator/firmware-updater/main.ts'],
    outfile: tool,
    bundle: true,
    platform: 'node',
    format: 'cjs',
    loader: { '.png': 'dataurl' },
  });
  return { folder, tool: startable(tool) };
}

/** The package that the cloud has for a device, by the name of the device's data file. */
export const newestFirmware = (name: string): Promise<Buffer> =>
  firmwareArchive(new FirmwareShelf().packagesOf(name)[0]);
