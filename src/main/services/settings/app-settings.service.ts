import { type NotStored } from '@shared/contract';
import {
  appSettingKeys as key,
  type MorvaAppSetting,
  type PageSettingKey,
  rendererAccessibleStorageKeys,
  storageKeys,
} from '@shared/models';
import { Subject } from 'rxjs';
import { type DefaultSettingKey, defaultSettings, pageSettings } from './default-settings';
import { canHold, readPrescribed } from './setting-values';
import { FLAGS, flagExists } from '../../helpers/process-helper';
import { type LoggingService } from '../logging/logging.service';
import { type StorageService } from './storage.service';

const pageKeys = Object.keys(pageSettings) as PageSettingKey[];

/** Pages read and write these and no other stored keys. */
const openToPages = [...pageKeys, ...Object.values(rendererAccessibleStorageKeys)];

type OpenKey = (typeof openToPages)[number];

const isOpenToPages = (name: unknown): name is OpenKey => openToPages.includes(name as OpenKey);

/**
 * What a setting has to be stored as before anybody reads it; nothing if it is fine. Whoever edits the file by hand may
 * leave the bare value there, and older versions left what was mistyped.
 */
function mended(standard: MorvaAppSetting, stored: unknown): MorvaAppSetting | undefined {
  const setting = stored as MorvaAppSetting | null | undefined;
  if (typeof setting?.key !== 'string') return standard;
  if (canHold(standard.key, setting.value)) return undefined;
  const value = readPrescribed(standard.key, setting.value);
  return value === undefined ? standard : { ...setting, value };
}

function asReleased(name: PageSettingKey, stored: MorvaAppSetting): MorvaAppSetting {
  const { value, released } = pageSettings[name];
  const goesBack = released === 'always goes back' || (released === 'goes back' && stored.locked);
  return { ...stored, value: goesBack ? value : stored.value, locked: false };
}

const find = (settings: readonly MorvaAppSetting[], name: string) => settings.find((one) => one.key === name);

/**
 * The choices for the application itself. A stored setting wins; a missing one comes from the managed settings, else
 * from the defaults.
 */
export class AppSettingsService {
  /** Managed settings have been stored. */
  readonly onApplicationSettingsUpdated = new Subject<void>();
  /** What a user has changed isn't in the settings file. */
  readonly notStored$ = new Subject<NotStored>();

  private managedAppSettings: readonly MorvaAppSetting[] = [];
  private hasWarned = false;

  constructor(
    private readonly storage: Pick<
      StorageService,
      'getItem' | 'contains' | 'setItem' | 'keepItems' | 'deleteIfExists' | 'isLasting'
    >,
    private readonly logging: Pick<LoggingService, 'warn' | 'clearOldLogs'>,
    private readonly windows: { setTrayMode(enabled: boolean): Promise<void> },
    private readonly windowEvents: { UpdateShowFeedback(show: boolean): void },
    private readonly tray: { allowFeedback: boolean },
  ) {
    const changed = defaultSettings.map((standard) => mended(standard, this.storage.getItem(standard.key)));
    this.storage.keepItems(changed.filter((one) => one !== undefined).map((one) => [one.key, one]));
    void this.forgetProxyLogin();
  }

  getSetting(name: DefaultSettingKey): MorvaAppSetting;
  getSetting(name: string): MorvaAppSetting | undefined;
  getSetting(name: string): MorvaAppSetting | undefined {
    const setting = this.storage.getItem<MorvaAppSetting>(name) ?? this.getRestoreAppSetting(name);
    return setting && name === key.KEY_MICROPHONE_POSITIONING_ALERTS
      ? this.underNotifications(setting)
      : setting;
  }

  getAllAppSettings(): MorvaAppSetting[] {
    return pageKeys.map((name) => this.getSetting(name));
  }

  getDefaultSettings(): MorvaAppSetting[] {
    return structuredClone([...defaultSettings]);
  }

