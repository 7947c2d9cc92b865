/*
 * Turns each device event into one message for a fixed group of windows: main and tray for
 * presence and battery, the camera windows for streaming, main alone for the rest. Attaching and
 * updating first write a place from the shared DevicePlaces onto the device, and detaching gives
 * that place up or sets it aside. Nothing is queued or awaited here.
 */
import { EventsDescriptor } from '@shared/events';
import {
  type BatteryStatus,
  type enumWLANConnectionStatus,
  type MorvaBluetoothDevice,
  type NetworkStatus,
  type StreamingStatus,
  type WlanNetwork,
  type WlanScanEntry,
} from '@shared/models';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type WindowService } from './window.service';
import { DevicePlaces } from './device-places';
import { cameraWindows, mainAndTrayWindows, mainWindows } from './audience';

/** Tells the windows what happens to devices. A window that opens later asks for the devices itself. */
export class DeviceEventsSender {
  private readonly places = new DevicePlaces();

  constructor(
    private readonly windows: Pick<WindowService, 'messageWindows'>,
    private readonly network: { mapWlanPropertiesIntoProtocols(networks: WlanScanEntry[]): WlanNetwork[] },
    private readonly appState: { readonly deviceUpdateIsInProgress: { readonly value: boolean } },
  ) {}

  deviceAttached(device: DeviceAdapter): void {
    device.place = this.places.of(device);
    this.windows.messageWindows(
      mainAndTrayWindows,
      EventsDescriptor.DeviceAttached,
      device.toJSON(),
      device.place,
    );
  }

  deviceDettached(deviceId: string): void {
    // The flag is read at the moment of leaving. While an update runs, any device that leaves has
    // its place set aside: one at place 2 that returns with the same serial number gets 2 again.
    // Otherwise it counts as new and goes to the end.
    this.places.leave(deviceId, this.appState.deviceUpdateIsInProgress.value);
    this.windows.messageWindows(mainAndTrayWindows, EventsDescriptor.DeviceDettached, deviceId);
  }

  deviceUpdated(device: DeviceAdapter, namesChanged: boolean): void {
    // An id that is still listed keeps its place, so an update doesn't move the device. The call
    // also records a changed serial number or update mode, by which the device is found again
    // later.
    device.place = this.places.of(device);
    this.windows.messageWindows(mainAndTrayWindows, EventsDescriptor.DeviceUpdated, device, namesChanged);
  }

  deviceBatteryUpdated(deviceId: string, battery: BatteryStatus): void {
    this.windows.messageWindows(
      mainAndTrayWindows,
      EventsDescriptor.DeviceBatteryStatusUpdated,
      deviceId,
      battery,
    );
  }

  deviceBluetoothDataUpdated(deviceId: string, bt: MorvaBluetoothDevice): void {
    this.windows.messageWindows(mainWindows, EventsDescriptor.DeviceBluetoothDataUpdated, deviceId, bt);
  }

  deviceStreamingUpdated(deviceId: string, status: StreamingStatus): void {
    this.windows.messageWindows(
      cameraWindows,
      EventsDescriptor.DeviceStreamingStatusUpdated,
      deviceId,
      status,
    );
  }

  deviceNetworkStatusChanged(status: NetworkStatus): void {
    this.windows.messageWindows(mainWindows, EventsDescriptor.NetworkStatusChanged, status);
  }

  ondrixConnectionStatusEvent(deviceId: string, status: boolean): void {
    this.windows.messageWindows(mainWindows, EventsDescriptor.OndrixConnectionStatusChanged, {
      deviceId,
      status,
    });
  }

  onWLANScanResultEvent(deviceId: string, found: WlanScanEntry[]): void {
    const networks = this.network.mapWlanPropertiesIntoProtocols(found);
    // In both WLAN messages the device id comes last, not first as for battery and streaming; the
    // arguments go by position.
    this.windows.messageWindows(mainWindows, EventsDescriptor.OnWLANScanResultEvent, networks, deviceId);
  }

  onWLANConnectionStatusChanged(deviceId: string, status: enumWLANConnectionStatus): void {
    this.windows.messageWindows(mainWindows, EventsDescriptor.OnWLANConnectionStatusEvent, status, deviceId);
  }
}
