import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import type { Box } from '../scene';

type Simulated =
  | 'getAllDisplays'
  | 'getCursorScreenPoint'
  | 'getDisplayMatching'
  | 'getDisplayNearestPoint'
  | 'getPrimaryDisplay';

export const barHeight = 40;

/** One display: what the browser shows of the desktop's page, less its bar. */
class Screen extends EventEmitter implements Pick<Electron.Screen, Simulated> {
  private size = { width: 1440, height: 900 };
  private pointer = { x: 0, y: 0 };

  getPrimaryDisplay(): Electron.Display {
    const { width, height } = this.size;
    const bounds: Box = { x: 0, y: 0, width, height };
    const workArea: Box = { ...bounds, height: height - barHeight };
    return {
      id: 1,
      label: 'Simulated display',
      bounds,
      size: this.size,
      workArea,
      workAreaSize: { width, height: workArea.height },
      scaleFactor: 1,
      rotation: 0,
      internal: true,
    } as Electron.Display;
  }

  getAllDisplays = (): Electron.Display[] => [this.getPrimaryDisplay()];
  getDisplayMatching = (): Electron.Display => this.getPrimaryDisplay();
  getDisplayNearestPoint = (): Electron.Display => this.getPrimaryDisplay();
  getCursorScreenPoint = (): Electron.Point => this.pointer;

  resize(width: number, height: number): void {
    if (width === this.size.width && height === this.size.height) return;
    this.size = { width, height };
    this.emit('display-metrics-changed', {}, this.getPrimaryDisplay(), ['bounds', 'workArea']);
  }

  pointAt(x: number, y: number): void {
    this.pointer = { x, y };
  }
}

export const screen = new Screen();
