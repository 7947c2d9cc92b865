/*
 * Checks attached devices against the configuration and brings them to what it prescribes. An
 * attach or a new configuration marks a device as due, and one loop per device works the marks
 * off. A check first has PrescribedSettings write the ordinary settings, then tells the windows,
 * then runs the hybrid actions for the firmware lock, the clock and a picture. Work on a device
 * passes through a Give, which waits until the device is free and drops the work when another
 * prescription is in force by then. The configuration is read anew at each lookup, so nothing here
 * has to be refreshed when it changes.
 */
import {
  hybridSettingKeys,
  type ManagedDevice,
  type ManagedSetting,
  ondrixToggleValues,
  type OS,
  type SerializedDevice,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { stat } from 'node:fs/promises';
import { type Observable } from 'rxjs';

import { answerOr } from '../../helpers/answer-or';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type HybridSettingsService } from '../hybrid-settings/hybrid-settings.service';
import { type LoggingService } from '../logging/logging.service';
import { isPicture, type MediaConverterService } from '../device-resources/media-converter.service';
import { type Give, PrescribedSettings } from './prescribed-settings';
import { findPrescription, findPrescriptionInForce, forPages } from './prescription';

const SOURCE = 'managed-devices.service';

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

/**
 * Names what PrescribedSettings needs as well, since the constructor passes the registry on to it.
 */
type Registry = Pick<
  DevicesService,
  | 'deviceAttachEvent'
  | 'getAllDevices'
  | 'getDevice'
  | 'isBackFromRestart'
  | 'fw_getFirmwareVersion'
  | 'getDeviceSettingDetails'
  | 'setDeviceSettings'
  | 'getDevicePassword'
  | 'protectSettings'
  | 'getDeviceIsImageUploadSupported'
  | 'uploadToDeviceImage'
>;

/**
 * An action hands its work on the device to give and may reject: applyManagedHybridSettings() logs
 * that and goes on with the next entry.
 */
type HybridAction = (value: string, device: DeviceAdapter, give: Give) => Promise<unknown>;

/**
 * Gives attached devices what the IT department prescribes for their model. Pages lock it at once; a device that is in
 * use gets it afterwards.
 */
export class ManagedDevices {
  private readonly settings: PrescribedSettings;
  /**
   * Ids of devices for which a check was asked and has not begun yet.
   */
  private readonly due = new Set<string>();
  /**
   * The loop that is checking a device, by device id; whoever asks meanwhile gets the same
   * promise.
   */
  private readonly checks = new Map<string, Promise<void>>();
  /** Which picture a device has been sent, and of when. It can't tell, and sending one takes minutes. */
  private readonly pictures = new WeakMap<DeviceAdapter, string>();

  private readonly hybridActions: Partial<Record<string, HybridAction>> = {
    // "1" turns the lock on and another number, such as "0", turns it off. Text such as "On" gives
    // NaN and leaves the lock as it is.
    [hybridSettingKeys.KEY_ONDRIX_FWLOCK]: async (value, device, give) => {
      const number = parseInt(value, 10);
      if (Number.isNaN(number)) return;
      await give(() => this.hybridSettings.enableFirmwareLock(device, number === 1));
    },
    [hybridSettingKeys.KEY_ONDRIX_SYNC_TIME]: (value, device, give) =>
      give(() => this.hybridSettings.setHybridDeviceTime(device, value !== ondrixToggleValues.OFF)),
    [hybridSettingKeys.KEY_ONDRIX_UPLOAD_IMAGE]: (image, device, give) =>
      this.uploadImage(image, device, give),
  };

  constructor(
    platform: { readonly currentOS: OS },
    private readonly packageConfiguration: PackageConfiguration,
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    private readonly windowEventsSender: ManagementWindows,
    private readonly devices: Registry,
    private readonly mediaConverter: Pick<MediaConverterService, 'convertImageToBMP'>,
    private readonly hybridSettings: Pick<
      HybridSettingsService,
      'enableFirmwareLock' | 'setHybridDeviceTime'
    >,
    private readonly deviceActivity: Pick<DeviceActivityService, 'whenFree'>,
  ) {
    this.settings = new PrescribedSettings(devices, logging, platform);
    devices.deviceAttachEvent.subscribe((device) => void this.checkDeviceOnAttach(device));
    packageConfiguration.configurationApplied$.subscribe(() => {
      // Comes before the checks, which may wait for devices in use, while pages must show the lock
      // at once.
      this.tellWindows();
      void this.checkAllDevicesForManagedSettings();
    });
  }

