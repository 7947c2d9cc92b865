import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { packageRecord, program } from '../program';
import { permits, ShellEvent } from './events';

type Folder = Parameters<Electron.App['getPath']>[0];

/** What `quit` needs of the windows; they register themselves, since they are built on the application. */
export interface OpenWindow {
  close(): void;
  destroy(): void;
}

type Simulated =
  | 'commandLine'
  | 'exit'
  | 'focus'
  | 'getAppPath'
  | 'getLocale'
  | 'getName'
  | 'getPath'
  | 'getVersion'
  | 'hide'
  | 'isPackaged'
  | 'isReady'
  | 'name'
  | 'quit'
  | 'requestSingleInstanceLock'
  | 'setAppLogsPath'
  | 'setAppUserModelId'
  | 'setName'
  | 'setPath'
  | 'whenReady';

class App extends EventEmitter implements Pick<Electron.App, Simulated> {
  readonly isPackaged = false;
  readonly windows = new Set<OpenWindow>();
  readonly commandLine = {
    hasSwitch: (name: string) => process.argv.includes(`--${name}`),
  } as Electron.CommandLine;
  name: string;
  private readonly version: string;
  private readonly paths = new Map<string, string>();
  private ready = false;
  private quitting = false;

  constructor() {
    super();
    this.setMaxListeners(0);
    const record = packageRecord();
    this.name = record.productName ?? record.name;
    this.version = record.version;
  }

  // -- life cycle

  start(): void {
    this.ready = true;
    this.emit('ready', new ShellEvent(), {});
  }

  isReady = (): boolean => this.ready;

  whenReady(): Promise<void> {
    return this.ready ? Promise.resolve() : new Promise((resolve) => this.once('ready', () => resolve()));
  }

  get isQuitting(): boolean {
    return this.quitting;
  }

  quit(): void {
    if (this.quitting || !permits(this, 'before-quit')) return;
    this.quitting = true;
    for (const window of [...this.windows]) window.close();
    this.endWithoutWindows();
  }

  /** A window that stays open calls the quit off. */
  cancelQuit(): void {
    this.quitting = false;
  }

  windowClosed(window: OpenWindow): void {
    this.windows.delete(window);
    if (this.windows.size) return;
    if (this.quitting) return this.endWithoutWindows();
    if (!this.emit('window-all-closed')) this.quit();
  }

  private endWithoutWindows(): void {
    if (!this.quitting || this.windows.size) return;
    if (permits(this, 'will-quit')) this.end(0);
    else this.quitting = false;
  }

  exit(code = 0): void {
    this.quitting = true;
    for (const window of [...this.windows]) window.destroy();
    this.end(code);
  }

  private end(code: number): void {
    this.emit('quit', new ShellEvent(), code);
    setImmediate(() => process.exit(code)); // what follows `quit()` in the program still runs
  }

  requestSingleInstanceLock(): boolean {
    return true;
  }

  // -- facts and places

  getName = (): string => this.name;
  getVersion = (): string => this.version;
  getAppPath = (): string => program.root;
  getLocale = (): string => Intl.DateTimeFormat().resolvedOptions().locale;

  setName(name: string): void {
    this.name = name;
  }

  getPath(name: Folder): string {
    const path = this.paths.get(name) ?? this.defaultPath(name);
    if (!path) throw new Error(`Failed to get '${name}' path`);
    return path;
  }

  setPath(name: string, path: string): void {
    this.paths.set(name, path);
  }

  setAppLogsPath(path = join(this.getPath('userData'), 'logs')): void {
    mkdirSync(path, { recursive: true });
    this.setPath('logs', path);
  }

  private defaultPath(name: string): string | undefined {
    const home = homedir();
    const places: Record<string, () => string> = {
      home: () => home,
      appData: () => process.env.XDG_CONFIG_HOME || join(home, '.config'),
      userData: () => join(this.getPath('appData'), this.name),
      sessionData: () => this.getPath('userData'),
      logs: () => join(this.getPath('userData'), 'logs'),
      crashDumps: () => join(this.getPath('userData'), 'Crashpad'),
      temp: tmpdir,
      exe: () => process.execPath,
      module: () => process.execPath,
      desktop: () => join(home, 'Desktop'),
      documents: () => join(home, 'Documents'),
      downloads: () => join(home, 'Downloads'),
      music: () => join(home, 'Music'),
      pictures: () => join(home, 'Pictures'),
      videos: () => join(home, 'Videos'),
    };
    return places[name]?.();
  }

  focus(): void {}
  hide(): void {}
  setAppUserModelId(): void {}
}

export const app = new App();
