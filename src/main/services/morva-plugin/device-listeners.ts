import type { DeviceEvents, DeviceType } from '@ostrel/morva-sdk';
import { enumDeviceFeature } from '@shared/models';
import { Subscription } from 'rxjs';
import { answerOr } from '../../helpers/answer-or';
import { inTime } from '../../helpers/time';
import { type BluetoothService } from '../bluetooth/bluetooth.service';
import { type DevicesService } from '../devices/devices.service';
import { type HybridSettingsService } from '../hybrid-settings/hybrid-settings.service';
import { type VideoService } from '../cameras/video.service';

/** Whose battery it is changes how it is shown, not that it is. */
const QUESTION_MS = 3_000;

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
  readonly hybridSettings: Pick<HybridSettingsService, 'onRingtoneUploadProgress'>;
  readonly video: Pick<VideoService, 'onStreamChanged'>;
}

export const dongleListeners = (id: string, { bluetooth }: DeviceAudience): Listeners => ({
  onBTParingListChange: (change) => bluetooth.onBTPairingListChange(change, id),
  btnPress: (code, value) => bluetooth.onDeviceBtnPress(code, value, id),
});

export function deviceListeners(device: DeviceType, id: string, to: DeviceAudience): Listeners {
  /** Each level waits for an answer of its own, and none overtakes another. */
  let levelBefore = Promise.resolve();
  return {
    onUploadProgress: (status, percentage) =>
      // The SDK has an enumeration of its own with the same numbers.
      to.hybridSettings.onRingtoneUploadProgress(id, Number(status), percentage),
    onBatteryStatusUpdate(levelInPercent, isCharging, isBatteryLow) {
      const whose = answerOr(false, () =>
        inTime(QUESTION_MS, to.devices.isFeatureSupported(id, enumDeviceFeature.RemoteControl), false),
      );
      levelBefore = Promise.all([whose, levelBefore]).then(([isRemoteControl]) => {
        const status = {
          levelInPercent,
          isCharging,
          isBatteryLow,
          isRemoteControl,
          isBatterySupported: true,
        };
        void to.devices.batteryStatusUpdated(device, status);
      });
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

/** Listens until the subscription ends, and passes on what the device tells while that counts. */
export function listen(device: DeviceType, listeners: Listeners, counts = () => true): Subscription {
  const subscription = new Subscription();
  for (const name of Object.keys(listeners) as (keyof DeviceEvents)[]) {
    const tell = listeners[name] as (...args: unknown[]) => void;
    const listener = (...args: unknown[]) => {
      if (args.length > 0 && counts()) tell(...args); // A recorded device raises every event once, with nothing to tell.
    };
    device.on(name, listener);
    subscription.add(() => device.off(name, listener));
  }
  return subscription;
}
