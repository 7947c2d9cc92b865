import { mkdtemp, readdir, rmdir, stat } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { cleanUp, cleanUpFolder, plainName } from './file-helpers';

/** No firmware update takes as long. */
const DAY_MS = 24 * 60 * 60_000;

/** For how long a folder may be needed after the end of the program: a firmware updater goes on without it. */
const kinds = { device: 0, resources: 0, upload: 0, firmware: DAY_MS, output: DAY_MS };

type Kind = keyof typeof kinds;

const kindOf = (name: string): Kind | undefined =>
  (Object.keys(kinds) as Kind[]).find(
    (kind) => name.startsWith(`${kind}-`) && name.length === `${kind}-XXXXXX`.length,
  );

/**
 * A folder for files that nobody needs once the work is done. Whoever has it made removes it.
 *
 * @param parent the program's own folder: where others may write, too, they could exchange what it reads and removes
 */
export const makeWorkFolder = (parent: string, kind: Kind): Promise<string> =>
  mkdtemp(join(parent, `${kind}-`));

/** A file that nobody needs once the work is done, in a folder of its own. */
export interface WorkFile {
  readonly path: string;
  /** Never fails: the next start removes what stays. */
  remove(): Promise<void>;
}

export async function makeWorkFile(
  parent: string,
  kind: Kind,
  name: string,
  write: (path: string) => Promise<unknown>,
): Promise<WorkFile> {
  const folder = await makeWorkFolder(parent, kind);
  const path = join(folder, plainName(name));
  const remove = () => cleanUpFolder(folder);
  try {
    await write(path);
    return { path, remove };
  } catch (error) {
    await remove();
    throw error;
  }
}

/** Removes a file of which nothing but the path is known, with its folder unless others lie there too. */
export async function discard(file: string | undefined): Promise<void> {
  if (!file) return;
  await cleanUp(file);
  await rmdir(dirname(file)).catch(() => undefined);
}

/** For the start of the program: the last run may have ended in the middle of such work. */
export async function removeWorkFolders(parent: string): Promise<void> {
  const names = await readdir(parent);
  await Promise.all(names.map((name) => removeIfLeft(join(parent, name))));
}

async function removeIfLeft(folder: string): Promise<void> {
  const kind = kindOf(basename(folder));
  if (!kind) return;
  const { mtimeMs } = await stat(folder);
  if (Date.now() - mtimeMs >= kinds[kind]) await cleanUpFolder(folder);
}
