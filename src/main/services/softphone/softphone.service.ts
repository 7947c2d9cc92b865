import {
  appSettingKeys,
  enumHidState,
  type MorvaAppSetting,
  type SoftphoneIntegration,
  type SoftphoneStatus,
  storageKeys,
} from '@shared/models';
import * as v from 'valibot';
import { type Clock, systemClock } from '../../helpers/time';
import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { createSoftphoneEvent } from '../analytics/analytics-events';
import { type AnalyticsService } from '../analytics/analytics.service';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { type StorageService } from '../settings/storage.service';
import { type UtilityService } from '../platform/utility.service';
import { locateSoftphoneHelper } from './helper-location';
import { type HelperMessage, SoftphoneHelper } from './softphone-helper';

const callPrograms = v.array(v.looseObject({ id: v.string(), name: v.string() }));

/** Brings together the call programs of this computer and its devices, by way of the helper program. */
export class SoftphoneService {
  private readonly helper?: SoftphoneHelper;
  private isReady = false;
  private activeList: SoftphoneIntegration[] = [];
  private statuses: SoftphoneStatus[] = [];
  private preferredId = '';
  /** Devices in use, which get their buttons afterwards: once, however often something has changed by then. */
  private readonly waiting = new Set<string>();

  constructor(
    private readonly windows: Pick<
      WindowEventsSenderService,
      'SendSoftphoneServiceReady' | 'sendSoftphoneData' | 'SendUpdateManagedAppSettings'
    >,
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly settings: Pick<
      AppSettingsService,
      'getSetting' | 'getRestoreAppSetting' | 'savePageSetting'
    >,
    private readonly devices: Pick<
      DevicesService,
      'getAllDevices' | 'deviceAttachEvent' | 'setSoftphoneOnAttach'
    >,
    private readonly deviceActivity: Pick<DeviceActivityService, 'whenFree'>,
    private readonly logging: Pick<LoggingService, 'info' | 'warn' | 'error'>,
    private readonly analytics: Pick<AnalyticsService, 'postSoftphoneEventsAsync'>,
    platform: Pick<UtilityService, 'currentOS' | 'fileExists' | 'getExecDirectory'>,
    clock: Clock = systemClock,
    helperPath = locateSoftphoneHelper(platform),
  ) {
    if (helperPath)
      this.helper = new SoftphoneHelper(helperPath, (message) => this.hear(message), logging, clock);
    devices.deviceAttachEvent.subscribe(({ deviceId }) => this.attempt(this.setDeviceHid(deviceId)));
  }

  start(): void {
    this.helper?.start();
  }

  async stop(): Promise<void> {
    await this.helper?.stop();
  }

  /** True from the first list of call programs on. */
  getReadyState(): boolean {
    return this.isReady;
  }

  getSoftphoneActiveList(): SoftphoneIntegration[] {
    return this.activeList;
  }

  getSoftphoneUpdateList(): SoftphoneStatus[] {
    return this.statuses;
  }

  /** A page may change the value, and only while the setting isn't locked. */
  async choosePresence(sent: MorvaAppSetting): Promise<void> {
    if (!this.isReady) return;
    const setting = this.settings.savePageSetting({ ...sent, key: appSettingKeys.KEY_SET_PRESENCE });
    if (setting) this.setPresence(setting);
  }

  async choosePreference(sent: MorvaAppSetting): Promise<void> {
    if (!this.helper) return;
    const setting = this.settings.savePageSetting({ ...sent, key: appSettingKeys.KEY_PREFERRED_SOFTPHONE });
    if (!setting) return;
    this.storage.keepItems([[storageKeys.KEY_CHOSEN_SOFTPHONE, setting.value]]);
    await this.setSoftphonePreference(setting);
  }

  /** For settings that have been prescribed meanwhile. */
  async updateSoftphoneIntegration(): Promise<void> {
    if (!this.isReady) return;
    this.setPresence(this.settings.getSetting(appSettingKeys.KEY_SET_PRESENCE));
    await this.setSoftphonePreference(this.settings.getSetting(appSettingKeys.KEY_PREFERRED_SOFTPHONE));
  }

  /** Whether the people around see by the device's light that its user is busy. */
  setPresence(setting: MorvaAppSetting): void {
    if (!this.isReady) return;
    this.helper?.send('SetPresence', { enabled: Boolean(setting.value) });
    this.storage.keepItems([[appSettingKeys.KEY_SET_PRESENCE, setting]]);
  }

