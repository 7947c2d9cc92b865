import { Injectable, inject } from '@angular/core';
import { EventsDescriptor } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';
import { LoggingService } from '../logging.service';
import { DevicesStoreService } from './devices-store.service';

/** This window's view of the attached devices, kept in step with the service process. */
@Injectable({ providedIn: 'root' })
export class DevicesService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly store = inject(DevicesStoreService);

  /** Every attached device; the newest last. */
  readonly devices = this.store.devices;
  readonly devicesListChanged = this.store.changed$;

  constructor() {
    this.ipc.on(EventsDescriptor.DeviceAttached, (device) => this.store.addDevice(device));
    this.ipc.on(EventsDescriptor.DeviceUpdated, (device) => this.store.deviceUpdated(device));
    this.ipc.on(EventsDescriptor.DeviceDettached, (deviceId) => this.store.removeDevice(deviceId));
    this.ipc.on(EventsDescriptor.DeviceBatteryStatusUpdated, (deviceId, batteryStatus) =>
      this.store.patch(deviceId, { batteryStatus }),
    );
    void this.loadDevices();
  }

  getDevices(): readonly SerializedDevice[] {
    return this.store.getDevices();
  }

  getDevice(deviceId: string): SerializedDevice | undefined {
    return this.store.getDevice(deviceId);
  }

  private async loadDevices(): Promise<void> {
    try {
      const devices = await this.ipc.invoke(EventsDescriptor.RequestConnectedDevices);
      devices.forEach((device) => this.store.addDevice(device));
    } catch (error) {
      this.log.error('devices.service', 'loadDevices', error);
    }
  }
}
