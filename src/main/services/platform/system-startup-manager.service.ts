import { appSettingKeys, type MorvaAppSetting, storageKeys } from '@shared/models';
import {
  app,
  dialog,
  type LoginItemSettings,
  type LoginItemSettingsOptions,
  type MessageBoxOptions,
} from 'electron';
import { type AppConfigurationService } from '../settings/app-configuration.service';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type LoggingService } from '../logging/logging.service';
import { type StorageService } from '../settings/storage.service';
import { type UtilityService } from './utility.service';

type Scope = 'machine' | 'user';
type LaunchItems = readonly { readonly scope: string }[];

/** Kept on Windows: whose login item it was at the first run, and the version that ran last. */
type StartupData = [scope: Scope, version: string];

const source = 'SystemStartupManagerService';
const settingKey = appSettingKeys.KEY_START_MORVA_PALLEX_AT_STARTUP;

const approval: MessageBoxOptions = {
  type: 'info',
  message: 'Your Mac asks for your approval',
  detail:
    'To let Morva Pallex start when you log in, open System Settings > General > Login Items and switch on Morva Pallex.',
};

/**
 * Keeps the system's login item and the setting "start at login" in step. A login item for all users of a computer
 * belongs to its installer: it is only mirrored in the setting.
 */
export class SystemStartupManagerService {
  constructor(
    private readonly appConfiguration: Pick<AppConfigurationService, 'managedByOndrix'>,
    private readonly storage: Pick<StorageService, 'getItem' | 'setItem'>,
    private readonly utility: Pick<UtilityService, 'isMacOS' | 'isWindowsOS'>,
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    appSettings: Pick<AppSettingsService, 'onApplicationSettingsUpdated'>,
  ) {
    if (!this.hasLoginItems) return;
    appSettings.onApplicationSettingsUpdated.subscribe(() => this.followPrescription());
    const loginItem = this.getLoginItemSettings();
    const setting = this.getStorageAutolaunchSetting();
    this.logging.info(source, 'constructor', 'login item', loginItem);
    this.logging.info(source, 'constructor', 'storageAutolaunchSetting', setting);
    try {
      if (this.utility.isWindowsOS()) this.followLoginItem(loginItem, setting);
    } catch (error) {
      this.logging.error(
        source,
        'constructor',
        'login item and setting may differ until the next start',
        error,
      );
    }
  }

  isAutoStartEnabled(): boolean {
    if (!this.hasLoginItems) return false;
    const { openAtLogin, executableWillLaunchAtLogin } = this.getLoginItemSettings();
    return this.utility.isMacOS() ? openAtLogin : executableWillLaunchAtLogin;
  }

  setAutoStart(enabled: boolean): void {
    if (this.utility.isMacOS()) this.setAutoStartMac(enabled);
    else if (this.hasLoginItems) this.setAutoStartWindows(enabled);
  }

  setAutoStartMac(enabled: boolean): void {
    app.setLoginItemSettings({ openAtLogin: enabled });
  }

  setAutoStartWindows(enabled: boolean): void {
    app.setLoginItemSettings({
      ...this.windowsItem(),
      name: 'Morva Pallex',
      openAtLogin: enabled,
      enabled: true,
    });
  }

  getLoginItemSettings(): LoginItemSettings {
    return this.utility.isMacOS() ? this.getLoginItemSettingsMac() : this.getLoginItemSettingsWindows();
  }

  getLoginItemSettingsMac(): LoginItemSettings {
    return app.getLoginItemSettings();
  }

  getLoginItemSettingsWindows(): LoginItemSettings {
    return app.getLoginItemSettings(this.windowsItem());
  }

  /** The user's own choice. macOS may want it confirmed, where few would look for it. */
  chooseAutoStart(enabled: boolean): void {
    this.setAutoStart(enabled);
    if (!enabled || !this.utility.isMacOS()) return;
    if (this.getLoginItemSettingsMac().status === 'requires-approval') void dialog.showMessageBox(approval);
  }

