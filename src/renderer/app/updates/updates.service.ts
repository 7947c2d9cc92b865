import { Injectable, inject } from '@angular/core';
import { EventsDescriptor, RendererEvents, UpdatesEvents } from '@shared/events';
import { BehaviorSubject } from 'rxjs';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';

@Injectable({ providedIn: 'root' })
export class UpdatesService {
  /** Updates that wait for the user. */
  readonly updatesCount = new BehaviorSubject(0);
  readonly isManagedByOndrix$ = new BehaviorSubject(true);

  private readonly ipc = inject(IpcWrapperService);

  async getIsManagedByOndrix(): Promise<boolean> {
    const isManaged = await this.ipc.invoke(EventsDescriptor.GetIsOndrixManaged);
    this.isManagedByOndrix$.next(isManaged);
    return isManaged;
  }

  async checkCloudForUpdate(isNotificationRequired = false): Promise<void> {
    await this.ipc.invoke(UpdatesEvents.CheckCloudForUpdate, isNotificationRequired);
    this.ipc.send(RendererEvents.GetAppSettingsFromStore);
  }
}
