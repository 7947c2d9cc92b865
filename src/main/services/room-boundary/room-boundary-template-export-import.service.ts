/*
 * Writes room boundary templates to a JSON file, reads them back and sorts out duplicates. An
 * import is taken whole or not at all: one record outside the limits and the caller gets
 * undefined. The two filters work on lists in memory and change neither of them. No state is kept,
 * so the caller has to bring the stored templates along.
 */
import { RoomBoundaryLimitsDefined as limits, type RoomBoundaryTemplate } from '@shared/models';
import { writeFile } from 'atomically';
import { readFile } from 'node:fs/promises';
import * as v from 'valibot';
import { MOST_TEMPLATES } from './room-boundary-storage.service';

const within = ({ min, max }: { min: number; max: number }) =>
  v.pipe(v.number(), v.minValue(min), v.maxValue(max));

/** What else stands in a record is left there. */
const templates = v.pipe(
  v.array(
    v.looseObject({
      id: v.string(),
      name: v.pipe(v.string(), v.maxLength(limits.name.max)),
      templateCreationDate: v.string(),
      width: within(limits.width),
      depth: within(limits.depth),
    }),
  ),
  v.maxLength(MOST_TEMPLATES),
);

/**
 * Id and date don't count, and sizes are compared without rounding.
 */
const isSame = (one: RoomBoundaryTemplate, other: RoomBoundaryTemplate): boolean =>
  one.name === other.name && one.width === other.width && one.depth === other.depth;

/** Room boundaries on their way from one computer to another. */
export class RoomBoundaryTemplateExportImportService {
  async exportTemplates(list: RoomBoundaryTemplate[], filePath: string): Promise<boolean> {
    if (!list) throw new Error('Templates to export is required.');
    if (!filePath) throw new Error('File path is required.');
    // Written to a temporary file that then takes the place of the old one, so a failed export
    // doesn't leave half a file.
    await writeFile(filePath, JSON.stringify(list));
    return true;
  }

  /** Nothing when the file holds something else. */
  async validateImportFile(filePath: string): Promise<RoomBoundaryTemplate[] | undefined> {
    // A file that can't be read or isn't JSON makes this reject; undefined stands for JSON of
    // another shape.
    const content: unknown = JSON.parse(await readFile(filePath, 'utf8'));
    return v.is(templates, content) ? content : undefined;
  }

  filterUniqueTemplates(list: RoomBoundaryTemplate[]): RoomBoundaryTemplate[] {
    // Of equal templates the first stays, in its place.
    return list.filter((template, index) => list.findIndex((earlier) => isSame(earlier, template)) === index);
  }

  filterNewTemplatesToImport(
    list: RoomBoundaryTemplate[],
    stored: RoomBoundaryTemplate[],
  ): { templatesToImport: RoomBoundaryTemplate[]; multipleExistingTemplates: boolean } {
    const isNew = (template: RoomBoundaryTemplate) => !stored.some((one) => isSame(one, template));
    const templatesToImport = list.filter(isNew);
    return { templatesToImport, multipleExistingTemplates: list.length - templatesToImport.length > 1 };
  }
}
