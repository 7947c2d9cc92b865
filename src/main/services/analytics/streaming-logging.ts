import { createStreamingEvent } from './analytics-events';
import { DeviceAdapter } from '../devices/device-adapter';
import { UvcDevice, type UvcDeviceSource } from '../devices/uvc-device';
import { type AnalyticsService } from './analytics.service';

/** Tells analytics when the cameras of the camera API are in use, and how many people they count. */
export class StreamingLogging {
  constructor(private readonly analytics: Pick<AnalyticsService, 'postDeviceStreamingEventsAsync'>) {}

  async log(camera: UvcDeviceSource, isStreaming: boolean, peopleCount?: number): Promise<void> {
    if (!camera.deviceID) return; // it went before it was known
    const device = new DeviceAdapter(new UvcDevice(camera));
    await this.analytics.postDeviceStreamingEventsAsync([
      createStreamingEvent(device, isStreaming, peopleCount),
    ]);
  }
}
