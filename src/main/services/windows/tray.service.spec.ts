import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import { BrowserWindow, type Display, type Menu, nativeImage, screen, Tray } from 'electron';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AppWindow } from './app-window/app-window';
import { TrayService } from './tray.service';

let tray: TrayService;
let dashboard: { seemsVisible: boolean; blur(): void };
let raised: unknown[][];

beforeEach(() => {
  vi.useFakeTimers();
  tray = new TrayService({ getPlatformCode: () => 'darwin' });
  dashboard = { seemsVisible: false, blur: () => void (dashboard.seemsVisible = false) };
  raised = [];
  for (const event of ['window-open', 'devtools-open', 'exit'] as const)
    tray.on(event, (...args: unknown[]) => void raised.push([event, ...args]));
  tray.bindWindow(dashboard as unknown as AppWindow);
  vi.spyOn(tray, 'reposition').mockImplementation(() => undefined);
  tray.createTray();
});

afterEach(() => {
  tray.destroyTray();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function press(...events: string[]): void {
  for (const event of events) tray.trayInstance?.emit(event, { metaKey: event === 'click' && metaKey });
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
    setTimeout(() => dashboard.blur(), 100);
    press('click');
    expect(raised).toEqual([]);
  });

  it('leaves a dashboard hidden that a slow click has closed when the button went down, as on Windows', () => {
    const window = new AppWindow(new BrowserWindow(), undefined, WindowType.Tray);
    tray.bindWindow(window);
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
    tray.trayInstance?.emit('click', { ctrlKey: true });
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
    dashboard.seemsVisible = true;
    press('click');
    metaKey = false;
    expect(raised).toEqual([['devtools-open', WindowType.Main]]);
  });
});

describe('the menu', () => {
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
    for (const item of tray.getContextMenu().items) item.click();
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
  const window = { seemsVisible: false, bounds: { x: 0, y: 0, width: 368, height: 136 }, position: [0, 0] };
  const onLinux = new TrayService({ getPlatformCode: () => 'linux' });
  onLinux.bindWindow(window as unknown as AppWindow);
  onLinux.createTray();
  expect(window.position).toEqual([0, 0]); // nobody has clicked, so nobody sees it

  onLinux.trayInstance!.emit('click', {});
  window.bounds.height = 400; // the page has measured its devices
  onLinux.reposition();
  onLinux.setCriticalState(true);

  const { workArea } = screen.getPrimaryDisplay();
  expect(window.position).toEqual([1199 - 368, workArea.height - 400]);
  const settings = menus.map(({ items }) => items.find(({ label }) => label === 'Settings')?.enabled);
  expect(settings).toEqual([true, false]);
  onLinux.destroyTray();
});

it('places the dashboard on the display whose menu bar was clicked on macOS', () => {
  vi.mocked(tray.reposition).mockRestore();
  const display = (id: number, x: number) => {
    const area = { x, y: 0, width: 1440, height: 900 };
    return { id, bounds: area, workArea: { ...area, y: 25, height: 875 } } as Display;
  };
  const [first, second] = [display(1, 0), display(2, 1440)];
  vi.spyOn(screen, 'getDisplayMatching').mockImplementation(({ x }) => (x < 1440 ? first : second));
  vi.spyOn(screen, 'getDisplayNearestPoint').mockReturnValue(second);
  vi.spyOn(screen, 'getCursorScreenPoint').mockReturnValue({ x: 2500, y: 10 });
  vi.spyOn(tray.trayInstance!, 'getBounds').mockReturnValue({ x: 1060, y: 0, width: 20, height: 24 });
  const window = { bounds: { x: 0, y: 0, width: 368, height: 136 }, position: [0, 0] };
  tray.bindWindow(window as unknown as AppWindow);

  tray.reposition();
  expect(window.position).toEqual([1060 - 20 - 368, 25]);
  press('click');
  tray.reposition();
  expect(window.position).toEqual([2500 - 20 - 368, 25]);
});

it('shows the latest badge, fitted to the menu bar of macOS, also on an icon that comes later', () => {
  const badge = nativeImage.createFromPath('src/main/assets/icons/app-icon.png');
  const resize = vi.spyOn(badge, 'resize');
  tray.destroyTray();
  tray.changeTrayImage(badge);
  tray.changeTrayImage(nativeImage.createEmpty());
  tray.createTray();
  expect(resize.mock.calls).toEqual([[{ width: 18, height: 18 }]]);
});
