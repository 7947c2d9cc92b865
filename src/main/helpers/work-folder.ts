import { mkdtemp, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { cleanUp } from './file-helpers';

const kinds = ['device', 'resources', 'upload'] as const;

/** A folder for files that nobody needs once the work is done. Whoever has it made removes it. */
export const makeWorkFolder = (parent: string, kind: (typeof kinds)[number]): Promise<string> =>
  mkdtemp(join(parent, `${kind}-`));

/** A file that nobody needs once the work is done, in a folder of its own. */
export interface WorkFile {
  readonly path: string;
  /** Never fails: the next start removes what stays. */
  remove(): Promise<void>;
}

export async function makeWorkFile(
  parent: string,
  kind: (typeof kinds)[number],
  name: string,
  write: (path: string) => Promise<unknown>,
): Promise<WorkFile> {
  const folder = await makeWorkFolder(parent, kind);
  const path = join(folder, name);
  const remove = () => cleanUp(folder);
  try {
    await write(path);
    return { path, remove };
  } catch (error) {
    await remove();
    throw error;
  }
}

const isWorkFolder = (name: string): boolean =>
  kinds.some((kind) => name.startsWith(`${kind}-`) && name.length === `${kind}-XXXXXX`.length);

/** For the start of the program: the last run may have ended in the middle of such work. */
export async function removeWorkFolders(parent: string): Promise<void> {
  const left = (await readdir(parent)).filter(isWorkFolder);
  await Promise.all(left.map((name) => cleanUp(join(parent, name))));
}
