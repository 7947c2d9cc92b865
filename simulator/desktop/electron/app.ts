/*
 * Plays the part of Electron's app object for the simulator: it keeps the program's name, paths
 * and lock, and leads it from start to end. start() sets the ready flag and emits 'ready'; until
 * then needsReady() throws for whatever depends on it. An ordinary quit asks 'before-quit', closes
 * the windows, asks 'will-quit' and then ends the process, and a refusal on the way puts the state
 * back to running. Windows take part by entering themselves in a shared set and reporting whether
 * they closed or stayed open.
 */
import type * as Electron from 'electron';
import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { packageRecord, program } from '../program';
import { endChildren } from './children';
import { commandLine } from './command-line';
import { permits, ShellEvent } from './events';
import { defaultPath } from './folders';
import { InstanceLock, type SecondStart } from './instance-lock';
import { LoginItems } from './login-items';
import { record, recorder } from './record';

type Simulated =
  | 'exit'
  | 'focus'
  | 'getAppPath'
  | 'getLoginItemSettings'
  | 'getName'
  | 'getPath'
  | 'getVersion'
  | 'isPackaged'
  | 'isReady'
  | 'name'
  | 'quit'
  | 'relaunch'
  | 'requestSingleInstanceLock'
  | 'setAppLogsPath'
  | 'setAppUserModelId'
  | 'setLoginItemSettings'
  | 'setPath'
  | 'whenReady';

/** What ending the program needs of its windows; they make themselves known, since they are built on this. */
export interface OpenWindow {
  close(): void;
  destroy(): void;
}

/** How long the program may take to end after a signal. */
const endingMs = 5000;

/**
 * The Pick makes the compiler hold the simulated members to Electron's own signatures. Other
 * public members, such as start(), windows and address, serve the simulator itself.
 */
class App extends EventEmitter implements Pick<Electron.App, Simulated> {
  readonly isPackaged = false;
  readonly commandLine = commandLine;
  readonly dock = process.platform === 'darwin' ? recorder('dock', 'hide') : undefined;
  readonly windows = new Set<OpenWindow>();
  /** Where the desktop can be seen. */
  address = '';
  name: string;
  private readonly version: string;
  private readonly paths = new Map<string, string>();
  /**
   * Passed as a function because this field is set before the constructor body has given the app
   * its name, on which default paths depend.
   */
  private readonly loginItems = new LoginItems(() => this.getPath('userData'));
  private lock?: InstanceLock;
  private ready = false;
  /**
   * Goes back from quitting to running when a window stays open, when 'will-quit' is refused, or
   * when a signal starts the quit afresh.
   */
  private state: 'running' | 'quitting' | 'ended' = 'running';
  /** Set by a signal: no window is asked any more. */
  private mustEnd = false;

  constructor() {
    super();
    // Every whenReady() before the start adds a listener for 'ready', and Node would warn after
    // ten.
    this.setMaxListeners(0);
    const { name, productName, version } = packageRecord();
    this.name = productName ?? name;
    this.version = version;
  }

  // -- start

  start(): void {
    // Set before the event, so that a listener for 'ready' can already create windows.
    this.ready = true;
    this.emit('ready', new ShellEvent(), {});
  }

  isReady = (): boolean => this.ready;

  whenReady(): Promise<void> {
    return this.ready ? Promise.resolve() : new Promise((resolve) => this.once('ready', () => resolve()));
  }

  requestSingleInstanceLock(additionalData?: unknown): boolean {
    // Made at the first request, so the folder is the userData path of that moment. A second start
    // that comes in early is held back until the app is ready.
    this.lock ??= new InstanceLock(
      this.getPath('userData'),
      (start) => void this.whenReady().then(() => this.startedAgain(start)),
      () => this.address,
    );
    if (this.lock.isHeld) return true;
    const start = { argv: process.argv, workingDirectory: process.cwd(), additionalData };
    const running = this.lock.acquire(start);
    if (running) console.log(`${this.name} runs already: ${running}`);
    // acquire() gives undefined when the lock was won, otherwise something that tells of the
    // running program.
    return running === undefined;
  }

