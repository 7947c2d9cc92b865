import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import {
  app,
  Menu,
  type MenuItemConstructorOptions,
  type NativeImage,
  nativeImage,
  type Rectangle,
  screen,
  type Size,
  Tray,
} from 'electron';
import { EventEmitter } from 'node:events';
import { assetFile } from '../../helpers/program-files';
import { guessTrayIcon, placeAtTrayIcon } from './tray-placement';
import { type AppWindow } from './app-window/app-window';
import { type PageContext } from './page-context';

/** A double click starts with a single one, so a click waits this long for the second. */
const CLICK_DELAY_MS = 200;

const MAC_ICON = { width: 18, height: 18 };

export interface TrayEvents {
  'window-open': [type: WindowType, context?: PageContext];
  'devtools-open': [type: WindowType];
  exit: [];
}

type TrayEvent = { [Name in keyof TrayEvents]: [Name, ...TrayEvents[Name]] }[keyof TrayEvents];

interface MenuRow {
  readonly label: string;
  readonly raises: TrayEvent;
  /** Whether it can be used while an update or a report runs. */
  readonly always?: boolean;
  readonly feedback?: boolean;
}

const openMain = (context?: PageContext): TrayEvent => ['window-open', WindowType.Main, context];

const menuRows: readonly (MenuRow | 'separator')[] = [
  { label: 'Open Morva Pallex', raises: openMain(), always: true },
  'separator',
  { label: 'Pairing', raises: openMain(EventsDescriptor.ShowPairingPage) },
  'separator',
  { label: 'Update Morva', raises: openMain(EventsDescriptor.ShowUpdatesPage) },
  { label: 'Help Topics', raises: openMain(EventsDescriptor.ShowHelpPage) },
  { label: 'Give Feedback', raises: openMain(EventsDescriptor.ShowFeedbackPage), feedback: true },
  'separator',
  { label: 'Settings', raises: openMain(EventsDescriptor.ShowSettingsPage) },
  { label: 'Exit', raises: ['exit'], always: true },
];

/** The icon in the notification area, its menu, and the place of the dashboard next to it. */
export class TrayService {
  private readonly trayEvents = new EventEmitter();
  private isCriticalState = false;
  private feedbackAllowed = false;
  private dashboard?: { readonly window: AppWindow; size: Size };
  private tray?: Tray;
  private menu?: Menu;
  private image?: NativeImage;
  /** Where the icon was when it was clicked. It may have lain in a fold of the taskbar, which has closed since. */
  private clickedIcon?: Rectangle;

  constructor(private readonly utilityService: { getPlatformCode(): NodeJS.Platform }) {}

  get trayInstance(): Tray | undefined {
    return this.tray;
  }

  get allowFeedback(): boolean {
    return this.feedbackAllowed;
  }

  set allowFeedback(allow: boolean) {
    this.feedbackAllowed = allow;
    this.renewMenu();
  }

  setCriticalState(isCritical: boolean): void {
    this.isCriticalState = isCritical;
    this.renewMenu();
  }

  /** Returns the way to stop listening. */
  on<Name extends keyof TrayEvents>(name: Name, handler: (...args: TrayEvents[Name]) => void): () => void {
    this.trayEvents.on(name, handler);
    return () => this.trayEvents.off(name, handler);
  }

  /** The dashboard's window, which stands next to the icon, and its size as long as its page tells no height. */
  bindWindow(window: AppWindow, { width, height }: Size): void {
    this.dashboard = { window, size: { width, height } };
    window.ignoreMinimize = true;
  }

  setDashboardHeight(height: number): void {
    if (!this.dashboard) return;
    this.dashboard.size = { ...this.dashboard.size, height };
    this.reposition();
  }

  createTray(): void {
    this.tray = new Tray(
      this.fitted(this.image ?? nativeImage.createFromPath(assetFile('icons/app-icon.png'))),
    );
    this.tray.setToolTip('Morva Pallex');
    this.listenToClicks(this.tray);
    this.renewMenu();
    this.reposition();
  }

