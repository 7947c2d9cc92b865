import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import { programUrl, webAddress } from '../wire/addresses';
import { write } from '../wire/copy';
import type { FromPage, ToPage } from '../wire/messages';
import { app } from './app';
import { permits, ShellEvent } from './events';
import { deliver, IpcMain } from './ipc-main';
import { record } from './record';
import { retire } from './retire';
import { onceOnDesktop, redraw } from './redraw';
import { session } from './session';

/** The line to the page in the window's frame, while there is one. */
export interface PageLine {
  send(text: string): void;
  close(): void;
}

type Simulated =
  | 'close'
  | 'focus'
  | 'forcefullyCrashRenderer'
  | 'getTitle'
  | 'getURL'
  | 'id'
  | 'isCrashed'
  | 'isDestroyed'
  | 'loadURL'
  | 'openDevTools'
  | 'reload'
  | 'send'
  | 'setWebRTCIPHandlingPolicy'
  | 'setWindowOpenHandler';

const all = new Map<number, WebContents>();
// Not the windows' numbers: in Electron the two only look alike until the first page tools are opened.
let lastId = 100;

/** The page of a window. It lives in a frame of the desktop's page, so it loads once somebody looks at the desktop. */
export class WebContents extends EventEmitter implements Pick<Electron.WebContents, Simulated> {
  readonly id = ++lastId;
  readonly ipc = new IpcMain().setMaxListeners(0);
  readonly mainFrame = new MainFrame(this);
  /** Grows with every load, so that the desktop knows when to load a frame again. */
  loads = 0;
  private url = '';
  private title = '';
  private line?: PageLine;
  private loading?: { resolve(): void; reject(error: Error): void };
  private crashed = false;
  private destroyed = false;
  private openHandler: Parameters<Electron.WebContents['setWindowOpenHandler']>[0] = () => ({
    action: 'allow',
  });

  constructor(readonly preferences: Electron.WebPreferences = {}) {
    super();
    this.setMaxListeners(0);
    all.set(this.id, this);
    app.emit('web-contents-created', new ShellEvent(), this);
  }

  static fromId = (id: number): WebContents | undefined => all.get(id);
  static getAllWebContents = (): WebContents[] => [...all.values()];

  async loadURL(url: string): Promise<void> {
    this.loading?.reject(loadError('ERR_ABORTED', -3, this.url));
    this.url = url;
    this.crashed = false;
    this.loads++;
    const loaded = new Promise<void>((resolve, reject) => (this.loading = { resolve, reject }));
    this.emit('did-start-loading');
    redraw();
    return loaded;
  }

  reload(): void {
    this.loadURL(this.url).catch(() => undefined); // the page's own events tell
  }

  get session() {
    return session.fromPartition(this.preferences.partition ?? '');
  }

  /** Where the desktop's page finds this page: at a new address each time, else a browser would only change the route. */
  get address(): string | undefined {
    return this.url ? webAddress(this.url, `${this.id}.${this.loads}`) : undefined;
  }

  send(channel: string, ...args: unknown[]): void {
    this.tell(['push', channel, args]);
  }

  tell(message: ToPage): void {
    const text = write(message); // also without a page, since what can't be copied is a mistake all the same
    this.line?.send(text);
  }

  connect(line: PageLine): void {
    this.line?.close();
    this.line = line;
    this.emit('did-navigate', new ShellEvent(), this.url, 200, 'OK'); // the page's script runs, and hasn't said a word
  }

  /** The program has answered its own page with a failure: in Electron that is an empty page, which loads well. */
  showNothing(url: string, status: number): void {
    if (url !== this.url.split('#', 1)[0]) return; // a frame inside the page
    this.emit('did-navigate', new ShellEvent(), this.url, status, '');
    this.pageEvents['dom-ready']();
    this.pageEvents['did-finish-load']();
  }

  disconnect(line: PageLine): void {
    if (this.line === line) this.line = undefined;
  }

