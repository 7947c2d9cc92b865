import { mkdtemp, readdir, rmdir } from 'node:fs/promises';
// eslint-disable-next-line no-restricted-syntax -- on a Mac each user has a folder of their own for them
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { runProgram } from '../../helpers/run-program';
import { processLog } from '../logging/log-writers';

export interface InstallerPackage {
  readonly file: string;
  /** Never fails. */
  unmount(): Promise<void>;
}

/** The package in a downloaded disk image of macOS. It can be read until its image is unmounted. */
export async function mountInstallerPackage(image: string): Promise<InstallerPackage> {
  const volume = await mkdtemp(join(tmpdir(), 'morva-pallex-'));
  await runProgram('hdiutil', ['attach', image, '-nobrowse', '-readonly', '-mountpoint', volume]);
  const unmount = async () => {
    try {
      await runProgram('hdiutil', ['detach', '-force', volume]); // a virus scanner or the search may still read from it
      await rmdir(volume);
    } catch (error) {
      processLog.warn('disk-image', 'unmount', volume, error);
    }
  };
  const name = (await readdir(volume)).find((entry) => entry.endsWith('.pkg'));
  if (name) return { file: join(volume, name), unmount };
  await unmount();
  throw new Error('no package file available');
}
