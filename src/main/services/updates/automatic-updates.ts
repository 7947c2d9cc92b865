import { type DeviceFirmware, type FirmwareUpdateOption, PostponeReason, timing } from '@shared/models';
import { type FirmwareSchedulerService } from './firmware-scheduler.service';
import { type LoggingService } from '../logging/logging.service';
import { type NotifierService } from '../windows/notifier.service';

/** After this time an update that had to wait is tried again. */
const PUT_OFF_MINUTES = 10;

/** What a device says whose version can't be read. */
const UNKNOWN_VERSION = '0.0.0';

/** What the user is told when an update has to wait. */
const reasons: Record<PostponeReason, string> = {
  [PostponeReason.AnotherDeviceUpdating]:
    'Another update is in progress. The firmware update will continue afterwards. This may take up to 10 minutes to begin.',
  [PostponeReason.DeviceNoEnoughBattery]:
    'Charge the device or connect the computer to a power supply to continue. The update may take up to 10 minutes to begin.',
  [PostponeReason.DeviceBusy]:
    'The Morva device is on a call. The update will continue when the device is no longer in use. This may take up to 10 minutes to begin.',
  [PostponeReason.PcOnBattery]:
    'Connect the computer to a power supply to continue. The update may take up to 10 minutes to begin.',
};

interface Surroundings {
  readonly scheduler: FirmwareSchedulerService;
  readonly notifier: Pick<
    NotifierService,
    'showForcedFirmwareUpdateNotification' | 'showPostponeForcedFirmwareUpdateNotification'
  >;
  readonly logging: Pick<LoggingService, 'error'>;
}

/** Decides which devices are to be updated by themselves, and sees to updates that have to wait. */
export class AutomaticUpdates {
  /** Names of devices whose user knows that the update waits. */
  private readonly told = new Set<string>();
  /** Serial numbers of devices whose update has begun by itself and hasn't come to a good end. */
  private readonly failed = new Set<string>();

  constructor(
    private readonly around: Surroundings,
    /** Begins what has been planned. */
    private readonly begin: (device: DeviceFirmware, firstScheduleUpdate: Date) => Promise<void>,
  ) {}

  /** Plans the update that a device needs, and drops the plan of one that needs none any more. */
  consider(device: DeviceFirmware): void {
    const { scheduler, notifier } = this.around;
    const { deviceId, serialNumber, requiredFirmVer } = device;
    if (!device.isUpdateRequired) scheduler.dropAutomaticUpdate(serialNumber);
    if (this.failed.has(serialNumber)) return;
    if (!mayUpdateItself(device) || !scheduler.isAutomaticUpdateAllowed(serialNumber, requiredFirmVer!))
      return scheduler.removeUnableToUpdateDevice(deviceId);
    if (device.isDeviceNativeBluetooth) return scheduler.addUnableToUpdateDevices(device);
    scheduler.scheduleFirmwareUpdateAfter(timing.DEFAULT_SCHEDULED_TIME_MINUTES, device, {
      start: (firstScheduleUpdate) => this.run(this.begin(device, firstScheduleUpdate)),
      remind: (deviceName, timeLeft) => notifier.showForcedFirmwareUpdateNotification(deviceName, timeLeft),
    });
  }

  putOff(device: DeviceFirmware, reason: PostponeReason, firstScheduleUpdate: Date | undefined): void {
    this.tell(device, reason);
    this.around.scheduler.scheduleFirmwareUpdateAfter(PUT_OFF_MINUTES, device, {
      start: (first) => this.run(this.begin(device, first)),
      firstScheduleUpdate,
    });
  }

  /** The user has asked for this update: it comes whatever the settings for automatic ones say. */
  putOffRequested(
    device: DeviceFirmware,
    updateOptions: FirmwareUpdateOption[],
    begin: () => Promise<void>,
  ): void {
    this.tell(device, PostponeReason.AnotherDeviceUpdating);
    this.around.scheduler.scheduleRequestedUpdate(PUT_OFF_MINUTES, { ...device, updateOptions }, () =>
      this.run(begin()),
    );
  }

  begins({ serialNumber }: DeviceFirmware): void {
    this.failed.add(serialNumber);
  }

  /** An update that fails interrupts the user each time, so it isn't planned again before the next regular check. */
  forgiveFailures(): void {
    this.failed.clear();
  }

  /** The device has what it was waiting for. */
  updated({ deviceName, serialNumber }: DeviceFirmware): void {
    this.told.delete(deviceName);
    this.failed.delete(serialNumber);
    this.around.scheduler.forgetScheduledUpdate(serialNumber);
  }

  detached({ deviceId, serialNumber }: DeviceFirmware): void {
    this.around.scheduler.cancelScheduledUpdate(serialNumber);
    this.around.scheduler.removeUnableToUpdateDevice(deviceId);
  }

  private tell({ deviceName }: DeviceFirmware, reason: PostponeReason): void {
    if (this.told.has(deviceName)) return;
    this.told.add(deviceName);
    this.around.notifier.showPostponeForcedFirmwareUpdateNotification(reasons[reason]);
  }

  /** Nobody waits for the outcome; the update state shows it. */
  private run(update: Promise<void>): void {
    update.catch((error: unknown) => this.around.logging.error('UpdateService', 'a planned update', error));
  }
}

/** A device in update mode knows neither its version nor its name: its recovery is for the user to begin. */
const mayUpdateItself = (device: DeviceFirmware): boolean =>
  device.isUpdateRequired &&
  !device.isInFirmwareUpdateMode &&
  !device.isRemoteMorvaPlusManagementEnabled &&
  device.serialNumber !== '' &&
  device.currentFirmVer !== undefined &&
  device.currentFirmVer.self !== UNKNOWN_VERSION;
