import { textInArchive } from '../../kit/archive';

/**
 * The version of a device's resource archive, as the `version="…"` of its manifest.xml says it; none when it doesn't.
 * Fails for a file that is no archive.
 */
export async function versionOfArchive(path: string): Promise<string | undefined> {
  const manifest = await textInArchive(path, (name) => name.endsWith('manifest.xml'));
  return /<[^?!][^>]*\bversion="([^"]+)"/.exec(manifest ?? '')?.[1];
}