  /**
   * An attach, a new configuration and a user may ask at once, and again and again while the device is in use. Two checks
   * side by side would write everything twice: whoever asks during one gets the next.
   */
  checkDeviceOnAttach({ deviceId }: DeviceAdapter): Promise<void> {
    // Marked before the look at the running checks: a loop that is under way sees the mark and
    // goes round once more, so a change that came during its check is not missed.
    this.due.add(deviceId);
    const check = this.checks.get(deviceId) ?? this.checkWhileDue(deviceId);
    this.checks.set(deviceId, check);
    return check;
  }

  /** Side by side: one that is in use or doesn't answer keeps up no other. */
  async checkAllDevicesForManagedSettings(): Promise<void> {
    await Promise.all(this.devices.getAllDevices().map((device) => this.checkDeviceOnAttach(device)));
  }

  async checkDeviceForManagedSettings(device: DeviceAdapter): Promise<void> {
    const { deviceId } = device;
    this.windowEventsSender.SendUpdateManagedDeviceSettingsUpdating(deviceId);
    // In finally, so that windows which were told of the beginning hear of the end even when the
    // check rejects.
    const prescription = await this.checkSettings(device).finally(() =>
      this.windowEventsSender.SendUpdateManagedDeviceSettingsUpdatingComplete(deviceId),
    );
    // Not left until after the hybrid settings, because a picture would hold the message up for
    // minutes.
    this.tellWindows(deviceId);
    if (!prescription?.managedHybridSettings.length) return;
    // It may have restarted for its settings, and is checked once more for that.
    await this.applyManagedHybridSettings(prescription, this.devices.getDevice(deviceId) ?? device);
    this.tellWindows(deviceId); // open settings show the clock, and options that came with a picture
  }

  async applyManagedHybridSettings(prescription: ManagedDevice, device: DeviceAdapter): Promise<void> {
    // Bound to this prescription: once another is in force, the remaining entries of the loop do
    // nothing on the device.
    const give = this.giverTo(device, prescription);
    for (const { id, value } of prescription.managedHybridSettings) {
      if (!value) continue;
      // An id that has no action is passed over silently, and an action that fails is logged under
      // its id. Neither ends the loop.
      await answerOr(
        undefined,
        async () => this.hybridActions[id]?.(value, device, give),
        (reason) => this.logging.error(SOURCE, 'applyManagedHybridSettings', id, reason),
      );
    }
  }

  /**
   * Goes by product and variant and doesn't look at the firmware. whyNot() uses this difference
   * from inForceFor() to explain why an entry that fits the model isn't applied.
   */
  findManagedDevice(device: Pick<SerializedDevice, 'productId' | 'variant'>): ManagedDevice | undefined {
    return findPrescription(this.packageConfiguration.morvaConfiguration.managedDevices, device);
  }

  getManagedDeviceSettings(device: SerializedDevice): ManagedSetting[] {
    return this.inForceFor(device)?.managedDeviceSettings ?? [];
  }

  getManagedHybridSettings(device: SerializedDevice): ManagedSetting[] {
    return this.inForceFor(device)?.managedHybridSettings ?? [];
  }

  /** What is in force for any of the attached devices, for pages. */
  getManagedDevicesList(): ManagedDevice[] {
    const found = this.devices.getAllDevices().flatMap((device) => this.inForceFor(device) ?? []);
    // Two devices of one model share the same entry, and the Set keeps it once by identity. The
    // spread makes a new object, so the entry in the configuration keeps its own list of settings.
    return Array.from(new Set(found), (prescription) => ({
      ...prescription,
      managedDeviceSettings: forPages(prescription.managedDeviceSettings),
    }));
  }

  private async checkWhileDue(deviceId: string): Promise<void> {
    // delete() answers whether the id was marked and takes the mark away before the check begins.
    // Three requests during one check therefore lead to one more round, not three.
    while (this.due.delete(deviceId)) {
      // Looked up in each round, since the device may have restarted or gone since the request.
      const device = this.devices.getDevice(deviceId);
      if (!device) continue;
      await answerOr(
        undefined,
        () => this.checkDeviceForManagedSettings(device),
        (reason) => this.logging.error(SOURCE, `${device.deviceName} could not be checked`, reason),
      );
    }
    this.checks.delete(deviceId);
  }

