import { AppGeneralEvents, BrowserWindowEvents, type EventsDescriptor } from '@shared/events';
import { appSettingKeys, type MorvaAppSetting, storageKeys, WindowType } from '@shared/models';
import { app, BrowserWindow, nativeImage, Notification, screen } from 'electron';
import { type Observable } from 'rxjs';
import { FLAGS, flagExists } from '../helpers/process-helper';
import { START_PAGE } from '../helpers/program-files';
import { AppWindow } from '../models/windows/app-window/app-window';
import { WindowResult } from '../models/windows/app-window/window-result';
import { type CriticalHolder, CriticalState } from '../models/windows/critical-state';
import {
  type WindowConfiguration,
  WindowPosition,
  WindowTitleType,
} from '../models/windows/window-configuration';
import { type TrayService } from './tray.service';
import { type WindowConfigurationService } from './window-configuration.service';

const PRODUCT = 'Morva Pallex';

/** Set by a developer on macOS, where the program otherwise starts without a window. */
const OPEN_WINDOW_VARIABLE = 'MORVA_PALLEX_OPEN_WINDOW';

/** How many notifications are kept so that a click on them still arrives. */
const NOTIFICATIONS_KEPT = 50;

export interface OpenWindowOptions {
  /** Opens another window even if there is one of the type. */
  createIfExists?: boolean;
  /** The window that asks for this one. */
  parentId?: number;
  payload?: Record<string, unknown>;
}

/** A window matches when it meets every field that is given and not empty. */
export interface WindowQuery {
  ids?: readonly number[] | null;
  types?: readonly WindowType[] | null;
  /** One equal value among all of them suffices. */
  payloadMatch?: readonly Record<string, unknown>[] | null;
  /** Adds the children of the windows that match. */
  withChildren?: boolean;
}

/** The page that a window is to show: a page context and what goes with it. */
export type PageContext = EventsDescriptor | AppGeneralEvents;

interface UpdateState {
  readonly deviceUpdateIsInProgress: Observable<boolean>;
}

/** The one owner of the program's windows. */
export class WindowService {
  private readonly windows = new Map<number, AppWindow>();
  private readonly criticalState = new CriticalState();
  private readonly notifications: Notification[] = [];
  private isUpdating = false;
  private trayEventRemovers: (() => void)[] = [];
  private trayChange: Promise<void> = Promise.resolve();

  constructor(
    private readonly utility: { isMacOS(): boolean },
    private readonly storage: { getItem(key: string): unknown },
    private readonly appState: UpdateState,
    private readonly configurations: WindowConfigurationService,
    private readonly tray: TrayService,
    private readonly logging: { error(...values: unknown[]): void },
  ) {}

  async init(): Promise<void> {
    this.appState.deviceUpdateIsInProgress.subscribe((isUpdating) => (this.isUpdating = isUpdating));
    // Once the program is leaving, or the user is logging off, no page can hold it back.
    app.on('before-quit', () => this.windows.forEach((window) => window.allowClose()));
    if (flagExists(FLAGS.NO_UI)) return;
    if (this.isTrayWanted()) await this.trying('tray', this.setTrayMode(true));
    if (this.isMainWindowWanted()) await this.trying('main window', this.createWindow(WindowType.Main));
  }

