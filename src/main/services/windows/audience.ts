/*
 * Fixed window queries shared by senders, so that one kind of news goes to the same window types
 * wherever it is sent; DeviceEventsSender passes three of them to messageWindows.
 */
import { type WindowQuery, WindowType } from '@shared/models';

// Who hears what the service process tells.
export const everyWindow: WindowQuery = {};
export const mainWindows: WindowQuery = { types: [WindowType.Main] };
export const mainAndTrayWindows: WindowQuery = { types: [WindowType.Main, WindowType.Tray] };
export const cameraWindows: WindowQuery = {
  types: [
    WindowType.Main,
    WindowType.Tray,
    WindowType.PreviewPopout,
    WindowType.WhiteboardSetup,
    WindowType.WhiteboardView,
    WindowType.CameraController,
    WindowType.Vidora,
  ],
};
