import { text } from 'node:stream/consumers';
import { openPromise } from 'yauzl';

/** The versions that a firmware package brings; none for a file that is no package. */
export async function versionsIn(file: string): Promise<{ version: string; child?: string } | undefined> {
  const zip = await openPromise(file).catch(() => undefined);
  if (!zip) return versionInName(file);
  try {
    for await (const entry of zip.eachEntry()) {
      if (entry.fileName !== 'info.xml') continue;
      const description = await text(await zip.openReadStreamPromise(entry));
      const attribute = (name: string) =>
        new RegExp(`<build [^>]*\\b${name}="([^"]+)"`).exec(description)?.[1];
      const version = attribute('version');
      const child = attribute('childVersion');
      return version ? { version, ...(child && { child }) } : undefined;
    }
    return undefined;
  } finally {
    zip.close();
  }
}

/** A bare image says nothing of itself, but its name may: "altus-75_4.0.0.img". */
function versionInName(file: string): { version: string } | undefined {
  const version = /(\d+\.\d+\.\d+)\.img$/.exec(file)?.[1];
  return version ? { version } : undefined;
}
