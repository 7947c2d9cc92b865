import { enumDeviceType } from '@shared/models';
import { Subject } from 'rxjs';

import { type DeviceAdapter } from './device-adapter';

/** The attached devices in the order in which they came, each once. */
export class DeviceList {
  readonly changed = new Subject<readonly DeviceAdapter[]>();
  readonly attached = new Subject<DeviceAdapter>();
  readonly detached = new Subject<string>();

  private devices: DeviceAdapter[] = [];
  private readonly byId = new Map<string, DeviceAdapter>();

  get all(): readonly DeviceAdapter[] {
    return this.devices;
  }

  get(id: string): DeviceAdapter | undefined {
    return this.byId.get(id);
  }

  holds(device: DeviceAdapter): boolean {
    return this.byId.get(device.deviceId) === device;
  }

  add(device: DeviceAdapter): void {
    if (this.byId.has(device.deviceId)) this.remove(device.deviceId);
    this.devices.push(device);
    this.byId.set(device.deviceId, device);
  }

  /** Makes a new list: whoever is walking through the old one is not disturbed. */
  remove(id: string): void {
    if (this.byId.delete(id)) this.devices = this.devices.filter((device) => device.deviceId !== id);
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
    return this.devices.filter(({ parentDeviceId }) => parentDeviceId === deviceId);
  }
}

/** The name under which a device is shown as somebody's partner. */
export function displayNameOfPartner(device: DeviceAdapter | undefined): string {
  if (!device || !(device.parentDeviceId || device.isDongleDevice)) return '';
  return device.customName || device.deviceName;
}
