/*
 * Drives the tray service through the events of its icon and checks what it raises, what its menu
 * holds and where it puts the dashboard. Before each test a service for macOS gets its listeners,
 * a dashboard and an icon, and what it raises gathers in one list. Time is faked, because a click
 * takes effect only after a delay. The tests for Linux and Windows make a service of their own,
 * since the platform is asked of the object given to the constructor.
 */
import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import { BrowserWindow, type Display, type Menu, nativeImage, type Rectangle, screen, Tray } from 'electron';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AppWindow } from './app-window/app-window';
import { TrayService } from './tray.service';

let tray: TrayService;
let dashboard: { seemsVisible: boolean; blur(): void };
let raised: unknown[][];
const size = { width: 368, height: 136 };
const nowhere = { x: 0, y: 0, width: 0, height: 0 };

beforeEach(() => {
  vi.useFakeTimers();
  tray = new TrayService({ getPlatformCode: () => 'darwin' });
  // The service hides the dashboard through blur alone, so blur has to change what seemsVisible
  // says.
  dashboard = { seemsVisible: false, blur: () => void (dashboard.seemsVisible = false) };
  raised = [];
  // An entry is the event's name followed by its arguments, so one comparison covers the order,
  // the number and the content of the events.
  for (const event of ['window-open', 'devtools-open', 'exit'] as const)
    tray.on(event, (...args: unknown[]) => void raised.push([event, ...args]));
  tray.bindWindow(dashboard as unknown as AppWindow, size);
  // Replaced on this one service only, and before createTray, which calls it. Tests about the
  // place of this service's dashboard have to restore it first.
  vi.spyOn(tray, 'reposition').mockImplementation(() => undefined);
  tray.createTray();
});

