import {
  type DeviceFirmware,
  type FirmwareUpdateOption,
  PostponeReason,
  timing,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { type FirmwareSchedulerService } from './firmware-scheduler.service';
import { type UpdateEnd } from './firmware-update';
import { type LoggingService } from '../logging/logging.service';
import { type NotifierService } from '../windows/notifier.service';

/** After this time an update that had to wait is tried again. */
const PUT_OFF_MINUTES = 10;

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
  /** By serial number: devices that are left alone because of their last update, whoever has begun it. */
  private readonly leftAlone = new Map<string, 'being updated' | UpdateEnd>();

  constructor(
    private readonly around: Surroundings,
    /** Begins what has been planned. */
    private readonly begin: (device: DeviceFirmware, isStillDue: () => boolean) => Promise<void>,
  ) {}

  /** Plans the update that a device needs, and drops the plan of one that needs none any more. */
  consider(device: DeviceFirmware, needsAnotherConnection: boolean): void {
    const { scheduler, notifier } = this.around;
    const { deviceId, serialNumber, requiredFirmVer } = device;
    if (!device.isUpdateRequired) scheduler.dropAutomaticUpdate(serialNumber);
    if (this.leftAlone.has(serialNumber)) return;
    if (!mayUpdateItself(device) || !scheduler.isAutomaticUpdateAllowed(serialNumber, requiredFirmVer!))
      return scheduler.removeUnableToUpdateDevice(deviceId);
    if (needsAnotherConnection) return scheduler.addUnableToUpdateDevices(device);
    scheduler.scheduleFirmwareUpdateAfter(timing.DEFAULT_SCHEDULED_TIME_MINUTES, device, {
      start: (isStillDue) => this.run(device, this.begin(device, isStillDue)),
      remind: (deviceName, timeLeft) => notifier.showForcedFirmwareUpdateNotification(deviceName, timeLeft),
    });
  }

  /** @param reason none if the user has nothing to learn from it */
  putOff(device: DeviceFirmware, reason?: PostponeReason): void {
    if (reason !== undefined) this.tell(device, reason);
    this.around.scheduler.postpone(PUT_OFF_MINUTES, device.serialNumber);
  }

  /** The user has asked for this update: it comes whatever the settings for automatic ones say. */
  putOffRequested(
    device: DeviceFirmware,
    updateOptions: FirmwareUpdateOption[],
    begin: () => Promise<void>,
  ): void {
    this.tell(device, PostponeReason.AnotherDeviceUpdating);
    this.around.scheduler.scheduleRequestedUpdate(PUT_OFF_MINUTES, { ...device, updateOptions }, () =>
      this.run(device, begin()),
    );
  }

  /** Whatever is planned for the device gives way. */
  begins({ serialNumber }: DeviceFirmware): void {
    this.leftAlone.set(serialNumber, 'being updated');
    this.around.scheduler.cancelScheduledUpdate(serialNumber);
  }

  ended({ deviceName, serialNumber }: DeviceFirmware, end: UpdateEnd): void {
    this.leftAlone.set(serialNumber, end);
    if (end === 'not installed') return;
    if (end === 'installed') this.leftAlone.delete(serialNumber);
    this.told.delete(deviceName);
    this.around.scheduler.forgetScheduledUpdate(serialNumber);
  }

  /** An update that fails interrupts the user each time, so it isn't planned again before the next regular check. */
  forgiveFailures(): void {
    for (const [serialNumber, reason] of this.leftAlone)
      if (reason === 'not installed') this.leftAlone.delete(serialNumber);
  }

  detached({ deviceId, serialNumber }: DeviceFirmware): void {
    if (this.leftAlone.get(serialNumber) === 'waits for the user') this.leftAlone.delete(serialNumber);
    this.around.scheduler.cancelScheduledUpdate(serialNumber);
    this.around.scheduler.removeUnableToUpdateDevice(deviceId);
  }

  private tell({ deviceName }: DeviceFirmware, reason: PostponeReason): void {
    if (this.told.has(deviceName)) return;
    this.told.add(deviceName);
    this.around.notifier.showPostponeForcedFirmwareUpdateNotification(reasons[reason]);
  }

  /** Nobody waits for the outcome; the update state shows it. One that couldn't even begin is tried again. */
  private run({ serialNumber }: DeviceFirmware, update: Promise<void>): void {
    update.catch((error: unknown) => {
      this.around.logging.error('UpdateService', 'a planned update', error);
      this.around.scheduler.postpone(PUT_OFF_MINUTES, serialNumber);
    });
  }
}

/** A device in update mode knows neither its version nor its name: its recovery is for the user to begin. */
const mayUpdateItself = (device: DeviceFirmware): boolean =>
  device.isUpdateRequired &&
  !device.isInFirmwareUpdateMode &&
  !device.isRemoteMorvaPlusManagementEnabled &&
  device.serialNumber !== '' &&
  device.currentFirmVer !== undefined &&
  device.currentFirmVer.self !== UNKNOWN_FIRMWARE;
