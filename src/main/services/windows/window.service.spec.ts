/*
 * Drives WindowService together with its configuration and tray services, while the pages are
 * played by the tests. Loading is replaced by a short pause and a 'dom-ready', and what a window
 * sends to its page is recorded in heard. Tests then act as the page, by emitting events on its
 * webContents or by answering the close question. The variables below are shared by all tests and
 * set anew before each one, and the windows are destroyed after it.
 */
import {
  AppGeneralEvents,
  BrowserWindowEvents,
  EventsDescriptor,
  WindowMessagingEventType,
} from '@shared/events';
import { appSettingKeys, storageKeys, WindowType } from '@shared/models';
import { app, BrowserWindow, screen, type WebContents } from 'electron';
import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { systemClock } from '../../helpers/time';
import { TrayService } from './tray.service';
import { WindowConfigurationService } from './window-configuration.service';
import { WindowService } from './window.service';

/** What each page was told, by its window's id. */
let heard: Map<number, [channel: string, ...args: unknown[]][]>;
/** Types of the windows whose page fails to load. */
let failing: Set<WindowType>;
/**
 * Read through the getItem stub below, where a key that isn't set gives null.
 */
let storage: Record<string, unknown>;
let updating: BehaviorSubject<boolean>;
let errors: unknown[][];
let tray: TrayService;
/** What was open whenever the start gave the windows time. */
let pauses: WindowType[][];
let windows: WindowService;

/**
 * A timer rather than a resolved promise, so that work already waiting on promises runs first.
 * Calls made together therefore overlap while their windows load.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
const types = () => windows.queryWindows().all.map(({ type }) => type);
const browserOf = (id: number) => BrowserWindow.fromId(id)!;
/**
 * One entry per message, without the channel: [['7']] is a single message with the single argument
 * '7'. A window that never began to load has heard nothing.
 */
const heardBy = (id: number, channel: string) =>
  (heard.get(id) ?? []).filter(([name]) => name === channel).map(([, ...args]) => args);

/** A page that answers the close question. */
function answer(id: number, shouldClose: boolean): void {
  // Takes the latest question. If the page hasn't been asked yet, the destructuring throws, which
  // a test can use to wait for the question.
  const [requestId] = heardBy(id, WindowMessagingEventType.RequestClose).at(-1) as [number];
  windows.queryWindows({ ids: [id] }).first?.confirmClose(requestId, shouldClose);
}

app.on('window-all-closed', () => undefined); // the shell would quit

beforeEach(() => {
  heard = new Map();
  failing = new Set();
  storage = {};
  errors = [];
  pauses = [];
  updating = new BehaviorSubject(false);
  // A function and not an arrow, because "this" has to be the window that loads. Recording starts
  // before the pause, so messages sent during loading are kept, too.
  vi.spyOn(BrowserWindow.prototype, 'loadURL').mockImplementation(async function (this: BrowserWindow) {
    const told: [string, ...unknown[]][] = [];
    heard.set(this.id, told);
    vi.spyOn(this.webContents, 'send').mockImplementation((...message) => void told.push(message));
    await settled();
    // Looked up after the pause, from the service itself; a window that it doesn't know loads
    // without failing.
    const type = windows.queryWindows({ ids: [this.id] }).first?.type;
    // Rejects as a real load does, and leaves out 'dom-ready', so the service never sees this page
    // as listening.
    if (type && failing.has(type)) throw new Error('ERR_FILE_NOT_FOUND');
    this.webContents.emit('dom-ready');
  });
  tray = new TrayService({ getPlatformCode: () => 'win32' });
  // The service and the tray are told that they run on Windows, wherever the tests run. Code that
  // reads process.platform itself, such as the window configuration, still sees the real system.
  windows = new WindowService(
    { isMacOS: () => false, isWindowsOS: () => true },
    { getItem: (key) => storage[key] ?? null },
    { deviceUpdateIsInProgress: updating },
    new WindowConfigurationService(),
    tray,
    { error: (...values) => void errors.push(values) },
    {
      now: Date.now,
      // Notes which windows are open when the service asks for a pause, then waits 0 ms instead of
      // the time asked for.
      after(_milliseconds, work) {
        pauses.push(types());
        return systemClock.after(0, work);
      },
    },
  );
});

afterEach(async () => {
  // Destroying skips the close question, which no page would answer here. Listeners for
  // 'before-quit' have to go as well, or those of a finished test would still react in the next
  // one.
  for (const window of BrowserWindow.getAllWindows()) window.destroy();
  await windows.setTrayMode(false);
  app.removeAllListeners('before-quit');
  vi.restoreAllMocks();
});

