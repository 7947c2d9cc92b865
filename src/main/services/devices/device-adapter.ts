/*
 * Turns what a ZorDevice or a UvcDevice reports into one shape, so that a reader of the fields
 * need not ask which kind it is. The constructor lays the reported fields over a table of
 * defaults, copies them and derives a few more, such as the Bluetooth flags. Other fields begin
 * with a neutral value and stay writable, to be filled in later. toJSON picks the fields for a
 * window by a fixed table, while the SDK object stays in a private field. filterSettings and
 * carriesFirmware decide from the product, the connection and the flags.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type BatteryStatus,
  type DeviceNetworkInterface,
  type ExtendedBatteryStatus,
  type FirmwareRelease,
  type FirmwareUpdateOption,
  type FirmwareVersionBundle,
  type MorvaBluetoothDevice,
  type MorvaDeviceSetting,
  type SerializedDevice,
  type StreamingStatus,
  deviceSettingGuids,
  enumDeviceConnectionType,
  OS,
} from '@shared/models';
import { type UvcDevice } from './uvc-device';
import { type ZorDevice } from './zor-device';

/**
 * isVidora50Device looks the product up here; a product that is not in the list keeps its
 * whiteboard sharing row on a Mac.
 */
const vidora50ProductIds = [12297, 12305, 12306];

/** The values of what only one of the two kinds of device reports. */
const unreported = {
  parentDeviceId: undefined,
  isNonZorDevice: false,
  variant: '',
  isDongleDevice: false,
  isUSBHub: false,
  isStreaming: false,
  secureConnectionMode: 0,
  devicePath: null,
  hasfirmwareUpdateOptions: false,
  firmwareUpdateOptions: null,
  micEnabled: false,
  streamingStatus: null,
  errorStatus: 0,
  batteryStatus: null,
  bt: null,
  isResetSupported: undefined,
  isBLEDevice: undefined,
};

/** What a window is told when a device attaches. */
const serializedFields: Record<keyof SerializedDevice, true> = {
  batteryStatus: true,
  extendedBatteryStatus: true,
  bt: true,
  canReadDeviceSettings: true,
  connectionType: true,
  customName: true,
  deviceId: true,
  parentDeviceId: true,
  deviceImageUrl: true,
  deviceName: true,
  pairedWithName: true,
  firmwareVersion: true,
  isBatterySupported: true,
  isDongleDevice: true,
  isUSBHub: true,
  isDectDongleDevice: true,
  isZorDevice: true,
  isNonZorDevice: true,
  isImageOptimized: true,
  isInFirmwareUpdateMode: true,
  isMorvaDevice: true,
  isMusicEqualizerSupported: true,
  showOverTheAirUpdateNotSupported: true,
  isResetSupported: true,
  isSettingProtectionEnabled: true,
  isStreaming: true,
  isConnectedWithBLEWithoutSupport: true,
  isVideoSupported: true,
  isDeviceVidora50: true,
  productId: true,
  secureConnectionMode: true,
  serialNumber: true,
  streamingStatus: true,
  variant: true,
  vendorId: true,
  usbState: true,
  isDeviceBluetoothNative: true,
  isDeviceBluetoothNativeLowEnergy: true,
  isRemoteMorvaPlusManagementEnabled: true,
  isAndroidVideoBar: true,
  isAndroidVideoBarStreaming: true,
  isVideoController: true,
  isRestarting: true,
};

