import {
  type DeviceFirmware,
  enumBatteryComponent,
  enumFirmwareOptionGUIDS,
  enumFirmwareOptionType,
  type ExtendedBatteryStatus,
  type FirmwareRelease,
  type FirmwareVersionBundle,
  type ManagedDevice,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { environment } from '../../environments/environment';
import { type DeviceAdapter } from '../devices/device-adapter';

/** Below these levels an update could end with empty earbuds. */
const CASE_PERCENT = 50;
const EARBUDS_PERCENT = 30;

/** What the firmware service counts up with each release. */
const regularVersion = /^\d{1,3}\.\d{1,4}\.\d{1,4}$/;

const unknownVersion: FirmwareVersionBundle = { self: UNKNOWN_FIRMWARE, child: '', components: [] };

export interface Versions {
  current?: FirmwareVersionBundle;
  /** That the device should have. */
  required?: FirmwareVersionBundle;
  latest?: FirmwareVersionBundle;
}

/** Puts together how a device stands with its firmware, and what an update of it would offer. */
export class DeviceFirmwareBuilder {
  private readonly record: DeviceFirmware;

  constructor(private readonly device: DeviceAdapter) {
    const { connectionType = 'USB', deviceName, deviceNameForNativeBluetoothDevice } = device;
    this.record = {
      deviceId: device.deviceId,
      deviceName,
      variant: device.variant,
      serialNumber: device.serialNumber,
      connectionType,
      isDeviceNativeBluetooth: connectionType === 'NativeBT',
      deviceNameForNativeBluetoothDevice,
      isBLEDevice: device.isBLEDevice,
      isVideoDevice: false,
      isRemoteMorvaPlusManagementEnabled: device.isRemoteMorvaPlusManagementEnabled,
      currentFirmVer: unknownVersion,
      requiredFirmVer: unknownVersion,
      latestFirmVer: unknownVersion,
      releaseNotes: releaseNotesOf(deviceNameForNativeBluetoothDevice || deviceName),
      isUpdateRequired: false,
      isInFirmwareUpdateMode: device.isInFirmwareUpdateMode,
      isFirmwareUpdateInProgress: false,
      isBatteryTooLowToUpdate: false,
      isAutomaticRecoveryPossible: false,
      hasUpdateRequiredToastShown: false,
      hasUpdateOptions: false,
      canModUpdateOptions: false,
      hasUpdateOptionsChanged: false,
      updateOptions: [],
      requiredUpdateOptions: [],
    };
  }

  withVersions({ current, required, latest }: Versions): this {
    if (current) this.record.currentFirmVer = current;
    if (required) this.record.requiredFirmVer = required;
    if (latest) this.record.latestFirmVer = latest;
    return this;
  }

  /** @param release that an update would install; none when the firmware service knows none */
  withRelease(release: FirmwareRelease | undefined): this {
    const { record, device } = this;
    record.mustBeManuallyUpdated = !release;
    if (!device.isZorDevice) return this.withCameraOptions();
    record.regionGroups = release?.regionGroups?.[0]?.regions ?? [];
    record.languages = release?.languages ?? [];
    const { regionGroups: regions, languages } = record;
    record.hasUpdateOptions = regions.length > 0 || languages.length > 0;
    record.canModUpdateOptions = regions.length > 1 || languages.length > 1;
    return this;
  }

  /** What the IT department prescribes: a version, options for whichever comes, or both. */
  withPrescription({
    firmwareVersion,
    managedFirmwareSettings: options,
  }: Pick<ManagedDevice, 'firmwareVersion' | 'managedFirmwareSettings'>): this {
    const { record } = this;
    const prescribes = (guid: enumFirmwareOptionGUIDS, offered: readonly { id: string | number }[] = []) =>
      options.some(({ id, value }) => id === guid && offered.some((one) => String(one.id) === value));
    record.isFirmwareOndrixManaged = firmwareVersion !== '';
    record.requiredUpdateOptions = options.map(({ id, value }) => ({
      id: id as enumFirmwareOptionGUIDS,
      value,
    }));
    record.isRegionGroupsOndrixManaged = prescribes(enumFirmwareOptionGUIDS.REGION, record.regionGroups);
    record.isLanguagesOndrixManaged = prescribes(enumFirmwareOptionGUIDS.LANG, record.languages);
    return this;
  }

  withBattery(battery: ExtendedBatteryStatus | null | undefined): this {
    const cradle = battery?.extraUnits.find(({ component }) => component === enumBatteryComponent.cradle);
    if (battery && cradle)
      this.record.isBatteryTooLowToUpdate =
        cradle.levelInPercent < CASE_PERCENT || battery.levelInPercent < EARBUDS_PERCENT;
    return this;
  }

  build(): DeviceFirmware {
    const { currentFirmVer: current, requiredFirmVer: required, latestFirmVer: latest } = this.record;
    const isInconsistentFirmwareUpdate = componentsOf(current) !== componentsOf(required);
    return {
      ...this.record,
      isInconsistentFirmwareUpdate,
      isUpdateRequired:
        this.record.isInFirmwareUpdateMode ||
        !required?.self ||
        !current?.self ||
        required.self !== current.self ||
        // A headset that is away can't be outdated.
        (current.child !== '' && required.child !== current.child) ||
        isInconsistentFirmwareUpdate,
      isAutomaticRecoveryPossible: regularVersion.test(latest?.self ?? ''),
    };
  }

  private withCameraOptions(): this {
    const { record, device } = this;
    if (!device.hasfirmwareUpdateOptions) return this;
    record.isVideoDevice = record.hasUpdateOptions = record.canModUpdateOptions = true;
    record.updateOptions = (device.firmwareUpdateOptions ?? []).map((option) => ({
      ...option,
      firmwareOptionType: enumFirmwareOptionType.TOGGLE,
    }));
    return this;
  }
}

const releaseNotesOf = (deviceName: string): string =>
  `${environment.registrationUrl}/support/release-notes/release-note-${deviceName.replace(/\s/g, '-')}`;

const componentsOf = (version: FirmwareVersionBundle | undefined): string =>
  (version?.components ?? [])
    .map(({ type, version }) => `${type} ${version}`)
    .sort()
    .join();
