import type { DeviceType } from '@ostrel/morva-sdk';
import { type BatteryStatus, type MorvaBluetoothDevice } from '@shared/models';
import { idOf, parentIdOf } from '../zor-devices/device-ids';

/** What the registry reads of a device object of the device SDK. */
export type ZorDeviceSource = Pick<
  DeviceType,
  | 'deviceID'
  | 'parentDeviceId'
  | 'deviceName'
  | 'productID'
  | 'vendorID'
  | 'variant'
  | 'ESN'
  | 'connectionType'
  | 'errorStatus'
  | 'isDongleDevice'
  | 'isNonZorDevice'
  | 'isInFirmwareUpdateMode'
  | 'isUSBHub'
  | 'isBLEDevice'
>;

/** A device as the device SDK reports it, in the registry's words. */
export class ZorDevice {
  readonly batteryStatus: BatteryStatus = {
    isRemoteControl: false,
    isBatteryLow: false,
    isBatterySupported: false,
    isCharging: false,
    levelInPercent: -1,
  };
  readonly bt: MorvaBluetoothDevice = { searchedBTDevices: [] };
  readonly canReadDeviceSettings: boolean;
  readonly connectionType: number;
  readonly deviceId: string;
  readonly parentDeviceId: string | undefined;
  readonly deviceName: string;
  readonly errorStatus: number;
  readonly esn: string;
  readonly isDongleDevice: boolean;
  readonly isNonZorDevice: boolean;
  readonly isZorDevice: boolean;
  readonly isImageOptimized = false;
  readonly isInFirmwareUpdateMode: boolean;
  readonly isMorvaDevice = false;
  readonly isStreaming = false;
  readonly productId: number;
  readonly secureConnectionMode: number | undefined = undefined;
  readonly variant: string;
  readonly vendorId: number;
  readonly usbState: string | undefined = undefined;
  readonly isUSBHub: boolean;
  readonly isBLEDevice: boolean;

  constructor(source: ZorDeviceSource) {
    this.canReadDeviceSettings = !source.isNonZorDevice;
    this.connectionType = source.connectionType;
    this.deviceId = idOf(source);
    this.parentDeviceId = parentIdOf(source);
    this.deviceName = source.deviceName;
    this.errorStatus = source.errorStatus;
    this.esn = source.ESN;
    this.isDongleDevice = source.isDongleDevice;
    this.isNonZorDevice = source.isNonZorDevice;
    this.isZorDevice = !source.isNonZorDevice;
    this.isInFirmwareUpdateMode = source.isInFirmwareUpdateMode;
    this.productId = source.productID;
    this.variant = source.variant;
    this.vendorId = source.vendorID;
    this.isUSBHub = source.isUSBHub;
    this.isBLEDevice = source.isBLEDevice;
  }
}
