import { buffer } from 'node:stream/consumers';
import { ZipFile } from 'yazl';
import type { FirmwarePackage } from './shelf';

/** The same files make the same archive, whenever somebody asks for it. */
const mtime = new Date('2026-01-01');

async function zip(files: Record<string, string | Buffer>): Promise<Buffer> {
  const archive = new ZipFile();
  for (const [name, content] of Object.entries(files))
    archive.addBuffer(Buffer.from(content), name, { mtime });
  archive.end();
  return buffer(archive.outputStream);
}

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => entities[sign]);

const languageTags = (languages: { id: string; value: string }[]) =>
  languages.map(({ id, value }) => `<language id="${escape(id)}">${escape(value)}</language>`).join('');

/** What a firmware package says of itself. */
const describe = ({ deviceName, version, childVersion, releaseDate, languages, regions }: FirmwarePackage) =>
  `<?xml version="1.0" encoding="utf-8"?>
<build product="${escape(deviceName)}" version="${escape(version)}"${childVersion ? ` childVersion="${escape(childVersion)}"` : ''} date="${releaseDate}">
  <regionGroup>
    ${regions
      .map(
        ({ id, name, languages }) =>
          `<region id="${id}" name="${escape(name)}">${languageTags(languages)}</region>`,
      )
      .join('\n    ')}
  </regionGroup>
  <file name="firmware.bin">${languageTags(languages)}</file>
</build>
`;

/** By what they say of themselves. Each list of releases tells the checksums of its packages. */
const packages = new Map<string, Promise<Buffer>>();

/** A package as the updater takes it. Its firmware is noise: a simulated device needs none. */
export function firmwareArchive(firmware: FirmwarePackage): Promise<Buffer> {
  const info = describe(firmware);
  const known = packages.get(info);
  if (known) return known;
  const made = zip({ 'info.xml': info, 'firmware.bin': Buffer.alloc(200_000, firmware.version) });
  packages.set(info, made);
  return made;
}

/** Texts and pictures that the device SDK needs for a device. */
export const resourceArchive = (version: string): Promise<Buffer> =>
  zip({ 'manifest.xml': `<manifest version="${escape(version)}" />` });
