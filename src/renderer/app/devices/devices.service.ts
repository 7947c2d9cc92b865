import { Injectable, inject } from '@angular/core';
import { EventsDescriptor } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { BehaviorSubject } from 'rxjs';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';

/** This window's list of attached devices, kept in step with the service process. */
@Injectable({ providedIn: 'root' })
export class DevicesService {
  readonly devicesListChanged = new BehaviorSubject<SerializedDevice[]>([]);

  constructor() {
    const ipc = inject(IpcWrapperService);
    ipc.on(EventsDescriptor.DeviceAttached, (device) => this.add(device));
    ipc.on(EventsDescriptor.DeviceUpdated, (device) => this.replace(device));
    ipc.on(EventsDescriptor.DeviceDettached, (deviceId) => this.remove(deviceId));
    void ipc
      .invoke(EventsDescriptor.RequestConnectedDevices)
      .then((devices) => devices.forEach((device) => this.add(device)));
  }

  private add(device: SerializedDevice): void {
    const devices = this.devicesListChanged.value;
    if (devices.some(({ deviceId }) => deviceId === device.deviceId)) return;
    this.devicesListChanged.next([...devices, device]);
  }

  private replace(device: SerializedDevice): void {
    this.devicesListChanged.next(
      this.devicesListChanged.value.map((other) => (other.deviceId === device.deviceId ? device : other)),
    );
  }

  private remove(deviceId: string): void {
    this.devicesListChanged.next(
      this.devicesListChanged.value.filter((device) => device.deviceId !== deviceId),
    );
  }
}
