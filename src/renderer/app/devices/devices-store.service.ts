import { Injectable, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type DeviceAdapter, type SerializedDevice } from '@shared/models';
import { BehaviorSubject, type Observable } from 'rxjs';

export type ListedDevice = SerializedDevice & Pick<DeviceAdapter, 'place'>;
type Devices = readonly ListedDevice[];

/**
 * The devices that this window knows, in the order of their places. Records and lists are never changed in place:
 * whoever shows a device sees by its record whether there is anything to draw.
 */
@Injectable({ providedIn: 'root' })
export class DevicesStoreService {
  private readonly list = new BehaviorSubject<Devices>([]);
  readonly changed$: Observable<Devices> = this.list;
  readonly devices: Signal<Devices> = toSignal(this.list, { requireSync: true });

  getDevices(): Devices {
    return this.list.value;
  }

  getDevice(deviceId: string | undefined): SerializedDevice | undefined {
    return this.list.value.find((device) => device.deviceId === deviceId);
  }

  hasDevice(deviceId: string): boolean {
    return !!this.getDevice(deviceId);
  }

  /** A device is listed once, however often it is announced. */
  addDevice(device: ListedDevice): void {
    if (!this.hasDevice(device.deviceId)) this.list.next([...this.list.value, device].sort(byPlace));
  }

  deviceUpdated(device: ListedDevice): void {
    this.change(device.deviceId, () => device);
  }

  /** Sets some fields of a listed device. */
  patch(deviceId: string, fields: Partial<SerializedDevice>): void {
    this.change(deviceId, (device) => ({ ...device, ...fields }));
  }

  removeDevice(deviceId: string): void {
    if (this.hasDevice(deviceId))
      this.list.next(this.list.value.filter((device) => device.deviceId !== deviceId));
  }

  private change(deviceId: string, changed: (device: ListedDevice) => ListedDevice): void {
    if (this.hasDevice(deviceId))
      this.list.next(
        this.list.value
          .map((device) => (device.deviceId === deviceId ? changed(device) : device))
          .sort(byPlace),
      );
  }
}

const byPlace = (one: ListedDevice, other: ListedDevice): number =>
  (one.place ?? Number.MAX_VALUE) - (other.place ?? Number.MAX_VALUE);