describe('at start', () => {
  const { Main, Tray } = WindowType;

  // Without a flag the setting decides about the dashboard. "/minimized" leaves out the main
  // window, and "--noui" both, whatever the setting says.
  it.each([
    ['', true, [Main, Tray]],
    ['', false, [Main]],
    ['/minimized', true, [Tray]],
    ['--noui', true, []],
  ])('with "%s" and the tray setting %s opens %j', async (flag, showTray, expected) => {
    storage[appSettingKeys.KEY_PALLEX_TRAY] = { value: showTray };
    vi.spyOn(process, 'argv', 'get').mockReturnValue(['node', flag]);
    await windows.init();
    expect(types()).toEqual(expected);
    // The icon has to exist exactly when the dashboard is expected.
    expect(!!tray.trayInstance).toBe(expected.includes(Tray));
  });

  it('lets the main window draw its first picture before the dashboard loads', async () => {
    await windows.init();
    // One pause in all, and only the main window was open during it.
    expect(pauses).toEqual([[Main]]);
    expect(types()).toEqual([Main, Tray]);
  });

  it('goes on when the dashboard fails to load, and replaces it when it is wanted', async () => {
    failing.add(Tray);
    await windows.init();
    // The window whose page failed stays in the list, and the icon is there, so the dashboard can
    // still be asked for.
    expect(types()).toEqual([Main, Tray]);
    expect(tray.trayInstance).toBeDefined();
    expect(errors).toHaveLength(1);

    // From here on loading works. A single Tray in the list afterwards shows that the failed
    // window was replaced and not joined by a second one.
    failing.clear();
    const id = await windows.openWindow(Tray);
    expect(types()).toEqual([Main, Tray]);
    expect(browserOf(id).isVisible()).toBe(true);
  });
});

describe('opening', () => {
  it('tells a page that loads again what its window is for', async () => {
    const id = await windows.openWindow(WindowType.Vidora, { payload: { deviceId: '7' } });
    // Opening may send this message more than once, so only the increase by one is compared.
    const before = heardBy(id, EventsDescriptor.WindowDataUpdate).length;
    browserOf(id).webContents.emit('dom-ready');
    const told = heardBy(id, EventsDescriptor.WindowDataUpdate);
    expect(told).toHaveLength(before + 1);
    expect(told.at(-1)).toMatchObject([{ payload: { deviceId: '7' }, type: WindowType.Vidora }]);
  });

  it('uses the window that is there, and leads it to the page once it listens', async () => {
    // Both calls start before the window has loaded. The second has to find the window of the
    // first, and its message must wait until the page listens, but arrive just once.
    const [first, second] = await Promise.all([
      windows.openWindow(WindowType.Main),
      windows.openWindow(WindowType.Main, null, AppGeneralEvents.ShowDevice, '7'),
    ]);
    expect(second).toBe(first);
    expect(heardBy(first, AppGeneralEvents.ShowDevice)).toEqual([['7']]);
    expect(await windows.openWindow(WindowType.Main, { createIfExists: true })).not.toBe(first);
  });

  it('leads a new window to the last of several quick choices', async () => {
    const choices = [EventsDescriptor.ShowPairingPage, EventsDescriptor.ShowSettingsPage] as const;
    // Both choices reach the page in the order they were made, so the later one is what it ends up
    // showing.
    const [id] = await Promise.all(choices.map((page) => windows.openWindow(WindowType.Main, null, page)));
    const told = heard.get(id)!.map(([channel]) => channel);
    expect(told.filter((channel) => choices.some((page) => page === channel))).toEqual(choices);
  });

  it('shows a window again for the device that it serves, and opens another for another device', async () => {
    const openFor = (deviceId: string) =>
      windows.openWindow(WindowType.MusicEqualizer, { payload: { deviceId } });
    const [first, second] = [await openFor('7'), await openFor('8')];
    expect(second).not.toBe(first);
    expect([await openFor('7'), await openFor('8')]).toEqual([first, second]);
    // The second window mustn't lie exactly on the first, which would hide it.
    expect(browserOf(second).getBounds()).not.toEqual(browserOf(first).getBounds());
  });

  it('brings a minimised window back', async () => {
    const id = await windows.openWindow(WindowType.Main);
    windows.hideWindow(id);
    await windows.openWindow(WindowType.Main);
    expect(browserOf(id).isMinimized()).toBe(false);
  });

  // A package name is added to the product's title, and a device name to a configured one. The
  // boundary preview prefers the template to the device, while the popout doesn't show a template
  // at all.
  it.each([
    [WindowType.Main, undefined, '', 'Morva Pallex'],
    [WindowType.Main, undefined, 'Office', 'Morva Pallex - Office'],
    [WindowType.Vidora, { deviceName: 'Camera' }, '', 'Video Settings - Camera'],
    [WindowType.PreviewPopout, { templateName: 'Room' }, '', 'Camera Preview'],
    [
      WindowType.RoomBoundaryTemplatePreviewModal,
      { deviceName: 'Camera', templateName: 'Room' },
      '',
      'Video Preview - Room',
    ],
  ])('titles a %s window for %j in package "%s"', async (type, payload, packageName, title) => {
    storage[storageKeys.KEY_ONDRIX_PACKAGE] = packageName;
    const id = await windows.openWindow(type, { payload });
    // A page that sets its own title must not replace the one the service has formed.
    browserOf(id).webContents.emit('page-title-updated', { preventDefault: () => undefined }, 'Morva Pallex');
    expect(browserOf(id).getTitle()).toBe(title);
    // "Camera Preview" with nothing added is the one case here in which the page is told no title;
    // the bare product name is sent.
    expect(heardBy(id, EventsDescriptor.WindowTitleUpdated)).toEqual(
      title === 'Camera Preview' ? [] : [[title]],
    );
  });

  it('refuses a type that does not exist', async () => {
    // On a plain object this key would find the prototype and pass for a configuration. The map of
    // configurations has no such entry.
    await expect(windows.openWindow('__proto__' as WindowType)).rejects.toThrow('no window of type');
  });
});

