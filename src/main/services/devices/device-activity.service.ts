import { enumDeviceBtnType, enumDeviceFeature } from '@shared/models';

import { answerOr } from '../../helpers/answer-or';
import { inTime } from '../../helpers/time';
import { type DevicesService } from './devices.service';

type Registry = Pick<
  DevicesService,
  'deviceDetachEvent' | 'isFeatureSupported' | 'getDeviceStreamingStatus' | 'bt_getConnectedBTDeviceName'
>;

/** Another device that doesn't answer tells nothing about the one in question. */
const OTHER_DEVICE_MS = 3_000;

/** Knows which devices are in a call or show video, so that nothing forces a restart on them. */
export class DeviceActivityService {
  /** By device id, in the order in which the devices were first heard of. */
  private readonly busyDevices = new Map<string, boolean>();

  constructor(private readonly devices: Registry) {
    devices.deviceDetachEvent.subscribe((deviceId) => this.busyDevices.delete(deviceId));
  }

  onDeviceBtnPress(button: enumDeviceBtnType, value: boolean, deviceId: string): void {
    if (button === enumDeviceBtnType.LineBusy) this.busyDevices.set(deviceId, value);
  }

  onVideoStreamStatusChanged(deviceId: string, isStreaming: boolean): void {
    this.busyDevices.set(deviceId, isStreaming);
  }

  async isDeviceBusy(deviceId: string, deviceName: string): Promise<boolean> {
    if (this.isExistingDeviceBusy(deviceId)) return true;
    if (await this.devices.isFeatureSupported(deviceId, enumDeviceFeature.Video)) {
      return this.devices.getDeviceStreamingStatus(deviceId);
    }
    return this.isExistingDeviceBusy(await this.findConnectedDevice(deviceName));
  }

  isExistingDeviceBusy(deviceId: string): boolean {
    return this.busyDevices.get(deviceId) ?? false;
  }

  /** The dongle that a headset of this name is connected to; it tells of the headset's calls. Empty when none. */
  async findConnectedDevice(deviceName: string): Promise<string> {
    for (const deviceId of this.busyDevices.keys()) {
      if ((await this.connectedNameOf(deviceId)) === deviceName) return deviceId;
    }
    return '';
  }

  private connectedNameOf(deviceId: string): Promise<string | undefined> {
    return answerOr(undefined, () =>
      inTime(OTHER_DEVICE_MS, this.devices.bt_getConnectedBTDeviceName(deviceId), undefined),
    );
  }
}
