import { type DeviceConnectionName } from './device';

export interface FirmwareComponentVersion {
  /** For instance "headset|none|tunepack". */
  type: string;
  version: string;
}

/** What stands for a version that a device doesn't tell. */
export const UNKNOWN_FIRMWARE = '0.0.0';

export interface FirmwareVersionBundle {
  self: string;
  /** The headset behind a base or dongle, or empty. */
  child: string;
  components: FirmwareComponentVersion[];
}

export enum enumFirmwareOptionGUIDS {
  LANG = 'language',
  REGION = 'languagepack',
  MICROPHONE = 'micEnabled',
  TUNE = 'languagetune',
}

export enum enumFirmwareOptionType {
  TOGGLE = 1,
  DROPDOWN = 2,
}

/** A choice that comes with a firmware update. */
export interface FirmwareUpdateOption {
  guid: enumFirmwareOptionGUIDS;
  name: string;
  /** On or off, or the id of the chosen language or region. */
  value: boolean | string | number;
  firmwareOptionType?: enumFirmwareOptionType;
}

export interface FirmwareLanguage {
  id: string | number;
  value: string;
}

export interface FirmwareRegion {
  id: string | number;
  name: string;
  languages: FirmwareLanguage[];
}

/** A release as the firmware service words it; the program reads these fields and keeps the rest. */
export interface FirmwareRelease {
  version: string;
  /** Of the device behind this one, when the release brings firmware for it too. */
  childVersion?: string;
  /** Below the address of the firmware service. */
  downloadUrl?: string;
  fileName?: string;
  /** Of the file, in hexadecimal. */
  sha256?: string;
  languages?: FirmwareLanguage[];
  regionGroups?: { regions: FirmwareRegion[] }[];
  [more: string]: unknown;
}

/** How an attached device stands with its firmware, and what an update of it would offer. */
export interface DeviceFirmware {
  deviceId: string;
  deviceName: string;
  /** What the user calls the device; told while it is updated, when nobody can ask it. */
  customName?: string;
  variant: string;
  serialNumber: string;
  connectionType: DeviceConnectionName;
  isDeviceNativeBluetooth: boolean;
  deviceNameForNativeBluetoothDevice?: string;
  isBLEDevice?: boolean;
  isVideoDevice: boolean;
  isRemoteMorvaPlusManagementEnabled: boolean;

  currentFirmVer?: FirmwareVersionBundle;
  /** The version that the device should have. */
  requiredFirmVer?: FirmwareVersionBundle;
  latestFirmVer?: FirmwareVersionBundle;
  /** The address of the release notes. */
  releaseNotes: string;

  isUpdateRequired: boolean;
  isInFirmwareUpdateMode: boolean;
  isFirmwareUpdateInProgress: boolean;
  isBatteryTooLowToUpdate: boolean;
  /** The installed components don't match those of the required version. */
  isInconsistentFirmwareUpdate?: boolean;
  /** A failed update can be repeated with the latest version. */
  isAutomaticRecoveryPossible: boolean;
  mustBeManuallyUpdated?: boolean;
  hasUpdateRequiredToastShown: boolean;

  hasUpdateOptions: boolean;
  canModUpdateOptions: boolean;
  hasUpdateOptionsChanged: boolean;
  updateOptions: FirmwareUpdateOption[];
  /** What the IT department prescribes. */
  requiredUpdateOptions: { id: enumFirmwareOptionGUIDS; value: FirmwareUpdateOption['value'] }[];
  regionGroups?: FirmwareRegion[];
  languages?: FirmwareLanguage[];
  isFirmwareOndrixManaged?: boolean;
  isRegionGroupsOndrixManaged?: boolean;
  isLanguagesOndrixManaged?: boolean;
}

/** One planned automatic update. */
export interface FirmwareSchedule {
  serialNumber: string;
  deviceId: string;
  deviceName: string;
  updateAt: Date;
  /** Stays when the update is postponed. */
  firstScheduleUpdate: Date;
  updateOptions: FirmwareUpdateOption[];
}

/** What a firmware package says of itself. */
export interface FirmwareInfo {
  deviceName: string;
  releases: {
    version: string;
    releaseDate: string;
    languages: FirmwareLanguage[];
    regionGroups: { regions: FirmwareRegion[] }[];
  }[];
}
