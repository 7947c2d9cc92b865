import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import { pathToFileURL } from 'node:url';
import { resolve } from 'node:path';
import type { Box, WindowView } from '../scene';
import { program } from '../program';
import { app, needsReady } from './app';
import { permits, ShellEvent } from './events';
import { redraw } from './redraw';
import { record } from './record';
import { screen } from './screen';
import { WebContents } from './web-contents';

type Simulated =
  | 'blur'
  | 'center'
  | 'close'
  | 'destroy'
  | 'flashFrame'
  | 'focus'
  | 'getBounds'
  | 'getChildWindows'
  | 'getContentBounds'
  | 'getContentSize'
  | 'getMinimumSize'
  | 'getNormalBounds'
  | 'getParentWindow'
  | 'getPosition'
  | 'getSize'
  | 'getTitle'
  | 'hide'
  | 'id'
  | 'isAlwaysOnTop'
  | 'isDestroyed'
  | 'isFocused'
  | 'isFullScreen'
  | 'isMaximized'
  | 'isMinimized'
  | 'isModal'
  | 'isResizable'
  | 'isVisible'
  | 'loadFile'
  | 'loadURL'
  | 'maximize'
  | 'minimize'
  | 'moveTop'
  | 'reload'
  | 'removeMenu'
  | 'restore'
  | 'setAlwaysOnTop'
  | 'setAspectRatio'
  | 'setBackgroundColor'
  | 'setBounds'
  | 'setContentSize'
  | 'setFullScreen'
  | 'setIcon'
  | 'setMenu'
  | 'setMenuBarVisibility'
  | 'setMinimumSize'
  | 'setParentWindow'
  | 'setPosition'
  | 'setResizable'
  | 'setSize'
  | 'setSkipTaskbar'
  | 'setTitle'
  | 'setTitleBarOverlay'
  | 'show'
  | 'showInactive'
  | 'unmaximize';

const titleBarHeight = 32;

/** Open windows from the backmost to the one in front. */
let stack: BrowserWindow[] = [];
let focused: BrowserWindow | undefined;
let lastId = 0;

const setFocused = (window: BrowserWindow | undefined): void => void (focused = window);

type State = 'normal' | 'minimized' | 'maximized' | 'full-screen';

