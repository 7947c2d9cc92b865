import { type PushChannel, type PushedOf } from '@shared/contract';
import { AppGeneralEvents, BrowserWindowEvents } from '@shared/events';
import {
  appSettingKeys,
  type MorvaAppSetting,
  storageKeys,
  type WindowQuery,
  WindowType,
} from '@shared/models';
import { app, BrowserWindow, nativeImage, Notification, screen, type Size } from 'electron';
import { type Observable, Subject } from 'rxjs';
import { keepOnOwnPage, keepToItself } from './page-guard';
import { FLAGS, flagExists } from '../../helpers/process-helper';
import { type Clock, systemClock, wait, within } from '../../helpers/time';
import { AppWindow } from './app-window/app-window';
import { type WindowResult } from './app-window/window-result';
import { type CriticalHolder, CriticalState } from './critical-state';
import { type PageContext, type PageContextArgs } from './page-context';
import { centred, fitted } from './screen-room';
import { type WindowConfiguration, WindowPosition, WindowTitleType } from './window-configuration';
import { listenToKeys } from './window-keys';
import { WindowRegistry } from './window-registry';
import { placeNewWindow } from './window-placement';
import { type TrayService } from './tray.service';
import { type WindowConfigurationService } from './window-configuration.service';

const PRODUCT = 'Morva Pallex';

/** Set by a developer on macOS, where the program otherwise starts without a window. */
const OPEN_WINDOW_VARIABLE = 'MORVA_PALLEX_OPEN_WINDOW';

/** Long enough for a computer that is busy with its own start; a page that hangs must not keep the tray icon away. */
const MAIN_WINDOW_LIMIT_MS = 10_000;

/** What the main window's page takes, once it has loaded, to ask for the devices and to draw them. */
const FIRST_PICTURE_MS = 1_000;

/** The shell forgets a notification that nobody holds, and a click on it then leads nowhere. */
const NOTIFICATIONS_KEPT = 50;

export interface OpenWindowOptions {
  /** Opens another window even if there is one that would do. */
  createIfExists?: boolean;
  /** The window that this one ends with. */
  parentId?: number;
  /** The window that asks for this one, which opens beside it. */
  askerId?: number;
  payload?: Record<string, unknown>;
}

interface NewWindow extends Pick<OpenWindowOptions, 'parentId' | 'askerId' | 'payload'> {
  isMinimized?: boolean;
}

interface UpdateState {
  readonly deviceUpdateIsInProgress: Observable<boolean>;
}

/** The one owner of the program's windows. */
export class WindowService {
  /** Each window whose page begins to listen, the first time and whenever it has loaded again. */
  readonly pageReady$ = new Subject<AppWindow>();
  /** Each window whose page is gone or starts anew: whatever the page had asked to keep, nobody needs any more. */
  readonly pageLost$ = new Subject<AppWindow>();

  private readonly windows = new WindowRegistry();
  private readonly criticalState = new CriticalState();
  private readonly notifications: Notification[] = [];
  private isUpdating = false;
  /** Opened for the time of an update, until the user wants it. */
  private updateWindow?: AppWindow;
  private trayEventRemovers: (() => void)[] = [];
  private trayChange: Promise<void> = Promise.resolve();

  constructor(
    private readonly utility: { isMacOS(): boolean; isWindowsOS(): boolean },
    private readonly storage: { getItem(key: string): unknown },
    private readonly appState: UpdateState,
    private readonly configurations: WindowConfigurationService,
    private readonly tray: TrayService,
    private readonly logging: { error(...values: unknown[]): void },
    private readonly clock: Clock = systemClock,
  ) {}

  /** Whether the program starts with its main window. */
  get isOpenAtStart(): boolean {
    if (flagExists(FLAGS.NO_UI)) return false;
    return this.utility.isMacOS()
      ? process.env[OPEN_WINDOW_VARIABLE] === 'true'
      : !flagExists(FLAGS.MINIMIZED);
  }

  /** Opens what the program starts with. */
  async init(): Promise<void> {
    this.appState.deviceUpdateIsInProgress.subscribe((isUpdating) => this.followUpdate(isUpdating));
    app.on('before-quit', () => this.windows.all.forEach((window) => window.allowClose()));
    for (const change of ['display-added', 'display-removed', 'display-metrics-changed'])
      screen.on(change as 'display-added', () => this.followScreens());
    if (flagExists(FLAGS.NO_UI)) return;
    // Somebody is waiting for the main window: the dashboard's page would take the processor from it.
    if (this.isOpenAtStart) {
      await within(MAIN_WINDOW_LIMIT_MS, this.trying(this.openWindow(WindowType.Main)));
      await wait(FIRST_PICTURE_MS, this.clock);
    }
    if (this.isTrayWanted()) await this.trying(this.setTrayMode(true));
  }

