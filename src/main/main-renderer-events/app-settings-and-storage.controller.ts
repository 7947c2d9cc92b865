/*
 * Answers what pages ask about stored settings and carries accepted changes to the parts of the
 * program they concern. Reading and saving go to the settings service, and what it returns from a
 * save decides whether the tray mode or the firmware scheduler hears of the change. The feedback
 * setting takes another path: it is read back after the save and copied to the tray. Notices that
 * a setting could not be stored travel the other way, from the service to the main windows.
 */
import { MainEvents, RendererEvents, UpdatesEvents } from '@shared/events';
import { appSettingKeys } from '@shared/models';
import { type AppSettingsService } from '../services/settings/app-settings.service';
import { type FirmwareSchedulerService } from '../services/updates/firmware-scheduler.service';
import { type TrayService } from '../services/windows/tray.service';
import { type WindowService } from '../services/windows/window.service';
import { everyWindow, mainWindows } from '../services/windows/audience';
import { type Handlers, reply } from './handlers';
import { type RendererSubscriptionManager } from './renderer-subscription-manager';

/** What pages ask about the application settings. `AppSettingsService` decides what they may read and change. */
export class AppSettingsAndStorageController {
  constructor(
    private readonly subscriptions: Pick<RendererSubscriptionManager, 'register'>,
    private readonly windows: Pick<WindowService, 'setTrayMode' | 'messageWindows'>,
    private readonly settings: AppSettingsService,
    private readonly tray: Pick<TrayService, 'allowFeedback'>,
    private readonly scheduler: Pick<FirmwareSchedulerService, 'handleAutoUpdateSettingChange'>,
  ) {}

  subscribe(): void {
    this.subscriptions.register(this.handlers);
    this.settings.notStored$.subscribe((how) =>
      this.windows.messageWindows(mainWindows, MainEvents.SettingNotStored, how),
    );
    this.showFeedback(); // the tray's menu may open before any page has asked
  }

  private readonly handlers: Handlers = {
    [RendererEvents.GetAppSettingsFromStore]: {
      ...reply([], () => this.settings.getAllAppSettings()),
      audience: mainWindows,
    },
    [RendererEvents.GetDefaultAppSettings]: {
      ...reply([], () => this.settings.getDefaultSettings()),
      audience: mainWindows,
    },
    [UpdatesEvents.IsUpdateFromFileAllowed]: () =>
      this.settings.getSetting(appSettingKeys.KEY_FIRMWARE_FROM_FILE).value as boolean,
    [RendererEvents.GetItemStoreData]: {
      // The key goes back along with the value, so a page that asked for several can tell the
      // answers apart.
      work: (key) => [key, this.settings.getPageSetting(key)],
      otherwise: () => [''],
      audience: mainWindows,
    },
    // Nothing is answered here, not even when the service turns the setting down.
    [RendererEvents.SetItemStoreData]: (sent) => {
      this.settings.savePageSetting(sent);
    },
    [RendererEvents.SetAppSettingShowTray]: async (sent) => {
      const setting = this.settings.savePageSetting(sent);
      // The tray follows the value that the service returned, not the one sent; after a refusal it
      // stays as it was.
      if (setting) await this.windows.setTrayMode(Boolean(setting.value));
    },
    [RendererEvents.SetAppSettingAutomaticDeviceUpdate]: (sent) => {
      // The scheduler is told after the save, so it can read the new setting.
      if (this.settings.savePageSetting(sent)) this.scheduler.handleAutoUpdateSettingChange();
    },
    [RendererEvents.SetAppSettingShowFeedback]: {
      ...reply(false, (sent) => {
        // The result may be ignored: showFeedback reads the setting again, so after a refused
        // change the page gets the value still in force.
        this.settings.savePageSetting(sent);
        return this.showFeedback();
      }),
      audience: everyWindow,
    },
    [RendererEvents.GetAppSettingShowFeedback]: {
      ...reply(false, () => this.showFeedback()),
      audience: everyWindow,
    },
  };

  /**
   * Brings the tray in line with the stored setting and returns it. Even a mere question from a
   * page therefore refreshes the tray.
   */
  private showFeedback(): boolean {
    const show = Boolean(this.settings.getSetting(appSettingKeys.KEY_ENABLE_FEEDBACK).value);
    this.tray.allowFeedback = show;
    return show;
  }
}
