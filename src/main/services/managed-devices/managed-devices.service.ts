import {
  enumAPIReturnCode,
  enumSettingCtrlType,
  hybridSettingKeys,
  type ManagedDevice,
  type ManagedSetting,
  type MorvaDeviceSetting,
  ondrixToggleValues,
  type OS,
  type SerializedDevice,
} from '@shared/models';
import { type Observable } from 'rxjs';

import { answerOr } from '../../helpers/answer-or';
import { within } from '../../helpers/time';
import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type HybridSettingsService } from '../hybrid-settings/hybrid-settings.service';
import { type LoggingService } from '../logging/logging.service';
import { type MediaConverterService } from '../device-resources/media-converter.service';
import { judge } from './prescribed-value';
import { findPrescription, isOfModel } from './prescription';

const SOURCE = 'managed-devices.service';

/** A device that takes longer goes on by itself; the others get their turn. */
const DEVICE_MS = 30_000;

const written: number[] = [
  enumAPIReturnCode.Return_Ok,
  enumAPIReturnCode.Device_Rebooted,
  enumAPIReturnCode.Device_Rebooted_May_Need_Reconnect,
];

type ManagementWindows = Pick<
  WindowEventsSenderService,
  | 'SendUpdateManagedDeviceSettingsUpdating'
  | 'SendUpdateManagedDeviceSettingsUpdatingComplete'
  | 'SendUpdateManagedDeviceSettingsComplete'
>;

interface PackageConfiguration {
  readonly morvaConfiguration: { readonly managedDevices: ManagedDevice[] };
  readonly configurationApplied$: Observable<void>;
}

type Registry = Pick<
  DevicesService,
  | 'deviceAttachEvent'
  | 'getAllDevices'
  | 'fw_getFirmwareVersion'
  | 'getDeviceSettingDetails'
  | 'setDeviceSettings'
  | 'uploadToDeviceImage'
>;

/** What a window knows of a device is enough to find its prescription. */
type Identified = Pick<SerializedDevice, 'productId' | 'variant' | 'isRemoteMorvaPlusManagementEnabled'>;

/** Gives attached devices the settings that the IT department prescribes for their model. */
export class ManagedDevices {
  private managedDevices: ManagedDevice[] = [];
  private readonly lastCheck = new WeakMap<DeviceAdapter, Promise<void>>();

  private readonly hybridActions: Partial<
    Record<string, (device: DeviceAdapter, value: string) => Promise<unknown>>
  > = {
    [hybridSettingKeys.KEY_ONDRIX_FWLOCK]: async (device, value) => {
      const number = parseInt(value, 10);
      if (!Number.isNaN(number)) await this.hybridSettings.enableFirmwareLock(device, number === 1);
    },
    [hybridSettingKeys.KEY_ONDRIX_SYNC_TIME]: (device, value) =>
      this.hybridSettings.setHybridDeviceTime(device, value === ondrixToggleValues.ON),
    [hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE]: ({ deviceId }, image) => this.uploadImage(deviceId, image),
  };

  constructor(
    private readonly utility: { readonly currentOS: OS },
    private readonly packageConfiguration: PackageConfiguration,
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    private readonly windowEventsSender: ManagementWindows,
    private readonly devices: Registry,
    private readonly mediaConverter: Pick<MediaConverterService, 'convertImageToBMP'>,
    private readonly hybridSettings: Pick<
      HybridSettingsService,
      'enableFirmwareLock' | 'setHybridDeviceTime'
    >,
  ) {
    devices.deviceAttachEvent.subscribe((device) => void this.checkDeviceOnAttach(device));
    packageConfiguration.configurationApplied$.subscribe(() => void this.checkAllDevicesForManagedSettings());
  }

  /** An attach, a new configuration and a user may ask at once: two checks side by side would write everything twice. */
  checkDeviceOnAttach(device: DeviceAdapter): Promise<void> {
    const check = (this.lastCheck.get(device) ?? Promise.resolve()).then(() => this.checkInTime(device));
    this.lastCheck.set(device, check);
    return check;
  }

