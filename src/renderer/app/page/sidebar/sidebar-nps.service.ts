import { Injectable, inject } from '@angular/core';
import { NpsFeedbackEvents } from '@shared/events';
import { BehaviorSubject, Subject } from 'rxjs';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';

/** What the rail shares with the pages beside it. */
@Injectable({ providedIn: 'root' })
export class SidebarNpsService {
  /** Attached devices that wait for a rating. */
  readonly npsCount = new BehaviorSubject(0);
  /** The rail has started to go back. */
  readonly leaving$ = new Subject<void>();
  /** A page asks the rail to go back. */
  readonly back$ = new Subject<void>();
  readonly isBackDisabled$ = new BehaviorSubject(false);
  /** Each page has a rail of its own: the next one takes over the focus of the item that led there. */
  focusedItem?: string;

  constructor() {
    const ipc = inject(IpcWrapperService);
    ipc.on(NpsFeedbackEvents.SetNpsCount, (count) => this.npsCount.next(count));
    ipc.send(NpsFeedbackEvents.GetNpsCount);
  }

  isLeaving(): void {
    this.leaving$.next();
  }

  goBack(): void {
    this.back$.next();
  }
}