describe('families', () => {
  const payload = { deviceId: '7' };

  it('closes the children of a window that closes, and tells the parent', async () => {
    const top = await windows.openWindow(WindowType.Main);
    const middle = await windows.openWindow(WindowType.CameraController, { parentId: top, payload });
    const bottom = await windows.openWindow(WindowType.WhiteboardSetup, { parentId: middle });
    // Only the middle window has the payload; the bottom one is added as its child.
    expect(windows.query({ payloadMatch: [{ deviceId: '7' }], withChildren: true })).toEqual([
      middle,
      bottom,
    ]);

    windows.closeWindow(middle);
    answer(middle, true);
    // The child is asked, not forced. Its page hasn't answered, so it is still open below although
    // its parent is gone.
    expect(heardBy(bottom, WindowMessagingEventType.RequestClose)).toHaveLength(1);
    expect(heardBy(top, EventsDescriptor.WindowDataUpdate).at(-1)).toMatchObject([{ children: [] }]);
    expect(windows.query()).toEqual([top, bottom]);
  });

  it('finds windows by every given condition', async () => {
    const main = await windows.openWindow(WindowType.Main);
    const camera = await windows.openWindow(WindowType.Vidora, { payload: { deviceId: '7', width: 3 } });
    // Fields must all hold, so the main type with the camera's id finds nothing, while one fitting
    // entry of payloadMatch is enough. Values are compared with their type: '3' isn't 3.
    const queries: [Parameters<WindowService['query']>[0], number[]][] = [
      [undefined, [main, camera]],
      [{ ids: [] }, [main, camera]],
      [{ types: [WindowType.Main], ids: [camera] }, []],
      [{ payloadMatch: [{ deviceId: '8' }, { width: 3 }] }, [camera]],
      [{ payloadMatch: [{ width: '3' }] }, []],
    ];
    for (const [query, ids] of queries) expect(windows.query(query), JSON.stringify(query)).toEqual(ids);
  });
});

