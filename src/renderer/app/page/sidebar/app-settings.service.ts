/*
 * Keeps the latest answer in a subject that starts with false, so feedback stays hidden until an
 * event allows it.
 */
import { Injectable, inject } from '@angular/core';
import { MainEvents, RendererEvents } from '@shared/events';
import { BehaviorSubject } from 'rxjs';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';

/** Whether users are asked for feedback at all. */
@Injectable({ providedIn: 'root' })
export class AppSettingsService {
  readonly showFeedback = new BehaviorSubject(false);

  constructor() {
    const ipc = inject(IpcWrapperService);
    // Listening comes before asking, so that the answer can't arrive unheard.
    ipc.on(MainEvents.UpdateShowFeedback, (show) => this.showFeedback.next(show));
    ipc.send(RendererEvents.GetAppSettingShowFeedback);
  }
}
