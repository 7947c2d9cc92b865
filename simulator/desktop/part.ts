/*
 * Registers the commands of the part 'desktop': what the person does, what happens to the computer
 * and what a test asks. The desktop's page sends a gesture as part, command name and arguments, so
 * the keys of these tables are the names it must use. Commands for a window, a tray icon or a
 * notice take its id first and look up the target at each call; the others concern the whole
 * computer. The panel offers some of the same commands as buttons.
 */
import { button, type PanelRow, registerPart } from '../controls';
import { app } from './electron/app';
import { BrowserWindow } from './electron/browser-window';
import { runningChildren } from './electron/children';
import { answerDialog, dialogViews } from './electron/dialog';
import { chooseMenuItem, closeMenu, openMenu } from './electron/menu';
import { net, setOnline } from './electron/network';
import { Notification } from './electron/notification';
import { powerMonitor } from './electron/power';
import { recorded } from './electron/record';
import { screen } from './electron/screen';
import { Tray } from './electron/tray';
import type { Box } from './scene';
import { scene } from './server/desktop-line';

/** A command on one of several: a window, a tray icon, a notice. What is gone meanwhile is left alone. */
const on =
  <Target, Args extends unknown[]>(
    find: (id: number) => Target | null | undefined,
    act: (target: Target, ...args: Args) => void,
  ) =>
  (id: number, ...args: Args): void => {
    const target = find(id);
    // An id may be outdated by the time it arrives, for instance when a window closed while the
    // click was on its way; then nothing happens and nothing is thrown.
    if (target) act(target, ...args);
  };

/**
 * Turns an action on a window into a command that takes the window's id in its place:
 * placeWindow(3, bounds) calls setBounds(bounds) on window 3.
 */
const window = <Args extends unknown[]>(act: (window: BrowserWindow, ...args: Args) => void) =>
  on((id) => BrowserWindow.fromId(id), act);

/** What the person in front of the desktop does; the ids are those of the scene. */
const gestures = {
  resize: (width: number, height: number, panel?: number) => screen.resize(width, height, panel),
  pointAt: (x: number, y: number) => screen.pointAt(x, y),
  focusWindow: window((target) => target.show()),
  // Takes no id: it concerns whichever window has the focus, and does nothing if none has.
  leaveWindows: () => BrowserWindow.getFocusedWindow()?.blur(),
  closeWindow: window((target) => target.close()),
  minimizeWindow: window((target) => target.minimize()),
  maximizeWindow: window((target) => (target.isMaximized() ? target.unmaximize() : target.maximize())),
  placeWindow: window((target, bounds: Partial<Box>) => target.setBounds(bounds)),
  measureTray: on(Tray.find, (tray, bounds: Box) => tray.measured(bounds)),
  pressTray: on(Tray.find, (tray, ...press: Parameters<Tray['press']>) => tray.press(...press)),
  chooseMenuItem,
  closeMenu,
  answerDialog,
  pressNotice: on(Notification.find, (notice, action?: number) => notice.press(action)),
  closeNotice: on(Notification.find, (notice) => notice.close()),
  /** For combinations that a browser keeps for itself. */
  pressKeys: window((target, key: string, modifiers: KeyboardEventInit) =>
    target.page.tell(['keys', key, modifiers]),
  ),
};

/** What the world does to the computer. */
const events = {
  // void drops the boolean that emit returns, so the command has no result.
  suspend: () => void powerMonitor.emit('suspend'),
  resume: () => void powerMonitor.emit('resume'),
  setBattery: (isOn: boolean) => powerMonitor.setBattery(isOn),
  setOnline,
  // The first two entries of argv are the runtime and the script, and stay as they are; the given
  // arguments replace the rest. startAgain('a') thus hands on [runtime, script, 'a'].
  startAgain: (...args: string[]) =>
    app.startedAgain({ argv: [...process.argv.slice(0, 2), ...args], workingDirectory: process.cwd() }),
  activate: () => void app.emit('activate', {}, BrowserWindow.getAllWindows().length > 0),
  // Goes through all windows, hidden ones included.
  reloadPages: () => BrowserWindow.getAllWindows().forEach(({ webContents }) => webContents.reload()),
  crashPage: window((target) => target.page.crash()),
};

/** What a test reads. */
const questions = {
  scene,
  // Taken from the whole scene, so a test sees the same views as the page.
  windows: () => scene().windows,
  menu: openMenu,
  dialogs: dialogViews,
  notices: Notification.views,
  recorded,
  children: runningChildren,
  loginItem: () => app.getLoginItemSettings(),
};

/**
 * Built anew from the present state at each call. The switches carry the opposite of that state as
 * their argument: on battery, the button reads 'Plug in' and sends setBattery with false.
 */
function panel(): PanelRow[] {
  const { onBatteryPower } = powerMonitor;
  const online = net.isOnline();
  // The views run from the backmost to the one in front, so the last visible one is on top. If
  // none is visible, the row for the keys is left out below.
  const front = BrowserWindow.views().findLast(({ visible }) => visible);
  return [
    {
      label: 'Power',
      detail: onBatteryPower ? 'On battery' : 'Plugged in',
      buttons: [
        button(onBatteryPower ? 'Plug in' : 'Unplug', 'setBattery', !onBatteryPower),
        button('Sleep', 'suspend'),
        button('Wake', 'resume'),
      ],
    },
    {
      label: 'Network',
      detail: online ? 'Online' : 'Offline',
      buttons: [button(online ? 'Go offline' : 'Go online', 'setOnline', !online)],
    },
    { label: 'Program', buttons: [button('Start it again', 'startAgain')] },
    ...(front
      ? [
          {
            label: 'Control+Shift+W',
            buttons: [button('Press', 'pressKeys', front.id, 'W', { ctrlKey: true, shiftKey: true })],
          },
        ]
      : []),
  ];
}

/**
 * The three tables become one, so a name may occur in only one of them; a later table would
 * silently replace the command of an earlier one.
 */
export const registerDesktop = (): void =>
  registerPart({ name: 'desktop', commands: { ...gestures, ...events, ...questions }, panel });
