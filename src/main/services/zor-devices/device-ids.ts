import type { DeviceType } from '@ostrel/morva-sdk';
import { randomBytes } from 'node:crypto';

type Numbered = Pick<DeviceType, 'deviceID'>;

/** Those of connections that came later than their device, and of the dongles that they go through. */
const known = new WeakMap<object, { readonly id: string; readonly parentId?: string }>();

/**
 * The id by which the program knows a device: the number of the connection that it came with. It stays when the device
 * is connected in another way, or has another number after a restart.
 */
export const idOf = (device: Numbered): string => known.get(device)?.id ?? String(device.deviceID);

/** The dongle or base that the device is reached through. */
export const parentIdOf = (
  device: Numbered & Partial<Pick<DeviceType, 'parentDeviceId'>>,
): string | undefined => known.get(device)?.parentId ?? device.parentDeviceId?.toString();

/** Pages can't guess it: whatever guards a device knows it by its id alone. */
const mark = randomBytes(8).toString('hex');

/** What this one connection is asked by, also while another one speaks for the device. */
export const connectionOf = (device: Numbered): string => `${device.deviceID}-${mark}`;

/** Before anybody asks for it. */
export function giveId(device: DeviceType, id: string, parentId?: string): void {
  known.set(device, { id, parentId });
}
