/*
 * Answers with fixed, empty results: lists come back empty, lookups give undefined, and saving,
 * renaming or removing changes nothing.
 */
import { type RoomBoundaryTemplate } from '@shared/models';

/** Stores no templates, as there are no cameras to define one with. */
export class RoomBoundaryStorageService {
  /**
   * The array is a new one at each call, so a caller may change it without affecting others.
   */
  getRoomBoundaryTemplates = (): RoomBoundaryTemplate[] => [];
  removeRoomBoundaryTemplate = (_id: string): RoomBoundaryTemplate[] => [];
  getRoomBoundaryTemplateBasedOnId = (_id: string): RoomBoundaryTemplate | undefined => undefined;
  getTemplateBasedOnRoomBoundary = (): RoomBoundaryTemplate | undefined => undefined;
  /**
   * The return type leaves no room for undefined, so the caller gets a template that is stored
   * nowhere.
   */
  saveTemplateByDeviceRoomBoundary = (): RoomBoundaryTemplate => ({ name: '' });
  isRoomBoundaryAlreadyDefined = (): boolean => false;
  saveRoomBoundaryTemplate(): void {}
  editRoomBoundaryTemplateName(): void {}
}