/** One attached device, as the service process knows it. Its fields are plain data: windows get copies of them. */
export class DeviceAdapter {
  isAndroidVideoBar = false;
  isAndroidVideoBarStreaming = false;
  isVideoController = false;
  readonly device: ZorDevice | UvcDevice;
  readonly deviceId: string;
  place: number | undefined = undefined;
  /**
   * Undefined for a device without a parent. DeviceList compares it with the deviceId of other
   * devices to find partners, so both have to be strings of the same form.
   */
  parentDeviceId: string | undefined;
  readonly vendorId: number;
  readonly productId: number;
  /**
   * The name of the connection, not its number; undefined for a number that the enum doesn't list.
   */
  readonly connectionType: keyof typeof enumDeviceConnectionType | undefined;
  readonly isDeviceBluetoothNative: boolean;
  readonly isDeviceBluetoothNativeLowEnergy: boolean;
  readonly isZorDevice: boolean;
  readonly isNonZorDevice: boolean;
  readonly deviceName: string;
  /**
   * Starts equal to deviceName but, unlike it, can be replaced later.
   */
  deviceNameForNativeBluetoothDevice: string;
  readonly serialNumber: string;
  readonly variant: string;
  readonly isDongleDevice: boolean;
  readonly isUSBHub: boolean;
  /**
   * While this is false, DeviceList.partnerOf finds no headset from the dongle's side, because it
   * looks behind a DECT dongle only.
   */
  isDectDongleDevice = false;
  isSettingProtectionEnabled = false;
  isMusicEqualizerSupported = false;
  /**
   * Once true, carriesFirmware answers false whatever the connection is.
   */
  showOverTheAirUpdateNotSupported = false;
  readonly isStreaming: boolean;
  readonly isBatterySupported = false;
  readonly secureConnectionMode: number | undefined;
  /**
   * The constructor doesn't touch this, so a headset starts with true as well and has to be set to
   * false afterwards.
   */
  isVideoSupported = true;
  readonly isDeviceVidora50: boolean;
  readonly devicePath: string | null;
  readonly hasfirmwareUpdateOptions: boolean;
  readonly firmwareUpdateOptions: FirmwareUpdateOption[] | null | undefined;
  latestFirmwareInfo: FirmwareRelease[] | null = null;
  readonly micEnabled: boolean;
  streamingStatus: StreamingStatus | null;
  readonly errorStatus: number;
  readonly canReadDeviceSettings: boolean;
  firmwareVersion: FirmwareVersionBundle | undefined = undefined;
  /**
   * While this is undefined or empty, displayNameOfPartner falls back to deviceName.
   */
  customName: string | undefined = undefined;
  batteryStatus: BatteryStatus | null;
  bt: MorvaBluetoothDevice | null;
  deviceImageUrl: string | undefined = undefined;
  deviceImageThumbnailUrl: string | undefined = undefined;
  isResetSupported: boolean | undefined;
  isImageOptimized: boolean;
  readonly isInFirmwareUpdateMode: boolean;
  isMorvaDevice: boolean;
  usbState: string | undefined;
  isConnectedWithBLEWithoutSupport = false;
  readonly isBLEDevice: boolean | undefined;
  isRemoteMorvaPlusManagementEnabled = false;
  isRestarting = false;

  /** The display name of the dongle, base or headset at the other end. */
  declare pairedWithName?: string;
  /**
   * A declared field emits no code, so the key is absent from a new adapter until somebody assigns
   * it, and a spread copy lacks it too.
   */
  declare extendedBatteryStatus?: ExtendedBatteryStatus | null;
  declare networkInterfaces?: DeviceNetworkInterface[];

  /** Private, so that no window gets a copy. */
  readonly #connection: DeviceType | undefined;

