import type { PanelRow } from '../controls';

/** What there is to see on the desktop: drawn by its page, read by tests. */
export interface Scene {
  /** From the backmost to the one in front. */
  readonly windows: readonly WindowView[];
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
  readonly visible: boolean;
  readonly focused: boolean;
  readonly background: string;
  readonly frame: 'system' | 'buttons' | 'none';
  readonly buttons: { readonly background: string; readonly symbols: string; readonly height: number };
  readonly minimizable: boolean;
  readonly maximizable: boolean;
  readonly closable: boolean;
  readonly movable: boolean;
  readonly resizable: boolean;
  readonly minimum: readonly [width: number, height: number];
  readonly ratio: number;
}

export interface ControlsView {
  readonly part: string;
  readonly rows: readonly PanelRow[];
}

/** The desktop's page is told `{ scene }`; it answers with what the person in front of it did. */
export type Gesture = readonly [command: string, ...args: unknown[]];