  getRestoreAppSetting(name: string): MorvaAppSetting | undefined {
    const setting = find(this.managedAppSettings, name) ?? find(defaultSettings, name);
    return setting && { ...setting };
  }

  /** What a page may read of the store. */
  getPageSetting(name: unknown): MorvaAppSetting | undefined {
    return isOpenToPages(name) ? this.getSetting(name) : undefined;
  }

  /**
   * Stores what a page sends for a setting that is open to it. Another key, a value of another kind and a locked
   * setting change nothing, and there is no result.
   */
  savePageSetting(sent: unknown): MorvaAppSetting | undefined {
    const { key: name, value } = (sent ?? {}) as Partial<MorvaAppSetting>;
    if (!isOpenToPages(name) || this.getSetting(name).locked || !isStorable(name, value)) {
      this.logging.warn('AppSettingsService', 'savePageSetting', 'refused to change a setting', String(name));
      return undefined;
    }
    const setting: MorvaAppSetting = { key: name, value, locked: false };
    this.store(setting);
    return setting;
  }

  /** Begins a new set of managed settings; once they are stored, `cleanLocksManagedSettings` ends it. */
  setManagedAppSettings(settings: readonly MorvaAppSetting[]): void {
    this.managedAppSettings = settings;
  }

  /** Gives back to the user what is no longer managed, then announces the new settings. */
  cleanLocksManagedSettings(): void {
    const released = pageKeys.flatMap((name) => {
      const stored = this.storage.getItem<MorvaAppSetting>(name);
      return stored && !find(this.managedAppSettings, name)
        ? [[name, asReleased(name, stored)] as const]
        : [];
    });
    this.storage.keepItems(released);
    this.onApplicationSettingsUpdated.next();
  }

  async updateShowTray(): Promise<void> {
    const show = Boolean(this.getSetting(key.KEY_PALLEX_TRAY).value);
    // A start without windows stays without them until somebody asks for one.
    if (!show || !flagExists(FLAGS.NO_UI)) await this.windows.setTrayMode(show);
  }

  updateShowFeedback(): void {
    const show = Boolean(this.getSetting(key.KEY_ENABLE_FEEDBACK).value);
    this.tray.allowFeedback = show;
    this.windowEvents.UpdateShowFeedback(show);
  }

  /** Tells the user where a change doesn't get, for the switch alone would only jump back, or lie. */
  private store(setting: MorvaAppSetting): void {
    try {
      this.storage.setItem(setting.key, setting);
    } catch (error) {
      this.notStored$.next('lost');
      throw error;
    }
    if (this.storage.isLasting || this.hasWarned) return;
    this.hasWarned = true;
    this.notStored$.next('until the end');
  }

  /** Without notifications there are no alerts; the user's choice stays stored until they are back. */
  private underNotifications(alerts: MorvaAppSetting): MorvaAppSetting {
    const locked = this.getSetting(key.KEY_PALLEX_NOTIFICATIONS).value === false;
    return { ...alerts, locked, value: locked ? false : alerts.value };
  }

  /**
   * Older versions kept a proxy login, and could write its password into their logs. The emptied password stays as the
   * sign that those logs are still there.
   */
  private async forgetProxyLogin(): Promise<void> {
    try {
      this.storage.deleteIfExists(storageKeys.KEY_PROXY_USERNAME);
      if (!this.storage.contains(storageKeys.KEY_PROXY_PASSWORD)) return;
      this.storage.setItem(storageKeys.KEY_PROXY_PASSWORD, '');
      if (await this.logging.clearOldLogs()) this.storage.deleteIfExists(storageKeys.KEY_PROXY_PASSWORD);
    } catch (error) {
      this.logging.warn('AppSettingsService', 'forgetProxyLogin', 'is tried again at the next start', error);
    }
  }
}

/** The settings file keeps what a page sends for good. */
const LONGEST_TEXT = 1_000;

const isStorable = (name: string, value: unknown): value is MorvaAppSetting['value'] =>
  canHold(name, value) && !(typeof value === 'string' && value.length > LONGEST_TEXT);