  constructor(device: ZorDevice | UvcDevice, connection?: DeviceType) {
    this.#connection = connection;
    // The defaults must come first, so that what the device carries replaces them. A spread copies
    // own properties only: a getter on the prototype of a device class would not arrive here. A
    // key that is present with undefined also replaces its default.
    const reported = { ...unreported, ...device };
    this.device = device;
    this.deviceId = reported.deviceId;
    this.parentDeviceId = reported.parentDeviceId;
    this.vendorId = reported.vendorId;
    this.productId = reported.productId;
    // Reverse lookup in a numeric enum: 3 gives 'NativeBT', 4 gives 'NativeBLE', and 7, which has
    // no member, gives undefined. The two flags below compare this name, so it has to be set
    // before them.
    this.connectionType = enumDeviceConnectionType[reported.connectionType] as typeof this.connectionType;
    this.isDeviceBluetoothNative = this.connectionType === 'NativeBT';
    this.isDeviceBluetoothNativeLowEnergy = this.connectionType === 'NativeBLE';
    this.isZorDevice = reported.isZorDevice;
    this.isNonZorDevice = reported.isNonZorDevice;
    this.deviceName = reported.deviceName;
    this.deviceNameForNativeBluetoothDevice = reported.deviceName;
    // The two kinds keep the number under different names. Testing for the key picks the right one
    // and also narrows the type.
    this.serialNumber = 'esn' in reported ? reported.esn : reported.serialNumber;
    this.variant = reported.variant;
    this.isDongleDevice = reported.isDongleDevice;
    this.isUSBHub = reported.isUSBHub;
    this.isStreaming = reported.isStreaming;
    this.secureConnectionMode = reported.secureConnectionMode;
    // Reads this.productId, so it must stay below that assignment; above it the list would be
    // searched for undefined and the flag would be false for each product.
    this.isDeviceVidora50 = this.isVidora50Device();
    this.devicePath = reported.devicePath;
    this.hasfirmwareUpdateOptions = reported.hasfirmwareUpdateOptions;
    this.firmwareUpdateOptions = reported.firmwareUpdateOptions;
    this.micEnabled = reported.micEnabled;
    this.streamingStatus = reported.streamingStatus;
    this.errorStatus = reported.errorStatus;
    this.canReadDeviceSettings = reported.canReadDeviceSettings;
    this.batteryStatus = reported.batteryStatus;
    this.bt = reported.bt;
    this.isResetSupported = reported.isResetSupported;
    this.isImageOptimized = reported.isImageOptimized;
    this.isInFirmwareUpdateMode = reported.isInFirmwareUpdateMode;
    this.isMorvaDevice = reported.isMorvaDevice;
    this.usbState = reported.usbState;
    this.isBLEDevice = reported.isBLEDevice;
  }

  /** The device SDK's own object; a camera of the camera API has none. */
  get connection(): DeviceType | undefined {
    // An accessor lives on the prototype, so a spread of the adapter doesn't take the SDK object
    // along. DeviceList.add compares this object by identity to recognise a connection whose
    // detach was missed.
    return this.#connection;
  }

  isVidora50Device(): boolean {
    return vidora50ProductIds.includes(this.productId);
  }

  /** Keeps the setting rows that mean something for this device on the given operating system. */
  filterSettings(os: OS): (setting: Pick<MorvaDeviceSetting, 'guid'>) => boolean {
    // On a Mac the whiteboard is always shown in the main view of this camera.
    const withoutWhiteboardSharing = os === OS.Mac && this.isVidora50Device();
    // System and product were judged once, when the filter was made; the returned function looks
    // at the guid alone. For product 12305 on a Mac it drops the whiteboard row and still keeps
    // the FOV row.
    return ({ guid }) => !(withoutWhiteboardSharing && guid === deviceSettingGuids.WHITEBOARD_SHARING_MODE);
  }

  toJSON(): SerializedDevice {
    // The table is a Record over all keys of SerializedDevice, so a field that is added to that
    // type but not to the table fails to compile.
    const fields = Object.keys(serializedFields) as (keyof SerializedDevice)[];
    // Values are read at the time of the call and copied shallowly: an object such as bt is still
    // shared with the adapter until the record is cloned. A field without a value keeps its key
    // here, but JSON.stringify, which calls toJSON by itself, then drops it.
    return Object.fromEntries(fields.map((field) => [field, this[field]])) as unknown as SerializedDevice;
  }
}

/** Whether the device can be updated the way it is connected. */
export const carriesFirmware = (
  device: DeviceAdapter,
  { isWindows10OrEarlier }: { readonly isWindows10OrEarlier: boolean },
): boolean =>
  !device.isDeviceBluetoothNative &&
  !(device.isDeviceBluetoothNativeLowEnergy && isWindows10OrEarlier) &&
  !device.showOverTheAirUpdateNotSupported;
