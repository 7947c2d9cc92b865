import { createDeviceEvent } from './analytics-events';
import { type AnalyticsService } from './analytics.service';
import { idOf } from '../zor-devices';
import { type DevicesService } from '../devices/devices.service';
import { type NotifierService } from '../windows/notifier.service';

/** An entry of a device's own log: hexadecimal numbers with blanks between them. */
interface DeviceLogEntry {
  readonly 'Raw data'?: string;
}

/** The event type and the first payload by which a headset tells where its microphone arm is. */
const BOOM_ARM = { eventType: 1, payload: 1 };
const IN_PLACE = 1;

/** Hears what devices write into their logs. */
export class DeviceLogging {
  constructor(
    private readonly notifier: Pick<NotifierService, 'showBoomPositionNotification'>,
    private readonly analytics: Pick<AnalyticsService, 'postDeviceEventsAsync'>,
    private readonly devices: Pick<DevicesService, 'getDevice'>,
  ) {}

  async log(source: { readonly deviceID: number }, entry: DeviceLogEntry): Promise<void> {
    const rawData = entry['Raw data'];
    const device = rawData && this.devices.getDevice(idOf(source));
    if (!device) return;
    const [eventType, payload0, payload1, payload2] = numbersOf(rawData);
    await this.analytics.postDeviceEventsAsync([
      createDeviceEvent(device, eventType, payload0, payload1, payload2),
    ]);
    if (eventType === BOOM_ARM.eventType && payload0 === BOOM_ARM.payload)
      this.notifier.showBoomPositionNotification(payload1 === IN_PLACE);
  }
}

/** The last number may be missing, and is 0 then. */
function numbersOf(rawData: string): [number, number, number, number] {
  const [type = '', first = '', second = '', third = '0'] = rawData.split(' ');
  return [hex(type), hex(first), hex(second), hex(third)];
}

const hex = (text: string): number => parseInt(text, 16);
