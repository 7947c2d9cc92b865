import { mkdtemp, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { cleanUp } from './file-helpers';

const kinds = ['device', 'resources', 'upload'] as const;

/** A folder for files that nobody needs once the work is done. Whoever has it made removes it. */
export const makeWorkFolder = (parent: string, kind: (typeof kinds)[number]): Promise<string> =>
  mkdtemp(join(parent, `${kind}-`));

const isWorkFolder = (name: string): boolean =>
  kinds.some((kind) => name.startsWith(`${kind}-`) && name.length === `${kind}-XXXXXX`.length);

/** For the start of the program: the last run may have ended in the middle of such work. */
export async function removeWorkFolders(parent: string): Promise<void> {
  const left = (await readdir(parent)).filter(isWorkFolder);
  await Promise.all(left.map((name) => cleanUp(join(parent, name))));
}
