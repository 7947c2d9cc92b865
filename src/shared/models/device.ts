import { type enumConnectionStatus } from './device-kinds';
import { type FirmwareRelease, type FirmwareUpdateOption, type FirmwareVersionBundle } from './firmware';
import { type DeviceNetworkInterface } from './network';
import { type enumBatteryComponent } from './sdk-enums';

/** How a device reaches the computer, by the names of `enumDeviceConnectionType`. */
export type DeviceConnectionName = 'USB' | 'BT' | 'DECT' | 'NativeBT' | 'NativeBLE';

export interface BatteryStatus {
  isBatterySupported: boolean;
  /** -1 until the device has told a level. */
  levelInPercent: number;
  isCharging: boolean;
  isBatteryLow: boolean;
  /** The level is that of the remote control that belongs to the device. */
  isRemoteControl: boolean;
}

export interface BatteryReading {
  component: enumBatteryComponent;
  levelInPercent: number;
  isCharging: boolean;
  isBatteryLow: boolean;
}

/** The reading of the device itself, with those of further units such as earbuds and their case. */
export interface ExtendedBatteryStatus extends BatteryReading {
  extraUnits: BatteryReading[];
}

export interface StreamingStatus {
  isStreaming: boolean;
  /** Absent while the camera counts nobody at all, which is not the same as 0. */
  peopleCount?: number;
}

/** The answer to a request for the preview of a camera. */
export enum enumStreamRequest {
  READY = 0,
  OCCUPIED = 1,
  ERROR = 2,
}

export interface BasicBluetoothPairedDevice {
  deviceName: string;
  /** Entries of two lists are the same device when this is equal. */
  deviceBTAddr: string;
  isConnected: boolean;
  isBLE: boolean;
  connectionStatus: enumConnectionStatus;
}

export interface BluetoothPairedDevice extends BasicBluetoothPairedDevice {
  isConnecting?: boolean;
}

/** What a dongle is doing. All but the list of found devices is filled once the dongle has been asked. */
export interface MorvaBluetoothDevice {
  isPairingListSupported?: boolean;
  isAutoParingEnable?: boolean;
  connectedBTDeviceName?: string;
  isConnecting?: boolean;
  isSearchingNewDevices?: boolean;
  isSearchingAndConnecting?: boolean;
  isConnectingToLastPariedDev?: boolean;
  isDisconnectingToLastPariedDev?: boolean;
  searchedBTDevices: BluetoothPairedDevice[];
  selectedBTDevice?: BluetoothPairedDevice | null;
  imageThumbnail?: string;
  pairedBTDevices?: BluetoothPairedDevice[];
}

/** What windows know of an attached device from its first moment on. */
export interface SerializedDevice {
  /**
   * The number that the device SDK gave it first, as text, or the path of a camera. It stays over restarts and whatever
   * the device is connected by.
   */
  deviceId: string;
  /** The dongle or base that the device is reached through. */
  parentDeviceId?: string;
  vendorId: number;
  productId: number;
  variant: string;
  serialNumber: string;
  deviceName: string;
  /** The name that the user gave. */
  customName?: string;
  /** The other end, when the device is paired through a dongle. */
  pairedWithName?: string;
  deviceImageUrl?: string;
  isImageOptimized: boolean;

  connectionType?: DeviceConnectionName;
  isDeviceBluetoothNative: boolean;
  isDeviceBluetoothNativeLowEnergy: boolean;
  /** A headset behind a low-energy dongle that it can't be used with. */
  isConnectedWithBLEWithoutSupport: boolean;
  /** The speed of the USB connection: "2.0", "3.0", "3.1" or nothing. */
  usbState?: string;

  isZorDevice: boolean;
  isNonZorDevice?: boolean;
  isMorvaDevice: boolean;
  isDongleDevice: boolean;
  isDectDongleDevice: boolean;
  isUSBHub: boolean;
  isVideoSupported: boolean;
  isVideoController?: boolean;
  isDeviceVidora50: boolean;
  isAndroidVideoBar: boolean;
  /** It can tell whether it streams. */
  isAndroidVideoBarStreaming: boolean;

  isBatterySupported: boolean;
  batteryStatus: BatteryStatus | null;
  extendedBatteryStatus?: ExtendedBatteryStatus | null;
  isStreaming: boolean;
  streamingStatus: StreamingStatus | null;
  bt: MorvaBluetoothDevice | null;
  /** A member of `enumSecureConnectionMode`; 0 until the device has been asked. */
  secureConnectionMode?: number;

  firmwareVersion?: FirmwareVersionBundle;
  isInFirmwareUpdateMode: boolean;
  showOverTheAirUpdateNotSupported: boolean;

  canReadDeviceSettings: boolean;
  isSettingProtectionEnabled: boolean;
  isMusicEqualizerSupported: boolean;
  isResetSupported?: boolean;
  isRemoteMorvaPlusManagementEnabled: boolean;

  /** The program has restarted the device; while it is away it answers nothing. */
  isRestarting: boolean;
}

/** The whole record. Its further fields reach a window with the first update of the device. */
export interface DeviceAdapter extends SerializedDevice {
  /** In lists, the newest has the highest. Unknown until the device has told about itself. */
  place?: number;
  deviceImageThumbnailUrl?: string;
  devicePath?: string | null;
  hasfirmwareUpdateOptions?: boolean;
  firmwareUpdateOptions?: FirmwareUpdateOption[] | null;
  latestFirmwareInfo?: FirmwareRelease[] | null;
  micEnabled?: boolean;
  errorStatus?: number;
  isBLEDevice?: boolean;
  deviceNameForNativeBluetoothDevice?: string;
  networkInterfaces?: DeviceNetworkInterface[];
}

/** One band of a music equalizer. */
export interface MusicEqualizerParam {
  /** In hertz. */
  centerFrequency: number;
  currentGain: number;
  /** The gain goes from minus this to this, in steps of 1. */
  maxGain: number;
}
