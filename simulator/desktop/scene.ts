import type { PanelRow } from '../controls';

/** The bar at the bottom, as high as the desktop's styles draw it. */
export const barHeight = 44;

/** What there is to see on the desktop: drawn by its page, read by tests. */
export interface Scene {
  /** From the backmost to the one in front. */
  readonly windows: readonly WindowView[];
  readonly trays: readonly TrayView[];
  readonly menu?: MenuView;
  readonly dialogs: readonly DialogView[];
  /** From the oldest to the newest. */
  readonly notices: readonly NoticeView[];
  readonly controls: readonly ControlsView[];
}

export interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface WindowView {
  readonly id: number;
  /** The window's type: the name of its frame. */
  readonly name: string;
  readonly title: string;
  readonly bounds: Box;
  readonly address?: string;
  /** Grows with each load, also of the same address. */
  readonly load: number;
  readonly crashed: boolean;
  readonly visible: boolean;
  readonly minimized: boolean;
  readonly focused: boolean;
  readonly background: string;
  readonly onTaskbar: boolean;
  /** A title bar, only the buttons over the page's own, or nothing. */
  readonly frame: 'title' | 'buttons' | 'none';
  readonly buttons: ButtonColors;
  readonly minimizable: boolean;
  readonly maximizable: boolean;
  readonly closable: boolean;
  readonly movable: boolean;
  readonly resizable: boolean;
  readonly minimum: readonly [width: number, height: number];
  /** Width by height that the window keeps; 0 for none. */
  readonly ratio: number;
}

export interface ButtonColors {
  readonly background: string;
  readonly symbols: string;
  readonly height: number;
}

export interface TrayView {
  readonly id: number;
  readonly image: string;
  readonly label: string;
}

export interface MenuView {
  readonly items: readonly MenuItemView[];
  /** Its top left corner; else it opens at the pointer. */
  readonly at?: { readonly x: number; readonly y: number };
}

export interface MenuItemView {
  readonly id: number;
  readonly type: string;
  readonly label: string;
  readonly enabled: boolean;
  readonly checked: boolean;
  readonly items?: readonly MenuItemView[];
}

export interface DialogView {
  readonly id: number;
  readonly kind: 'open' | 'save' | 'message';
  readonly title: string;
  readonly message?: string;
  readonly detail?: string;
  readonly buttons: readonly string[];
  readonly path?: string;
  readonly filters?: readonly string[];
  readonly checkbox?: string;
  /** Why the last answer wouldn't do. */
  readonly problem?: string;
}

export interface NoticeView {
  readonly id: number;
  readonly title: string;
  readonly body: string;
  readonly image?: string;
  readonly actions: readonly string[];
}

export interface ControlsView {
  readonly part: string;
  readonly rows: readonly PanelRow[];
}

/** What the service process tells the desktop's page. */
export type ToDesktop = { readonly scene: Scene } | { readonly open: string } | { readonly copy: string };

/** What the person in front of the desktop did: a command of some part of the simulator. */
export type Gesture = readonly [part: string, command: string, ...args: unknown[]];