  async checkAllDevicesForManagedSettings(): Promise<void> {
    for (const device of this.devices.getAllDevices()) await this.checkDeviceOnAttach(device);
  }

  async checkDeviceForManagedSettings(device: DeviceAdapter): Promise<void> {
    const prescription = await this.checkSettings(device);
    this.note(
      'checkDeviceForManagedSettings',
      prescription ? 'found managed device' : 'device not managed',
      device.deviceId,
    );
    if (prescription) this.remember(prescription, device);
    else this.forget(device);
    // Windows lock the settings now: a picture may take long to reach the device.
    this.windowEventsSender.SendUpdateManagedDeviceSettingsComplete(this.managedDevices);
    if (prescription) await this.applyManagedHybridSettings(prescription, device);
  }

  async applyNewManagedSettings(prescription: ManagedDevice, device: DeviceAdapter): Promise<void> {
    const found = await this.findManagedDeviceSettings(prescription, device);
    const rows = found.filter(device.filterSettings(this.utility.currentOS));
    if (rows.length) await this.write(rows, device);
    this.note('applyNewManagedSettings', 'completed', device.deviceId);
  }

  /** The rows of the device that must change, with their new values. */
  async findManagedDeviceSettings(
    prescription: ManagedDevice,
    { deviceId }: DeviceAdapter,
  ): Promise<MorvaDeviceSetting[]> {
    const changed: MorvaDeviceSetting[] = [];
    for (const setting of prescription.managedDeviceSettings) {
      try {
        const row = await this.prescribedRow(setting, deviceId);
        if (row) changed.push(row);
      } catch (error) {
        this.logging.error(SOURCE, 'findManagedDeviceSettings', deviceId, setting.id, error);
      }
    }
    return changed;
  }

  async applyManagedHybridSettings(prescription: ManagedDevice, device: DeviceAdapter): Promise<void> {
    for (const { id, value } of prescription.managedHybridSettings) {
      if (!value) continue;
      const done = answerOr(
        undefined,
        async () => this.hybridActions[id]?.(device, value),
        (reason) => this.logging.error(SOURCE, 'applyManagedHybridSettings', id, reason),
      );
      // A clock may take its time; the settings of the device are in force without it.
      if (id !== hybridSettingKeys.KEY_ONDRIX_SYNC_TIME) await done;
    }
  }

  findManagedDevice(device: Pick<Identified, 'productId' | 'variant'>): ManagedDevice | undefined {
    return findPrescription(this.packageConfiguration.morvaConfiguration.managedDevices, device);
  }

  getManagedDeviceSettings(device: Identified): ManagedSetting[] {
    return this.inForceFor(device)?.managedDeviceSettings ?? [];
  }

  getManagedHybridSettings(device: Identified): ManagedSetting[] {
    return this.inForceFor(device)?.managedHybridSettings ?? [];
  }

  getManagedDevicesList(): ManagedDevice[] {
    return this.managedDevices;
  }

  private async checkInTime(device: DeviceAdapter): Promise<void> {
    const check = this.checkDeviceForManagedSettings(device).catch((error) =>
      this.logging.error(SOURCE, `${device.deviceName} could not be checked`, error),
    );
    if (!(await within(DEVICE_MS, check))) {
      this.logging.error(SOURCE, `${device.deviceName} takes its time`);
      this.windowEventsSender.SendUpdateManagedDeviceSettingsUpdatingComplete(device.deviceId);
    }
  }

  /** Windows are told when it begins and when it is over, however it ends. */
  private async checkSettings(device: DeviceAdapter): Promise<ManagedDevice | undefined> {
    const { deviceId } = device;
    this.windowEventsSender.SendUpdateManagedDeviceSettingsUpdating(deviceId);
    this.note('checkDeviceOnAttach', 'started', deviceId);
    try {
      const prescription = await this.prescriptionFor(device);
      if (prescription) await this.applyNewManagedSettings(prescription, device);
      return prescription;
    } finally {
      this.windowEventsSender.SendUpdateManagedDeviceSettingsUpdatingComplete(deviceId);
    }
  }