  /** Shows the window of the type, or creates it, and leads it to the page of the context. */
  async openWindow(
    type: WindowType,
    options?: OpenWindowOptions | null,
    context?: PageContext | null,
    ...args: unknown[]
  ): Promise<number> {
    const existing = options?.createIfExists ? undefined : this.reusable(type);
    if (existing) this.showWindow(existing.id);
    const window = existing ?? (await this.createWindow(type, options?.parentId, options?.payload));
    if (context) window.message(context, ...args);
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

  closeWindow(id: number): void {
    this.windows.get(id)?.close();
  }

  closeWindows(query: WindowQuery): void {
    for (const id of this.query(query)) this.closeWindow(id);
  }

  closeWindowsOfType(type: WindowType): void {
    this.closeWindows({ types: [type] });
  }

  closeChildWindowsOfType(parentId: number, type: WindowType): void {
    for (const child of this.childrenOf(parentId)) if (child.type === type) child.close();
  }

  /** Ends the program without asking any page. */
  quit(): void {
    try {
      for (const window of [...this.windows.values()]) window.forceClose();
    } finally {
      app.quit();
    }
  }

  query(query?: WindowQuery | null): number[] {
    const { ids, types, payloadMatch, withChildren } = query ?? {};
    const all = [...this.windows.values()];
    if (!ids && !types && !payloadMatch) return all.map(({ id }) => id);
    const matching = all.filter(
      (window) =>
        (!ids?.length || ids.includes(window.id)) &&
        (!types?.length || types.includes(window.type)) &&
        (!payloadMatch?.length || payloadMatch.some((values) => window.matches(values))),
    );
    const children = withChildren ? new Set(matching.flatMap((window) => window.getChildren())) : [];
    return [...matching.map(({ id }) => id), ...children];
  }

  queryWindows(query?: WindowQuery | null): WindowResult {
    return new WindowResult(this.query(query).flatMap((id) => this.windows.get(id) ?? []));
  }

  queryWindowsOfType(type: WindowType): WindowResult {
    return this.queryWindows({ types: [type] });
  }

  getWindowParentId(id: number): number | undefined {
    return this.windows.get(id)?.parentId;
  }

  /** Tells a window's page; a page that is still loading hears it once it is ready. */
  message(id: number, channel: string, ...args: unknown[]): void {
    this.windows.get(id)?.message(channel, ...args);
  }

  messageWindows(query: WindowQuery | null | undefined, channel: string, ...args: unknown[]): void {
    for (const id of this.query(query)) this.message(id, channel, ...args);
  }

  messageWindowsOfType(type: WindowType, channel: string, ...args: unknown[]): void {
    this.messageWindows({ types: [type] }, channel, ...args);
  }

  checkApplicationFocus(): void {
    const windows = [...this.windows.values()];
    if (windows.some((window) => window.isFocused)) return;
    for (const window of windows) window.message(AppGeneralEvents.ApplicationLostFocus);
  }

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

  applyPosition(position: WindowPosition, window: AppWindow): void {
    if (position === WindowPosition.Taskbar) this.tray.reposition();
    if (position !== WindowPosition.Right) return;
    const { width, height } = screen.getPrimaryDisplay().workAreaSize;
    const { bounds } = window;
    window.position = [Math.round(width - bounds.width), Math.round(height - bounds.height)];
  }

  /** A dimension that isn't given stays. */
  setWindowSize(id: number, height?: number | null, width?: number | null): void {
    const window = this.windows.get(id);
    if (!window) return;
    const [oldWidth, oldHeight] = window.size;
    window.size = [width ?? oldWidth, height ?? oldHeight];
  }

  /** Each switch waits for the one before, so that two quick ones leave what the last one asked for. */
  setTrayMode(enabled: boolean): Promise<void> {
    const change = this.trayChange.then(() => this.switchTray(enabled));
    this.trayChange = change.catch(() => undefined); // whoever asked hears of the failure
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
    this.notifications.push(notification);
    if (this.notifications.length > NOTIFICATIONS_KEPT) this.notifications.shift();
    notification.show();
  }

  get isInCriticalState(): boolean {
    return this.criticalState.isOn;
  }

  setCriticalState(holder: CriticalHolder, holds: boolean): void {
    this.criticalState.set(holder, holds);
    // The pages that lead to an update take the state and leave it to the update to end it.
    if (holder === 'updates' && !holds)
      for (const id of this.query({ types: [WindowType.Main] })) this.criticalState.set(id, false);
    this.tellCriticalState();
  }

  private tellCriticalState(): void {
    this.tray.setCriticalState(this.isInCriticalState);
    this.messageWindowsOfType(WindowType.Tray, BrowserWindowEvents.SetCriticalState, this.isInCriticalState);
  }

  private isTrayWanted(): boolean {
    const setting = this.storage.getItem(appSettingKeys.KEY_PALLEX_TRAY) as MorvaAppSetting | null;
    return !setting || setting.value === true;
  }

  private isMainWindowWanted(): boolean {
    return this.utility.isMacOS()
      ? process.env[OPEN_WINDOW_VARIABLE] === 'true'
      : !flagExists(FLAGS.MINIMIZED);
  }

  /** One window that fails must not keep the devices from being managed. */
  private async trying(what: string, opening: Promise<unknown>): Promise<void> {
    await opening.catch((error: unknown) => this.logging.error('WindowService', 'init', what, error));
  }

  /** The first window of the type; one whose page is lost makes room for a new one. */
  private reusable(type: WindowType): AppWindow | undefined {
    const window = this.queryWindowsOfType(type).first;
    if (!window?.isBroken) return window;
    window.forceClose();
    return undefined;
  }

  private async createWindow(
    type: WindowType,
    parentId?: number,
    payload?: Record<string, unknown>,
  ): Promise<AppWindow> {
    const configuration = this.configurations.get(type);
    if (!configuration) throw new Error(`There is no window of type ${type}`);
    const window = new AppWindow(new BrowserWindow(configuration.windowOptions), parentId, type, payload);
    this.windows.set(window.id, window);
    this.furnish(window, configuration);
    if (parentId !== undefined) this.windows.get(parentId)?.addChild(window.id);
    await window.load(START_PAGE, configuration.path);
    return window;
  }

  private furnish(window: AppWindow, configuration: WindowConfiguration): void {
    this.applyPosition(configuration.position, window);
    this.applyTitle(configuration.title, window);
    if (configuration.aspectRatio) window.browser?.setAspectRatio(configuration.aspectRatio);
    const { closed, close, blur } = configuration.events;
    if (closed) window.on('closed', closed(window, this));
    window.on('close', close?.(window, this) ?? (() => undefined));
    if (blur) window.on('blur', blur(window, this));
    window.on('closed', () => this.removeWindow(window));
  }

  private applyTitle(kind: WindowTitleType, window: AppWindow): void {
    if (kind === WindowTitleType.Default) this.updateTitle(window);
    else if (window.get('deviceName'))
      window.setTitle(`${window.title} - ${window.get('templateName') ?? window.get('deviceName')}`);
  }

  private removeWindow(window: AppWindow): void {
    this.windows.delete(window.id);
    if (window.parentId !== undefined) this.windows.get(window.parentId)?.removeChild(window.id);
    for (const id of window.getChildren()) this.closeWindow(id);
    this.setCriticalState(window.id, false);
  }

  private childrenOf(id: number): AppWindow[] {
    const ids = this.windows.get(id)?.getChildren() ?? [];
    return ids.flatMap((child) => this.windows.get(child) ?? []);
  }

  private async switchTray(enabled: boolean): Promise<void> {
    if (enabled === !!this.tray.trayInstance) return;
    if (enabled) await this.createTray();
    else this.removeTray();
  }

  private async createTray(): Promise<void> {
    this.trayEventRemovers = [
      this.tray.on('window-open', (type, context) => void this.openWindow(type, null, context)),
      this.tray.on('devtools-open', (type) =>
        this.queryWindowsOfType(type).first?.openDevTools({ mode: 'detach' }),
      ),
      this.tray.on('exit', () => this.exit()),
    ];
    const window = await this.createWindow(WindowType.Tray);
    this.tray.createTray(window);
    this.applyPosition(WindowPosition.Taskbar, window);
  }

  private removeTray(): void {
    for (const remove of this.trayEventRemovers) remove();
    this.closeWindowsOfType(WindowType.Tray);
    this.tray.destroyTray();
  }

  private exit(): void {
    if (this.isUpdating) void this.openWindow(WindowType.ExitConfirmation);
    else this.quit();
  }
}
