import { text } from 'node:stream/consumers';
import { openPromise } from 'yauzl';

/**
 * The version of a device's resource archive, as the `version="…"` of its manifest.xml says it; none when it doesn't.
 * Fails for a file that is no archive.
 */
export async function versionOfArchive(path: string): Promise<string | undefined> {
  const zip = await openPromise(path);
  try {
    for await (const entry of zip.eachEntry()) {
      if (!entry.fileName.endsWith('manifest.xml')) continue;
      const manifest = await text(await zip.openReadStreamPromise(entry));
      return /<[^?!][^>]*\bversion="([^"]+)"/.exec(manifest)?.[1];
    }
    return undefined;
  } finally {
    zip.close();
  }
}
