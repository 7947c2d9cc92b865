import { enumAPIReturnCode } from '@shared/models';
import { type DeviceActivityService } from '../services/devices/device-activity.service';

export interface UpdateGuard {
  readonly deviceActivity: Pick<DeviceActivityService, 'isBeingUpdated'>;
}

/**
 * For whatever may restart a device or end its connections. The page of a running update leaves nothing else to press, but
 * what a page sends is no proof of that, and a dongle that restarts while its headset is written to leaves that broken.
 */
export function refuseDuringUpdate({ deviceActivity }: UpdateGuard, deviceId: string): void {
  if (!deviceActivity.isBeingUpdated(deviceId)) return;
  const code = enumAPIReturnCode.Device_BadState;
  throw Object.assign(new Error('A firmware update needs the device'), { code });
}
