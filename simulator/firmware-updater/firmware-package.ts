import { textInArchive } from '../kit/archive';

/** The versions that a firmware package brings; none for a file that is no package. */
export async function versionsIn(file: string): Promise<{ version: string; child?: string } | undefined> {
  const description = await textInArchive(file, (name) => name === 'info.xml').catch(() => undefined);
  if (description === undefined) return versionInName(file);
  const attribute = (name: string) => new RegExp(`<build [^>]*\\b${name}="([^"]+)"`).exec(description)?.[1];
  const version = attribute('version');
  const child = attribute('childVersion');
  return version ? { version, ...(child && { child }) } : undefined;
}

/** A bare image says nothing of itself, but its name may: "altus-75_4.0.0.img". */
function versionInName(file: string): { version: string } | undefined {
  const version = /(\d+\.\d+\.\d+)\.img$/.exec(file)?.[1];
  return version ? { version } : undefined;
}
