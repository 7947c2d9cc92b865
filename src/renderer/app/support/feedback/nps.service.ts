/*
 * Keeps the latest list of rated products for whoever subscribes and passes new ratings on over
 * IPC. It asks for the ratings once, on creation; later lists arrive as events.
 */
import { Injectable, inject } from '@angular/core';
import { EventsDescriptor, NpsFeedbackEvents } from '@shared/events';
import { type ConnectedDevices, type SerializedDevice } from '@shared/models';
import { BehaviorSubject } from 'rxjs';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';

/** Which products have been rated, and whether early adopters are asked. */
@Injectable({ providedIn: 'root' })
export class NpsService {
  readonly npsDevices = new BehaviorSubject<ConnectedDevices[]>([]);

  private readonly ipc = inject(IpcWrapperService);
  private feedbackActionEnabled?: Promise<boolean>;

  /**
   * Listens before asking, so the answer can't be missed.
   */
  constructor() {
    this.ipc.on(EventsDescriptor.NpsDevicesChanged, (products) => this.npsDevices.next(products));
    this.ipc.send(NpsFeedbackEvents.GetRatings);
  }

  setRatingInStorage({ deviceId }: Pick<SerializedDevice, 'deviceId'>): void {
    this.ipc.send(NpsFeedbackEvents.SetRating, deviceId);
  }

  isFeedbackActionEnabled(): Promise<boolean> {
    // The promise is kept rather than its result, so callers that come before the answer share one
    // request.
    this.feedbackActionEnabled ??= this.ipc
      .ask(NpsFeedbackEvents.GetFeedbackActionEnabled)
      .then(([isEnabled]) => isEnabled);
    return this.feedbackActionEnabled;
  }
}
