/*
 * Simulates a single display from three values: its size, the width of a side panel and the
 * pointer's position, which resize() and pointAt() set. The display is computed anew from them at
 * each call, so a caller holding an earlier one doesn't see later changes and has to listen for
 * the event that resize() emits.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import { barHeight, type Box } from '../scene';

type Simulated =
  | 'getAllDisplays'
  | 'getCursorScreenPoint'
  | 'getDisplayMatching'
  | 'getDisplayNearestPoint'
  | 'getPrimaryDisplay';

/** One display: what the browser shows of the desktop's page, less the bar at its bottom and a panel at its side. */
class Screen extends EventEmitter implements Pick<Electron.Screen, Simulated> {
  private size = { width: 1440, height: 900 };
  private panel = 0;
  private pointer = { x: 0, y: 0 };

  getPrimaryDisplay(): Electron.Display {
    const { width, height } = this.size;
    // The panel takes its width from the left and the bar its height from the bottom: at 1440
    // wide, a panel of 300 leaves a work area of 1140 that starts at x 300.
    const workAreaSize = { width: width - this.panel, height: height - barHeight };
    return {
      id: 1,
      label: 'Simulated display',
      bounds: { x: 0, y: 0, ...this.size },
      size: this.size,
      workArea: { x: this.panel, y: 0, ...workAreaSize },
      workAreaSize,
      scaleFactor: 1,
      rotation: 0,
      internal: true,
    } as Electron.Display;
  }

  getAllDisplays = (): Electron.Display[] => [this.getPrimaryDisplay()];
  /**
   * With one display, the rectangle or point asked about makes no difference.
   */
  getDisplayMatching = (): Electron.Display => this.getPrimaryDisplay();
  getDisplayNearestPoint = (): Electron.Display => this.getPrimaryDisplay();
  getCursorScreenPoint = (): Electron.Point => this.pointer;

  /** Where a tray icon will be, until the page has drawn and measured it. */
  trayCorner = (): Box => ({
    x: this.size.width - 120,
    y: this.size.height - barHeight + 6,
    width: 32,
    height: 32,
  });

  resize(width: number, height: number, panel = 0): void {
    if (width === this.size.width && height === this.size.height && panel === this.panel) return;
    // Taken before the fields change, since it is computed from them; listeners get it last, to
    // compare with the new display.
    const before = this.getPrimaryDisplay();
    this.size = { width, height };
    this.panel = panel;
    this.emit('display-metrics-changed', {}, this.getPrimaryDisplay(), ['bounds', 'workArea'], before);
  }

  pointAt(x: number, y: number): void {
    this.pointer = { x, y };
  }
}

export const screen = new Screen().setMaxListeners(0);
