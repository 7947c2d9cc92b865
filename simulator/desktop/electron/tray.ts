/*
 * Keeps the tray icons in a map from their construction until destroy(), and turns them into views
 * for drawing. A new image or tooltip asks for a redraw. In the other direction, measured() stores
 * where an icon was drawn, and press() turns a click into the events and the menu that fit the
 * platform, placed by that measurement.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import type { Box, TrayView } from '../scene';
import type { Menu } from './menu';
import { imageOf } from './native-image';
import { record } from './record';
import { redraw } from './redraw';
import { screen } from './screen';

type Simulated =
  | 'destroy'
  | 'getBounds'
  | 'isDestroyed'
  | 'popUpContextMenu'
  | 'setContextMenu'
  | 'setImage'
  | 'setTitle'
  | 'setToolTip';

const trays = new Map<number, Tray>();
let lastId = 0;

type Press = 'click' | 'double-click' | 'right-click';

/** Linux tells neither where an icon is nor of other clicks than simple ones, and opens the menu itself. */
const isLinux = process.platform === 'linux';
const nowhere: Box = { x: 0, y: 0, width: 0, height: 0 };

/** An icon in the corner of the desktop's bar. */
export class Tray extends EventEmitter implements Pick<Electron.Tray, Simulated> {
  private readonly id = ++lastId;
  private image: Electron.NativeImage;
  private toolTip = '';
  private menu?: Menu;
  /** As the desktop's page measured it. */
  private place?: Box;

  constructor(image: Electron.NativeImage | string) {
    super();
    this.image = imageOf(image);
    trays.set(this.id, this);
    redraw();
  }

  static views = (): TrayView[] =>
    [...trays.values()].map(({ id, image, toolTip }) => ({ id, image: image.toDataURL(), label: toolTip }));

  static find = (id: number): Tray | undefined => trays.get(id);

  setImage(image: Electron.NativeImage | string): void {
    this.image = imageOf(image);
    redraw();
  }

  setToolTip(text: string): void {
    this.toolTip = text;
    redraw();
  }

  setTitle(title: string): void {
    record('tray.setTitle', title);
  }

  /**
   * The program gets zeros on Linux, but openMenu() reads the private bounds, so the menu still
   * opens at the icon there.
   */
  getBounds = (): Box => (isLinux ? nowhere : this.bounds);

  measured(bounds: Box): void {
    this.place = bounds;
  }

  setContextMenu(menu: Electron.Menu | null): void {
    // Null takes the menu away, and a right click then opens none.
    this.menu = (menu as unknown as Menu) ?? undefined;
  }

  popUpContextMenu(menu?: Electron.Menu): void {
    // A menu passed in goes before the one that was set; with neither, nothing opens.
    if (!isLinux) this.openMenu((menu as unknown as Menu) ?? this.menu);
  }

  press(kind: Press, keys: Partial<Electron.KeyboardEvent> = {}): void {
    // Comes before the return for Linux, where the menu is all that a right click causes;
    // elsewhere the event follows as well.
    if (kind === 'right-click' && this.menu) this.openMenu(this.menu);
    if (isLinux && kind === 'right-click') return;
    const none = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };
    const bounds = this.getBounds();
    const { x, y } = bounds;
    // A double click on Linux reaches the program as 'click'.
    const event = isLinux ? 'click' : kind;
    // The keys come last to override the defaults: { shiftKey: true } leaves the other three
    // false.
    this.emit(event, { ...none, triggeredByAccelerator: false, ...keys }, bounds, { x, y });
  }

  /**
   * Being in the map is the only sign of life, so destroy() needs no flag and may be called twice.
   */
  isDestroyed = (): boolean => !trays.has(this.id);

  destroy(): void {
    trays.delete(this.id);
    redraw();
  }

  private get bounds(): Box {
    // Before the first measurement the display's estimate serves: at 1440 wide, x is 1320.
    return this.place ?? screen.trayCorner();
  }

  private openMenu(menu?: Menu): void {
    const { x, y } = this.bounds;
    menu?.popup({ x, y });
  }
}
