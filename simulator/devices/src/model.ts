import type {
  enumDeviceConnectionType,
  enumDeviceErrorStatus,
  enumDeviceFeature,
} from '@shared/models/sdk-enums';
import type { Battery } from './calls/battery';
import type { Firmware } from './calls/firmware';
import type { SettingRow, SettingValue } from './settings';

/**
 * The parts of a device that change and that it keeps without power. A device that lacks a part refuses the calls
 * about it as unsupported.
 */
export interface DeviceParts {
  firmware: Firmware;
  battery?: Battery;
}

/** A device as its data file describes it, fresh from the factory. */
export interface DeviceModel {
  deviceName: string;
  productID: number;
  /** 2830 for audio devices, 11155 for cameras. */
  vendorID: number;
  variant: string;
  /** The serial number; two devices with the same one are the same device. */
  ESN: string;
  connectionType: keyof typeof enumDeviceConnectionType;
  errorStatus?: keyof typeof enumDeviceErrorStatus;
  isDongleDevice?: boolean;
  isNonZorDevice?: boolean;
  isUSBHub?: boolean;
  isBLEDevice?: boolean;
  features: (keyof typeof enumDeviceFeature)[];
  settings: SettingRow[];
  parts: DeviceParts;
}

/** What a device remembers: its parts, and the settings that differ from the factory's. */
export interface DeviceState extends DeviceParts {
  values: Record<string, SettingValue>;
}
