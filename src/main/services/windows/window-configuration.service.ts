import { colors } from '@shared/models/colors';
import { WindowType } from '@shared/models/windows';
import {
  app,
  type BrowserWindowConstructorOptions,
  type Size,
  type TitleBarOverlay,
  type WebPreferences,
} from 'electron';
import { assetFile, PRELOAD_SCRIPT } from '../../helpers/program-files';
import { PAGE_SESSION } from './page-session';
import { type WindowConfiguration, WindowPosition, WindowTitleType } from './window-configuration';

const isLinux = process.platform === 'linux';

/** What keeps the dashboard out of most taskbars of Linux, and lets it appear over another program's full screen on a Mac. */
const dashboardTypes: Partial<Record<NodeJS.Platform, string>> = { linux: 'toolbar', darwin: 'panel' };

const TITLE_BAR_HEIGHT = 32;
/** Long enough for a click on the tray icon to be seen as one, short enough to feel immediate. */
const HIDE_AFTER_BLUR_MS = 100;

/** As high as the title bar, which the system's own measure isn't everywhere. */
const buttonsOn = (color: string): TitleBarOverlay => ({
  color,
  symbolColor: colors.GREY_LIGHTER,
  height: TITLE_BAR_HEIGHT,
});

const FIXED_SIZE = { resizable: false, maximizable: false, fullscreenable: false };

/** What tells one type of window from another. */
interface WindowLook extends Partial<Omit<WindowConfiguration, 'windowOptions' | 'path'>> {
  readonly window: BrowserWindowConstructorOptions;
  readonly page?: WebPreferences;
}

const looks: Record<WindowType, WindowLook> = {
  [WindowType.Main]: {
    window: { width: 1024, height: 720 + TITLE_BAR_HEIGHT, minWidth: 1024, minHeight: 620 },
    page: { backgroundThrottling: true },
    position: WindowPosition.Center,
    events: {
      close: (window, windows) => (event) => {
        if (!windows.isInCriticalState) return;
        window.hide();
        event.preventDefault();
      },
    },
  },
  [WindowType.Tray]: {
    window: {
      width: 368,
      height: 136,
      ...FIXED_SIZE,
      alwaysOnTop: true,
      skipTaskbar: true,
      type: dashboardTypes[process.platform],
      show: false,
      titleBarStyle: 'default',
      titleBarOverlay: false,
    },
    position: WindowPosition.Taskbar,
    events: { blur: (window) => () => setTimeout(() => window.blur(), HIDE_AFTER_BLUR_MS) },
  },
  [WindowType.CameraController]: {
    window: {
      title: 'Video Settings',
      width: 440,
      height: 712,
      ...FIXED_SIZE,
      backgroundColor: colors.GREY,
      titleBarOverlay: buttonsOn(colors.GREY),
    },
    title: WindowTitleType.DeviceTitle,
  },
  [WindowType.RoomBoundaryTemplatePreviewModal]: {
    window: { title: 'Video Preview', width: 920, minWidth: 920, minHeight: 500 },
    page: { backgroundThrottling: true }, // looking for people keeps a processor busy
    aspectRatio: 16 / 9,
    position: WindowPosition.Center,
    title: WindowTitleType.DeviceTitle,
  },
  [WindowType.ExitConfirmation]: {
    window: {
      width: 640,
      height: 240,
      ...FIXED_SIZE,
      minimizable: false, // a question that waits out of sight is forgotten
      ...(isLinux && { titleBarOverlay: false }), // its button would minimise the window all the same
      backgroundColor: colors.GREY,
      alwaysOnTop: true,
    },
    position: WindowPosition.Center,
  },
  [WindowType.MusicEqualizer]: {
    window: {
      title: 'Music Equalizer',
      width: 440,
      height: 345,
      ...FIXED_SIZE,
      backgroundColor: colors.GREY,
      alwaysOnTop: true,
    },
    title: WindowTitleType.DeviceTitle,
  },
  [WindowType.Vidora]: {
    window: { title: 'Video Settings', width: 440, height: 552, ...FIXED_SIZE },
    title: WindowTitleType.DeviceTitle,
  },
  [WindowType.PreviewPopout]: {
    window: {
      title: 'Camera Preview',
      width: 850,
      height: 480,
      minWidth: 425,
      minHeight: 240,
      maximizable: false,
      fullscreenable: false,
      backgroundColor: colors.GREY,
      alwaysOnTop: true,
    },
    title: WindowTitleType.DeviceTitle,
  },
  [WindowType.WhiteboardSetup]: {
    window: {
      title: 'Whiteboard Setup',
      width: 720,
      height: 648,
      ...FIXED_SIZE,
      backgroundColor: colors.GREY,
    },
    position: WindowPosition.Center,
    title: WindowTitleType.DeviceTitle,
  },
  [WindowType.WhiteboardView]: {
    window: { title: 'Content camera', width: 720, height: 437, ...FIXED_SIZE, backgroundColor: colors.GREY },
    title: WindowTitleType.DeviceTitle,
  },
};

/** The page draws its own title bar; only the system's window buttons stay. */
const everyWindow = (): BrowserWindowConstructorOptions & Size => ({
  title: 'Morva Pallex',
  width: 800,
  height: 600,
  icon: assetFile('icons/app-icon.png'),
  useContentSize: true,
  backgroundColor: colors.GREY_DARKER,
  frame: false,
  titleBarStyle: 'hidden',
  trafficLightPosition: { x: 5, y: 5 },
  titleBarOverlay: buttonsOn(colors.GREY_DARKER),
});

const everyPage = (type: WindowType): WebPreferences => ({
  preload: PRELOAD_SCRIPT,
  additionalArguments: [`--window-type=${type}`], // tells the pages' processes apart
  nodeIntegration: false,
  contextIsolation: true,
  partition: PAGE_SESSION,
  spellcheck: false,
  backgroundThrottling: false,
  devTools: app.commandLine.hasSwitch('enable-devtools'),
});

const configurationOf = (type: WindowType, { window, page, ...look }: WindowLook): WindowConfiguration => ({
  position: WindowPosition.Right,
  title: WindowTitleType.Default,
  events: {},
  ...look,
  windowOptions: { ...everyWindow(), ...window, webPreferences: { ...everyPage(type), ...page } },
});

export class WindowConfigurationService {
  private readonly configurations = new Map(
    Object.values(WindowType).map((type) => [type, configurationOf(type, looks[type])]),
  );

  /** The type may come from a page: there is no configuration for a type that doesn't exist. */
  get(type: WindowType): WindowConfiguration | undefined {
    return this.configurations.get(type);
  }
}
