import { Injectable, inject, signal } from '@angular/core';
import { NpsFeedbackEvents } from '@shared/events';
import { BehaviorSubject } from 'rxjs';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';

/** What the rail shares with the pages beside it. */
@Injectable({ providedIn: 'root' })
export class SidebarNpsService {
  /** Attached devices that wait for a rating. */
  readonly npsCount = new BehaviorSubject(0);
  /** The child page is on its way out: set it, and the rail leads back. */
  readonly isLeaving = signal(false);
  readonly isBackDisabled$ = new BehaviorSubject(false);

  constructor() {
    const ipc = inject(IpcWrapperService);
    ipc.on(NpsFeedbackEvents.SetNpsCount, (count) => this.npsCount.next(count));
    ipc.send(NpsFeedbackEvents.GetNpsCount);
  }
}
