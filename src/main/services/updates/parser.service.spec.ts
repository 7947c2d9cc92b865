/*
 * Checks the parser with the description inside a real firmware package and with small texts
 * written for one case each. The package takes the same way as in use: it is unzipped by the
 * utility service, and the text of its `info.xml` goes to the parser.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { newestFirmware } from '../../../../tests/support/updater';
import { ParserService } from './parser.service';
import { UtilityService } from '../platform/utility.service';

const parse = (xml: string) => new ParserService().getFirmwareFileInfo(xml);

it('reads what a firmware package says of itself', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'package-'));
  const file = join(folder, 'altus.zip');
  writeFileSync(file, await newestFirmware('altus-65'));
  const description = await new UtilityService().getFileFromZip(file, 'info.xml');
  rmSync(folder, { recursive: true });
  const { deviceName, releases } = parse(description!);
  expect(deviceName).toBe('Morva Altus 65');
  expect(releases).toEqual([
    expect.objectContaining({
      version: '2.9.0',
      releaseDate: '2026-10-27',
      languages: [
        { id: '1', value: 'English' },
        { id: '2', value: 'German' },
        { id: '3', value: 'French' },
      ],
    }),
  ]);
  // Languages of a region are its own list, shorter here than that of the whole release: German is
  // missing.
  expect(releases[0].regionGroups[0].regions[1]).toEqual({
    id: '2',
    name: 'North America',
    languages: [
      { id: '1', value: 'English' },
      { id: '3', value: 'French' },
    ],
  });
});

// Two files that both name language 1 give one entry, because languages are told apart by their
// id. A build without any files gives an empty list, not an error.
it.each([
  [
    'a language of several files once',
    '<build product="A &amp; B" version="1"><file><language id="1">x</language></file><file><language id="1">x</language></file></build>',
    1,
  ],
  ['a package without languages', '<build product="A &amp; B" version="1"/>', 0],
])('lists %s', (_what, xml, count) => {
  const info = parse(xml);
  expect(info.deviceName).toBe('A & B');
  expect(info.releases[0].languages).toHaveLength(count);
});

// The first two lack the expected `build` element. The third is refused for its DOCTYPE before the
// XML parser sees it.
it.each([
  ['something else', '<html><body/></html>'],
  ['no XML', 'PK\u0003\u0004'],
  ['entities of its own', '<!DOCTYPE x [<!ENTITY a "aaaa">]><build product="&a;" version="1"/>'],
])('refuses %s', (_what, xml) => {
  expect(() => parse(xml)).toThrow('Invalid XML document string');
});
