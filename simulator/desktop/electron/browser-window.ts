/*
 * Simulates Electron's windows on a desktop that is drawn from plain descriptions of them. All
 * windows share one stacking order and one focus, so raising or focusing a window affects the
 * others. A window joins the stack and the app's set when it is constructed and leaves both in
 * destroy(), which close() reaches unless a listener refuses. Its place and size are kept by a
 * WindowPlace and its page by a WebContents, while changes of state end in a redraw and an event
 * for the program.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import type { Box, WindowView } from '../scene';
import { app, needsReady } from './app';
import { permits, ShellEvent } from './events';
import { redraw } from './redraw';
import { screen } from './screen';
import { retire } from './retire';
import { WebContents } from './web-contents';
import { WindowPlace } from './window-place';

type Simulated =
  | 'blur'
  | 'close'
  | 'destroy'
  | 'focus'
  | 'getBounds'
  | 'getChildWindows'
  | 'getSize'
  | 'getTitle'
  | 'hide'
  | 'id'
  | 'isDestroyed'
  | 'isFocused'
  | 'isFullScreen'
  | 'isMaximized'
  | 'isMinimized'
  | 'isResizable'
  | 'isVisible'
  | 'loadURL'
  | 'maximize'
  | 'minimize'
  | 'moveTop'
  | 'reload'
  | 'restore'
  | 'setAspectRatio'
  | 'setBounds'
  | 'setFullScreen'
  | 'setMinimumSize'
  | 'setParentWindow'
  | 'setTitle'
  | 'show'
  | 'showInactive'
  | 'unmaximize';

const titleBarHeight = 32;
/** The system's own measure for buttons over a page; the title bars of pages are higher. */
const buttonsHeight = 25;

/** Open windows from the backmost to the one in front. */
let stack: BrowserWindow[] = [];
/**
 * Written only through focus() and blur(), which keep the events in step with it.
 */
let focused: BrowserWindow | undefined;
let lastId = 0;

const setFocused = (window: BrowserWindow | undefined): void => void (focused = window);

