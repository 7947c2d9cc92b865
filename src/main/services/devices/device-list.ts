import { enumDeviceType } from '@shared/models';
import { Subject } from 'rxjs';

import { type DeviceAdapter } from './device-adapter';

/**
 * The attached devices in the order in which they came, each once. A headset can be connected in several ways at once: it
 * is listed by one of them, and the others stand by.
 */
export class DeviceList {
  readonly changed = new Subject<readonly DeviceAdapter[]>();
  readonly attached = new Subject<DeviceAdapter>();
  readonly detached = new Subject<string>();
  /** Each connection that is ready for use, also one that stands by. */
  readonly connected = new Subject<DeviceAdapter>();

  /** By id. An entry keeps its place when another connection takes over. */
  private readonly listed = new Map<string, DeviceAdapter>();
  /** In the order in which they came, listed or not. */
  private readonly connections = new Set<DeviceAdapter>();

  /** Each time a new list: whoever is walking through an old one is not disturbed. */
  get all(): readonly DeviceAdapter[] {
    return [...this.listed.values()];
  }

  get allConnections(): readonly DeviceAdapter[] {
    return [...this.connections];
  }

  get(id: string): DeviceAdapter | undefined {
    return this.listed.get(id);
  }

  /** Whether the connection is still there, listed or not. */
  holds(device: DeviceAdapter): boolean {
    return this.connections.has(device);
  }

  /** It isn't listed yet. */
  add(device: DeviceAdapter): void {
    for (const other of this.connectionsOf(device))
      if (other.connection === device.connection) this.remove(other); // its detach was missed
    this.connections.add(device);
  }

  /** Lists the device by this connection, in the place of another one if need be. */
  list(device: DeviceAdapter): void {
    this.listed.set(device.deviceId, device);
  }

  remove(device: DeviceAdapter): void {
    this.connections.delete(device);
    if (this.get(device.deviceId) === device) this.listed.delete(device.deviceId);
  }

  /** All ways in which the device is connected. */
  connectionsOf({ deviceId }: DeviceAdapter): DeviceAdapter[] {
    return this.allConnections.filter((one) => one.deviceId === deviceId);
  }

  typeOf(id: string): enumDeviceType {
    const device = this.get(id);
    if (!device) return enumDeviceType.Unknown;
    if (device.isNonZorDevice) return enumDeviceType.NonZor;
    return device.isZorDevice ? enumDeviceType.Zor : enumDeviceType.Uvc;
  }

  /** A headset and the dongle or base that it reaches the computer through are each other's partner. */
  partnerOf(device: DeviceAdapter): DeviceAdapter | undefined {
    if (device.parentDeviceId) return this.get(device.parentDeviceId);
    // Only a DECT dongle belongs to one headset; others know theirs from the headset's side.
    return device.isDectDongleDevice ? this.behind(device)[0] : undefined;
  }

  /** The headsets that reach the computer through the device. */
  behind({ deviceId }: DeviceAdapter): DeviceAdapter[] {
    return this.all.filter(({ parentDeviceId }) => parentDeviceId === deviceId);
  }
}

/** The name under which a device is shown as somebody's partner. */
export function displayNameOfPartner(device: DeviceAdapter | undefined): string {
  if (!device || !(device.parentDeviceId || device.isDongleDevice)) return '';
  return device.customName || device.deviceName;
}
