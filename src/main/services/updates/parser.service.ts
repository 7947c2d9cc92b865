import { type FirmwareInfo, type FirmwareLanguage } from '@shared/models';
import { XMLParser } from 'fast-xml-parser';
import * as v from 'valibot';

/** An element that can stand several times, once or not at all. */
const many = <Item extends v.GenericSchema>(item: Item) => v.optional(v.array(item), []);

const language = v.pipe(
  v.object({ id: v.string(), '#text': v.optional(v.string(), '') }),
  v.transform(({ id, '#text': value }): FirmwareLanguage => ({ id, value })),
);
const region = v.pipe(
  v.object({ id: v.string(), name: v.string(), language: many(language) }),
  v.transform(({ id, name, language: languages }) => ({ id, name, languages })),
);

/**
 * The `info.xml` of a firmware package:
 *
 *     <build product="Morva Altus 65" version="2.9.0" date="2026-10-27">
 *       <regionGroup><region id="2" name="North America"><language id="1">English</language></region></regionGroup>
 *       <file name="firmware.bin"><language id="1">English</language></file>
 *     </build>
 */
const description = v.object({
  build: v.object({
    product: v.string(),
    version: v.string(),
    date: v.optional(v.string(), ''),
    regionGroup: many(v.object({ region: many(region) })),
    file: many(v.object({ language: many(language) })),
  }),
});

const lists = ['regionGroup', 'region', 'file', 'language'];

const parser = new XMLParser({
  ignoreAttributes: false,
  attributeNamePrefix: '',
  parseAttributeValue: false,
  parseTagValue: false,
  alwaysCreateTextNode: true,
  isArray: (name) => lists.includes(name),
});

/** Reads what a firmware package says of itself. */
export class ParserService {
  getFirmwareFileInfo(xml: string): FirmwareInfo {
    // A package comes from anywhere, and entities of its own can make a small text huge.
    const parsed = v.safeParse(description, xml.includes('<!DOCTYPE') ? undefined : parser.parse(xml));
    if (!parsed.success) throw new Error('Invalid XML document string');
    const { product, version, date, regionGroup, file } = parsed.output.build;
    return {
      deviceName: product,
      releases: [
        {
          version,
          releaseDate: date,
          regionGroups: regionGroup.map(({ region: regions }) => ({ regions })),
          languages: distinct(file.flatMap(({ language: languages }) => languages)),
        },
      ],
    };
  }
}

const distinct = (languages: FirmwareLanguage[]): FirmwareLanguage[] => [
  ...new Map(languages.map((language) => [language.id, language])).values(),
];