export class BrowserWindow extends EventEmitter implements Pick<Electron.BrowserWindow, Simulated> {
  readonly id = ++lastId;
  readonly webContents: Electron.WebContents;
  readonly page: WebContents;
  private readonly options: Electron.BrowserWindowConstructorOptions;
  private bounds: Box;
  /** What the program or the person wanted; a small display may leave less room. */
  private wanted: Electron.Size;
  private parent?: BrowserWindow;
  private title: string;
  private minimum: [number, number];
  private ratio = 0;
  private visible: boolean;
  private state: State = 'normal';
  private onTop: boolean;
  private destroyed = false;

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super();
    needsReady('BrowserWindow');
    this.setMaxListeners(0);
    this.options = { ...options };
    this.title = options.title ?? app.name;
    this.minimum = [options.minWidth ?? 0, options.minHeight ?? 0];
    this.onTop = options.alwaysOnTop ?? false;
    this.visible = options.show ?? true;
    this.wanted = this.firstSize();
    this.bounds = this.firstBounds();
    this.parent = (options.parent as unknown as BrowserWindow | undefined) ?? undefined;
    this.page = new WebContents(options.webPreferences);
    this.webContents = this.page as unknown as Electron.WebContents;
    this.page.on('page-title-updated', (event: ShellEvent, title: string) => {
      if (permits(this, 'page-title-updated', title, true) && !event.defaultPrevented) this.setTitle(title);
    });
    stack.push(this);
    app.windows.add(this);
    app.emit('browser-window-created', new ShellEvent(), this);
    if (this.visible) this.focus();
    redraw();
  }

  static getAllWindows = (): BrowserWindow[] => [...stack].sort((a, b) => a.id - b.id);
  static getFocusedWindow = (): BrowserWindow | null => focused ?? null;
  static fromId = (id: number): BrowserWindow | null => stack.find((window) => window.id === id) ?? null;
  static fromWebContents = (page: Electron.WebContents): BrowserWindow | null =>
    stack.find((window) => window.webContents === page) ?? null;

  /** The windows as the desktop shows them: those on top of others last. */
  static views = (): WindowView[] =>
    [...stack].sort((a, b) => Number(a.onTop) - Number(b.onTop)).map((window) => window.view());

  // -- page

  loadURL(url: string): Promise<void> {
    return this.page.loadURL(url);
  }

  loadFile(path: string, { query, search, hash }: Electron.LoadFileOptions = {}): Promise<void> {
    const url = pathToFileURL(resolve(program.root, path));
    if (query) url.search = new URLSearchParams(query).toString();
    if (search) url.search = search;
    if (hash) url.hash = hash;
    return this.loadURL(url.href);
  }

  reload(): void {
    this.page.reload();
  }

  /** As if the page's process hung, and recovered. */
  hang(hangs: boolean): void {
    const event = hangs ? 'unresponsive' : 'responsive';
    this.page.emit(event);
    this.emit(event);
  }

  // -- being there

  show(): void {
    this.showInactive();
    this.focus();
  }

  showInactive(): void {
    if (this.state === 'minimized') this.restore();
    if (this.visible) return;
    this.visible = true;
    this.changed('show');
  }

  hide(): void {
    if (!this.visible) return;
    this.blur();
    this.visible = false;
    this.changed('hide');
  }

  focus(): void {
    if (!this.visible || this.destroyed || this.state === 'minimized') return;
    this.moveTop();
    if (focused === this) return;
    focused?.blur();
    setFocused(this);
    this.changed('focus');
    app.emit('browser-window-focus', new ShellEvent(), this);
  }

  blur(): void {
    if (focused !== this) return;
    setFocused(undefined);
    this.changed('blur');
    app.emit('browser-window-blur', new ShellEvent(), this);
  }

  moveTop(): void {
    stack = [...stack.filter((window) => window !== this), this];
    redraw();
  }

  close(): void {
    if (this.destroyed) return;
    if (permits(this, 'close')) this.destroy();
    else app.keepRunning();
  }

  destroy(): void {
    if (this.destroyed) return;
    this.blur();
    this.destroyed = true;
    this.visible = false;
    stack = stack.filter((window) => window !== this);
    this.page.destroy();
    for (const child of this.getChildWindows()) child.destroy();
    this.changed('closed');
    app.windowClosed(this);
  }

  isDestroyed = (): boolean => this.destroyed;
  isVisible = (): boolean => this.visible && this.state !== 'minimized';
  isFocused = (): boolean => focused === this;

  // -- state

  minimize(): void {
    this.blur();
    this.enter('minimized', 'minimize');
  }

  maximize(): void {
    this.enter('maximized', 'maximize');
  }

  unmaximize(): void {
    if (this.state === 'maximized') this.enter('normal', 'unmaximize');
  }

  restore(): void {
    if (this.state === 'minimized') this.enter('normal', 'restore');
    else this.unmaximize();
  }

  setFullScreen(on: boolean): void {
    if (on) this.enter('full-screen', 'enter-full-screen');
    else if (this.state === 'full-screen') this.enter('normal', 'leave-full-screen');
  }

  private enter(state: State, event: string): void {
    if (this.state === state) return;
    this.state = state;
    this.changed(event);
  }

  isMinimized = (): boolean => this.state === 'minimized';
  isMaximized = (): boolean => this.state === 'maximized';
  isFullScreen = (): boolean => this.state === 'full-screen';

  // -- place and size

  getBounds(): Box {
    if (this.state === 'full-screen') return screen.getPrimaryDisplay().bounds;
    return this.state === 'maximized' ? screen.getPrimaryDisplay().workArea : this.bounds;
  }

  getNormalBounds = (): Box => this.bounds;

  setBounds(change: Partial<Box>): void {
    const bounds = { ...this.bounds };
    for (const side of ['x', 'y', 'width', 'height'] as const) {
      if (change[side] !== undefined) bounds[side] = Math.round(change[side]);
    }
    bounds.width = Math.max(bounds.width, this.minimum[0], 1);
    bounds.height = Math.max(bounds.height, this.minimum[1], 1);
    this.wanted = { width: bounds.width, height: bounds.height };
    this.moveTo(bounds);
  }

  private moveTo(bounds: Box): void {
    const before = this.bounds;
    this.bounds = bounds;
    if (before.x !== bounds.x || before.y !== bounds.y) this.changed('move');
    if (before.width !== bounds.width || before.height !== bounds.height) this.changed('resize');
  }

  private get frameHeight(): number {
    return this.frame === 'title' ? titleBarHeight : 0;
  }

  getContentBounds(): Box {
    const { x, y, width, height } = this.getBounds();
    return { x, y: y + this.frameHeight, width, height: height - this.frameHeight };
  }

  getContentSize = (): number[] => [this.getContentBounds().width, this.getContentBounds().height];
  setContentSize = (width: number, height: number): void =>
    this.setBounds({ width, height: height + this.frameHeight });
  getSize = (): number[] => [this.getBounds().width, this.getBounds().height];
  setSize = (width: number, height: number): void => this.setBounds({ width, height });
  getPosition = (): number[] => [this.getBounds().x, this.getBounds().y];
  setPosition = (x: number, y: number): void => this.setBounds({ x, y });
  getMinimumSize = (): number[] => [...this.minimum];

  setMinimumSize(width: number, height: number): void {
    this.minimum = [width, height];
    redraw();
  }

  setAspectRatio(ratio: number): void {
    this.ratio = ratio;
    redraw();
  }

  center(): void {
    const { x, y, width, height } = screen.getPrimaryDisplay().workArea;
    this.setPosition(x + (width - this.bounds.width) / 2, y + (height - this.bounds.height) / 2);
  }

  private firstSize(): Electron.Size {
    const { width = 800, height = 600, useContentSize } = this.options;
    const outer = useContentSize ? height + this.frameHeight : height;
    return { width: Math.max(width, this.minimum[0]), height: Math.max(outer, this.minimum[1]) };
  }

  private firstBounds(): Box {
    const { width, height } = this.fittingSize();
    const { workArea } = screen.getPrimaryDisplay();
    const x = this.options.x ?? workArea.x + Math.max(0, (workArea.width - width) / 2);
    const y = this.options.y ?? workArea.y + Math.max(0, (workArea.height - height) / 2);
    return { x: Math.round(x), y: Math.round(y), width, height };
  }

  private fittingSize(): Electron.Size {
    if (!this.isResizable()) return this.wanted;
    const { width, height } = screen.getPrimaryDisplay().workArea;
    return {
      width: Math.max(Math.min(this.wanted.width, width), this.minimum[0]),
      height: Math.max(Math.min(this.wanted.height, height), this.minimum[1]),
    };
  }

  /** Keeps the window's place on a display that has changed: in the middle, or at the edge where it was. */
  adapt(before: Box, now: Box): void {
    const size = this.fittingSize();
    const place = (side: 'x' | 'y', length: 'width' | 'height') => {
      const room = before[length] - this.bounds[length];
      const share = room > 0 ? (this.bounds[side] - before[side]) / room : 0.5;
      return now[side] + Math.max(0, share * (now[length] - size[length]));
    };
    this.moveTo({ ...size, x: Math.round(place('x', 'width')), y: Math.round(place('y', 'height')) });
  }

  // -- look

  getTitle = (): string => this.title;

  setTitle(title: string): void {
    this.title = title;
    redraw();
  }

  setAlwaysOnTop(on: boolean): void {
    this.onTop = on;
    this.changed('always-on-top-changed');
  }

  setResizable(resizable: boolean): void {
    this.options.resizable = resizable;
    redraw();
  }

  setBackgroundColor(color: string): void {
    this.options.backgroundColor = color;
    redraw();
  }

  setTitleBarOverlay(overlay: Electron.TitleBarOverlayOptions): void {
    this.options.titleBarOverlay = overlay;
    redraw();
  }

  isAlwaysOnTop = (): boolean => this.onTop;
  isResizable = (): boolean => this.options.resizable ?? true;
  isModal = (): boolean => this.options.modal ?? false;

  setSkipTaskbar(skip: boolean): void {
    this.options.skipTaskbar = skip;
    redraw();
  }

  flashFrame = (on: boolean): void => record('window.flashFrame', this.id, on);
  removeMenu(): void {}
  setIcon(): void {}
  setMenu(): void {}
  setMenuBarVisibility(): void {}

  // -- family

  getParentWindow = (): Electron.BrowserWindow | null =>
    (this.parent as unknown as Electron.BrowserWindow) ?? null;
  getChildWindows = (): Electron.BrowserWindow[] =>
    stack.filter((window) => window.parent === this) as unknown as Electron.BrowserWindow[];

  setParentWindow(parent: Electron.BaseWindow | null): void {
    this.parent = (parent as unknown as BrowserWindow) ?? undefined;
  }

  private changed(event: string): void {
    redraw();
    this.emit(event, new ShellEvent());
  }

  private view(): WindowView {
    const { options } = this;
    const overlay = typeof options.titleBarOverlay === 'object' ? options.titleBarOverlay : {};
    return {
      id: this.id,
      name: this.name,
      title: this.title,
      bounds: this.getBounds(),
      address: this.page.address,
      load: this.page.loads,
      crashed: this.page.isCrashed(),
      visible: this.isVisible(),
      minimized: this.visible && this.isMinimized(),
      onTaskbar: !options.skipTaskbar,
      focused: this.isFocused(),
      background: options.backgroundColor ?? '#fff',
      frame: this.frame,
      buttons: {
        background: overlay.color ?? options.backgroundColor ?? '#fff',
        symbols: overlay.symbolColor ?? '#000',
        height: overlay.height ?? titleBarHeight,
      },
      minimizable: options.minimizable ?? true,
      maximizable: (options.maximizable ?? true) && this.isResizable(),
      closable: options.closable ?? true,
      movable: options.movable ?? true,
      resizable: this.isResizable() && this.state === 'normal',
      minimum: this.minimum,
      ratio: this.ratio,
    };
  }

  private get frame(): WindowView['frame'] {
    const { frame = true, titleBarStyle = 'default', titleBarOverlay } = this.options;
    if (frame && titleBarStyle === 'default') return 'title';
    return titleBarOverlay ? 'buttons' : 'none';
  }

  /** The window's type as the program hands it to the page's process, for the frame's name. */
  private get name(): string {
    const mark = '--window-type=';
    const argument = this.options.webPreferences?.additionalArguments?.find((text) => text.startsWith(mark));
    return argument?.slice(mark.length) ?? `window-${this.id}`;
  }
}

screen.on(
  'display-metrics-changed',
  (_event, display: Electron.Display, _changes, before: Electron.Display) => {
    for (const window of stack) window.adapt(before.workArea, display.workArea);
  },
);
