import { text } from 'node:stream/consumers';
import { openPromise } from 'yauzl';

/** The text of the first entry with such a name, if there is one. Fails for a file that is no archive. */
export async function textInArchive(
  archive: string,
  isWanted: (name: string) => boolean,
): Promise<string | undefined> {
  const zip = await openPromise(archive);
  try {
    for await (const entry of zip.eachEntry())
      if (isWanted(entry.fileName)) return await text(await zip.openReadStreamPromise(entry));
    return undefined;
  } finally {
    zip.close();
  }
}
