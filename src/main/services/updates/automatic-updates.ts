import {
  type DeviceFirmware,
  type FirmwareUpdateOption,
  PostponeReason,
  timing,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { type Clock } from '../../helpers/time';
import { type FirmwareSchedulerService, type PlannedUpdate } from './firmware-scheduler.service';
import { type UpdateEnd } from './firmware-update';
import { type LoggingService } from '../logging/logging.service';
import { type NotifierService } from '../windows/notifier.service';

/** After this time an update that had to wait is tried again. */
const PUT_OFF_MINUTES = 10;
/** One that can't be fetched is tried less often: each time, it may fetch half of the firmware. */
const FAILED_MINUTES = 60;
/** Each further failure takes the device away for minutes, or fetches half of its firmware: it rests longer each time. */
const LONGEST_REST_HOURS = 24;

/** Why an update that nobody has asked for has to wait. */
export type ReasonToWait =
  PostponeReason | 'a page is at work' | 'there is no network' | 'the allowed hours are over';

/** What the user is told of it. Where nothing is said, the user knows, or can't help it. */
const notices: Partial<Record<ReasonToWait, string>> = {
  [PostponeReason.AnotherDeviceUpdating]:
    'Another update is in progress. The firmware update will continue afterwards. This may take up to 10 minutes to begin.',
  [PostponeReason.DeviceNoEnoughBattery]:
    'Charge the device or connect the computer to a power supply to continue. The update may take up to 10 minutes to begin.',
  [PostponeReason.DeviceBusy]:
    'The Morva device is on a call. The update will continue when the device is no longer in use. This may take up to 10 minutes to begin.',
  [PostponeReason.PcOnBattery]:
    'Connect the computer to a power supply to continue. The update may take up to 10 minutes to begin.',
};

const inWords = (reason: ReasonToWait): string =>
  typeof reason === 'number' ? PostponeReason[reason] : reason;

interface Surroundings {
  readonly scheduler: FirmwareSchedulerService;
  readonly notifier: Pick<
    NotifierService,
    'showForcedFirmwareUpdateNotification' | 'showPostponeForcedFirmwareUpdateNotification'
  >;
  readonly logging: Pick<LoggingService, 'info' | 'error'>;
}

type Begin = (deviceId: string, due: AbortSignal) => Promise<void>;

/** Decides which devices are to be updated by themselves, and sees to updates that have to wait. */
export class AutomaticUpdates {
  /** Names of devices whose user knows that the update waits. */
  private readonly told = new Set<string>();
  /** By serial number: devices that are left alone because of their last update, whoever has begun it. */
  private readonly leftAlone = new Map<string, 'being updated' | UpdateEnd>();
  /** By serial number: devices whose last updates have failed. */
  private readonly rests = new Map<string, { readonly failures: number; readonly until: number }>();

  constructor(
    private readonly around: Surroundings,
    /** Begins what has been planned. */
    private readonly begin: Begin,
    private readonly clock: Clock,
  ) {}

  /** Plans the update that a device needs, and drops the plan of one that needs none any more. */
  consider(device: DeviceFirmware, needsAnotherConnection: boolean): void {
    const { scheduler } = this.around;
    const { deviceId, serialNumber, requiredFirmVer } = device;
    if (!needsAnotherConnection) scheduler.takeUpRequestedUpdate(device);
    if (!device.isUpdateRequired) scheduler.dropAutomaticUpdate(serialNumber);
    if (this.leftAlone.has(serialNumber)) return;
    if (!mayUpdateItself(device) || !scheduler.isAutomaticUpdateAllowed(serialNumber, requiredFirmVer!))
      return scheduler.removeUnableToUpdateDevice(deviceId);
    if (needsAnotherConnection) return scheduler.addUnableToUpdateDevices(device);
    const update = this.planned(serialNumber, this.begin);
    scheduler.scheduleFirmwareUpdateAfter(timing.DEFAULT_SCHEDULED_TIME_MINUTES, device, update);
  }

  putOff(device: DeviceFirmware, reason: ReasonToWait): void {
    this.around.logging.info('UpdateService', 'putOff', device.deviceName, inWords(reason));
    this.tell(device, reason);
    this.around.scheduler.postpone(
      PUT_OFF_MINUTES,
      device.serialNumber,
      reason === PostponeReason.DeviceBusy,
    );
  }

  /** The user has asked for this update: it comes whatever the settings for automatic ones say. */
  putOffRequested(
    device: DeviceFirmware,
    updateOptions: FirmwareUpdateOption[],
    reason: PostponeReason,
    begin: Begin,
  ): void {
    const update = this.planned(device.serialNumber, begin);
    this.around.scheduler.scheduleRequestedUpdate(PUT_OFF_MINUTES, { ...device, updateOptions }, update);
    this.putOff(device, reason);
  }

  /** Whatever is planned for the device gives way. */
  begins({ serialNumber }: DeviceFirmware): void {
    this.leftAlone.set(serialNumber, 'being updated');
    this.around.scheduler.cancelScheduledUpdate(serialNumber);
  }

  ended({ deviceName, serialNumber }: DeviceFirmware, end: UpdateEnd): void {
    if (end === 'installed' || end === 'put off') this.leftAlone.delete(serialNumber);
    else this.leftAlone.set(serialNumber, end);
    if (end === 'put off') return; // it stays planned
    if (end === 'not installed') {
      this.rest(serialNumber);
      return this.around.scheduler.cancelScheduledUpdate(serialNumber);
    }
    this.rests.delete(serialNumber);
    this.told.delete(deviceName);
    this.around.scheduler.forgetScheduledUpdate(serialNumber);
  }

  /** An update that fails interrupts the user each time, so it isn't planned again before a regular check. */
  forgiveFailures(): void {
    for (const [serialNumber, { until }] of this.rests)
      if (this.leftAlone.get(serialNumber) === 'not installed' && this.clock.now() >= until)
        this.leftAlone.delete(serialNumber);
  }

  detached({ deviceId, serialNumber, isInFirmwareUpdateMode }: DeviceFirmware): void {
    const { scheduler } = this.around;
    if (this.leftAlone.get(serialNumber) === 'waits for the user') this.leftAlone.delete(serialNumber);
    // Nobody can tell one device in update mode from another.
    if (isInFirmwareUpdateMode) scheduler.cancelScheduledUpdate(serialNumber);
    else scheduler.deviceDetached(serialNumber);
    scheduler.removeUnableToUpdateDevice(deviceId);
  }

  private tell({ deviceName }: DeviceFirmware, reason: ReasonToWait): void {
    const notice = notices[reason];
    if (!notice || this.told.has(deviceName)) return;
    this.told.add(deviceName);
    this.around.notifier.showPostponeForcedFirmwareUpdateNotification(notice);
  }

  /** Answers for how many minutes. The first failure may have been chance: the next regular check is late enough. */
  private rest(serialNumber: string): number {
    const failures = (this.rests.get(serialNumber)?.failures ?? 0) + 1;
    const minutes = failures === 1 ? 0 : 60 * Math.min(2 ** failures, LONGEST_REST_HOURS);
    this.rests.set(serialNumber, { failures, until: this.clock.now() + minutes * 60_000 });
    return minutes;
  }

  private planned(serialNumber: string, begin: Begin): PlannedUpdate {
    return {
      start: (deviceId, due) => this.run(serialNumber, begin(deviceId, due), due),
      remind: (...notice) => this.around.notifier.showForcedFirmwareUpdateNotification(...notice),
    };
  }

  /** Nobody waits for the outcome; the update state shows it. One that couldn't even begin is tried again. */
  private run(serialNumber: string, update: Promise<void>, due: AbortSignal): void {
    update.catch((error: unknown) => {
      if (due.aborted) return; // nobody waits for it any more
      this.around.logging.error('UpdateService', 'a planned update', error);
      this.around.scheduler.postpone(Math.max(FAILED_MINUTES, this.rest(serialNumber)), serialNumber);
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
