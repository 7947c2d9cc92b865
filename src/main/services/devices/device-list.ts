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

  private devices: DeviceAdapter[] = [];
  private readonly byId = new Map<string, DeviceAdapter>();
  private readonly connections = new Map<string, DeviceAdapter>();

  get all(): readonly DeviceAdapter[] {
    return this.devices;
  }

  /** Those that stand by, too. */
  get allConnections(): DeviceAdapter[] {
    return [...this.connections.values()];
  }

  get(id: string): DeviceAdapter | undefined {
    return this.byId.get(id);
  }

  /** Whether the device is still attached, listed or standing by. */
  holds(device: DeviceAdapter): boolean {
    return this.connections.get(device.connection) === device;
  }

  /** A headset that is listed already stays listed as it is. */
  add(device: DeviceAdapter): void {
    this.remove(device);
    this.connections.set(device.connection, device);
    if (!this.listed(device)) this.list(device);
  }

  /** Lists the device by this connection, in the place of another one if need be. */
  list(device: DeviceAdapter): void {
    const former = this.listed(device);
    if (former === device) return;
    this.devices = former
      ? this.devices.map((other) => (other === former ? device : other))
      : [...this.devices, device];
    this.byId.set(device.deviceId, device);
  }

  /** Makes a new list: whoever is walking through the old one is not disturbed. */
  remove({ connection }: DeviceAdapter): void {
    const gone = this.connections.get(connection);
    this.connections.delete(connection);
    if (!gone || this.listed(gone) !== gone) return;
    this.byId.delete(gone.deviceId);
    this.devices = this.devices.filter((device) => device !== gone);
  }

  /** The record by which the device is listed, maybe by another connection. */
  listed(device: DeviceAdapter): DeviceAdapter | undefined {
    return this.byId.get(device.deviceId);
  }

  /** One that is attached, listed or standing by. */
  connection(id: string): DeviceAdapter | undefined {
    return this.connections.get(id) ?? this.byId.get(id);
  }

  /** All ways in which the device is connected, in the order in which they came. */
  connectionsOf(device: DeviceAdapter): DeviceAdapter[] {
    return this.allConnections.filter(({ deviceId }) => deviceId === device.deviceId);
  }

  typeOf(id: string): enumDeviceType {
    const device = this.connection(id);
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
    return this.devices.filter(({ parentDeviceId }) => parentDeviceId === deviceId);
  }
}

/** The name under which a device is shown as somebody's partner. */
export function displayNameOfPartner(device: DeviceAdapter | undefined): string {
  if (!device || !(device.parentDeviceId || device.isDongleDevice)) return '';
  return device.customName || device.deviceName;
}
