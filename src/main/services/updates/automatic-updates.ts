import {
  type DeviceFirmware,
  type FirmwareUpdateOption,
  PostponeReason,
  timing,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { type Clock } from '../../helpers/time';
import { ConnectionError, NetworkError } from '../cloud/http.service';
import { type FirmwareSchedulerService, type PlannedUpdate } from './firmware-scheduler.service';
import { type UpdateEnd } from './firmware-update';
import { type LoggingService } from '../logging/logging.service';
import { type NotifierService } from '../windows/notifier.service';
import { UpdateRests } from './update-rests';

/** After this time an update that had to wait is tried again. */
const PUT_OFF_MINUTES = 10;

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

/** What keeps a device from getting another version by itself, whatever the settings say. */
const obstacles: readonly [reason: string, holds: (device: DeviceFirmware) => boolean][] = [
  ['no firmware is known for it', (device) => !!device.mustBeManuallyUpdated],
  ['it is up to date', (device) => !device.isUpdateRequired],
  // It knows neither its version nor its name: its recovery is for the user to begin.
  ['it is in update mode', (device) => device.isInFirmwareUpdateMode],
  ['another service manages it', (device) => device.isRemoteMorvaPlusManagementEnabled],
  ['it has no serial number', (device) => device.serialNumber === ''],
  [
    'it does not tell its version',
    ({ currentFirmVer }) => (currentFirmVer?.self ?? UNKNOWN_FIRMWARE) === UNKNOWN_FIRMWARE,
  ],
];

interface Surroundings {
  readonly scheduler: FirmwareSchedulerService;
  readonly storage: ConstructorParameters<typeof UpdateRests>[0];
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
  /** By serial number: devices that nothing is planned for, whoever has begun their update. */
  private readonly leftAlone = new Map<string, 'being updated' | 'waits for the user'>();
  /** By serial number: why a device hasn't got its new version yet, as the log tells. */
  private readonly reasons = new Map<string, string>();
  private readonly rests: UpdateRests;

  constructor(
    private readonly around: Surroundings,
    /** Begins what has been planned. */
    private readonly begin: Begin,
    clock: Clock,
  ) {
    this.rests = new UpdateRests(around.storage, clock);
  }

  /** Plans the update that a device needs, and drops the plan of one that needs none any more. */
  consider(device: DeviceFirmware, needsAnotherConnection: boolean): void {
    const { scheduler } = this.around;
    const { deviceId, serialNumber } = device;
    if (!needsAnotherConnection) scheduler.takeUpRequestedUpdate(device);
    this.rests.endIfArrived(device);
    if (!device.isUpdateRequired) scheduler.dropAutomaticUpdate(serialNumber);
    if (this.leftAlone.has(serialNumber)) return;
    const obstacle = this.findObstacle(device);
    if (obstacle) {
      this.note(device, obstacle);
      return scheduler.removeUnableToUpdateDevice(deviceId);
    }
    if (needsAnotherConnection) {
      this.note(device, 'its connection carries no firmware');
      return scheduler.addUnableToUpdateDevices(device);
    }
    const update = this.planned(device, this.begin);
    scheduler.scheduleFirmwareUpdateAfter(timing.DEFAULT_SCHEDULED_TIME_MINUTES, device, update);
  }

  putOff(device: DeviceFirmware, reason: ReasonToWait): void {
    this.note(device, typeof reason === 'number' ? PostponeReason[reason] : reason);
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
    const update = this.planned(device, begin);
    this.around.scheduler.scheduleRequestedUpdate(PUT_OFF_MINUTES, { ...device, updateOptions }, update);
    this.putOff(device, reason);
  }

  /** Whatever is planned for the device gives way. */
  begins({ serialNumber }: DeviceFirmware): void {
    this.leftAlone.set(serialNumber, 'being updated');
    this.reasons.delete(serialNumber);
    this.around.scheduler.cancelScheduledUpdate(serialNumber);
  }

  /** @param version that it was to bring, unless that came from a file */
  ended(device: DeviceFirmware, end: UpdateEnd, version?: string): void {
    const { deviceName, serialNumber, requiredFirmVer } = device;
    if (end === 'waits for the user') this.leftAlone.set(serialNumber, end);
    else this.leftAlone.delete(serialNumber);
    if (end === 'put off') return; // it stays planned
    const isOtherVersion = end === 'installed' && version !== requiredFirmVer?.self;
    if (!isOtherVersion) this.rests.begin(device, end);
    if (end !== 'installed') return this.around.scheduler.cancelScheduledUpdate(serialNumber);
    this.told.delete(deviceName);
    this.around.scheduler.forgetScheduledUpdate(serialNumber);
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

  private findObstacle(device: DeviceFirmware): string | undefined {
    const { serialNumber, requiredFirmVer } = device;
    const [obstacle] = obstacles.find(([, holds]) => holds(device)) ?? [];
    return (
      obstacle ??
      this.rests.reasonFor(device) ??
      this.around.scheduler.findObjection(serialNumber, requiredFirmVer!)
    );
  }

  /** Once for each reason: it may last for days. */
  private note({ deviceName, serialNumber, requiredFirmVer }: DeviceFirmware, reason: string): void {
    if (this.reasons.get(serialNumber) === reason) return;
    this.reasons.set(serialNumber, reason);
    const what = `${deviceName} (${serialNumber}) is not updated to ${requiredFirmVer?.self} now: ${reason}`;
    this.around.logging.info('UpdateService', 'automatic update', what);
  }

  private planned(device: DeviceFirmware, begin: Begin): PlannedUpdate {
    return {
      start: (deviceId, due) => this.run(device, begin(deviceId, due), due),
      remind: (...notice) => this.around.notifier.showForcedFirmwareUpdateNotification(...notice),
    };
  }

  /** Nobody waits for the outcome; the update state shows it. One that couldn't even begin is tried again. */
  private run(device: DeviceFirmware, update: Promise<void>, due: AbortSignal): void {
    update.catch((error: unknown) => {
      if (due.aborted) return; // nobody waits for it any more
      this.around.logging.error('UpdateService', 'a planned update', error);
      const hours = this.rests.begin(device, isUnanswered(error) ? 'not begun' : 'failed');
      this.around.scheduler.postpone(hours * 60, device.serialNumber);
    });
  }
}

/** No firmware has come. Whatever else has failed may have fetched it in vain. */
function isUnanswered(failure: unknown): boolean {
  const { cause } = failure as Error;
  return [failure, cause].some(
    (error) => error instanceof NetworkError || (error instanceof ConnectionError && !error.hasBegun),
  );
}