  hear(message: FromPage): void {
    if (this.destroyed || this.crashed) return;
    if (message[0] !== 'page') return deliver(this, message);
    const [, event, detail = ''] = message;
    this.pageEvents[event](detail);
  }

  private readonly pageEvents = {
    'dom-ready': () => this.emit('dom-ready', new ShellEvent()),
    'did-finish-load': () => {
      this.emit('did-finish-load');
      this.emit('did-stop-loading');
      this.loading?.resolve();
      this.loading = undefined;
    },
    title: (title: string) => {
      if (title === this.title) return;
      this.title = title;
      this.emit('page-title-updated', new ShellEvent(), title, true);
    },
    key: (input: string) => this.emit('before-input-event', new ShellEvent(), JSON.parse(input)),
    open: (address: string) => {
      const url = programUrl(address, app.address);
      const details = { url, frameName: '', features: '', disposition: 'new-window' };
      const { action } = this.openHandler(details as Electron.HandlerDetails);
      if (action === 'allow' && /^https?:/.test(url)) onceOnDesktop({ open: url });
    },
    'did-navigate-in-page': (address: string) => {
      this.url = programUrl(address, app.address);
      this.emit('did-navigate-in-page', new ShellEvent(), this.url, true);
    },
    'will-navigate': (address: string) => {
      const url = programUrl(address, app.address);
      if (permits(this, 'will-navigate', url)) this.loadURL(url).catch(() => undefined); // the page's own events tell
    },
  };

  /** What a page that crashes does to the program. */
  crash(reason: Electron.RenderProcessGoneDetails['reason'] = 'crashed'): void {
    this.crashed = true;
    this.line?.close();
    const details = { reason, exitCode: 1 };
    this.emit('render-process-gone', new ShellEvent(), details);
    app.emit('render-process-gone', new ShellEvent(), this, details);
    this.loading?.reject(loadError('ERR_FAILED', -2, this.url));
    this.loading = undefined;
    redraw();
  }

  forcefullyCrashRenderer(): void {
    this.crash('killed');
  }

  setWindowOpenHandler(handler: Parameters<Electron.WebContents['setWindowOpenHandler']>[0]): void {
    this.openHandler = handler;
  }

  setWebRTCIPHandlingPolicy(policy: string): void {
    record('setWebRTCIPHandlingPolicy', this.id, policy);
  }

  openDevTools(): void {
    if (this.preferences.devTools === false) return;
    record('openDevTools', this.id);
    this.emit('devtools-opened');
  }

  destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.line?.close();
    this.loading?.reject(loadError('ERR_FAILED', -2, this.url));
    this.loading = undefined;
    all.delete(this.id);
    this.emit('destroyed');
    retire(this, 'destroy', 'disconnect', 'hear', 'isCrashed', 'isDestroyed', 'tell');
  }

  close = (): void => this.destroy();
  focus = (): void => undefined;
  getTitle = (): string => this.title;
  getURL = (): string => this.url;
  isCrashed = (): boolean => this.crashed;
  isDestroyed = (): boolean => this.destroyed;
}

/** Each page has one frame as far as the program sees. */
class MainFrame {
  readonly routingId = 1;
  readonly processId: number;
  readonly parent = null;

  constructor(private readonly page: WebContents) {
    this.processId = 1000 + page.id;
  }

  get url(): string {
    return this.page.getURL();
  }

  get origin(): string {
    return originOf(this.url);
  }

  get top(): MainFrame {
    return this;
  }

  send(channel: string, ...args: unknown[]): void {
    this.page.send(channel, ...args);
  }
}

function loadError(text: string, errno: number, url: string): Error {
  return Object.assign(new Error(`${text} (${errno}) loading '${url}'`), { code: text, errno, url });
}

/** As Chromium writes it; for Node.js a scheme of the program's has none. */
export function originOf(url: string): string {
  if (!url) return 'null';
  const { protocol, host } = new URL(url);
  return `${protocol}//${host}`;
}