  startedAgain({ argv, workingDirectory, additionalData }: SecondStart): void {
    this.emit('second-instance', new ShellEvent(), argv, workingDirectory, additionalData);
  }

  relaunch({ args = process.argv.slice(1) }: Electron.RelaunchOptions = {}): void {
    this.once('quit', () => {
      // The lock is released before the new process starts, since that process may ask for it at
      // once. end() releases it only after the 'quit' listeners have run, which would be too late
      // here.
      this.lock?.release();
      spawn(process.execPath, args, { detached: true, stdio: 'inherit' }).unref();
    });
  }

  // -- end

  get isEnding(): boolean {
    return this.state !== 'running';
  }

  quit(): void {
    if (this.isEnding || !permits(this, 'before-quit')) return;
    this.state = 'quitting';
    // Loops over a copy, since each window that closes removes itself from the set.
    for (const window of [...this.windows]) {
      if (this.mustEnd) window.destroy();
      else window.close();
    }
    // Needed when there was no window to begin with. If the last window closed in the loop,
    // windowClosed() has already come here and the state is no longer quitting; if one refused,
    // keepRunning() has set it back to running. Either way this call then does nothing.
    this.endWithoutWindows();
  }

  /** Ends the program whatever its pages say, and even if it never gets ready to end. */
  endSession(): void {
    if (this.mustEnd) return;
    this.mustEnd = true;
    this.state = 'running'; // a quit that waits for a window starts anew
    // The way out if 'before-quit' or 'will-quit' is refused, or something hangs without blocking
    // the event loop.
    setTimeout(() => this.exit(), endingMs);
    this.quit();
  }

  exit(code = 0): void {
    this.state = 'quitting';
    for (const window of [...this.windows]) window.destroy();
    this.end(code);
  }

  /** A window that stays open calls the quit off. */
  keepRunning(): void {
    if (this.state === 'quitting') this.state = 'running';
  }

  windowClosed(window: OpenWindow): void {
    this.windows.delete(window);
    if (this.windows.size) return;
    // emit() returns false when nobody listens, and only then does the last closed window quit the
    // program.
    if (this.isEnding) this.endWithoutWindows();
    else if (!this.emit('window-all-closed')) this.quit();
  }

  private endWithoutWindows(): void {
    if (this.state !== 'quitting' || this.windows.size) return;
    if (permits(this, 'will-quit')) this.end(0);
    else this.state = 'running';
  }

  private end(code: number): void {
    if (this.state === 'ended') return;
    this.state = 'ended';
    this.emit('quit', new ShellEvent(), code);
    this.lock?.release();
    const cleared = this.mustEnd ? endChildren() : Promise.resolve();
    void cleared.then(() => setImmediate(() => process.exit(code))); // what follows `quit()` still runs
  }

  // -- facts and places

  getName = (): string => this.name;
  getVersion = (): string => this.version;
  getAppPath = (): string => program.root;

  getPath(name: Parameters<Electron.App['getPath']>[0]): string {
    // Defaults look up other paths through getPath() again, so a path changed by setPath() also
    // moves those built on it.
    const path = this.paths.get(name) ?? defaultPath(name, this.name, (other) => this.getPath(other));
    if (!path) throw new Error(`Failed to get '${name}' path`);
    return path;
  }

  setPath(name: string, path: string): void {
    this.paths.set(name, path);
  }

  setAppLogsPath(path = this.getPath('logs')): void {
    // The folder comes first: if it can't be made, the old path stays in force.
    mkdirSync(path, { recursive: true });
    this.setPath('logs', path);
  }

  getLoginItemSettings = (): Electron.LoginItemSettings => this.loginItems.get();
  setLoginItemSettings = (settings: Electron.Settings): void => this.loginItems.set(settings);
  focus = (): void => record('app.focus');
  setAppUserModelId = (id: string): void => record('app.setAppUserModelId', id);
}

export const app = new App();

/** Electron refuses much before 'ready'; code that would fail there fails here too. */
export function needsReady(what: string): void {
  if (!app.isReady()) throw new Error(`${what} can't be used before the app is ready`);
}
