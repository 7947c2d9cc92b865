import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import {
  app,
  Menu,
  type MenuItemConstructorOptions,
  type NativeImage,
  nativeImage,
  type Point,
  type Rectangle,
  screen,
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
  private window?: AppWindow;
  private tray?: Tray;
  private menu?: Menu;
  private image?: NativeImage;
  private lastClick?: Point;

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

  /** The dashboard's window, which stands next to the icon. */
  bindWindow(window: AppWindow): void {
    this.window = window;
    window.ignoreMinimize = true;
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
    const icon = this.iconBounds;
    if (!icon || !this.window) return;
    const { workArea } = screen.getDisplayMatching(icon);
    const { x, y } = placeAtTrayIcon(icon, this.window.bounds, workArea);
    this.window.position = [x, y];
  }

  openContextMenu(): void {
    this.window?.openPopup(this.getContextMenu());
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

  private get iconBounds(): Rectangle | undefined {
    const click = this.lastClick;
    if (this.isLinux) return click && guessTrayIcon(click, screen.getDisplayNearestPoint(click));
    const icon = this.tray?.getBounds();
    if (!icon || !click || !this.isMac) return icon;
    // Each display has its menu bar with the icon, but the shell tells of one.
    const [shown, clicked] = [screen.getDisplayMatching(icon), screen.getDisplayNearestPoint(click)];
    return shown.id === clicked.id ? icon : { ...icon, x: click.x, y: clicked.bounds.y };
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
    tray.on('click', ({ metaKey, ctrlKey }) => {
      this.lastClick = screen.getCursorScreenPoint();
      if (ctrlKey && this.isMac) return this.openTrayMenu(); // the right click of a mouse with one button
      // The click takes the focus from the dashboard, which then hides itself: what counts is what the user saw.
      const wasVisible = this.window?.seemsVisible ?? false;
      pendingClick = setTimeout(() => this.clicked(wasVisible, metaKey), CLICK_DELAY_MS);
    });
    tray.on('double-click', () => {
      clearTimeout(pendingClick);
      this.raise(['window-open', WindowType.Main]);
      this.window?.blur();
    });
    tray.on('right-click', () => setTimeout(() => this.openTrayMenu(), CLICK_DELAY_MS));
  }

  private clicked(wasVisible: boolean, metaKey = false): void {
    if (!wasVisible) this.raise(['window-open', WindowType.Tray]);
    else if (metaKey && !app.isPackaged) this.raise(['devtools-open', WindowType.Main]);
    else this.window?.blur();
  }

  private fitted(image: NativeImage): NativeImage {
    return this.isMac ? image.resize(MAC_ICON) : image;
  }
}