  destroyTray(): void {
    this.tray?.destroy();
    this.tray = undefined;
  }

  /** An image that comes before the icon is kept for it: pages count the updates as soon as they start. */
  changeTrayImage(image: NativeImage): void {
    if (image.isEmpty()) return; // nobody would find the icon again
    this.image = image;
    this.tray?.setImage(this.fitted(image));
  }

  reposition(): void {
    const icon = this.clickedIcon ?? (this.isLinux ? undefined : this.tray?.getBounds());
    if (!icon || !this.tray || !this.dashboard) return;
    const { window, size } = this.dashboard;
    window.bounds = placeAtTrayIcon(icon, size, screen.getDisplayMatching(icon).workArea);
  }

  /** The taskbar, and the icon on it, may be elsewhere now. */
  followScreens(): void {
    if (this.tray && this.clickedIcon) this.clickedIcon = this.findIcon(this.tray.getBounds());
    this.reposition();
  }

  openContextMenu(): void {
    this.dashboard?.window.openPopup(this.getContextMenu());
  }

  openTrayMenu(): void {
    this.tray?.popUpContextMenu(this.getContextMenu());
  }

  getContextMenu(): Menu {
    return (this.menu ??= Menu.buildFromTemplate(menuRows.map((row) => this.menuItem(row))));
  }

  private get isLinux(): boolean {
    return this.utilityService.getPlatformCode() === 'linux';
  }

  private get isMac(): boolean {
    return this.utilityService.getPlatformCode() === 'darwin';
  }

  /** Where the icon is, by what the shell tells and by the pointer. */
  private findIcon(told: Rectangle): Rectangle {
    const pointer = screen.getCursorScreenPoint();
    const display = screen.getDisplayNearestPoint(pointer);
    if (this.isLinux) return guessTrayIcon(pointer, display);
    // On a Mac each display has its menu bar with the icon, and the shell may tell of another one's.
    const isElsewhere = this.isMac && screen.getDisplayMatching(told).id !== display.id;
    return isElsewhere ? { ...told, x: pointer.x, y: display.bounds.y } : told;
  }

  /** Linux tells of no right click and opens the menu itself: whichever it was given last. */
  private renewMenu(): void {
    this.menu = undefined;
    if (this.isLinux) this.tray?.setContextMenu(this.getContextMenu());
  }

  private raise([name, ...args]: TrayEvent): void {
    this.trayEvents.emit(name, ...args);
  }

  private menuItem(row: MenuRow | 'separator'): MenuItemConstructorOptions {
    if (row === 'separator') return { type: 'separator' };
    return {
      label: row.label,
      visible: !row.feedback || this.feedbackAllowed,
      enabled: row.always || !this.isCriticalState,
      click: () => this.raise(row.raises),
    };
  }

  private listenToClicks(tray: Tray): void {
    let pendingClick: NodeJS.Timeout | undefined;
    tray.on('click', ({ metaKey, ctrlKey }, icon) => {
      this.clickedIcon = this.findIcon(icon);
      if (ctrlKey && this.isMac) return this.openTrayMenu(); // the right click of a mouse with one button
      // The click takes the focus from the dashboard, which then hides itself: what counts is what the user saw.
      const wasVisible = this.dashboard?.window.seemsVisible ?? false;
      pendingClick = setTimeout(() => this.clicked(wasVisible, metaKey), CLICK_DELAY_MS);
    });
    tray.on('double-click', () => {
      clearTimeout(pendingClick);
      this.raise(['window-open', WindowType.Main]);
      this.dashboard?.window.blur();
    });
    tray.on('right-click', () => setTimeout(() => this.openTrayMenu(), CLICK_DELAY_MS));
  }

  private clicked(wasVisible: boolean, metaKey = false): void {
    if (!wasVisible) this.raise(['window-open', WindowType.Tray]);
    else if (metaKey && !app.isPackaged) this.raise(['devtools-open', WindowType.Main]);
    else this.dashboard?.window.blur();
  }

  private fitted(image: NativeImage): NativeImage {
    return this.isMac ? image.resize(MAC_ICON) : image;
  }
}
