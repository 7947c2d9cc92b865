/*
 * Names the requests about room boundaries and the camera's picture mode that the renderer can
 * send. Each field is a function built by an inherited helper from an event and, where needed, the
 * names of its arguments, which callers pass in that order. `RoomBoundaryStore` turns the answers
 * into its signals, while the detection preview uses the last three.
 */
import { Injectable } from '@angular/core';
import { RoomBoundaryEvents, Scenara } from '@shared/events';
import { ChannelRequests } from '../window/channels/channel-requests';

/** What can be asked of a camera about the room beyond which it leaves people out, and of the list of saved rooms. */
@Injectable({ providedIn: 'root' })
export class RoomBoundaryRequests extends ChannelRequests {
  readonly getRoomBoundaryDefaultTemplate = this.invokingWith(
    RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate,
    'deviceId',
  );
  /**
   * For a space that isn't stored yet: the store passes name, width and depth without an id, the
   * lengths in centimetres.
   */
  readonly saveAndSetRoomBoundaryDefaultTemplate = this.invokingWith(
    RoomBoundaryEvents.SaveAndSetNewRoomBoundaryDefaultTemplate,
    'deviceId',
    'roomBoundaryTemplate',
  );
  readonly saveEditedRoomBoundaryTemplate = this.invokingWith(
    RoomBoundaryEvents.SaveEditedRoomBoundaryTemplate,
    'roomBoundaryTemplate',
  );
  /**
   * Takes only the id, so the space must have been saved before.
   */
  readonly setExistingRoomBoundaryAsDefaultTemplate = this.invokingWith(
    RoomBoundaryEvents.SetRoomBoundaryDefaultTemplate,
    'deviceId',
    'roomBoundaryTemplateId',
  );
  readonly getAllRoomBoundaryTemplates = this.invoking(RoomBoundaryEvents.GetAllRoomBoundaryTemplates);
  /**
   * Answers with the remaining list, which the store takes over without reading it again.
   */
  readonly deleteRoomBoundaryTemplate = this.invokingWith(
    RoomBoundaryEvents.DeleteRoomBoundaryTemplate,
    'templateId',
  );
  readonly resetRoomBoundary = this.invokingWith(RoomBoundaryEvents.ResetRoomBoundary, 'deviceId');

  /** False when the user has chosen no file. */
  readonly exportTemplates = this.invokingWith(
    RoomBoundaryEvents.ExportRoomBoundaryTemplates,
    'roomBoundaryTemplates',
  );
  /** Empty when the user has chosen no file. */
  readonly browseImportFile = this.invoking(RoomBoundaryEvents.ImportRoomBoundaryTemplatesBrowseFile);
  readonly parseImportFile = this.invokingWith(RoomBoundaryEvents.ParseImportFile, 'filePath');
  /**
   * The import goes from browsing through parsing to this filter, whose result
   * `runTemplateImportFromFile` then gets.
   */
  readonly runFilterUniqueTemplates = this.invokingWith(
    RoomBoundaryEvents.RunFilterUniqueTemplates,
    'templatesToFilter',
  );
  readonly runTemplateImportFromFile = this.invokingWith(
    RoomBoundaryEvents.RunTemplateImportFromFile,
    'templatesToImport',
  );

  readonly getScenaraMode = this.invokingWith(Scenara.GetScenaraMode, 'deviceId');
  /**
   * Fulfilment doesn't prove that the camera obeyed; the preview reads the value back with the
   * next request.
   */
  readonly setPanoForSingleStreamMode = this.invokingWith(
    Scenara.SetPanoForSingleStream,
    'deviceId',
    'enable',
  );
  readonly getPanoForSingleStreamModeEnabled = this.invokingWith(
    Scenara.GetPanoForSingleStreamEnabled,
    'deviceId',
  );
}
