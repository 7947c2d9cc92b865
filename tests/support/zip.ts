import { buffer } from 'node:stream/consumers';
import { openPromise } from 'yauzl';

/** The entries of a zip file by their names. Fails when one of them is damaged. */
export async function readZip(file: string): Promise<Map<string, Buffer>> {
  const entries = new Map<string, Buffer>();
  const zip = await openPromise(file);
  try {
    for await (const entry of zip.eachEntry())
      entries.set(entry.fileName, await buffer(await zip.openReadStreamPromise(entry)));
  } finally {
    zip.close();
  }
  return entries;
}
