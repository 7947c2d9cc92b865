/*
 * Keeps device clocks in step with the computer and remembers for each model whether they are to
 * follow it. On attach, a device that keeps universal time is first corrected if it is off and not
 * remotely managed; then any device whose clock can be set follows the prescription or the stored
 * choice. Work started by an attach waits until the device is free, while a direct call of
 * setHybridDeviceTime writes at once. Besides the clock, it passes on the progress of ringtone
 * uploads and the firmware lock, and on a Mac it turns off a camera's whiteboard sharing mode.
 */
import {
  deviceSettingGuids,
  enumDeviceFeature,
  enumWizardMode,
  hybridSettingKeys,
  type ManagedDevice,
  ondrixToggleValues,
} from '@shared/models';

import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type DeviceAdapter } from '../devices/device-adapter';
import {
  describeDateTime,
  type DeviceDateTime,
  differs,
  toLocalDateTime,
  toUtcDateTime,
} from './device-date-time';
import {
  changeDeviceValue,
  type DeviceTimeSyncSetting,
  findModel,
  type MorvaTimeSetting,
  storedChoice,
} from './time-setting';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { type UtilityService } from '../platform/utility.service';
import { findPrescriptionInForce } from '../managed-devices/prescription';
import { type StorageService } from '../settings/storage.service';
import { storedList } from '../settings/stored-list';

const SOURCE = 'hybrid-settings.service';
const TOLERATED_SECONDS = 30;

type Registry = Pick<
  DevicesService,
  | 'deviceAttachEvent'
  | 'isSetDateTimeSupported'
  | 'isFeatureSupported'
  | 'getDeviceSettings'
  | 'getDeviceSettingDetails'
  | 'setDeviceSettings'
  | 'getWizardMode'
  | 'isRemoteManagementEnabledAsync'
  | 'getDeviceOndrixUrl'
  | 'getDateTimeAsync'
  | 'setDateTime'
  | 'enableFirmwareLock'
>;

/** Settings that the program carries out for a device, above all its clock. */
export class HybridSettingsService {
  constructor(
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    private readonly windowEventsSender: Pick<WindowEventsSenderService, 'UpdateStatusDeviceRingtoneUpload'>,
    private readonly storage: Pick<StorageService, 'getItem' | 'setItem'>,
    private readonly devices: Registry,
    private readonly packageConfiguration: {
      /**
       * Looked up at each use and not copied, so a list that is exchanged later counts from the
       * next check on.
       */
      readonly morvaConfiguration: { readonly managedDevices: ManagedDevice[] };
    },
    private readonly deviceActivity: Pick<DeviceActivityService, 'whenFree'>,
    platform: Pick<UtilityService, 'isMacOS'>,
  ) {
    devices.deviceAttachEvent.subscribe((device) => {
      if (device.isInFirmwareUpdateMode) return; // it attaches again afterwards
      // Nobody awaits the work of an event handler, so a failure has to end here in the log;
      // otherwise it would be an unhandled rejection. Each job is caught by itself, so one can
      // fail without stopping the other.
      const attempt = (operation: string, work: Promise<void>) =>
        work.catch((error) => logging.error(SOURCE, operation, device.deviceName, error));
      void attempt('setDeviceTimeOnAttach', this.setDeviceTimeOnAttach(device));
      if (platform.isMacOS() && device.isVidora50Device())
        void attempt('showWhiteboardInMainView', this.showWhiteboardInMainView(device));
    });
  }

  /**
   * The correction of a universal clock does not look at the stored choice; only followComputer
   * does. A universal clock that is 95 seconds ahead can thus be written twice, first because it
   * is off and then because its model follows the computer.
   */
  async setDeviceTimeOnAttach(device: DeviceAdapter): Promise<void> {
    const canBeSet = await this.devices.isSetDateTimeSupported(device.deviceId);
    const keepsUtc = await this.keepsUtc(device);
    if (keepsUtc) {
      this.logging.info(SOURCE, 'Device supports UTC time to be set');
      if (await this.isRemotelyManaged(device)) {
        this.logging.info(SOURCE, 'Device is remotely managed - So UTC time will not be set');
      } else {
        await this.updateDateTime(device);
      }
    }
    // The choice is looked up inside the callback, so one that the user makes while the device is
    // busy still counts.
    if (canBeSet) await this.deviceActivity.whenFree(device.deviceId, () => this.followComputer(device));
  }

