import { RoomBoundaryEvents } from '../events';
import { type RoomBoundaryTemplate } from '../models';
import { invoke, reserved } from './channel';

type DeviceId = { deviceId: string };
type Templates = RoomBoundaryTemplate[];

export const roomBoundary = {
  [RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate]: invoke<
    [of: DeviceId],
    RoomBoundaryTemplate | undefined
  >(),
  [RoomBoundaryEvents.SetRoomBoundaryDefaultTemplate]:
    invoke<[of: DeviceId & { roomBoundaryTemplateId?: string }]>(),
  [RoomBoundaryEvents.SaveAndSetNewRoomBoundaryDefaultTemplate]: invoke<
    [of: DeviceId & { roomBoundaryTemplate: RoomBoundaryTemplate }],
    RoomBoundaryTemplate | undefined
  >(),
  [RoomBoundaryEvents.SaveEditedRoomBoundaryTemplate]: invoke<
    [edited: { roomBoundaryTemplate: RoomBoundaryTemplate }],
    RoomBoundaryTemplate | undefined
  >(),
  [RoomBoundaryEvents.GetAllRoomBoundaryTemplates]: invoke<[], Templates>(),
  [RoomBoundaryEvents.DeleteRoomBoundaryTemplate]: invoke<[of: { templateId: string }], Templates>(),
  [RoomBoundaryEvents.ResetRoomBoundary]: invoke<[of: DeviceId], boolean>(),
  [RoomBoundaryEvents.GetRoomBoundaryDeviceSettings]: reserved,

  /** False when nothing was chosen; fails when the file can't be written. */
  [RoomBoundaryEvents.ExportRoomBoundaryTemplates]: invoke<
    [of: { roomBoundaryTemplates: Templates }],
    boolean
  >(),
  /** Empty when nothing was chosen. */
  [RoomBoundaryEvents.ImportRoomBoundaryTemplatesBrowseFile]: invoke<[], string>(),
  [RoomBoundaryEvents.ParseImportFile]: invoke<[of: { filePath: string }], Templates>(),
  [RoomBoundaryEvents.RunTemplateImportFromFile]: invoke<
    [of: { templatesToImport: Templates }],
    { templatesToImport: Templates; multipleExistingTemplates: boolean }
  >(),
  [RoomBoundaryEvents.RunFilterUniqueTemplates]: invoke<[of: { templatesToFilter: Templates }], Templates>(),
};
