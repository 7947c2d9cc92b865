import { enumDeviceBtnType } from '@shared/models';

import { type DevicesService } from './devices.service';

type Registry = Pick<
  DevicesService,
  'deviceDetachEvent' | 'getAttachedDevices' | 'getDevice' | 'getDeviceStreamingStatus'
>;

/** Knows which devices are in a call or show video, so that nothing forces a restart on them. */
export class DeviceActivityService {
  private readonly inCall = new Set<string>();

  constructor(private readonly devices: Registry) {
    devices.deviceDetachEvent.subscribe((deviceId) => this.inCall.delete(deviceId));
  }

  onDeviceBtnPress(button: enumDeviceBtnType, value: boolean, deviceId: string): void {
    if (button === enumDeviceBtnType.LineBusy) this.inCall[value ? 'add' : 'delete'](deviceId);
  }

  async isDeviceBusy(deviceId: string): Promise<boolean> {
    if (this.inOneCallWith(deviceId).some((id) => this.inCall.has(id))) return true;
    const isCamera = this.devices.getDevice(deviceId)?.isVideoSupported;
    return !!isCamera && this.devices.getDeviceStreamingStatus(deviceId);
  }

  /** A headset and the dongle or base that it is behind share their calls, and either one tells of them. */
  private inOneCallWith(deviceId: string): string[] {
    const behind = this.devices.getAttachedDevices().filter((device) => device.parentDeviceId === deviceId);
    return [
      deviceId,
      this.devices.getDevice(deviceId)?.parentDeviceId ?? deviceId,
      ...behind.map((device) => device.deviceId),
    ];
  }
}