  /** Corrects a clock that is off. */
  async updateDateTime({ deviceId }: DeviceAdapter): Promise<void> {
    this.logging.info(SOURCE, 'Device is not remotely managed - So UTC time will be set');
    const clock = await this.devices.getDateTimeAsync(deviceId);
    if (clock) {
      const { time, date } = describeDateTime(clock);
      this.logging.info(SOURCE, `Current time is: ${time} current date is: ${date}`);
    }
    // A clock that cannot be read counts as off. Within the same minute, second 5 against second
    // 34 is 29 apart and stays, while 5 against 35 reaches the 30 and is corrected.
    const isOff = !clock || this.compareDeviceAndUtcTime(clock, TOLERATED_SECONDS);
    this.logging.info(
      SOURCE,
      isOff
        ? 'The difference between current dateTime and UTC dateTime is more than 30 seconds so we update the time on the device'
        : 'The difference between current dateTime and UTC dateTime is less than 30 seconds so we do not update the time on the device',
    );
    if (!isOff) return;
    // The time is taken only when the device is free. Taken earlier, it would be late by as long
    // as the device was busy.
    await this.deviceActivity.whenFree(deviceId, () =>
      this.devices.setDateTime(deviceId, this.getDateTimeFromUtc()),
    );
  }

  /**
   * True means that the clock is off, not that the two agree.
   */
  compareDeviceAndUtcTime(clock: DeviceDateTime, thresholdSeconds: number): boolean {
    const utc = this.getDateTimeFromUtc();
    const { time, date } = describeDateTime(utc);
    this.logging.info(SOURCE, `Current UTC time is: ${time} current UTC date is: ${date}`);
    return differs(clock, utc, thresholdSeconds);
  }

  getDateTimeFromUtc(): DeviceDateTime {
    return toUtcDateTime(new Date());
  }

  /** Sets the clock to the computer's time: local time, unless the device keeps universal time. */
  async setDeviceTime(device: DeviceAdapter): Promise<unknown> {
    const keepsUtc = await this.keepsUtc(device);
    // Taken after the question to the device, so that the wait for its answer does not end up in
    // the clock.
    const now = new Date();
    return this.devices.setDateTime(device.deviceId, keepsUtc ? toUtcDateTime(now) : toLocalDateTime(now));
  }

  /** Whether the clocks of this model follow the computer's from now on. */
  async setHybridDeviceTime(device: DeviceAdapter | undefined, value: boolean): Promise<void> {
    if (!device) throw new Error('The device is not attached');
    // The clock comes before the store: if it cannot be set, the error goes to the caller and no
    // choice is remembered. With false the clock keeps its time and only the choice changes.
    if (value) await this.setDeviceTime(device);
    this.setDeviceTimeSyncValue(device.productId, device.variant, value);
  }

  getStoredTimeSyncList(): MorvaTimeSetting {
    const stored = this.storage.getItem<Partial<MorvaTimeSetting>>(
      hybridSettingKeys.KEY_DEVICE_LIST_SYNC_TIME,
    );
    return { timeSynchedDevices: storedList(stored?.timeSynchedDevices, storedChoice) };
  }

  /**
   * Undefined means that nothing was ever chosen for the model, which followComputer treats
   * differently from a stored false.
   */
  getIsDeviceTimeSynched(pid: number, variant: string): DeviceTimeSyncSetting | undefined {
    return findModel(this.getStoredTimeSyncList(), pid, variant);
  }

  /**
   * Here a model without a choice and one that is switched off look the same.
   */
  getIsDeviceTimeSyncValue(pid: number, variant: string): boolean {
    return this.getIsDeviceTimeSynched(pid, variant)?.isComputerTimeSync ?? false;
  }

  setDeviceTimeSyncValue(pid: number, variant: string, value: boolean): void {
    const changed = { isComputerTimeSync: Boolean(value), pid, variant };
    this.storage.setItem(
      hybridSettingKeys.KEY_DEVICE_LIST_SYNC_TIME,
      changeDeviceValue(this.getStoredTimeSyncList(), changed),
    );
  }

