import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import { type Menu, nativeImage, screen, Tray } from 'electron';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type AppWindow } from './app-window/app-window';
import { TrayService } from './tray.service';

let tray: TrayService;
let dashboard: { isVisible: boolean; blur(): void };
let raised: unknown[][];

beforeEach(() => {
  vi.useFakeTimers();
  tray = new TrayService({ getPlatformCode: () => 'darwin' });
  dashboard = { isVisible: false, blur: () => void (dashboard.isVisible = false) };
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
    dashboard.isVisible = true;
    press('click');
    expect(dashboard.isVisible).toBe(false);
    expect(raised).toHaveLength(1);
  });

  it('hides a dashboard that the same click has already taken the focus from', () => {
    dashboard.isVisible = true;
    setTimeout(() => dashboard.blur(), 100);
    press('click');
    expect(raised).toEqual([]);
  });

  it('opens the main window alone when it comes twice', () => {
    press('click', 'double-click');
    expect(raised).toEqual([['window-open', WindowType.Main]]);
  });

  it('opens the page tools for a developer who holds the meta key', () => {
    metaKey = true;
    dashboard.isVisible = true;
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
  const window = { isVisible: false, bounds: { x: 0, y: 0, width: 368, height: 136 }, position: [0, 0] };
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

it('shows the latest badge, fitted to the menu bar of macOS, also on an icon that comes later', () => {
  const badge = nativeImage.createFromPath('src/main/assets/icons/app-icon.png');
  const resize = vi.spyOn(badge, 'resize');
  tray.destroyTray();
  tray.changeTrayImage(badge);
  tray.changeTrayImage(nativeImage.createEmpty());
  tray.createTray();
  expect(resize.mock.calls).toEqual([[{ width: 18, height: 18 }]]);
});