describe('closing', () => {
  let id: number;
  const questions = () => heardBy(id, WindowMessagingEventType.RequestClose).length;

  beforeEach(async () => {
    id = await windows.openWindow(WindowType.Main);
  });

  it('is up to the page, which is asked each time', () => {
    browserOf(id).close();
    // Both answers carry the id of the same question, since answer takes the latest one. The
    // refusal settles it, so the later consent must not close the window.
    answer(id, false);
    answer(id, true); // too late: this question is answered
    expect(types()).toEqual([WindowType.Main]);
    browserOf(id).close();
    answer(id, true);
    expect(questions()).toBe(2);
    expect(types()).toEqual([]);
  });

  it('minimises the main window in the critical state, and asks again afterwards', () => {
    browserOf(id).close();
    windows.setCriticalState('updates', true);
    // The question was put before the update began, so even a "yes" mustn't close the window now.
    // Closing once more only minimises it, without a new question, and the count stays at 1.
    answer(id, true);
    browserOf(id).close();
    expect(browserOf(id).isMinimized()).toBe(true);
    expect(questions()).toBe(1);

    windows.setCriticalState('updates', false);
    browserOf(id).close();
    expect(questions()).toBe(2);
  });

  it.each([
    ['crashed', (page: WebContents) => page.emit('render-process-gone')],
    [
      'is missing',
      (page: WebContents) => {
        // Loading finishes although the page wasn't found, so only the status tells that nobody is
        // there to answer.
        page.emit('did-navigate', {}, page.getURL(), 404);
        page.emit('did-finish-load');
      },
    ],
    ['led itself elsewhere', (page: WebContents) => page.emit('did-navigate', {}, 'about:blank', 200)],
    ['hangs', (page: WebContents) => BrowserWindow.fromWebContents(page)?.emit('unresponsive')],
    [
      'crashed while it hung',
      (page: WebContents) => {
        // The late 'responsive' must not make a crashed page count as one that can answer.
        const window = BrowserWindow.fromWebContents(page)!;
        window.emit('unresponsive');
        page.emit('render-process-gone');
        window.emit('responsive');
      },
    ],
  ])('needs no answer of a page that %s', (_how, fail) => {
    // While the state is on, the main window would be minimised instead of closed. Once its holder
    // has let go, nothing of it may stand in the way.
    windows.setCriticalState(id, true);
    windows.setCriticalState(id, false);
    fail(browserOf(id).webContents);
    browserOf(id).close();
    expect(types()).toEqual([]);
  });

  it('needs no answer when the program quits', async () => {
    await windows.init();
    app.emit('before-quit', { preventDefault: () => undefined });
    browserOf(id).close();
    // Asks for this id alone, because init opens the dashboard as well.
    expect(windows.query({ ids: [id] })).toEqual([]);
  });
});

describe('the critical state', () => {
  it('lasts until its last holder lets go', async () => {
    const main = await windows.openWindow(WindowType.Main);
    // A holder is a window's id or a name. They let go in another order than they came, and the
    // state stays on through both names until the main window's own hold ends.
    const steps: [Parameters<WindowService['setCriticalState']>, boolean][] = [
      [[main, true], true],
      [['updates', true], true],
      [['report', true], true],
      [['updates', false], true],
      [['report', false], true],
      [[main, false], false],
    ];
    for (const [change, isOn] of steps) {
      windows.setCriticalState(...change);
      expect(windows.isInCriticalState, JSON.stringify(change)).toBe(isOn);
    }
  });

  it('ends with the page that asked for it, and is told to the dashboard', async () => {
    const camera = await windows.openWindow(WindowType.Vidora);
    windows.setCriticalState(camera, true);
    // Opened after the state began, so it has to be told the current state at once, not just the
    // next change.
    const dashboard = await windows.openWindow(WindowType.Tray);
    browserOf(camera).destroy();
    expect(windows.isInCriticalState).toBe(false);
    expect(heardBy(dashboard, BrowserWindowEvents.SetCriticalState)).toEqual([[true], [false]]);
  });

  it('ends with the page that asked for it, not with the one that comes after', async () => {
    const id = await windows.openWindow(WindowType.Main);
    const page = browserOf(id).webContents;
    windows.setCriticalState(id, true);
    // The same address with status 200 is a reload: the page that held the state is gone, though
    // its window remains.
    page.emit('did-navigate', {}, page.getURL(), 200);
    expect(windows.isInCriticalState).toBe(false);
    windows.setCriticalState(id, true); // its scripts run before it is whole
    // The new page has claimed the state before this event, so holds must be dropped on
    // navigation; dropping them here would lose the new claim.
    page.emit('dom-ready');
    expect(windows.isInCriticalState).toBe(true);
  });
});