  // -- opening, showing and closing

  /**
   * Shows the window of the type, or creates it, and leads it to the page of the context. A payload that names a device
   * asks for that device's window.
   */
  async openWindow(
    type: WindowType,
    options?: OpenWindowOptions | null,
    context?: PageContext | null,
    ...args: PageContextArgs
  ): Promise<number> {
    const existing = options?.createIfExists ? undefined : this.usableWindow(type, options?.payload);
    if (existing) this.showWindow(existing.id);
    const window = existing ?? this.createWindow(type, options ?? {});
    // Before its page has loaded: of several quick choices the last one has to come last.
    if (context) window.message(context, ...args);
    if (!existing) await window.load();
    if (!window.isVisible) this.showWindow(window.id); // the tray's window is created hidden
    return window.id;
  }

  showWindow(id: number): void {
    const window = this.windows.get(id);
    if (window?.type === WindowType.Tray) this.applyPosition(WindowPosition.Taskbar, window);
    window?.show();
  }

  hideWindow(id: number): void {
    this.windows.get(id)?.hide();
  }

  /** Asks the window to close; its page has a say. */
  closeWindow(id: number): void {
    this.windows.get(id)?.close();
  }

  closeWindows(query: WindowQuery): void {
    for (const window of this.queryWindows(query).all) window.close();
  }

  closeWindowsOfType(type: WindowType): void {
    this.closeWindows({ types: [type] });
  }

  closeChildWindowsOfType(parentId: number, type: WindowType): void {
    for (const child of this.windows.childrenOf(parentId)) if (child.type === type) child.close();
  }

  /** Ends the program for a user, who is asked first while firmware is written. */
  exit(): void {
    if (this.isUpdating) void this.trying(this.openWindow(WindowType.ExitConfirmation));
    else this.quit();
  }

  /** Ends the program without asking any page. */
  quit(): void {
    try {
      for (const window of this.windows.all) window.forceClose();
    } finally {
      app.quit();
    }
  }

  // -- finding and telling windows

  query(query?: WindowQuery | null): number[] {
    return this.windows.query(query);
  }

  queryWindows(query?: WindowQuery | null): WindowResult {
    return this.windows.find(query);
  }

  queryWindowsOfType(type: WindowType): WindowResult {
    return this.queryWindows({ types: [type] });
  }

  getWindowParentId(id: number): number | undefined {
    return this.windows.get(id)?.parentId;
  }

  /** A page that is still loading hears the message once it is ready. */
  message<C extends PushChannel>(id: number, channel: C, ...args: PushedOf<C>): void {
    this.windows.get(id)?.message(channel, ...args);
  }

  messageWindows<C extends PushChannel>(
    query: WindowQuery | null | undefined,
    channel: C,
    ...args: PushedOf<C>
  ): void {
    for (const window of this.queryWindows(query).all) window.message(channel, ...args);
  }

  messageWindowsOfType<C extends PushChannel>(type: WindowType, channel: C, ...args: PushedOf<C>): void {
    this.messageWindows({ types: [type] }, channel, ...args);
  }

  checkApplicationFocus(): void {
    if (this.windows.all.some((window) => window.isFocused)) return;
    this.messageWindows(undefined, AppGeneralEvents.ApplicationLostFocus);
  }

  // -- title, place and size

  /** Gives the window, or else the first main window, the product's title. */
  updateTitle(window = this.queryWindowsOfType(WindowType.Main).first): void {
    const packageName = this.storage.getItem(storageKeys.KEY_ONDRIX_PACKAGE);
    window?.setTitle(packageName ? `${PRODUCT} - ${packageName}` : PRODUCT);
  }

  setWindowTitle(id: number, title: string): void {
    this.windows.get(id)?.setTitle(title);
  }

  appendWindowTitle(id: number, text: string): void {
    this.windows.get(id)?.appendTitle(text);
  }

