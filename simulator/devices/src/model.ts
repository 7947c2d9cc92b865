import type { Equalizer } from './calls/audio';
import type { Battery } from './calls/battery';
import type { Dongle } from './calls/bluetooth';
import type { Camera } from './calls/camera';
import type { DeviceClock } from './calls/clock';
import type { DectBase } from './calls/dect';
import type { Firmware } from './calls/firmware';
import type { Management } from './calls/management';
import type { Network } from './calls/network';
import type { RemoteControl } from './calls/remote-control';
import type { Picture } from './pictures';
import type { SettingRow, SettingValue } from './settings';
import type {
  enumDeviceConnectionType,
  enumDeviceErrorStatus,
  enumDeviceFeature,
  enumHidState,
  enumUSBState,
  enumWizardMode,
} from './vocabulary';

/**
 * The parts of a device that change and that it keeps without power. A device that lacks a part refuses the calls
 * about it as unsupported.
 */
export interface DeviceParts {
  firmware: Firmware;
  battery?: Battery;
  remoteControl?: RemoteControl;
  clock?: DeviceClock;
  equalizer?: Equalizer;
  hidState?: enumHidState;
  bluetooth?: Dongle;
  dectBase?: DectBase;
  network?: Network;
  management?: Management;
  wizardMode?: enumWizardMode;
  /** Empty until the user chose one. */
  password?: { text: string };
  camera?: Camera;
}

/** A device as its data file describes it, fresh from the factory. */
export interface DeviceModel {
  deviceName: string;
  productID: number;
  /** 2830 for audio devices, 11155 for cameras. */
  vendorID: number;
  variant: string;
  /** The serial number. */
  ESN: string;
  picture: Picture;
  /** Further pictures, by the names under which the program asks for them. */
  assets?: Record<string, Picture>;
  /** How it reaches the computer when it isn't behind a dongle. */
  connectionType: keyof typeof enumDeviceConnectionType;
  usb?: keyof typeof enumUSBState;
  errorStatus?: keyof typeof enumDeviceErrorStatus;
  isDongleDevice?: boolean;
  isDectHeadset?: boolean;
  isNonZorDevice?: boolean;
  isUSBHub?: boolean;
  isBLEDevice?: boolean;
  features: (keyof typeof enumDeviceFeature)[];
  settings: SettingRow[];
  parts: DeviceParts;
}

/** What a device remembers: its parts, and the settings that the user has changed. */
export interface DeviceState extends DeviceParts {
  values: Record<string, SettingValue>;
}
