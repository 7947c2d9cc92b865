/*
 * Tests the settings page against a fake bridge, and the wording of the update description by
 * itself. `open` renders the page and pushes the first settings; a test then clicks a switch and
 * looks at what was sent, or pushes a reply with `tell` and looks at the page. The bridge has to
 * be installed and its platform altered before the component is created.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { EventsDescriptor, MainEvents, RendererEvents, SoftphoneEvents } from '@shared/events';
import { type MorvaAppSetting, appSettingKeys } from '@shared/models';
import { type FakeBridge, installBridge } from '../../testing/fake-bridge';
import { QuestionsService } from '../controls/dialogs/questions.service';
import { SettingsComponent } from './settings.component';
import { getAutomaticUpdateDescription } from './settings-sections';

const {
  KEY_PALLEX_TRAY: tray,
  KEY_PALLEX_NOTIFICATIONS: notifications,
  KEY_MICROPHONE_POSITIONING_ALERTS: boomArm,
  KEY_START_MORVA_PALLEX_AT_STARTUP: startAtLogin,
  KEY_FIRMWARE_AUTOUPDATE_POSTPONE: postpone,
} = appSettingKeys;

/**
 * Serves both as a setting pushed to the page and as the message expected from it, so `locked` is
 * compared too.
 */
const setting = (key: string, value: MorvaAppSetting['value'], locked = false) => ({ key, value, locked });

describe('SettingsComponent', () => {
  async function open(settings: MorvaAppSetting[], { isForWholeMachine = false, isLinux = false } = {}) {
    const bridge = installBridge({
      [EventsDescriptor.IsKvuAutoStartupEnabledLocalMachine]: () => isForWholeMachine,
      [SoftphoneEvents.GetData]: () => ({ softphoneList: [], softphoneActiveList: [] }),
    });
    // Overlays `isLinux` alone on the fake's own answer, and early enough for the component to see
    // it from its first query.
    const system = await bridge.platform.getInfo();
    bridge.platform.getInfo = async () => ({ ...system, isLinux });
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    const page = TestBed.createComponent(SettingsComponent);
    await page.whenStable();
    const root: HTMLElement = page.nativeElement;
    // Plays the reply with the stored settings. Without the wait, an assertion could read the page
    // before it has rendered them.
    const tell = async (list: MorvaAppSetting[]) => {
      bridge.push(MainEvents.GetAppSettingsFromStoreComplete, list);
      await page.whenStable();
    };
    await tell(settings);
    // `toggle` queries the page anew at each call and gives `null` for a row that isn't there.
    return { bridge, tell, toggle: (key: string) => root.querySelector<HTMLInputElement>(`#${key}`), root };
  }

  // The managed query is left out, so that it can't push one of the two messages looked for out of
  // the last two places.
  const lastTwo = (bridge: FakeBridge) =>
    bridge.sent.filter(([channel]) => channel !== EventsDescriptor.GetIsOndrixManaged).slice(-2);

  it.each([
    [tray, RendererEvents.SetAppSettingShowTray],
    [startAtLogin, EventsDescriptor.SetKvuAutoStartup],
    [notifications, RendererEvents.SetItemStoreData],
  ])('sends a change of %s on its channel, and shows what came of it', async (key, channel) => {
    const { bridge, tell, toggle } = await open([setting(key, true)]);

    toggle(key)!.click();

    // First the change, flipped from true to false with the other fields kept, then the request to
    // read the settings again.
    expect(lastTwo(bridge)).toEqual([
      [channel, setting(key, false)],
      [RendererEvents.GetAppSettingsFromStore],
    ]);
    await tell([setting(key, true)]); // the service process has refused
    expect(toggle(key)!.checked).toBe(true);
    await tell([setting(key, false)]);
    expect(toggle(key)!.checked).toBe(false);
  });

  it('counts each click, however fast they come', async () => {
    const { bridge, toggle } = await open([setting(tray, true)]);
    // No wait between the clicks and no reply from the store: the second click has to build on the
    // first, from true to false and back to true.
    toggle(tray)!.click();
    toggle(tray)!.click();
    expect(bridge.sentOn(RendererEvents.SetAppSettingShowTray)).toEqual([
      [setting(tray, false)],
      [setting(tray, true)],
    ]);
  });

  it('says that a change could not be saved, where the switch alone would jump back', async () => {
    const { bridge } = await open([setting(tray, true)]);
    bridge.push(MainEvents.SettingNotStored, 'lost');
    // `toMatchObject` ignores further fields of the question but not the length of the list, so
    // exactly one question must have been asked.
    expect(TestBed.inject(QuestionsService).asked()).toMatchObject([
      { question: { title: 'The change could not be saved' } },
    ]);
  });

  it('says who has locked a setting, and why one has nothing to do', async () => {
    const { toggle, root } = await open([
      setting(tray, true, true),
      setting(notifications, false),
      setting(boomArm, false, true),
    ]);

    // The tray is locked, the microphone alert is off limits because notifications are off, and
    // notifications itself stays free.
    expect([toggle(tray), toggle(notifications), toggle(boomArm)].map((one) => one?.disabled)).toEqual([
      true,
      false,
      true,
    ]);
    // Two settings arrive locked, but only the tray row says so: the microphone row has an empty
    // `locked` text.
    expect(root.querySelectorAll('.locked')).toHaveLength(1);
  });

  it.each([{ isForWholeMachine: true }, { isLinux: true }])(
    'offers no start at login that is no choice of this user: %o',
    async (circumstances) => {
      const { toggle } = await open([setting(tray, true), setting(startAtLogin, true)], circumstances);
      // The tray switch is the control: it shows that the rows have rendered, so `null` for the
      // other means that it was left out, not that it is late.
      expect([toggle(tray), toggle(startAtLogin)]).toEqual([expect.anything(), null]);
    },
  );
});

it.each([
  [false, true, 'are available.'],
  [true, true, 'You can choose to reschedule the update.'],
  [true, false, 'You can choose to reschedule or cancel the update.'],
])('describes automatic updates: postponing %s, managed %s: "…%s"', (canPostpone, isManagedByOndrix, end) => {
  // The postponing setting is enough, as the description reads no other from the map.
  const settings = new Map([[postpone, setting(postpone, canPostpone)]]);
  const now = { settings, isManagedByOndrix, canChooseStartAtLogin: true, isSoftphoneServicePending: false };
  // Only the end is compared, because all three texts begin with the same sentence up to "are
  // available."
  expect(getAutomaticUpdateDescription(now).endsWith(end)).toBe(true);
});
