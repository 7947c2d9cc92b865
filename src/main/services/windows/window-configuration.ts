import { type BrowserWindowConstructorOptions, type Event, type Size } from 'electron';
import { type WindowService } from './window.service';
import { type AppWindow } from './app-window/app-window';

/** Where a new window is placed. */
export enum WindowPosition {
  Center,
  /** Beside the window that asks for it, or at the bottom right of the screen. */
  Right,
  /** At the tray icon. */
  Taskbar,
}

/** How the title of a new window is formed. */
export enum WindowTitleType {
  /** The product, and the organisation's package where there is one. */
  Default,
  /** The configured title and what the window was opened for. */
  DeviceTitle,
}

export type WindowEvent = 'closed' | 'close' | 'blur';
export type WindowEventHandler = (event: Event) => void;

/** What a window's handlers may ask of the window service. */
export type WindowsState = Pick<WindowService, 'isInCriticalState'>;

export interface WindowConfiguration {
  readonly windowOptions: BrowserWindowConstructorOptions & Size;
  readonly events: Partial<
    Record<'close' | 'blur', (window: AppWindow, windows: WindowsState) => WindowEventHandler>
  >;
  /** Width by height, kept while the user resizes the window. */
  readonly aspectRatio?: number;
  readonly position: WindowPosition;
  readonly title: WindowTitleType;
}