  /** Settings are prescribed together with the firmware that knows them. */
  private async prescriptionFor(device: DeviceAdapter): Promise<ManagedDevice | undefined> {
    const prescription = this.findManagedDevice(device);
    if (!prescription || device.isRemoteMorvaPlusManagementEnabled) return undefined;
    const { self } = await this.devices.fw_getFirmwareVersion(device.deviceId);
    return self === prescription.firmwareVersion ? prescription : undefined;
  }

  private async write(rows: MorvaDeviceSetting[], { deviceId }: DeviceAdapter): Promise<void> {
    try {
      const code = await this.devices.setDeviceSettings(deviceId, rows, true);
      if (!written.includes(code)) throw new Error(`The device answered with code ${code}`);
      this.logging.info(SOURCE, 'SUCCESS: new managed settings was applied');
    } catch (error) {
      this.logging.error(SOURCE, 'FAIL: new managed settings could not be applied', error);
    }
  }

  private async uploadImage(deviceId: string, image: string): Promise<void> {
    const operation = 'applyManagedHybridSettings';
    try {
      const isUploaded = await this.mediaConverter.convertImageToBMP(image, (file) =>
        this.devices.uploadToDeviceImage(deviceId, file),
      );
      if (isUploaded) this.logging.info(SOURCE, operation, 'succeeded uploading image');
      else this.logging.error(SOURCE, operation, 'failed uploading image', image);
    } catch (error) {
      this.logging.error(SOURCE, operation, 'failed converting image', image, error);
    }
  }

  private async prescribedRow(
    { id, value }: ManagedSetting,
    deviceId: string,
  ): Promise<MorvaDeviceSetting | undefined> {
    const [row] = (await this.devices.getDeviceSettingDetails(deviceId, id)) ?? [];
    const note = (message: string, ...more: string[]) =>
      this.note('findManagedDeviceSettings', message, deviceId, `settingID: ${id}`, ...more);
    if (!row) {
      note('empty setting value');
      return undefined;
    }
    if (!value) return undefined;

    const verdict = await judge(row, value);
    const result = verdict.outcome === 'write' ? { ...row, currValue: verdict.value } : undefined;
    const isSecret = row.cntrlType === enumSettingCtrlType.PWDTEXTBOX;
    note(
      verdict.outcome === 'write' ? 'added setting to list' : verdict.reason,
      `value: ${isSecret ? '***' : (result ?? row).currValue}`,
    );
    return result;
  }

  private note(operation: string, message: string, deviceId: string, ...more: string[]): void {
    this.logging.info(SOURCE, operation, message, `deviceID: ${deviceId}`, ...more);
  }

  private listedFor({ productId, variant }: Pick<Identified, 'productId' | 'variant'>) {
    return this.managedDevices.find((listed) => isOfModel(listed, productId, variant));
  }

  private remember(prescription: ManagedDevice, device: DeviceAdapter): void {
    const { pid, variantType } = prescription;
    const former = this.listedFor(device) ?? this.listedFor({ productId: pid, variant: variantType });
    this.managedDevices = former
      ? this.managedDevices.map((listed) => (listed === former ? prescription : listed))
      : [...this.managedDevices, prescription];
  }

  private forget(device: DeviceAdapter): void {
    const former = this.listedFor(device);
    this.managedDevices = this.managedDevices.filter((listed) => listed !== former);
  }

  /** What the device was last given; a newer configuration counts from its next check on. */
  private inForceFor(device: Identified): ManagedDevice | undefined {
    const prescription = this.findManagedDevice(device);
    if (!prescription || device.isRemoteMorvaPlusManagementEnabled) return undefined;
    return this.managedDevices.includes(prescription) ? prescription : undefined;
  }
}
