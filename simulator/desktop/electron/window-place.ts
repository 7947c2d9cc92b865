import type * as Electron from 'electron';
import type { Box } from '../scene';
import { screen } from './screen';

type Options = Electron.BrowserWindowConstructorOptions;
type State = 'normal' | 'minimized' | 'maximized' | 'full-screen';

/** Where a window is and how big, and how that follows the display. */
export class WindowPlace {
  state: State = 'normal';
  minimum: readonly [width: number, height: number];
  /** Width by height that the window keeps; 0 for none. */
  ratio = 0;
  /** The window's place while it is neither maximised nor in full screen. */
  normal: Box;
  /** What the program or the person wanted; a small display may leave less room. */
  private wanted: Electron.Size;

  constructor(
    private readonly options: Options,
    /** The height of the native title bar. */
    frameHeight: number,
    private readonly changed: (event: string) => void,
  ) {
    const { width = 800, height = 600, minWidth = 0, minHeight = 0, useContentSize } = options;
    this.minimum = [minWidth, minHeight];
    const outerHeight = useContentSize ? height + frameHeight : height;
    this.wanted = { width: Math.max(width, minWidth), height: Math.max(outerHeight, minHeight) };
    const size = this.fittingSize();
    this.normal = { ...centre(size), ...size };
    if (options.x !== undefined) this.normal = { ...this.normal, x: options.x };
    if (options.y !== undefined) this.normal = { ...this.normal, y: options.y };
  }

  get bounds(): Box {
    const { bounds, workArea } = screen.getPrimaryDisplay();
    if (this.state === 'full-screen') return bounds;
    return this.state === 'maximized' ? workArea : this.normal;
  }

  enter(state: State, event: string): void {
    if (this.state === state) return;
    this.state = state;
    this.changed(event);
  }

  set(change: Partial<Box>): void {
    const { x, y, width, height } = { ...this.normal, ...change };
    this.wanted = {
      width: Math.max(Math.round(width), this.minimum[0], 1),
      height: Math.max(Math.round(height), this.minimum[1], 1),
    };
    this.move({ x: Math.round(x), y: Math.round(y), ...this.wanted });
  }

  /** Keeps the place on a display that has changed: in the middle, or at the edge where the window was. */
  adapt(before: Box, now: Box): void {
    const size = this.fittingSize();
    const along = (side: 'x' | 'y', length: 'width' | 'height') => {
      const room = before[length] - this.normal[length];
      const share = room > 0 ? (this.normal[side] - before[side]) / room : 0.5;
      return Math.round(now[side] + Math.max(0, share * (now[length] - size[length])));
    };
    this.move({ ...size, x: along('x', 'width'), y: along('y', 'height') });
  }

  private move(bounds: Box): void {
    const before = this.normal;
    this.normal = bounds;
    if (before.x !== bounds.x || before.y !== bounds.y) this.changed('move');
    if (before.width !== bounds.width || before.height !== bounds.height) this.changed('resize');
  }

  private fittingSize(): Electron.Size {
    if (this.options.resizable === false) return this.wanted;
    const { width, height } = screen.getPrimaryDisplay().workArea;
    return {
      width: Math.max(Math.min(this.wanted.width, width), this.minimum[0]),
      height: Math.max(Math.min(this.wanted.height, height), this.minimum[1]),
    };
  }
}

function centre({ width, height }: Electron.Size): Electron.Point {
  const area = screen.getPrimaryDisplay().workArea;
  return {
    x: Math.round(area.x + Math.max(0, (area.width - width) / 2)),
    y: Math.round(area.y + Math.max(0, (area.height - height) / 2)),
  };
}
