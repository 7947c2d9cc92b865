import { Injectable, inject } from '@angular/core';
import { VideoStreamingEvents } from '@shared/events';
import { type enumStreamType } from '@shared/models';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';
import { DevicesService } from './devices.service';

/** The pictures of cameras, as this window shares them with others. */
@Injectable({ providedIn: 'root' })
export class StreamsService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly devices = inject(DevicesService);

  /** Another program uses the camera. It streams for our own previews as well. */
  async isStreamOccupied(deviceId: string, streamTypes: readonly enumStreamType[]): Promise<boolean> {
    const previews = await Promise.all(
      streamTypes.map((type) => this.ipc.invoke(VideoStreamingEvents.GetActiveStreamId, deviceId, type)),
    );
    return !previews.some(Boolean) && this.devices.getDeviceStreamingStatus(deviceId);
  }
}