afterEach(() => {
  tray.destroyTray();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The events come without a pause between them, then the 200 ms pass that a click waits. So a
 * double click still finds the first click pending and can cancel it.
 */
function press(...events: string[]): void {
  for (const event of events)
    tray.trayInstance?.emit(event, { metaKey: event === 'click' && metaKey }, nowhere);
  vi.advanceTimersByTime(200);
}
let metaKey = false;

describe('a click on the icon', () => {
  it('shows the dashboard, or hides it', () => {
    press('click');
    expect(raised).toEqual([['window-open', WindowType.Tray]]);
    dashboard.seemsVisible = true;
    press('click');
    expect(dashboard.seemsVisible).toBe(false);
    expect(raised).toHaveLength(1);
  });

  it('hides a dashboard that the same click has already taken the focus from', () => {
    dashboard.seemsVisible = true;
    // Falls between the click at 0 ms and its effect at 200 ms. Were the visibility read only
    // then, the dashboard would seem hidden and open again.
    setTimeout(() => dashboard.blur(), 100);
    press('click');
    expect(raised).toEqual([]);
  });

  it('leaves a dashboard hidden that a slow click has closed when the button went down, as on Windows', () => {
    // A real window takes the place of the plain object here, since the test depends on how long
    // seemsVisible stays true after a blur: still at 300 ms, no longer at 800 ms.
    const window = new AppWindow(new BrowserWindow(), undefined, WindowType.Tray);
    tray.bindWindow(window, size);
    window.show();
    window.blur();
    vi.advanceTimersByTime(300); // the button comes up
    press('click');
    expect(raised).toEqual([]);

    vi.advanceTimersByTime(300);
    press('click');
    expect(raised).toEqual([['window-open', WindowType.Tray]]);
    window.forceClose();
  });

  it('opens the menu with the control key, as usual on macOS', () => {
    const opened = vi.spyOn(tray, 'openTrayMenu');
    // Sent without press, which passes no control key. The time that passes afterwards shows that
    // no ordinary click is left waiting.
    tray.trayInstance?.emit('click', { ctrlKey: true }, nowhere);
    vi.advanceTimersByTime(200);
    expect(opened).toHaveBeenCalledOnce();
    expect(raised).toEqual([]);
  });

  it('opens the main window alone when it comes twice', () => {
    press('click', 'double-click');
    expect(raised).toEqual([['window-open', WindowType.Main]]);
  });

  it('opens the page tools for a developer who holds the meta key', () => {
    metaKey = true;
    // With a hidden dashboard the same click would open it, whatever key is held.
    dashboard.seemsVisible = true;
    press('click');
    // Nothing else resets this variable between tests, so it goes back before an expectation can
    // fail and leave it set.
    metaKey = false;
    expect(raised).toEqual([['devtools-open', WindowType.Main]]);
  });
});

describe('the menu', () => {
  // Hidden rows are left out, and a label in parentheses stands for a disabled row.
  const rows = () =>
    tray
      .getContextMenu()
      .items.filter(({ visible }) => visible)
      .map(({ type, label, enabled }) => (type === 'separator' ? '-' : enabled ? label : `(${label})`));

  it('shows the present feedback setting and the critical state', () => {
    expect(rows()).toEqual([
      'Open Morva Pallex',
      '-',
      'Pairing',
      '-',
      'Update Morva',
      'Help Topics',
      '-',
      'Settings',
      'Exit',
    ]);
    // Both setters discard the built menu, so the next call of rows builds one from the new state.
    // Only the rows marked as always usable stay enabled.
    tray.allowFeedback = true;
    tray.setCriticalState(true);
    expect(rows()).toEqual([
      'Open Morva Pallex',
      '-',
      '(Pairing)',
      '-',
      '(Update Morva)',
      '(Help Topics)',
      '(Give Feedback)',
      '-',
      '(Settings)',
      'Exit',
    ]);
  });

  it('leads to the page of each row', () => {
    // Hidden rows are clicked as well, so the feedback page is in the list although feedback isn't
    // allowed here. Separators raise nothing.
    for (const item of tray.getContextMenu().items) item.click();
    // The first row passes its absent context on, which makes undefined a third element.
    expect(raised).toEqual([
      ['window-open', WindowType.Main, undefined],
      ['window-open', WindowType.Main, EventsDescriptor.ShowPairingPage],
      ['window-open', WindowType.Main, EventsDescriptor.ShowUpdatesPage],
      ['window-open', WindowType.Main, EventsDescriptor.ShowHelpPage],
      ['window-open', WindowType.Main, EventsDescriptor.ShowFeedbackPage],
      ['window-open', WindowType.Main, EventsDescriptor.ShowSettingsPage],
      ['exit'],
    ]);
  });
});

it('shows the present menu and the dashboard beside the icon on Linux, which tells of neither', () => {
  const menus: Menu[] = [];
  vi.spyOn(Tray.prototype, 'setContextMenu').mockImplementation((menu) => void menus.push(menu!));
  vi.spyOn(screen, 'getCursorScreenPoint').mockReturnValue({ x: 1200, y: 880 });
  const window = { seemsVisible: false, bounds: nowhere };
  const onLinux = new TrayService({ getPlatformCode: () => 'linux' });
  onLinux.bindWindow(window as unknown as AppWindow, size);
  onLinux.createTray();
  // Without a click there is no icon to go by on Linux, so createTray leaves the bounds alone,
  // down to the same object.
  expect(window.bounds).toBe(nowhere); // nobody has clicked, so nobody sees it

  onLinux.trayInstance!.emit('click', {}, nowhere);
  onLinux.setDashboardHeight(400); // the page has measured its devices
  onLinux.setCriticalState(true);

  const { workArea } = screen.getPrimaryDisplay();
  // The guessed icon is one pixel wide and lies at the pointer, so x is 1200 - 1 - 368. The height
  // is the one set last, measured up from the bottom of the work area.
  expect(window.bounds).toEqual({ x: 1199 - 368, y: workArea.height - 400, width: 368, height: 400 });
  const settings = menus.map(({ items }) => items.find(({ label }) => label === 'Settings')?.enabled);
  // One menu comes from createTray and one from the critical state. The icon has to be handed a
  // new menu each time, as it would go on showing the old one.
  expect(settings).toEqual([true, false]);
  onLinux.destroyTray();
});

it('places the dashboard on the display whose menu bar was clicked on macOS', () => {
  vi.mocked(tray.reposition).mockRestore();
  const display = (id: number, x: number) => {
    const area = { x, y: 0, width: 1440, height: 900 };
    return { id, bounds: area, workArea: { ...area, y: 25, height: 875 } } as Display;
  };
  // Two displays side by side, the second from x 1440 on, each with a menu bar 25 high. The icon
  // is told to be on the first, while the pointer is on the second.
  const [first, second] = [display(1, 0), display(2, 1440)];
  vi.spyOn(screen, 'getDisplayMatching').mockImplementation(({ x }) => (x < 1440 ? first : second));
  vi.spyOn(screen, 'getDisplayNearestPoint').mockReturnValue(second);
  vi.spyOn(screen, 'getCursorScreenPoint').mockReturnValue({ x: 2500, y: 10 });
  const icon = { x: 1060, y: 0, width: 20, height: 24 };
  vi.spyOn(tray.trayInstance!, 'getBounds').mockReturnValue(icon);
  const window = { bounds: nowhere };
  tray.bindWindow(window as unknown as AppWindow, size);

  tray.reposition();
  expect(window.bounds).toEqual({ x: 1060 - 20 - 368, y: 25, ...size });
  // The click only notes where the icon is; the dashboard moves at the next reposition. As the
  // told icon and the pointer are on different displays, the pointer's x of 2500 replaces the
  // icon's 1060.
  tray.trayInstance!.emit('click', {}, icon);
  tray.reposition();
  expect(window.bounds).toEqual({ x: 2500 - 20 - 368, y: 25, ...size });
});

it('keeps the dashboard where the icon was clicked, as wide as it was made, and on the screen', () => {
  vi.mocked(tray.reposition).mockRestore();
  const onWindows = new TrayService({ getPlatformCode: () => 'win32' });
  // At 125 % the shell answers another size than it was given.
  const given: Rectangle[] = [];
  // Answers one pixel more each way than it was last given. A service that took the width from
  // here would widen the dashboard with each new height; it has to keep the size itself.
  const window = {
    get bounds() {
      const { width, height } = given.at(-1) ?? size;
      return { x: 0, y: 0, width: width + 1, height: height + 1 };
    },
    set bounds(bounds: Rectangle) {
      given.push(bounds);
    },
  };
  onWindows.bindWindow(window as unknown as AppWindow, size);
  onWindows.createTray();
  const { workArea } = screen.getPrimaryDisplay();
  const inFold = { x: 1000, y: workArea.height - 50, width: 24, height: 24 };
  onWindows.trayInstance!.emit('click', {}, inFold);
  // From here on the shell tells a useless place, so the right one can only come from the click.
  vi.spyOn(onWindows.trayInstance!, 'getBounds').mockReturnValue(nowhere); // the fold has closed

  for (const height of [300, 300, 5_000]) onWindows.setDashboardHeight(height);

  const x = 1000 - 24 - 368;
  const low = { x, y: workArea.height - 300, width: 368, height: 300 };
  // The first entry dates from createTray, before the click, and is left out. The height of 5000
  // is cut to that of the work area, which leaves y at 0.
  expect(given.slice(1)).toEqual([low, low, { x, y: 0, width: 368, height: workArea.height }]);
  onWindows.destroyTray();
});

it('shows the latest badge, fitted to the menu bar of macOS, also on an icon that comes later', () => {
  const badge = nativeImage.createFromPath('src/main/assets/icons/app-icon.png');
  const resize = vi.spyOn(badge, 'resize');
  tray.destroyTray();
  tray.changeTrayImage(badge);
  tray.changeTrayImage(nativeImage.createEmpty());
  tray.createTray();
  // One call in all: while there is no icon the badge is merely kept, and it is resized when
  // createTray uses it. Had the empty image replaced it, there would be none.
  expect(resize.mock.calls).toEqual([[{ width: 18, height: 18 }]]);
});
