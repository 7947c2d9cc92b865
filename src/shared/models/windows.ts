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

/** The page of the UI that each type of window shows. */
export const windowPages: Readonly<Record<WindowType, string>> = {
  [WindowType.Main]: '',
  [WindowType.Tray]: 'dashboard',
  [WindowType.CameraController]: 'camera-controller',
  [WindowType.PreviewPopout]: 'preview-popout',
  [WindowType.ExitConfirmation]: 'exit-confirmation',
  [WindowType.Vidora]: 'dashboard-video',
  [WindowType.MusicEqualizer]: 'music-equalizer',
  [WindowType.WhiteboardSetup]: 'whiteboard-setup',
  [WindowType.WhiteboardView]: 'whiteboard-view',
  [WindowType.RoomBoundaryTemplatePreviewModal]: 'room-boundary-preview-window',
};

/** A folder by the name that the desktop shell knows it by. */
export type SpecialDirectoryType = string;

/** Which windows are meant: those that meet every given field, or all when none is given. */
export interface WindowQuery {
  ids?: readonly number[];
  types?: readonly WindowType[];
  /** One pair of one record is enough. */
  payloadMatch?: readonly Record<string, unknown>[];
  /** The children of the windows found are meant as well. */
  withChildren?: boolean;
}

/** What a page knows of its own window. */
export interface WindowData {
  payload: Record<string, unknown>;
  children: number[];
  parentId?: number;
  type: WindowType;
}

export interface SaveDialogOptions {
  title?: string;
  defaultPath?: string;
  buttonLabel?: string;
  filters?: { name: string; extensions: string[] }[];
}

export interface SaveDialogResult {
  canceled: boolean;
  filePath: string;
}
