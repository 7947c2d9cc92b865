export enum WindowType {
  Main = 'Main',
  Tray = 'Tray',
  CameraController = 'CameraController',
  PreviewPopout = 'PreviewPopout',
  ExitConfirmation = 'ExitConfirmation',
  Vidora = 'Vidora',
  MusicEqualizer = 'MusicEqualizer',
  WhiteboardSetup = 'WhiteboardSetup',
  WhiteboardView = 'WhiteboardView',
  RoomBoundaryTemplatePreviewModal = 'RoomBoundaryTemplatePreviewModal',
}

/** A folder by the name that the desktop shell knows it by. */
export type SpecialDirectoryType = string;