describe('the tray', () => {
  it('ends as the last of several quick switches says', async () => {
    // None of the calls waits for the one before it, so the switches overlap.
    await Promise.all([true, false, true].map((on) => windows.setTrayMode(on)));
    // The oldest comes first: this is the window that was told to close and still waits for its
    // page's answer. Only the one opened by the last switch may be left.
    const [old] = windows.query({ types: [WindowType.Tray] });
    answer(old, true);
    expect(types()).toEqual([WindowType.Tray]);
    expect(tray.trayInstance).toBeDefined();

    tray.trayInstance?.emit('double-click');
    // The event returns no promise to await, so the list is polled until the main window appears.
    await vi.waitFor(() => expect(types()).toEqual([WindowType.Tray, WindowType.Main]));
  });

  const chooseExit = () =>
    tray
      .getContextMenu()
      .items.find(({ label }) => label === 'Exit')!
      .click();
  const pressKeys = () =>
    browserOf(windows.query({ types: [WindowType.Main] })[0]).webContents.emit(
      'before-input-event',
      {},
      { type: 'keyDown', control: true, key: 'q' },
    );
  // The key is handled only on Linux, so the case is added only there; spreading false adds
  // nothing.
  const exits: Record<string, () => void> = {
    Exit: chooseExit,
    ...(process.platform === 'linux' && { 'Ctrl+Q': pressKeys }),
  };
  it.each(Object.entries(exits))(
    'asks at %s before it ends the program during an update',
    async (_what, exit) => {
      // Replaced because a real quit would end the test run.
      const quit = vi.spyOn(app, 'quit').mockImplementation(() => undefined);
      await windows.init();
      updating.next(true);
      exit();
      // Chosen twice on purpose: with the main window and the dashboard, a length of 3 leaves room
      // for one question only.
      exit();
      await vi.waitFor(() => expect(types()).toContain(WindowType.ExitConfirmation));
      expect(types()).toHaveLength(3);
      expect(quit).not.toHaveBeenCalled();

      updating.next(false);
      const [question] = windows.query({ types: [WindowType.ExitConfirmation] });
      // Once the update is over, the question is asked to close. answer throws until that request
      // has arrived, and waitFor tries again.
      await vi.waitFor(() => answer(question, true));
      expect(types()).not.toContain(WindowType.ExitConfirmation);
      // With no update running, the program ends at once: the windows go without being asked, and
      // quit is called a single time.
      exit();
      expect(types()).toEqual([]);
      expect(quit).toHaveBeenCalledOnce();
    },
  );
});

describe('while firmware is written', () => {
  // Looked up anew at each use, since this window comes and goes with the update.
  const main = () => windows.queryWindowsOfType(WindowType.Main).first?.browser;

  beforeEach(async () => {
    // Starts with the dashboard alone, so a main window seen later comes from the update.
    vi.spyOn(process, 'argv', 'get').mockReturnValue(['node', '/minimized']);
    await windows.init();
    updating.next(true);
  });

  it('there is a window, without which Windows would shut down', () => {
    expect(main()?.isMinimized()).toBe(true);
    updating.next(false);
    expect(types()).toEqual([WindowType.Tray]);
  });

  it('the user may open that window, and keeps it', async () => {
    await windows.openWindow(WindowType.Main);
    // Opening it has made the window the user's own, so the end of the update no longer closes it.
    updating.next(false);
    expect(main()?.isVisible()).toBe(true);
    expect(types()).toEqual([WindowType.Tray, WindowType.Main]);
  });
});

it('places a window at the bottom right', async () => {
  const id = await windows.openWindow(WindowType.Vidora);
  const { width, height } = screen.getPrimaryDisplay().workAreaSize;
  // The sums hold for a work area that starts at 0, 0; 440 by 552 is the configured size of this
  // type.
  expect(browserOf(id).getBounds()).toMatchObject({ x: width - 440, y: height - 552 });
});

describe('on a small screen', () => {
  const shrink = () => {
    // Smaller than the main window's least size of 1024 by 620, so that limit has to give way,
    // too.
    const workArea = { x: 0, y: 0, width: 960, height: 500 };
    const display = { ...screen.getPrimaryDisplay(), workArea, workAreaSize: workArea };
    vi.spyOn(screen, 'getPrimaryDisplay').mockReturnValue(display);
  };

  it('a window is no larger than the screen', async () => {
    shrink();
    const [main, camera] = [
      await windows.openWindow(WindowType.Main),
      await windows.openWindow(WindowType.CameraController),
    ];
    expect(browserOf(main).getBounds()).toEqual({ x: 0, y: 0, width: 960, height: 500 });
    // The width fits, so x is 960 - 440 = 520; the height is cut from 712 to 500. The main window
    // fills the screen, so covering it can't be avoided.
    expect(browserOf(camera).getBounds()).toEqual({ x: 520, y: 0, width: 440, height: 500 });
  });

  it('a window that was opened on a larger one fits, too', async () => {
    await windows.init();
    const [main] = windows.query({ types: [WindowType.Main] });
    shrink();
    const display = screen.getPrimaryDisplay();
    // Replacing the display sends no event, so the change is announced by hand.
    screen.emit('display-metrics-changed', {}, display, ['workArea'], display);
    const whole = { x: 0, y: 0, width: 960, height: 500 };
    expect(browserOf(main).getBounds()).toEqual(whole);
    browserOf(main).setBounds({ ...whole, width: 950 });
    // The least width was lowered from 1024 to the screen's 960, not removed, so 950 is still too
    // narrow.
    expect(browserOf(main).getBounds().width).toBe(960);
  });
});
