import { type PushChannel, type PushedOf } from '@shared/contract';
import { PAGES } from '@shared/contract/addresses';
import { EventsDescriptor, WindowMessagingEventType } from '@shared/events';
import { windowPages, type WindowType } from '@shared/models';
import { type BrowserWindow, type Menu, type OpenDevToolsOptions, type Rectangle } from 'electron';
import { BehaviorSubject, filter, firstValueFrom, map, race } from 'rxjs';
import { type WindowEvent, type WindowEventHandler } from '../window-configuration';
import { WindowMessageBroker } from './window-message-broker';

/** Only a page that is fine can answer whether its window may close. */
type PageState = 'fine' | 'unresponsive' | 'broken' | 'closed';

/** On Windows a window that closes by itself is gone before the click that took its focus has ended. */
const CLICK_MS = 500;

const NOWHERE: Rectangle = { x: 0, y: 0, width: 0, height: 0 };

let nextCloseRequestId = 1;

/** One open window: its native window, its data, its family, and the conversation with its page. */
export class AppWindow {
  readonly id: number;
  private readonly data: Map<string, unknown>;
  private readonly children = new Set<number>();
  private readonly messageBroker: WindowMessageBroker;
  private readonly page = new BehaviorSubject<PageState>('fine');
  private canClose = false;
  private hiddenAt = -Infinity;
  private closeRequestId?: number;

  constructor(
    private readonly window: BrowserWindow,
    readonly parentId: number | undefined,
    readonly type: WindowType,
    payload?: Record<string, unknown> | null,
  ) {
    this.id = window.id;
    this.data = new Map(Object.entries(payload ?? {}));
    this.messageBroker = new WindowMessageBroker(window.webContents);
    this.watchPage();
    this.refreshWindowData();
  }

  /** The native window, while there is one. */
  get browser(): BrowserWindow | undefined {
    return this.window.isDestroyed() ? undefined : this.window;
  }

  get title(): string {
    return this.browser?.getTitle() ?? '';
  }

  get bounds(): Rectangle {
    return this.browser?.getBounds() ?? NOWHERE;
  }

  /**
   * Place and size in one, and never a size that was read: on a scaled screen of Windows the shell answers another one
   * than it was given, and takes that also when it is told a place alone. The window would grow by itself.
   */
  set bounds(bounds: Rectangle) {
    this.browser?.setBounds(bounds);
  }

  get isVisible(): boolean {
    return this.browser?.isVisible() ?? false;
  }

  /** To the eye of a user who is just clicking. */
  get seemsVisible(): boolean {
    return this.isVisible || performance.now() - this.hiddenAt < CLICK_MS;
  }

  get isFocused(): boolean {
    return this.browser?.isFocused() ?? false;
  }

  get ignoreBlur(): boolean {
    return this.data.get('ignoreBlur') === true;
  }

  set ignoreBlur(ignore: boolean) {
    this.data.set('ignoreBlur', ignore);
  }

  get ignoreMinimize(): boolean {
    return this.data.get('ignoreMinimize') === true;
  }

  set ignoreMinimize(ignore: boolean) {
    this.data.set('ignoreMinimize', ignore);
  }

  /** Nothing but a new window helps a page that crashed or never loaded. */
  get isBroken(): boolean {
    return this.page.value === 'broken';
  }

  async load(): Promise<void> {
    if (!this.browser) return;
    // The shell may never end the loading of a page that hangs or crashes meanwhile.
    const lost = this.page.pipe(
      filter((state) => state !== 'fine'),
      map((state): void => {
        throw new Error(`The page of the ${this.type} window is ${state}`);
      }),
    );
    const loaded = this.browser.loadURL(`${PAGES}/#${windowPages[this.type]}`).catch((error: unknown) => {
      this.page.next('broken');
      throw error;
    });
    await firstValueFrom(race(loaded, lost));
  }

  show(): void {
    if (this.browser?.isMinimized()) this.browser.restore();
    this.browser?.show();
    this.browser?.focus();
  }

  hide(): void {
    if (!this.ignoreMinimize) this.browser?.minimize();
  }

  blur(): void {
    if (!this.ignoreBlur) this.browser?.hide();
  }