export class BrowserWindow extends EventEmitter implements Pick<Electron.BrowserWindow, Simulated> {
  readonly id = ++lastId;
  readonly webContents: Electron.WebContents;
  /**
   * The same object as webContents, typed with the simulator's own members, which Electron's type
   * lacks.
   */
  readonly page: WebContents;
  private readonly options: Electron.BrowserWindowConstructorOptions;
  private readonly place: WindowPlace;
  private parent?: BrowserWindow;
  private title: string;
  private visible: boolean;
  private readonly onTop: boolean;
  private destroyed = false;

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super();
    // Throws before the window is entered anywhere, so a failed attempt leaves nothing behind.
    needsReady('BrowserWindow');
    this.setMaxListeners(0);
    this.options = { ...options };
    this.title = options.title ?? app.name;
    this.onTop = options.alwaysOnTop ?? false;
    this.visible = options.show ?? true;
    // The frame is worked out from the options, which therefore have to be set by now. A window
    // with a title bar of its own adds 32, the others 0.
    const frameHeight = this.frame === 'title' ? titleBarHeight : 0;
    this.place = new WindowPlace(this.options, frameHeight, (event) => this.changed(event));
    this.setParentWindow(options.parent ?? null);
    this.page = new WebContents(options.webPreferences);
    this.webContents = this.page as unknown as Electron.WebContents;
    this.page.on('page-title-updated', (event: ShellEvent, title: string) => {
      // A listener on the window can refuse the page's title, and the old one then stays.
      if (permits(this, 'page-title-updated', title, true) && !event.defaultPrevented) this.setTitle(title);
    });
    // Entered in both lists before the event, so that its listeners already find the window.
    stack.push(this);
    app.windows.add(this);
    app.emit('browser-window-created', new ShellEvent(), this);
    // This happens inside the constructor, before the caller can listen on the window. The first
    // 'focus' reaches only listeners added during 'browser-window-created' and those for
    // 'browser-window-focus' on the app.
    if (this.visible) this.focus();
    redraw();
  }

  /**
   * By id, which is the order of creation, because the stack changes with every focus. The copy
   * keeps sort() from rearranging the stack itself.
   */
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

  reload(): void {
    this.page.reload();
  }

  // -- being there

  show(): void {
    this.showInactive();
    this.focus();
  }

  showInactive(): void {
    // A minimized window usually still counts as visible, so restoring it is all there is to do
    // and no 'show' follows. One that was hidden while minimized goes on and emits it.
    if (this.isMinimized()) this.restore();
    if (this.visible) return;
    this.visible = true;
    this.changed('show');
  }

  hide(): void {
    if (!this.visible) return;
    // Blurred while still visible, so 'blur' comes before 'hide'. The focus passes to no other
    // window, unlike in destroy().
    this.blur();
    this.visible = false;
    this.changed('hide');
  }

  focus(): void {
    if (!this.visible || this.destroyed || this.isMinimized()) return;
    // A window that has the focus already is still raised, but emits no second 'focus'.
    this.moveTop();
    if (focused === this) return;
    // The old window lets go first: its 'blur' listeners find no focused window, and 'focus' comes
    // after.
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
    // Builds a new array, so a loop still running over the old one isn't disturbed.
    stack = [...stack.filter((window) => window !== this), this];
    redraw();
  }

  close(): void {
    if (this.destroyed) return;
    // A refusal also tells the app, since a quit in progress can't go on with a window that stays.
    if (permits(this, 'close')) this.destroy();
    else app.keepRunning();
  }

  destroy(): void {
    if (this.destroyed) return;
    // Remembered now, because blur() clears it before the next window is chosen.
    const hadFocus = focused === this;
    this.blur();
    this.destroyed = true;
    this.visible = false;
    // Out of the stack before the children go, so that a child with the focus can't hand it back
    // to this window.
    stack = stack.filter((window) => window !== this);
    this.page.destroy();
    for (const child of this.getChildWindows()) child.destroy();
    // As systems do, the window below gets the focus.
    if (hadFocus) stack.findLast((window) => window.isVisible())?.focus();
    this.changed('closed');
    // Comes after 'closed', so the program hears of the window's end before 'window-all-closed' or
    // the end of the app.
    app.windowClosed(this);
    retire(this, 'close', 'destroy', 'isDestroyed');
  }

  isDestroyed = (): boolean => this.destroyed;
  isVisible = (): boolean => this.visible && !this.isMinimized();
  isFocused = (): boolean => focused === this;

  // -- place and size

  minimize(): void {
    // Has to come before the state changes, because a minimized window can't hold the focus.
    this.blur();
    this.visible = true; // on the taskbar
    this.place.enter('minimized', 'minimize');
  }

  maximize(): void {
    this.place.enter('maximized', 'maximize');
  }

  unmaximize(): void {
    // The check keeps a minimized or full-screen window as it is.
    if (this.isMaximized()) this.place.enter('normal', 'unmaximize');
  }

  restore(): void {
    // A maximized window goes back to normal too, while a full-screen one is left alone.
    if (this.isMinimized()) this.place.enter('normal', 'restore');
    else this.unmaximize();
  }

  setFullScreen(on: boolean): void {
    if (on) this.place.enter('full-screen', 'enter-full-screen');
    else if (this.isFullScreen()) this.place.enter('normal', 'leave-full-screen');
  }

  isMinimized = (): boolean => this.place.state === 'minimized';
  isMaximized = (): boolean => this.place.state === 'maximized';
  isFullScreen = (): boolean => this.place.state === 'full-screen';

  getBounds = (): Box => this.place.bounds;
  getSize = (): number[] => [this.place.bounds.width, this.place.bounds.height];
  setBounds = (change: Partial<Box>): void => this.place.set(change);
  setMinimumSize = (width: number, height: number): void => void (this.place.minimum = [width, height]);

  setAspectRatio(ratio: number): void {
    this.place.ratio = ratio;
    redraw();
  }

  // -- look

  getTitle = (): string => this.title;

  setTitle(title: string): void {
    this.title = title;
    redraw();
  }

  isResizable = (): boolean => this.options.resizable ?? true;

  // -- family

  getChildWindows = (): Electron.BrowserWindow[] =>
    stack.filter((window) => window.parent === this) as unknown as Electron.BrowserWindow[];

  setParentWindow(parent: Electron.BaseWindow | null): void {
    // Only the child knows of the tie. getChildWindows() searches the stack for it, so closed
    // children drop out by themselves.
    this.parent = (parent as unknown as BrowserWindow) ?? undefined;
  }

  adapt(before: Box, now: Box): void {
    // Both work areas are needed: only the old one tells whether the window stood in the middle or
    // at an edge.
    this.place.adapt(before, now);
  }

  private changed(event: string): void {
    // Callers change the state first, so the redraw and the listeners both meet the new one.
    redraw();
    this.emit(event, new ShellEvent());
  }

  private view(): WindowView {
    const { options } = this;
    // The overlay may also be just true; the buttons then take the window's background, black
    // symbols and the usual height.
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
        height: overlay.height ?? buttonsHeight,
      },
      minimizable: options.minimizable ?? true,
      maximizable: (options.maximizable ?? true) && this.isResizable(),
      closable: options.closable ?? true,
      movable: options.movable ?? true,
      resizable: this.isResizable() && this.place.state === 'normal',
      minimum: this.place.minimum,
      ratio: this.place.ratio,
    };
  }

  private get frame(): WindowView['frame'] {
    const { frame = true, titleBarStyle = 'default', titleBarOverlay } = this.options;
    // Without options this gives 'title'. A hidden title bar with an overlay gives 'buttons', and
    // frame: false without one gives 'none'.
    if (frame && titleBarStyle === 'default') return 'title';
    return titleBarOverlay ? 'buttons' : 'none';
  }

  /** The window's type as the program hands it to the page's process, for the frame's name. */
  private get name(): string {
    // '--window-type=dashboard' gives 'dashboard'. Without such an argument the window with id 3
    // is called 'window-3'.
    const mark = '--window-type=';
    const argument = this.options.webPreferences?.additionalArguments?.find((text) => text.startsWith(mark));
    return argument?.slice(mark.length) ?? `window-${this.id}`;
  }
}

// One listener serves all windows. The fourth argument, the display as it was, goes beyond what
// Electron's own event passes.
screen.on(
  'display-metrics-changed',
  (_event, display: Electron.Display, _changes, before: Electron.Display) => {
    for (const window of stack) window.adapt(before.workArea, display.workArea);
  },
);
