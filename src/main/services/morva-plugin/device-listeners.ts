import type { DeviceEvents, DeviceType } from '@ostrel/morva-sdk';
import { enumDeviceFeature } from '@shared/models';
import { Subscription } from 'rxjs';
import { type BluetoothService } from '../bluetooth/bluetooth.service';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type DevicesService } from '../devices/devices.service';
import { type HybridSettingsService } from '../hybrid-settings/hybrid-settings.service';
import { type VideoService } from '../cameras/video.service';

type Listeners = { readonly [Name in keyof DeviceEvents]?: (...args: DeviceEvents[Name]) => unknown };

/** Who wants to know what a device tells. */
export interface DeviceAudience {
  readonly devices: Pick<
    DevicesService,
    | 'isFeatureSupported'
    | 'batteryStatusUpdated'
    | 'onOndrixConnectionStatusEvent'
    | 'networkInterfacesUpdated'
    | 'networkStatusUpdated'
    | 'onWLANScanResultEvent'
    | 'onWLANConnectionStatusEvent'
  >;
  readonly bluetooth: Pick<BluetoothService, 'onBTPairingListChange' | 'onDeviceBtnPress'>;
  readonly deviceActivity: Pick<DeviceActivityService, 'onDeviceBtnPress'>;
  readonly hybridSettings: Pick<HybridSettingsService, 'onRingtoneUploadProgress'>;
  readonly video: Pick<VideoService, 'onStreamChanged'>;
}

export const dongleListeners = (id: string, { bluetooth }: DeviceAudience): Listeners => ({
  onBTParingListChange: (change) => bluetooth.onBTPairingListChange(change, id),
  btnPress: (code, value) => bluetooth.onDeviceBtnPress(code, value, id),
});

export function deviceListeners(device: DeviceType, id: string, to: DeviceAudience): Listeners {
  /** Asked once: levels that wait for answers of their own could overtake each other. */
  let isRemoteControl: Promise<boolean> | undefined;
  return {
    btnPress: (code, value) => to.deviceActivity.onDeviceBtnPress(code, value, id),
    onUploadProgress: (status, percentage) =>
      // The SDK has an enumeration of its own with the same numbers.
      to.hybridSettings.onRingtoneUploadProgress(id, Number(status), percentage),
    async onBatteryStatusUpdate(level, isCharging, isBatteryLow) {
      isRemoteControl ??= to.devices.isFeatureSupported(id, enumDeviceFeature.RemoteControl);
      await to.devices.batteryStatusUpdated(device, level, isCharging, isBatteryLow, await isRemoteControl);
    },
    onCameraStatusEvent: (isStreaming) => to.video.onStreamChanged(id, isStreaming),
    onondrixConnectionStatusEvent: (status) => to.devices.onOndrixConnectionStatusEvent(id, status),
    onNetworkStatusChangedEvent: (networkInterface) =>
      Promise.allSettled([
        to.devices.networkInterfacesUpdated(id),
        to.devices.networkStatusUpdated(id, networkInterface),
      ]),
    onWLANScanResultEvent: (networks) => to.devices.onWLANScanResultEvent(id, networks),
    onWLANConnectionStatusEvent: (status) => to.devices.onWLANConnectionStatusEvent(id, status),
  };
}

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
