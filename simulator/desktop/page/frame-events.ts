/** Raised on a window's frame by the script inside it. */
export const pressed = 'page-pressed';

export interface FramePress {
  readonly step: 'down' | 'move' | 'up';
  /** Whether the page marks the place as one by which the window is moved. */
  readonly drags: boolean;
  /** Where in the page, and how far from where it was pressed. */
  readonly x: number;
  readonly y: number;
  readonly dx: number;
  readonly dy: number;
}
