/*
 * Holds an empty list of schedules and handlers with empty bodies, and emits nothing of its own
 * accord.
 */
import { type DeviceFirmware, type FirmwareSchedule } from '@shared/models';
import { BehaviorSubject, Subject } from 'rxjs';

/** Plans nothing, as nothing is ever found to update. */
export class FirmwareSchedulerService {
  readonly currentSchedules: readonly FirmwareSchedule[] = [];
  readonly scheduled$ = new Subject<readonly FirmwareSchedule[]>();
  /**
   * A new subscriber gets the empty list at once, whereas scheduled$ has no value to replay.
   */
  readonly unableToUpdateDevices$ = new BehaviorSubject<DeviceFirmware[]>([]);

  cancelScheduledUpdate(): void {}
  denyAutomaticUpdate(): void {}
  handleAutoUpdateSettingChange(): void {}
}