  /** Asks the window to close; its page has a say. */
  close(): void {
    this.browser?.close();
  }

  /** Removes the window without a question. */
  forceClose(): void {
    this.browser?.destroy();
  }

  /** The next close needs no answer of the page. */
  allowClose(): void {
    this.canClose = true;
  }

  confirmClose(requestId: number, shouldClose: boolean): void {
    if (requestId !== this.closeRequestId) return;
    this.closeRequestId = undefined;
    if (!shouldClose) return;
    this.allowClose();
    this.close();
  }

  on(event: WindowEvent, callback: WindowEventHandler): void {
    const handler = event === 'close' ? this.askingPage(callback) : callback;
    this.browser?.on(event as 'close', handler);
  }

  get(key: string): unknown {
    return this.data.get(key);
  }

  hasData(): boolean {
    return this.data.size > 0;
  }

  set(key: string, value: unknown): void {
    this.data.set(key, value);
    this.refreshWindowData();
  }

  /** Whether any one of the values is this window's. */
  matches(values: Record<string, unknown>): boolean {
    return Object.entries(values).some(([key, value]) => this.data.has(key) && this.data.get(key) === value);
  }

  addChild(id: number): void {
    this.children.add(id);
    this.refreshWindowData();
  }

  removeChild(id: number): void {
    this.children.delete(id);
    this.refreshWindowData();
  }

  getChildren(): number[] {
    return [...this.children];
  }

  setTitle(title: string): void {
    if (!this.browser) return;
    this.showTitle(title);
    this.set('title', title);
  }

  appendTitle(title: string): void {
    if (this.browser) this.showTitle(this.title + title);
  }

  message<C extends PushChannel>(channel: C, ...args: PushedOf<C>): void {
    if (this.browser) this.messageBroker.message(channel, ...args);
  }

  refreshWindowData(): void {
    this.message(EventsDescriptor.WindowDataUpdate, {
      payload: Object.fromEntries(this.data),
      children: this.getChildren(),
      parentId: this.parentId,
      type: this.type,
    });
  }

  openDevTools(options?: OpenDevToolsOptions): void {
    this.browser?.webContents.openDevTools(options);
  }

  openPopup(menu: Menu): void {
    if (this.browser) menu.popup({ window: this.browser });
  }

  private showTitle(title: string): void {
    this.browser?.setTitle(title);
    this.message(EventsDescriptor.WindowTitleUpdated, this.title);
  }

  private askingPage(mayRefuse: WindowEventHandler): WindowEventHandler {
    return (event) => {
      mayRefuse(event);
      if (event.defaultPrevented) {
        this.canClose = false; // what the page agreed to did not happen: it is asked again next time
        return;
      }
      if (this.canClose || this.page.value !== 'fine') return;
      event.preventDefault();
      this.closeRequestId = nextCloseRequestId++;
      this.message(WindowMessagingEventType.RequestClose, this.closeRequestId);
    };
  }

  /** What is reported of a page that has crossed over already changes nothing. */
  private turn(from: PageState, to: PageState): void {
    if (this.page.value === from) this.page.next(to);
  }

  private watchPage(): void {
    const { webContents } = this.window;
    this.window.on('page-title-updated', (event) => event.preventDefault()); // the title is the service's
    this.window.on('unresponsive', () => this.turn('fine', 'unresponsive'));
    this.window.on('responsive', () => this.turn('unresponsive', 'fine'));
    this.window.on('closed', () => this.page.next('closed'));
    this.window.on('hide', () => (this.hiddenAt = performance.now()));
    // The empty page that takes the place of a missing one also finishes loading, and nobody hears any other page.
    webContents.on('did-navigate', (_event, url, status) =>
      this.page.next(status < 400 && url.startsWith(`${PAGES}/`) ? 'fine' : 'broken'),
    );
    // A page that loads again has forgotten what its window is for.
    webContents.once('dom-ready', () => webContents.on('dom-ready', () => this.refreshWindowData()));
    webContents.on('render-process-gone', () => {
      this.page.next('broken');
      if (this.closeRequestId !== undefined) this.close(); // the answer that the user waits for won't come
    });
  }
}
