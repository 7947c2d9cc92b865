import { enumDeviceBtnType } from '@shared/models';

import { type DeviceAdapter } from './device-adapter';
import { type DevicesService } from './devices.service';

type Registry = Pick<
  DevicesService,
  'deviceDetachEvent' | 'getAllDevices' | 'getDevice' | 'getDeviceStreamingStatus'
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
    const device = this.devices.getDevice(deviceId);
    if (!device) return false;
    if (this.inOneCallWith(device).some((one) => this.inCall.has(one.deviceId))) return true;
    return !!device.isVideoSupported && this.devices.getDeviceStreamingStatus(deviceId);
  }

  /**
   * A headset and the dongle or base that it is behind share their calls, and either one tells of them. One that is on
   * the cable to be charged isn't listed behind its dongle, which still has it.
   */
  private inOneCallWith(device: DeviceAdapter): DeviceAdapter[] {
    const { deviceId, parentDeviceId, deviceName } = device;
    return this.devices
      .getAllDevices()
      .filter(
        (one) =>
          one === device ||
          one.deviceId === parentDeviceId ||
          one.parentDeviceId === deviceId ||
          one.bt?.connectedBTDeviceName === deviceName,
      );
  }
}