  /** Devices and windows number the states of an upload alike. */
  onRingtoneUploadProgress(deviceId: string, status: number, percentage: number): void {
    this.windowEventsSender.UpdateStatusDeviceRingtoneUpload(deviceId, status, percentage);
    this.logging.info(
      `Callback Ringtone Upload Status: Device: ${deviceId}, Status: ${status}, Percentage: ${percentage}`,
    );
  }

  enableFirmwareLock({ deviceId }: DeviceAdapter, enable: boolean): Promise<unknown> {
    return this.devices.enableFirmwareLock(deviceId, enable);
  }

  /** A Mac has no second camera for it, and no page offers the choice there. */
  private async showWhiteboardInMainView({ deviceId }: DeviceAdapter): Promise<void> {
    await this.deviceActivity.whenFree(deviceId, async () => {
      // Read only once the device is free, because the details found here are written back below.
      const found = await this.devices.getDeviceSettingDetails(
        deviceId,
        deviceSettingGuids.WHITEBOARD_SHARING_MODE,
      );
      // A missing setting and a current value of 0 both end the work: the first cannot be written
      // and the second is already what is wanted. A value of 1 goes on to the wizard check and is
      // then set to 0.
      const [sharing] = found ?? [];
      // A write would end the first-use wizard before anybody has seen it.
      if (!sharing?.currValue || (await this.devices.getWizardMode(deviceId)) !== enumWizardMode.NO_WIZARD)
        return;
      await this.devices.setDeviceSettings(deviceId, [{ ...sharing, currValue: 0 }]);
    });
  }

  private keepsUtc({ deviceId }: DeviceAdapter): Promise<boolean> {
    return this.devices.isFeatureSupported(deviceId, enumDeviceFeature.DateTimeIsUTC);
  }

  /** The clock follows the computer unless the user or the organisation has switched that off for the model. */
  private async followComputer(device: DeviceAdapter): Promise<void> {
    // The prescription comes first, so it outranks a stored choice to follow the computer.
    if (this.isPrescribedOff(device)) return;
    const choice = this.getIsDeviceTimeSynched(device.productId, device.variant);
    // A new model gets its clock set and the choice stored as true, so the next device with the
    // same pid and variant takes the other branch. If setting fails, nothing is stored and the
    // next attach treats the model as new again.
    if (!choice) await this.setHybridDeviceTime(device, true);
    else if (choice.isComputerTimeSync) await this.setDeviceTime(device);
  }

  private isPrescribedOff(device: DeviceAdapter): boolean {
    const { managedDevices } = this.packageConfiguration.morvaConfiguration;
    const prescription = findPrescriptionInForce(managedDevices, device);
    // Only the value OFF has an effect. With any other value, or no prescription, the stored
    // choice decides.
    return Boolean(
      prescription?.managedHybridSettings.some(
        ({ id, value }) => id === hybridSettingKeys.KEY_ONDRIX_SYNC_TIME && value === ondrixToggleValues.OFF,
      ),
    );
  }

  /** The management service sets the clocks of the devices that it reaches. */
  private async isRemotelyManaged({ deviceId }: DeviceAdapter): Promise<boolean> {
    // Settings that cannot be read count as no ethernet connection, so the device is taken as not
    // managed and its clock may be corrected. Being managed takes all three: an ethernet value of
    // 1, remote management switched on and a URL.
    const settings = await this.devices.getDeviceSettings(deviceId).catch(() => []);
    const ethernet = settings.find(({ guid }) => guid === deviceSettingGuids.ETHERNET_CONNECTION);
    const isManagementOn = await this.devices.isRemoteManagementEnabledAsync(deviceId);
    if (ethernet?.currValue !== 1 || !isManagementOn) {
      this.logging.info(SOURCE, 'Either ethernet connection or ondrix connection are disabled');
      return false;
    }
    this.logging.info(SOURCE, 'Both ethernet connection and ondrix connection are enabled');
    // A URL that cannot be read counts as none.
    const url = await this.devices.getDeviceOndrixUrl(deviceId).catch(() => '');
    if (!url) this.logging.info(SOURCE, 'No ondrix URL was provided');
    return Boolean(url);
  }
}