  applyPosition(position: WindowPosition, window: AppWindow, asker?: AppWindow): void {
    if (position === WindowPosition.Taskbar) this.tray.reposition();
    if (position !== WindowPosition.Right) return;
    const display = asker ? screen.getDisplayMatching(asker.bounds) : screen.getPrimaryDisplay();
    const smallOnes = this.windows.all.filter(
      ({ id, type }) => id !== window.id && this.configurations.get(type)?.position === position,
    );
    window.bounds = placeNewWindow(
      this.optionsOf(window),
      display.workArea,
      smallOnes.map(({ bounds }) => bounds),
      asker?.type === WindowType.Tray ? undefined : asker?.bounds, // the dashboard makes room for any other window
    );
  }

  // -- tray and notifications

  /** Each switch waits for the one before, so that two quick ones leave what the last one asked for. */
  setTrayMode(enabled: boolean): Promise<void> {
    const change = this.trayChange.then(() => this.switchTray(enabled));
    this.trayChange = change.catch(() => undefined); // whoever asked for it hears of the failure
    return change;
  }

  changeTryIcon(dataUrl: string): void {
    this.tray.changeTrayImage(nativeImage.createFromDataURL(dataUrl));
  }

  showNotification(
    title: string,
    message: string,
    clicked: (() => void) | undefined,
    icon: string | undefined,
    silent: boolean,
  ): void {
    const notification = new Notification({ title, body: message, silent, ...(icon && { icon }) });
    if (clicked) notification.on('click', clicked);
    notification.on('failed', (_event, reason) =>
      this.logging.error('WindowService', 'showNotification', title, reason),
    );
    this.notifications.push(notification);
    if (this.notifications.length > NOTIFICATIONS_KEPT) this.notifications.shift();
    notification.show();
  }

  // -- critical state

  /** While an update or a report runs, or is about to: nothing may close or distract the program. */
  get isInCriticalState(): boolean {
    return this.criticalState.isOn;
  }

  /** Whether somebody else than the asker holds it. */
  isInCriticalStateBesides(asker: CriticalHolder): boolean {
    return this.criticalState.isHeldBesides(asker);
  }

  setCriticalState(holder: CriticalHolder, holds: boolean): void {
    const before = this.isInCriticalState;
    this.criticalState.set(holder, holds);
    if (this.isInCriticalState === before) return;
    this.tray.setCriticalState(this.isInCriticalState);
    this.messageWindowsOfType(WindowType.Tray, BrowserWindowEvents.SetCriticalState, this.isInCriticalState);
  }

  // -- start

  private isTrayWanted(): boolean {
    const setting = this.storage.getItem(appSettingKeys.KEY_PALLEX_TRAY) as
      MorvaAppSetting | null | undefined;
    return !setting || setting.value === true;
  }

  /**
   * Windows lets only a program with a window hold back a shutdown. While firmware is written there is the main window,
   * which can't be closed meanwhile as others can.
   */
  private followUpdate(isUpdating: boolean): void {
    this.isUpdating = isUpdating;
    if (!isUpdating) {
      this.updateWindow?.forceClose();
      this.closeWindowsOfType(WindowType.ExitConfirmation); // nothing is left to be warned of
    } else if (this.utility.isWindowsOS() && !this.queryWindowsOfType(WindowType.Main).first) {
      const window = (this.updateWindow = this.createWindow(WindowType.Main, { isMinimized: true }));
      window.browser?.once('restore', () => (this.updateWindow = undefined)); // now it is the user's
      void this.trying(window.load());
    }
  }

  /** A window that fails must not keep the program from looking after the devices. */
  private async trying(opening: Promise<unknown>): Promise<void> {
    await opening.catch((error: unknown) => this.logging.error('WindowService', 'opening a window', error));
  }

  // -- creation

  /** One whose page is lost makes room for a new one. */
  private usableWindow(type: WindowType, payload?: Record<string, unknown> | null): AppWindow | undefined {
    const deviceId = payload?.['deviceId'];
    const window = this.queryWindowsOfType(type).all.find(
      (each) => deviceId === undefined || each.get('deviceId') === deviceId,
    );
    if (!window?.isBroken) return window;
    window.forceClose();
    return undefined;
  }

