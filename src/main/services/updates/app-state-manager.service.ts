import { BehaviorSubject } from 'rxjs';

export class AppStateManagerService {
  /** A device's firmware is being written. */
  readonly deviceUpdateIsInProgress = new BehaviorSubject(false);

  setStateDeviceInUpdateProgress(inProgress: boolean): void {
    this.deviceUpdateIsInProgress.next(inProgress);
  }
}
