import { enumDeviceBtnType, enumDeviceFeature } from '@shared/models';

import { type DevicesService } from './devices.service';

type Registry = Pick<
  DevicesService,
  'deviceDetachEvent' | 'getAttachedDevices' | 'getDevice' | 'isFeatureSupported' | 'getDeviceStreamingStatus'
>;

/** Knows which devices are in a call or show video, so that nothing forces a restart on them. */
export class DeviceActivityService {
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

  async isDeviceBusy(deviceId: string): Promise<boolean> {
    if (this.inOneCallWith(deviceId).some((id) => this.isExistingDeviceBusy(id))) return true;
    return (
      (await this.devices.isFeatureSupported(deviceId, enumDeviceFeature.Video)) &&
      this.devices.getDeviceStreamingStatus(deviceId)
    );
  }

  isExistingDeviceBusy(deviceId = ''): boolean {
    return this.busyDevices.get(deviceId) ?? false;
  }

  /** A headset and the dongle or base that it is behind share their calls, and either one tells of them. */
  private inOneCallWith(deviceId: string): (string | undefined)[] {
    const behind = this.devices.getAttachedDevices().filter((device) => device.parentDeviceId === deviceId);
    return [
      deviceId,
      this.devices.getDevice(deviceId)?.parentDeviceId,
      ...behind.map((device) => device.deviceId),
    ];
  }
}
