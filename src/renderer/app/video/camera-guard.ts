import { type DestroyRef } from '@angular/core';
import { type CameraArgument } from '@shared/contract';
import { CameraGuardEvents, type videoSettingsMethod as Method } from '@shared/events';
import { type CameraState } from '@shared/models';
import { type IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { CameraSettings } from './camera-settings';

/**
 * The settings of a camera that a page changes for a while. Whatever the page has read and handed over is put back on
 * every way out: when the page says so, when its component is destroyed, and by the service process when the page
 * itself is gone.
 *
 * What is still under way in the page then ends with its next step: that neither reaches the camera nor is ever
 * answered. So nothing late disturbs the camera, and nobody is told of a success or failure that didn't happen.
 */
export class CameraGuard extends CameraSettings {
  private free?: Promise<void>;
  private end?: Promise<boolean>;

  constructor(ipc: Pick<IpcWrapperService, 'ask' | 'invoke'>, deviceId: string, owner: DestroyRef) {
    super(ipc, deviceId);
    owner.onDestroy(() => void this.putBack());
  }

  /**
   * Before the page reads how the camera stands: until then it may be on its way back from the page before. Done after
   * 5 s at the latest.
   */
  whenFree(): Promise<void> {
    this.free ??= this.askBack().then(() => undefined);
    return this.free;
  }

  /**
   * Before the page changes something: how it is. What was kept first counts, by whichever page, so a preparation that
   * failed halfway can be tried again.
   */
  keep(state: CameraState): Promise<void> {
    return this.change(() => this.ipc.invoke(CameraGuardEvents.KeepCameraState, this.deviceId, state));
  }

  /** What the user has saved is how the camera shall stand afterwards. */
  saved(state: CameraState): Promise<void> {
    return this.change(() => this.ipc.invoke(CameraGuardEvents.CameraStateSaved, this.deviceId, state));
  }

  /** Each request that changes the camera goes through here, or through `write`. */
  change<Result>(request: () => Promise<Result>): Promise<Result> {
    return this.end ? new Promise(() => undefined) : request();
  }

  override write<M extends Method>(method: M, argument: CameraArgument<M>): Promise<void> {
    return this.change(() => super.write(method, argument));
  }

  /**
   * Done when the camera stands as before, or after 5 s: what it does until then is still done. False when it refused, or
   * may have.
   */
  putBack(): Promise<boolean> {
    this.end ??= this.askBack();
    return this.end;
  }

  private askBack(): Promise<boolean> {
    const answer = this.ipc.invoke(CameraGuardEvents.PutCameraBack, this.deviceId);
    return answer.catch(() => false); // the service process has logged why
  }
}