  async setSoftphonePreference(wanted: MorvaAppSetting): Promise<void> {
    const setting = this.isReady ? this.possible(wanted) : wanted;
    const id = String(setting.value);
    this.storage.keepItems([[appSettingKeys.KEY_PREFERRED_SOFTPHONE, setting]]);
    this.helper?.send('SetPreferredSoftphone', { id });
    this.windows.SendUpdateManagedAppSettings();
    if (!this.isReady || !id) return;
    this.preferredId = id;
    this.attempt(this.setHIDsDeviceList()); // whoever has chosen doesn't wait for a call to end
  }

  /**
   * Call programs of one maker find the buttons of a device only where its standard puts them. A call that is under way
   * keeps the buttons that it has.
   */
  async setDeviceHid(deviceId: string): Promise<void> {
    if (!this.isReady || this.waiting.has(deviceId)) return;
    this.waiting.add(deviceId);
    const setButtons = () => {
      this.waiting.delete(deviceId);
      const usesStandard = this.activeList.some(({ id, microsoft }) => id === this.preferredId && microsoft);
      const state = usesStandard ? enumHidState.STD_HID : enumHidState.QX_HID;
      return this.devices.setSoftphoneOnAttach(deviceId, state);
    };
    await this.deviceActivity.whenFree(deviceId, setButtons);
    this.waiting.delete(deviceId); // it may have gone
  }

  private async setHIDsDeviceList(): Promise<void> {
    await Promise.all(this.devices.getAllDevices().map(({ deviceId }) => this.setDeviceHid(deviceId)));
  }

  private isActive(wanted: unknown): boolean {
    return this.activeList.some(({ id }) => id === wanted);
  }

  /** A call program that isn't there is exchanged for one that is, best the user's own, and the user may choose again. */
  private possible(setting: MorvaAppSetting): MorvaAppSetting {
    if (this.activeList.length === 0 || this.isActive(setting.value)) return setting;
    const chosen = this.storage.getItem<string>(storageKeys.KEY_CHOSEN_SOFTPHONE);
    const value = [chosen, this.preferredId].find((id) => this.isActive(id)) ?? this.activeList[0].id;
    return { ...setting, value, locked: false };
  }

  /** The call program that is prescribed may have been installed just now. */
  private async followPrescription(): Promise<void> {
    const prescribed = this.settings.getRestoreAppSetting(appSettingKeys.KEY_PREFERRED_SOFTPHONE);
    const { locked } = this.settings.getSetting(appSettingKeys.KEY_PREFERRED_SOFTPHONE);
    if (prescribed?.locked && !locked && this.isActive(prescribed.value))
      await this.setSoftphonePreference(prescribed);
  }

  private hear(message: HelperMessage): void {
    const isStatus = message.type === 'StatusUpdateEvent';
    if (isStatus) this.keepStatus(message as unknown as SoftphoneStatus);
    if (message.type === 'ActiveSoftphoneIntegrationsResponse')
      this.hearList(message['softphoneIntegrations'] ?? []);
    this.windows.sendSoftphoneData(this.statuses, this.activeList);
    if (isStatus) this.helper?.send('RequestActiveSoftphoneIntegrations');
  }

  private keepStatus(status: SoftphoneStatus): void {
    const at = this.statuses.findIndex(
      ({ softphoneIntegrationId }) => softphoneIntegrationId === status.softphoneIntegrationId,
    );
    this.statuses = at < 0 ? [...this.statuses, status] : this.statuses.with(at, status);
  }

  private hearList(list: unknown): void {
    if (v.is(callPrograms, list)) this.takeList(list as unknown as SoftphoneIntegration[]);
    else this.logging.warn('softphone.service', "a list of call programs can't be understood", list);
  }

  private takeList(list: SoftphoneIntegration[]): void {
    this.activeList = list;
    if (!this.isReady) {
      this.isReady = true;
      this.windows.SendSoftphoneServiceReady(true);
      for (const { id, name } of list)
        this.attempt(this.analytics.postSoftphoneEventsAsync([createSoftphoneEvent(id, name)]));
    }
    if (this.helper?.isInformed === false) {
      this.helper.isInformed = list.length > 0; // what is stored concerns call programs that may come later
      this.attempt(this.inform());
    } else this.attempt(this.followPrescription());
  }

  /** Tells a new run of the helper what the user has chosen. */
  private async inform(): Promise<void> {
    const [first] = this.activeList;
    if (!first) return this.setHIDsDeviceList();
    this.setPresence(this.settings.getSetting(appSettingKeys.KEY_SET_PRESENCE));
    const preferred = this.settings.getSetting(appSettingKeys.KEY_PREFERRED_SOFTPHONE);
    await this.setSoftphonePreference({ ...preferred, value: preferred.value || first.id });
  }

  private attempt(work: Promise<void>): void {
    work.catch((error) => this.logging.error('softphone.service', error));
  }
}