  /** Its page has yet to be loaded. */
  private createWindow(
    type: WindowType,
    { parentId, askerId, payload, isMinimized }: NewWindow = {},
  ): AppWindow {
    const configuration = this.configurations.get(type);
    if (!configuration) throw new Error(`There is no window of type ${type}`);
    const { windowOptions } = configuration;
    const browser = new BrowserWindow(isMinimized ? { ...windowOptions, show: false } : windowOptions);
    const window = new AppWindow(browser, parentId, type, payload);
    this.listenTo(window, configuration);
    this.windows.add(window);
    if (type === WindowType.Tray) this.bindToTray(window, windowOptions);
    // This makes macOS ask for the permission, while the user is here: a question that is missed counts as "no".
    if (type === WindowType.Main) Notification.isSupported();
    this.fitOnScreen(window);
    this.applyPosition(configuration.position, window, this.windows.get(askerId));
    this.applyTitle(configuration.title, window);
    if (configuration.aspectRatio) browser.setAspectRatio(configuration.aspectRatio);
    if (isMinimized) window.hide();
    return window;
  }

  private optionsOf({ type }: AppWindow): WindowConfiguration['windowOptions'] {
    return this.configurations.get(type)!.windowOptions;
  }

  /** On a small screen the title bar would be out of reach, or the end of the page, which can scroll. */
  private fitOnScreen(window: AppWindow): void {
    const { browser, bounds } = window;
    const options = this.optionsOf(window);
    const { minWidth, minHeight } = options;
    if (minWidth && minHeight) {
      // It can be dragged to any screen.
      const rooms = screen.getAllDisplays().map(({ workAreaSize }) => workAreaSize);
      const { width, height } = rooms.reduce(fitted, { width: minWidth, height: minHeight });
      browser?.setMinimumSize(width, height);
    }
    if (browser?.isMaximized() || browser?.isFullScreen()) return; // the system sees to it
    const { workArea } = screen.getDisplayMatching(bounds);
    if (bounds.width > workArea.width || bounds.height > workArea.height)
      window.bounds = centred(fitted(options, workArea), workArea);
  }

  private followScreens(): void {
    for (const window of this.windows.all) if (window.type !== WindowType.Tray) this.fitOnScreen(window);
    this.tray.followScreens();
  }

  private listenTo(window: AppWindow, { events }: WindowConfiguration): void {
    window.on('close', events.close?.(window, this) ?? (() => undefined));
    if (events.blur) window.on('blur', events.blur(window, this));
    window.on('closed', () => this.removeWindow(window));
    const page = window.browser?.webContents;
    if (!page) return;
    page.on('render-process-gone', () => this.losePage(window));
    page.on('did-navigate', () => this.losePage(window)); // the old page: the new one hasn't asked for anything yet
    page.on('dom-ready', () => this.greetPage(window));
    keepOnOwnPage(page);
    keepToItself(page);
    listenToKeys(page, () => this.exit());
  }

  private greetPage(window: AppWindow): void {
    if (window.type === WindowType.Tray && this.isInCriticalState)
      window.message(BrowserWindowEvents.SetCriticalState, true);
    this.pageReady$.next(window);
  }

  private losePage(window: AppWindow): void {
    this.setCriticalState(window.id, false);
    this.pageLost$.next(window);
  }

  private removeWindow(window: AppWindow): void {
    this.windows.remove(window);
    this.losePage(window);
    for (const id of window.getChildren()) this.closeWindow(id);
  }

  private applyTitle(kind: WindowTitleType, window: AppWindow): void {
    if (kind === WindowTitleType.Default) this.updateTitle(window);
    else if (window.get('deviceName'))
      window.setTitle(`${window.title} - ${window.get('templateName') ?? window.get('deviceName')}`);
  }

  // -- tray

  private async switchTray(enabled: boolean): Promise<void> {
    if (enabled === !!this.tray.trayInstance) return;
    if (enabled) await this.createTray();
    else this.removeTray();
  }

  private async createTray(): Promise<void> {
    this.trayEventRemovers = [
      this.tray.on('window-open', (type, context) => void this.trying(this.openWindow(type, null, context))),
      this.tray.on('devtools-open', (type) => this.openDevTools(type)),
      this.tray.on('exit', () => this.exit()),
    ];
    try {
      await this.createWindow(WindowType.Tray).load();
    } finally {
      this.tray.createTray(); // its menu works without the dashboard
    }
  }

  private removeTray(): void {
    for (const remove of this.trayEventRemovers) remove();
    this.closeWindowsOfType(WindowType.Tray);
    this.tray.destroyTray();
  }

  private bindToTray(window: AppWindow, size: Size): void {
    this.tray.bindWindow(window, size);
    window.browser?.webContents.on('before-input-event', (_event, { type, key }) => {
      if (type === 'keyDown' && key === 'Escape') window.blur();
    });
  }

  private openDevTools(type: WindowType): void {
    this.queryWindowsOfType(type).first?.openDevTools({ mode: 'detach' });
  }
}
