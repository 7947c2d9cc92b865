import {
  type DeviceFirmware,
  type FirmwareRelease,
  type FirmwareVersionBundle,
  type ManagedDevice,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { type Clock, inTime } from '../../helpers/time';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { DeviceFirmwareBuilder } from './device-firmware-builder';

/** The look at all devices ends with the last one, and until then the updates page rests. */
const DEVICE_MS = 3_000;

export interface ManagedVersions {
  findManagedDevice(device: Pick<DeviceAdapter, 'productId' | 'variant'>): ManagedDevice | undefined;
}

/** How each attached device stands with its firmware. */
export class FirmwareRecords {
  private readonly records = new Map<string, DeviceFirmware>();
  private readonly releases = new Map<string, FirmwareRelease[]>();
  private readonly models = new Map<string, Pick<DeviceAdapter, 'productId' | 'variant'>>();
  /** Names of devices whose update the user has been told of. */
  private readonly told = new Set<string>();

  constructor(
    private readonly devices: Pick<
      DevicesService,
      'getDevice' | 'fw_getFirmwareVersion' | 'fw_getLatestFirmwareInformation' | 'getExtendedBatteryStatus'
    >,
    private readonly managedDevices: ManagedVersions,
    private readonly logging: Pick<LoggingService, 'debug'>,
    private readonly clock: Clock,
  ) {}

  get all(): DeviceFirmware[] {
    return [...this.records.values()];
  }

  find(deviceId: string): DeviceFirmware | undefined {
    return this.records.get(deviceId);
  }

  /** Pages show that the device is being looked up. Video controllers are updated along with their cameras. */
  expect(device: DeviceAdapter): void {
    if (device.isVideoController) return;
    const { deviceId, productId, variant, firmwareVersion, extendedBatteryStatus } = device;
    this.models.set(deviceId, { productId, variant });
    const releases = this.releases.get(deviceId); // a headset that has changed its connection
    if (releases) {
      this.records.set(deviceId, this.describe(device, firmwareVersion, releases, extendedBatteryStatus));
      return;
    }
    this.records.set(deviceId, {
      ...new DeviceFirmwareBuilder(device).build(),
      currentFirmVer: undefined,
      isUpdateRequired: device.isInFirmwareUpdateMode,
    });
  }

  /**
   * Asks the firmware service. Without its answer the device counts as up to date, unless more is known already. Nothing
   * is said of a device that isn't expected yet, since it hasn't told its version.
   */
  async check(device: DeviceAdapter): Promise<DeviceFirmware | undefined> {
    const { deviceId } = device;
    if (!this.records.has(deviceId)) return undefined;
    const [answer, battery, current] = await Promise.all([
      this.findReleases(deviceId),
      this.askForBattery(device),
      this.askForVersions(device),
    ]);
    if (this.devices.getDevice(deviceId) !== device) return undefined; // gone meanwhile
    if (answer) this.releases.set(deviceId, answer);
    const record = this.describe(device, current, this.releases.get(deviceId) ?? [], battery);
    this.records.set(deviceId, record);
    return record;
  }

  /** Another model may tell the same serial number, and so have the same id. */
  isOtherModel({ deviceId, productId, variant }: DeviceAdapter): boolean {
    const known = this.models.get(deviceId);
    if (!known) return false;
    const isOtherVariant = !!known.variant && !!variant && known.variant !== variant; // not every connection tells it
    return known.productId !== productId || isOtherVariant;
  }

  /** Whether the firmware service has told of the device. */
  isLookedUp(deviceId: string): boolean {
    return this.releases.has(deviceId);
  }

  releaseOf(deviceId: string, version: string): FirmwareRelease | undefined {
    return this.releases.get(deviceId)?.find((release) => release.version === version);
  }

  forget(deviceId: string): void {
    this.records.delete(deviceId);
    this.releases.delete(deviceId);
    this.models.delete(deviceId);
  }

  /** Answers whether the user hasn't been told yet. */
  tell(record: DeviceFirmware): boolean {
    if (this.told.has(record.deviceName)) return false;
    this.told.add(record.deviceName);
    record.hasUpdateRequiredToastShown = true;
    return true;
  }

  forgetTold(): void {
    this.told.clear();
  }

  /** Nothing when the look-up fails. */
  private async findReleases(deviceId: string): Promise<FirmwareRelease[] | undefined> {
    try {
      const answer = await this.devices.fw_getLatestFirmwareInformation(deviceId);
      return Array.isArray(answer) ? answer : undefined;
    } catch (error) {
      this.logging.debug('UpdateService', 'findReleases', deviceId, error);
      return undefined;
    }
  }

  /** Only of devices that have told it before: others complain about the question. */
  private async askForBattery({ deviceId, extendedBatteryStatus }: DeviceAdapter) {
    if (!extendedBatteryStatus) return undefined;
    const battery = this.devices.getExtendedBatteryStatus(deviceId).catch(() => null);
    return (await inTime(DEVICE_MS, battery, null, this.clock)) ?? extendedBatteryStatus;
  }

  /**
   * Other devices have told their versions when they attached, unless they refused; a base keeps still when its headset
   * comes or goes.
   */
  private async askForVersions(device: DeviceAdapter) {
    const { deviceId, firmwareVersion } = device;
    const isBase = this.releases.get(deviceId)?.some(({ childVersion }) => childVersion);
    if (isBase || firmwareVersion?.self === UNKNOWN_FIRMWARE) {
      const answer = this.devices.fw_getFirmwareVersion(deviceId).catch(() => undefined);
      await inTime(DEVICE_MS, answer, undefined, this.clock);
    }
    return device.firmwareVersion;
  }

  private describe(
    device: DeviceAdapter,
    current: FirmwareVersionBundle | undefined,
    releases: readonly FirmwareRelease[],
    battery: Parameters<DeviceFirmwareBuilder['withBattery']>[0],
  ): DeviceFirmware {
    const managed = device.isRemoteMorvaPlusManagementEnabled
      ? undefined
      : this.managedDevices.findManagedDevice(device);
    const [latest] = releases;
    const prescribed = managed?.firmwareVersion;
    // What nobody offers can't be installed, and a device that is stuck needs whatever there is.
    const required = prescribed
      ? (releases.find(({ version }) => version === prescribed) ??
        (device.isInFirmwareUpdateMode ? latest : undefined))
      : latest;

    /** What a release says nothing of stays as it is. */
    const versionsAfter = (release: FirmwareRelease | undefined) =>
      release
        ? {
            self: release.version,
            child: release.childVersion ?? current?.child ?? '',
            components: current?.components ?? [],
          }
        : current;

    const builder = new DeviceFirmwareBuilder(device)
      .withVersions({ current, required: versionsAfter(required), latest: versionsAfter(latest) })
      .withRelease(required ?? latest)
      .withBattery(battery);
    if (managed) builder.withPrescription(managed);
    return { ...builder.build(), hasUpdateRequiredToastShown: this.told.has(device.deviceName) };
  }
}
