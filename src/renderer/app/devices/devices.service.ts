import { Injectable, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import {
  type MorvaDeviceSetting,
  type NetworkStatus,
  type SerializedDevice,
  type StreamingStatus,
  type WlanNetwork,
  type enumWLANConnectionStatus,
} from '@shared/models';
import { BehaviorSubject, ReplaySubject, Subject } from 'rxjs';
import { LoggingService } from '../window/logging.service';
import { pageNameLines } from './device-name';
import { DeviceRequests } from './device-requests';
import { DevicesStoreService, type ListedDevice } from './devices-store.service';
import { UnsavedEditsService } from '../window/unsaved-edits.service';

/** Dongles that know their headset from the factory. */
const donglesWithoutPairing = new Set([
  ...[0xa345, 0xa346, 0xa347],
  ...[0x1130, 0x1131, 0x1132, 0x1133, 0x1134, 0x1135, 0x1136],
]);

/** This window's devices: the list in step with the service process, the current one, and all that can be asked. */
@Injectable({ providedIn: 'root' })
export class DevicesService extends DeviceRequests {
  private readonly log = inject(LoggingService);
  private readonly router = inject(Router);
  private readonly store = inject(DevicesStoreService);
  private readonly unsavedEdits = inject(UnsavedEditsService);

  /** Every attached device; the newest last. */
  readonly devices = this.store.devices;
  readonly devicesListChanged = this.store.changed$;
  /** Before the first answer nobody knows whether there are devices. */
  readonly listing = signal<'asked' | 'known' | 'failed'>('asked');

  private readonly currentDeviceId = signal<string | undefined>(undefined);
  /** The device whose page is shown. */
  readonly currentDevice = computed(() =>
    this.devices().find(({ deviceId }) => deviceId === this.currentDeviceId()),
  );

  /** Records of devices that have got another name. */
  readonly deviceNamesUpdated = new Subject<SerializedDevice>();
  readonly deviceSettingsChanged = new Subject<{ deviceId: string; settings: MorvaDeviceSetting[] }>();
  /** The dongle that the pairing page is to search with, until it does. */
  readonly dongleToSearchWith = signal<string | undefined>(undefined);
  /** Of whichever camera told last. */
  readonly streamingStatus = new BehaviorSubject<StreamingStatus | undefined>(undefined);
  readonly streamingStatus$ = this.streamingStatus.asObservable();
  readonly networkStatusChanged = new Subject<NetworkStatus>();
  readonly ondrixConnectionStatusChanged = new ReplaySubject<{ deviceId: string; status: boolean | number }>(
    1,
  );
  readonly onWLANScanResultEvent = new Subject<{ deviceId: string; networks: WlanNetwork[] }>();
  /** What a device that was told to connect, or lost its network, says of it. */
  readonly onWLANConnectionStatusEvent = new Subject<{
    deviceId: string;
    status: enumWLANConnectionStatus;
  }>();

  constructor() {
    super();
    this.followDevices();
    this.followNetworks();
    void this.loadDevices();
  }

  async loadDevices(): Promise<void> {
    this.listing.set('asked');
    // The news that a device has gone may overtake an answer that lists it.
    const gone = new Set<string>();
    const stop = this.ipc.on(EventsDescriptor.DeviceDettached, (deviceId) => gone.add(deviceId));
    try {
      const devices = await this.ipc.invoke(EventsDescriptor.RequestConnectedDevices);
      for (const device of devices) if (!gone.has(device.deviceId)) this.store.addDevice(device);
      this.listing.set('known');
    } catch (error) {
      this.log.error('devices.service', 'loadDevices', error);
      this.listing.set('failed');
    } finally {
      stop();
    }
  }

  getDevices(): readonly SerializedDevice[] {
    return this.store.getDevices();
  }

  getDevice(deviceId: string | undefined): SerializedDevice | undefined {
    return this.store.getDevice(deviceId);
  }

  setCurrentDevice(deviceId: string | undefined): void {
    this.currentDeviceId.set(deviceId);
  }

  /** Shows the page of the device, unless the user rather keeps what has not been saved. */
  async openDevice(deviceId: string): Promise<void> {
    if (deviceId !== this.currentDeviceId() && !(await this.unsavedEdits.mayLeave())) return;
    this.setCurrentDevice(deviceId);
    await this.router.navigateByUrl('/devices/device');
  }

  async openPairing(dongleId?: string): Promise<void> {
    await this.router.navigateByUrl('/pairing');
    // The user may want to stay with unsaved edits.
    if (this.router.url === '/pairing') this.dongleToSearchWith.set(dongleId);
  }

  shouldShowPairingButton(device: SerializedDevice | undefined): boolean {
    if (!device?.isDongleDevice || !device.bt || device.isRestarting) return false;
    return !donglesWithoutPairing.has(device.productId);
  }

  getDisplayNameDividedByWhitespace(device: SerializedDevice): string[] {
    return pageNameLines(device);
  }

  /** The rows of the settings view. Whoever watches a setting hears them too. */
  async getDeviceSettings(deviceId: string): Promise<MorvaDeviceSetting[]> {
    const settings = await this.ipc.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId });
    this.deviceSettingsChanged.next({ deviceId, settings });
    return settings;
  }

  private followDevices(): void {
    const { ipc, store } = this;
    ipc.on(EventsDescriptor.DeviceAttached, (device, place) => this.onDeviceConnected({ ...device, place }));
    ipc.on(EventsDescriptor.DeviceUpdated, (device, hasNewName) => this.onDeviceUpdated(device, hasNewName));
    ipc.on(EventsDescriptor.DeviceDettached, (deviceId) => store.removeDevice(deviceId));
    ipc.on(EventsDescriptor.DeviceBatteryStatusUpdated, (deviceId, batteryStatus) =>
      store.patch(deviceId, { batteryStatus }),
    );
    ipc.on(EventsDescriptor.DeviceBluetoothDataUpdated, (deviceId, bt) => store.patch(deviceId, { bt }));
    ipc.on(EventsDescriptor.DeviceStreamingStatusUpdated, (deviceId, streamingStatus) => {
      if (!store.hasDevice(deviceId)) return;
      store.patch(deviceId, { streamingStatus });
      this.streamingStatus.next(streamingStatus);
    });
  }

  private followNetworks(): void {
    const { ipc } = this;
    ipc.on(EventsDescriptor.NetworkStatusChanged, (status) => this.networkStatusChanged.next(status));
    ipc.on(EventsDescriptor.OndrixConnectionStatusChanged, (change) =>
      this.ondrixConnectionStatusChanged.next(change),
    );
    ipc.on(EventsDescriptor.OnWLANScanResultEvent, (networks, deviceId) =>
      this.onWLANScanResultEvent.next({ deviceId, networks }),
    );
    ipc.on(EventsDescriptor.OnWLANConnectionStatusEvent, (status, deviceId) =>
      this.onWLANConnectionStatusEvent.next({ deviceId, status }),
    );
  }

  /** A window that has opened while the device was still being asked about itself lists it already, but half known. */
  private onDeviceConnected(device: ListedDevice): void {
    if (this.store.hasDevice(device.deviceId)) this.store.deviceUpdated(device);
    else this.store.addDevice(device);
  }

  private onDeviceUpdated(device: SerializedDevice, hasNewName: boolean): void {
    if (!this.store.hasDevice(device.deviceId)) return;
    this.store.deviceUpdated(device);
    if (hasNewName) this.deviceNamesUpdated.next(device);
  }
}
