/*
 * Turns each kind of device news into one push on one channel, with the audience fixed per method.
 * Main and tray windows hear of devices that come, go or change and of their batteries; streaming
 * status reaches the camera windows too; Bluetooth, network and connection news goes to main
 * windows alone. The methods all end in the private `tell`, which adds the window service. No
 * message is stored or repeated, so a window that isn't open misses it.
 */
import { type PushChannel, type PushedOf } from '@shared/contract';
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
import { type DeviceAdapter } from '../models/device-adapter';
import { type WindowService } from '../services/window.service';
import { type Audience, cameraWindows, mainAndTrayWindows, mainWindows, tell } from './audience';

/** Tells the windows what happens to devices. A window that opens later asks for the devices itself. */
export class DeviceEventsSender {
  /**
   * Both dependencies are typed by the one method that is used, so any object with that method
   * will do.
   */
  constructor(
    private readonly windows: Pick<WindowService, 'messageWindows'>,
    private readonly network: { mapWlanPropertiesIntoProtocols(networks: WlanScanEntry[]): WlanNetwork[] },
  ) {}

  deviceAttached(device: DeviceAdapter): void {
    // What is sent is the result of `toJSON`, not the adapter itself.
    this.tell(mainAndTrayWindows, EventsDescriptor.DeviceAttached, device.toJSON());
  }

  deviceDettached(deviceId: string): void {
    this.tell(mainAndTrayWindows, EventsDescriptor.DeviceDettached, deviceId);
  }

  deviceUpdated(device: DeviceAdapter, namesChanged: boolean): void {
    this.tell(mainAndTrayWindows, EventsDescriptor.DeviceUpdated, device, namesChanged);
  }

  deviceBatteryUpdated(deviceId: string, battery: BatteryStatus): void {
    this.tell(mainAndTrayWindows, EventsDescriptor.DeviceBatteryStatusUpdated, deviceId, battery);
  }

  deviceBluetoothDataUpdated(deviceId: string, bt: MorvaBluetoothDevice): void {
    this.tell(mainWindows, EventsDescriptor.DeviceBluetoothDataUpdated, deviceId, bt);
  }

  deviceStreamingUpdated(deviceId: string, status: StreamingStatus): void {
    this.tell(cameraWindows, EventsDescriptor.DeviceStreamingStatusUpdated, deviceId, status);
  }

  deviceNetworkStatusChanged(status: NetworkStatus): void {
    this.tell(mainWindows, EventsDescriptor.NetworkStatusChanged, status);
  }

  ondrixConnectionStatusEvent(deviceId: string, status: boolean): void {
    // The id and the status travel as one object here, not as two arguments as with the streaming
    // status, and listeners have to unpack them accordingly.
    this.tell(mainWindows, EventsDescriptor.OndrixConnectionStatusChanged, { deviceId, status });
  }

  onWLANScanResultEvent(found: WlanScanEntry[]): void {
    // Pages get the mapped networks, not the raw scan entries. There is no test for an empty scan,
    // so that is passed on too.
    const networks = this.network.mapWlanPropertiesIntoProtocols(found);
    this.tell(mainWindows, EventsDescriptor.OnWLANScanResultEvent, networks);
  }

  onWLANConnectionStatusChanged(status: enumWLANConnectionStatus): void {
    this.tell(mainWindows, EventsDescriptor.OnWLANConnectionStatusEvent, status);
  }

  /**
   * `PushedOf<C>` ties the arguments to the channel, so a payload that doesn't fit the contract
   * fails to compile.
   */
  private tell<C extends PushChannel>(audience: Audience, channel: C, ...args: PushedOf<C>): void {
    // The bare name is the function imported from `audience`, not this method, so nothing
    // recurses.
    tell(this.windows, audience, channel, ...args);
  }
}
