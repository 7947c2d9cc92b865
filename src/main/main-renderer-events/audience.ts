import { type PushChannel, type PushedOf } from '@shared/contract';
import { WindowType } from '@shared/models';
import { type WindowService } from '../services/window.service';

/** Windows by their types; none at all means every window. */
export type Audience = readonly WindowType[];

export const everyWindow: Audience = [];
export const mainWindows: Audience = [WindowType.Main];
export const trayWindows: Audience = [WindowType.Tray];
export const mainAndTrayWindows: Audience = [WindowType.Main, WindowType.Tray];
export const cameraWindows: Audience = [
  WindowType.Main,
  WindowType.Tray,
  WindowType.PreviewPopout,
  WindowType.WhiteboardSetup,
  WindowType.WhiteboardView,
  WindowType.CameraController,
  WindowType.Vidora,
];

/** Tells windows what the contract says that the channel carries. */
export function tell<C extends PushChannel>(
  windows: Pick<WindowService, 'messageWindows'>,
  audience: Audience,
  channel: C,
  ...args: PushedOf<C>
): void {
  windows.messageWindows({ types: audience }, channel, ...args);
}
