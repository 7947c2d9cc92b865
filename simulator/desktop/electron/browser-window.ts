import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import { pathToFileURL } from 'node:url';
import { resolve } from 'node:path';
import type { Box, WindowView } from '../scene';
import { program } from '../program';
import { app } from './app';
import { permits, ShellEvent } from './events';
import { redraw } from './redraw';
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
  | 'getContentBounds'
  | 'getContentSize'
  | 'getMinimumSize'
  | 'getNormalBounds'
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
  private title: string;
  private minimum: [number, number];
  private ratio = 0;
  private visible: boolean;
  private state: State = 'normal';
  private onTop: boolean;
  private destroyed = false;

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super();
    this.setMaxListeners(0);
    this.options = { ...options };
    this.title = options.title ?? app.name;
    this.minimum = [options.minWidth ?? 0, options.minHeight ?? 0];
    this.onTop = options.alwaysOnTop ?? false;
    this.visible = options.show ?? true;
    this.bounds = this.firstBounds();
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
    else app.cancelQuit();
  }

  destroy(): void {
    if (this.destroyed) return;
    this.blur();
    this.destroyed = true;
    this.visible = false;
    stack = stack.filter((window) => window !== this);
    this.page.destroy();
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
    const before = this.bounds;
    this.bounds = bounds;
    if (before.x !== bounds.x || before.y !== bounds.y) this.changed('move');
    if (before.width !== bounds.width || before.height !== bounds.height) this.changed('resize');
  }

  private get frameHeight(): number {
    return this.view().frame === 'system' ? titleBarHeight : 0;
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
    this.setBounds(centred(this.bounds.width, this.bounds.height));
  }

  private firstBounds(): Box {
    const { width = 800, height = 600, useContentSize, x, y } = this.options;
    const frameless = this.options.frame === false || (this.options.titleBarStyle ?? 'default') !== 'default';
    const outer = useContentSize && !frameless ? height + titleBarHeight : height;
    const bounds = centred(Math.max(width, this.minimum[0]), Math.max(outer, this.minimum[1]));
    return { ...bounds, x: x ?? bounds.x, y: y ?? bounds.y };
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

  // What follows has no look on the simulated desktop.
  flashFrame(): void {}
  removeMenu(): void {}
  setIcon(): void {}
  setMenu(): void {}
  setMenuBarVisibility(): void {}
  setSkipTaskbar(): void {}

  private changed(event: string): void {
    redraw();
    this.emit(event, new ShellEvent());
  }

  private view(): WindowView {
    const { options } = this;
    const overlay = typeof options.titleBarOverlay === 'object' ? options.titleBarOverlay : {};
    const hasFrame = options.frame !== false && (options.titleBarStyle ?? 'default') === 'default';
    return {
      id: this.id,
      name: this.name,
      title: this.title,
      bounds: this.getBounds(),
      address: this.page.address,
      load: this.page.loads,
      visible: this.isVisible(),
      focused: this.isFocused(),
      background: options.backgroundColor ?? '#fff',
      frame: hasFrame ? 'system' : options.titleBarOverlay ? 'buttons' : 'none',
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

  /** The window's type as the program hands it to the page's process, for the frame's name. */
  private get name(): string {
    const mark = '--window-type=';
    const argument = this.options.webPreferences?.additionalArguments?.find((text) => text.startsWith(mark));
    return argument?.slice(mark.length) ?? `window-${this.id}`;
  }
}

function centred(width: number, height: number): Box {
  const area = screen.getPrimaryDisplay().workArea;
  const middle = (start: number, room: number, size: number) =>
    start + Math.max(0, Math.round((room - size) / 2));
  return { x: middle(area.x, area.width, width), y: middle(area.y, area.height, height), width, height };
}