  private async checkSettings(device: DeviceAdapter): Promise<ManagedDevice | undefined> {
    this.note('checkDeviceOnAttach', 'started', device);
    const prescription = await this.prescriptionFor(device);
    const found = prescription ? 'found managed device' : `device not managed${this.whyNot(device)}`;
    this.note('checkDeviceForManagedSettings', found, device);
    if (prescription) {
      const give = this.giverTo(device, prescription);
      await this.settings.applyNewManagedSettings(prescription, device, give);
    }
    return prescription;
  }

  /** A mistyped version looks the same everywhere else: nothing happens. */
  private whyNot(device: DeviceAdapter): string {
    const version = this.findManagedDevice(device)?.firmwareVersion;
    // Without an entry for the model there is nothing to explain, and under remote management the
    // firmware isn't given as the reason.
    if (version === undefined || device.isRemoteMorvaPlusManagementEnabled) return '';
    return `: its firmware is ${device.firmwareVersion?.self}, settings are prescribed for "${version}"`;
  }

  private async prescriptionFor(device: DeviceAdapter): Promise<ManagedDevice | undefined> {
    const { deviceId, firmwareVersion } = device;
    // One that refused to tell its version when it came may tell it now, and the registry keeps it.
    if (firmwareVersion?.self === UNKNOWN_FIRMWARE && this.findManagedDevice(device))
      await this.deviceActivity.whenFree(deviceId, () => this.devices.fw_getFirmwareVersion(deviceId));
    // Looked up after the wait, with the version that the device may have told by now and the
    // configuration of this moment.
    return this.inForceFor(device);
  }

  private inForceFor(device: SerializedDevice): ManagedDevice | undefined {
    return findPrescriptionInForce(this.packageConfiguration.morvaConfiguration.managedDevices, device);
  }

  /**
   * The comparison runs when the device has become free, not when the work is handed over. It goes
   * by identity, so an entry with equal contents that is another object drops the work as well;
   * the caller then gets undefined.
   */
  private giverTo(device: DeviceAdapter, prescription: ManagedDevice): Give {
    return (work) =>
      this.deviceActivity.whenFree(device.deviceId, async () =>
        this.inForceFor(device) === prescription ? work() : undefined,
      );
  }

  private async uploadImage(image: string, device: DeviceAdapter, give: Give): Promise<void> {
    const operation = 'applyManagedHybridSettings';
    const file = await stat(image).catch(() => undefined);
    // The path and the modification time make the key, such as "logo.png 0". A file that can't be
    // looked up gives "logo.png undefined" and goes on to the tests below.
    const picture = `${image} ${file?.mtimeMs}`;
    if (this.pictures.get(device) === picture) return;
    try {
      // Whatever is converted leaves the computer, and a package can name any file.
      if (!isPicture(image)) throw new Error('The file is no picture');
      if (!(await this.devices.getDeviceIsImageUploadSupported(device.deviceId)))
        throw new Error('The device takes no picture');
      // give() stands inside the callback, so the conversion doesn't wait for the device to be
      // free; the upload does.
      const isUploaded = await this.mediaConverter.convertImageToBMP(image, (file) =>
        give(() => this.devices.uploadToDeviceImage(device.deviceId, file)),
      );
      if (isUploaded) {
        // Kept after a success alone, so a picture that failed is tried again at the next check.
        this.pictures.set(device, picture);
        this.logging.info(SOURCE, operation, 'succeeded uploading image');
      } else this.logging.error(SOURCE, operation, 'failed uploading image', image);
    } catch (error) {
      this.logging.error(SOURCE, operation, 'failed converting image', image, error);
    }
  }

  /**
   * Without an id the message concerns all devices, as after a new configuration. The list is the
   * full one in both cases.
   */
  private tellWindows(deviceId?: string): void {
    this.windowEventsSender.SendUpdateManagedDeviceSettingsComplete(this.getManagedDevicesList(), deviceId);
  }

  private note(operation: string, message: string, { deviceId }: DeviceAdapter): void {
    this.logging.info(SOURCE, operation, message, `deviceID: ${deviceId}`);
  }
}
