import { mkdtemp, readdir, rmdir, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { cleanUp } from '../../helpers/file-helpers';

const PREFIX = 'morva-firmware-';

/** No update takes as long. */
const DAY_MS = 24 * 60 * 60_000;

/** A folder of its own, so that nobody else on the computer can put a file in the place of the firmware. */
export async function makeFirmwareFolder(
  utility: { isMacOS(): boolean },
  appConfiguration: { readonly appDataFolder: string },
): Promise<string> {
  const parent = utility.isMacOS() ? appConfiguration.appDataFolder : tmpdir();
  await sweep(parent).catch(() => undefined); // another update will
  return mkdtemp(join(parent, PREFIX));
}

/** Deletes a file that nobody needs any more, with its folder unless others lie there too. */
export async function discard(file: string | undefined): Promise<void> {
  if (!file) return;
  await cleanUp(file);
  await rmdir(dirname(file)).catch(() => undefined);
}

/** Whoever ends the program during a download leaves a folder behind. */
async function sweep(parent: string): Promise<void> {
  for (const name of await readdir(parent)) {
    if (!name.startsWith(PREFIX)) continue;
    const folder = join(parent, name);
    if (Date.now() - (await stat(folder)).mtimeMs > DAY_MS) await cleanUp(folder);
  }
}
