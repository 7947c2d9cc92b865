import { timing } from '@shared/models';

import { within } from '../../helpers/time';
import {
  createAttachEvent,
  createDetachEvent,
  type MorvaDeviceInfoEvent,
} from '../analytics/analytics-events';
import { type DeviceAdapter } from './device-adapter';
import { type DeviceList } from './device-list';
import { type Neighbours } from './neighbours';

const SOURCE = 'devices.service';

/** After a wake from sleep the network needs a moment. */
const NETWORK_SETTLES_MS = 60_000;
const CLOUD_MS = 2_000;

/** Tells analytics which devices are attached. Nothing waits for it long, and nothing fails with it. */
export class DeviceReports {
  constructor(
    private readonly devices: DeviceList,
    private readonly around: Neighbours,
  ) {}

  start(): void {
    setInterval(() => void this.AnalyticsHeartbeat(), timing.APP_CONFIGURATION_ANALYTICS_HEARTBEAT).unref();
  }

  sendAttachAnalyticsEvent(device: DeviceAdapter): Promise<void> {
    return this.post(device, createAttachEvent);
  }

  sendDetachAnalyticsEvent(device: DeviceAdapter): Promise<void> {
    return this.post(device, createDetachEvent);
  }

  async AnalyticsHeartbeat(): Promise<void> {
    this.around.log.info(SOURCE, 'analytics-heartbeat');
    await new Promise((resolve) => setTimeout(resolve, NETWORK_SETTLES_MS).unref());
    for (const device of this.devices.all) await this.sendAttachAnalyticsEvent(device);
  }

  private async post(
    device: DeviceAdapter,
    event: (device: DeviceAdapter) => MorvaDeviceInfoEvent,
  ): Promise<void> {
    // A device that restarts in order to be updated has neither come nor gone.
    if (device.isInFirmwareUpdateMode && this.around.appState.deviceUpdateIsInProgress.value) return;
    try {
      await within(CLOUD_MS, this.around.analytics.postDeviceDetectionEventsAsync([event(device)]));
    } catch (error) {
      this.around.log.warn(SOURCE, `${device.deviceName} was not reported to analytics`, error);
    }
  }
}
