import { type Identified, isSameDevice } from './same-device';

/** One way in which a device is connected to the computer. */
export interface Connection extends Identified {
  /** The dongle or base that the device is behind. */
  readonly parentDeviceId?: string;
  readonly connectionType?: number;
}

/**
 * Those of the device, of each dongle or base that it is behind, and of all other headsets there. Whatever is done to one
 * of them passes the way that the others need.
 */
export function connectionsSharedWith(
  device: Identified,
  connections: ReadonlySet<Connection>,
): Connection[] {
  const all = [...connections];
  const own = all.filter((one) => isSameDevice(one, device));
  const ways = new Set(own.flatMap(({ deviceId, parentDeviceId = deviceId }) => [deviceId, parentDeviceId]));
  return all.filter(
    ({ deviceId, parentDeviceId = deviceId }) => ways.has(deviceId) || ways.has(parentDeviceId),
  );
}
