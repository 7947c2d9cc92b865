import type { DeviceEvents, DeviceType } from '@ostrel/morva-sdk';
import { enumDeviceFeature, type enumNetworkInterface, type enumUploadStatus } from '@shared/models';
import { Subscription } from 'rxjs';

type Listeners = { readonly [Name in keyof DeviceEvents]?: (...args: DeviceEvents[Name]) => unknown };

/** Who wants to know what a device tells. */
export interface DeviceAudience {
  readonly devices: {
    isFeatureSupported(id: string, feature: enumDeviceFeature): Promise<boolean>;
    batteryStatusUpdated(
      device: DeviceType,
      levelInPercent: number,
      isCharging: boolean,
      isBatteryLow: boolean,
      isRemoteControl: boolean,
    ): Promise<void>;
    onOndrixConnectionStatusEvent(id: string, ...event: DeviceEvents['onondrixConnectionStatusEvent']): void;
    networkInterfacesUpdated(id: string): Promise<void>;
    networkStatusUpdated(id: string, networkInterface: enumNetworkInterface): Promise<void>;
    onWLANScanResultEvent(...event: DeviceEvents['onWLANScanResultEvent']): void;
    onWLANConnectionStatusEvent(...event: DeviceEvents['onWLANConnectionStatusEvent']): void;
  };
  readonly bluetooth: {
    onBTPairingListChange(...event: [...DeviceEvents['onBTParingListChange'], id: string]): unknown;
    onDeviceBtnPress(...event: [...DeviceEvents['btnPress'], id: string]): unknown;
  };
  readonly deviceActivity: { onDeviceBtnPress(...event: [...DeviceEvents['btnPress'], id: string]): void };
  readonly hybridSettings: {
    onRingtoneUploadProgress(id: string, status: enumUploadStatus, percentage: number): void;
  };
  readonly video: { onStreamChanged(id: string, isStreaming: boolean): void };
}

export const dongleListeners = (id: string, { bluetooth }: DeviceAudience): Listeners => ({
  onBTParingListChange: (change) => bluetooth.onBTPairingListChange(change, id),
  btnPress: (code, value) => bluetooth.onDeviceBtnPress(code, value, id),
});

export const deviceListeners = (device: DeviceType, id: string, to: DeviceAudience): Listeners => ({
  btnPress: (code, value) => to.deviceActivity.onDeviceBtnPress(code, value, id),
  onUploadProgress: (status, percentage) =>
    // The SDK has an enumeration of its own with the same numbers.
    to.hybridSettings.onRingtoneUploadProgress(id, Number(status), percentage),
  async onBatteryStatusUpdate(level, isCharging, isBatteryLow) {
    const isRemoteControl = await to.devices.isFeatureSupported(id, enumDeviceFeature.RemoteControl);
    await to.devices.batteryStatusUpdated(device, level, isCharging, isBatteryLow, isRemoteControl);
  },
  onCameraStatusEvent: (isStreaming) => to.video.onStreamChanged(id, isStreaming),
  onondrixConnectionStatusEvent: (status) => to.devices.onOndrixConnectionStatusEvent(id, status),
  onNetworkStatusChangedEvent: (networkInterface) =>
    Promise.allSettled([
      to.devices.networkInterfacesUpdated(id),
      to.devices.networkStatusUpdated(id, networkInterface),
    ]),
  onWLANScanResultEvent: (networks) => to.devices.onWLANScanResultEvent(networks),
  onWLANConnectionStatusEvent: (status) => to.devices.onWLANConnectionStatusEvent(status),
});

/** Listens until the subscription ends. */
export function listen(device: DeviceType, listeners: Listeners): Subscription {
  const subscription = new Subscription();
  for (const name of Object.keys(listeners) as (keyof DeviceEvents)[]) {
    const tell = listeners[name] as (...args: unknown[]) => void;
    const listener = (...args: unknown[]) => {
      if (args.length > 0) tell(...args); // A recorded device raises every event once, with nothing to tell.
    };
    device.on(name, listener);
    subscription.add(() => device.off(name, listener));
  }
  return subscription;
}