  /**
   * On macOS a managed installation starts at login, whatever the user chose. A new installation has lost the login
   * item and goes by the setting, which is on at first.
   */
  setAutoStartDependentOnManaged(isNewInstallation = false): void {
    if (!this.utility.isMacOS()) return;
    const { openAtLogin } = this.getLoginItemSettingsMac();
    const setting = this.getStorageAutolaunchSetting();
    if (setting?.locked) return this.followPrescription();
    const isChosen = isNewInstallation && setting?.value === true;
    const wanted = openAtLogin || this.appConfiguration.managedByOndrix || isChosen;
    if (wanted !== openAtLogin) this.setAutoStart(wanted);
    this.setStorageAutolaunchSetting(wanted);
  }

  getSystemStartupScopeFromStorage(): Scope | undefined {
    return this.startupData?.[0];
  }

  getSystemStartupScopeFromLaunchItem(items: LaunchItems = []): Scope {
    return items.some(({ scope }) => scope === 'machine') ? 'machine' : 'user';
  }

  getStorageAutolaunchSetting(): MorvaAppSetting | undefined {
    return this.storage.getItem<MorvaAppSetting>(settingKey);
  }

  setStorageAutolaunchSetting(value: boolean): void {
    const setting = this.getStorageAutolaunchSetting() ?? { key: settingKey, locked: false };
    this.storage.setItem(settingKey, { ...setting, value });
  }

  /** Without launch items the scope stays, and only the version is renewed. */
  setWindowsStartupData(items?: LaunchItems): void {
    const scope = items
      ? this.getSystemStartupScopeFromLaunchItem(items)
      : this.getSystemStartupScopeFromStorage();
    this.storage.setItem(storageKeys.KEY_SYSTEM_STARTUP_DATA, [scope, app.getVersion()]);
  }

  /** On other systems the setting is kept and has no effect. */
  private get hasLoginItems(): boolean {
    return this.utility.isMacOS() || this.utility.isWindowsOS();
  }

  private get startupData(): StartupData | undefined {
    return this.storage.getItem<StartupData>(storageKeys.KEY_SYSTEM_STARTUP_DATA);
  }

  private windowsItem(): LoginItemSettingsOptions {
    return { path: `"${process.execPath}"`, args: ['/minimized'] };
  }

  /** What is prescribed holds also where the user has changed it in the system. */
  private followPrescription(): void {
    const setting = this.getStorageAutolaunchSetting();
    if (!setting?.locked || setting.value === this.isAutoStartEnabled()) return;
    const { launchItems } = this.getLoginItemSettings();
    if (this.getSystemStartupScopeFromLaunchItem(launchItems) === 'user')
      this.setAutoStart(Boolean(setting.value));
  }

  /**
   * The system's state counts, as the user can change it there. Only an upgrade brings back the stored choice, and what
   * is prescribed stays.
   */
  private followLoginItem(loginItem: LoginItemSettings, setting: MorvaAppSetting | undefined): void {
    const data = this.startupData;
    const upgraded = data !== undefined && data[1] !== app.getVersion();
    const run = !data ? 'First run' : upgraded ? 'Upgrade' : 'Normal run';
    this.logging.info(source, 'constructor', 'storedAutolaunchData', data);
    this.logging.info(source, 'constructor', `${run} of the application`);

    if (!data) this.setWindowsStartupData(loginItem.launchItems);
    else if (upgraded) this.setWindowsStartupData();
    const isStoredValid = setting && (upgraded || setting.locked);
    const enabled = isStoredValid ? Boolean(setting.value) : loginItem.executableWillLaunchAtLogin;
    this.setStorageAutolaunchSetting(enabled);
    if (this.getSystemStartupScopeFromLaunchItem(loginItem.launchItems) === 'user')
      this.setAutoStart(enabled);
  }
}
