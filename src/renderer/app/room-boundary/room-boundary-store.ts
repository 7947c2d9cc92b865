import { Injectable, inject, signal } from '@angular/core';
import { type RoomBoundaryTemplate, deviceSettingGuids } from '@shared/models';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { RoomBoundaryRequests } from './room-boundary-requests';

export type RoomBoundaryBasicFlowState =
  'DEFINE_BOUNDARY_BASIC' | 'SAVE_BOUNDARY' | 'BOUNDARY_SUCCESSFULLY_DEFINED';

/**
 * What one room-boundary dialog knows of its camera, its new space and the saved ones. It ends with the dialog. What
 * the service process or the camera refuses fails.
 */
@Injectable()
export class RoomBoundaryStore {
  private readonly requests = inject(RoomBoundaryRequests);
  private readonly settings = inject(OpenSettings);
  readonly device = this.settings.device;

  // -- a new space, in metres

  readonly basicFlowState = signal<RoomBoundaryBasicFlowState>('DEFINE_BOUNDARY_BASIC');
  readonly width = signal<number | null>(null);
  readonly depth = signal<number | null>(null);
  readonly templateName = signal('');

  /** Nothing is stored that the camera refuses. */
  async saveTemplate(): Promise<void> {
    const [name, width, depth] = [this.templateName(), 100 * this.width()!, 100 * this.depth()!];
    await this.requests.saveAndSetRoomBoundaryDefaultTemplate(this.deviceId, { name, width, depth });
    this.tellSettings(name);
    this.basicFlowState.set('BOUNDARY_SUCCESSFULLY_DEFINED');
  }

  // -- the saved spaces

  readonly allTemplates = signal<readonly RoomBoundaryTemplate[]>([]);
  /** The one that the camera uses; without an id it uses none. */
  readonly defaultTemplate = signal<RoomBoundaryTemplate | undefined>(undefined);

  async load(): Promise<void> {
    await this.readAll();
    await this.readDefault();
    await this.readAll(); // a space that only the camera knew has been stored
  }

  async applyTemplate(template: RoomBoundaryTemplate | undefined): Promise<void> {
    if (template) await this.requests.setExistingRoomBoundaryAsDefaultTemplate(this.deviceId, template.id);
    else await this.requests.resetRoomBoundary(this.deviceId);
    this.defaultTemplate.set(template ?? { name: '' });
    this.tellSettings(template?.name);
  }

  async renameTemplate(template: RoomBoundaryTemplate, name: string): Promise<void> {
    await this.requests.saveEditedRoomBoundaryTemplate({ ...template, name });
    await this.readAll();
    this.settings.addSaved('Roomwises');
  }

  async deleteTemplate({ id = '' }: RoomBoundaryTemplate): Promise<void> {
    this.allTemplates.set(await this.requests.deleteRoomBoundaryTemplate(id));
    this.settings.addSaved('Roomwises');
  }

  /** Nothing when the user has chosen no file, or one without spaces. */
  async importTemplates() {
    const filePath = await this.requests.browseImportFile();
    const found = filePath && (await this.requests.parseImportFile(filePath));
    if (!found || found.length === 0) return undefined;
    const distinct = await this.requests.runFilterUniqueTemplates(found);
    const result = await this.requests.runTemplateImportFromFile(distinct);
    if (result.templatesToImport.length > 0) {
      await this.readAll();
      this.settings.addSaved('Roomwises');
    }
    return result;
  }

  private get deviceId(): string {
    return this.device().deviceId;
  }

  private async readAll(): Promise<void> {
    this.allTemplates.set(await this.requests.getAllRoomBoundaryTemplates());
  }

  /** Once the user has applied a space, nobody needs the camera's answer any more. */
  private async readDefault(): Promise<void> {
    try {
      const answer = await this.requests.getRoomBoundaryDefaultTemplate(this.deviceId);
      this.defaultTemplate.update((applied) => applied ?? answer);
    } catch (error) {
      if (!this.defaultTemplate()) throw error;
    }
  }

  private tellSettings(name = 'None'): void {
    this.settings.deviceHas([{ guid: deviceSettingGuids.ROOM_BOUNDARY_TEMPLATE, currValue: name }]);
    this.settings.addSaved('Roomwises');
  }
}
