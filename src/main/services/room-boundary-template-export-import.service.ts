/*
 * Has nothing to export or import: the export rejects, the check of a file gives undefined, and
 * the filters hand back the very array they were given, not a copy.
 */
import { type RoomBoundaryTemplate } from '@shared/models';

export class RoomBoundaryTemplateExportImportService {
  /**
   * Being async, it reports the error as a rejected promise and doesn't throw at the call.
   */
  async exportTemplates(): Promise<boolean> {
    throw new Error('Templates to export is required.');
  }

  async validateImportFile(_filePath: string): Promise<RoomBoundaryTemplate[] | undefined> {
    return undefined;
  }

  filterNewTemplatesToImport(templatesToImport: RoomBoundaryTemplate[]) {
    return { templatesToImport, multipleExistingTemplates: false };
  }

  filterUniqueTemplates(templates: RoomBoundaryTemplate[]): RoomBoundaryTemplate[] {
    return templates;
  }
}
