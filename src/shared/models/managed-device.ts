export interface DeviceIdentification {
  vid: number;
  pid: number;
  variantType: string;
}

/** A value that the IT department prescribes. */
export interface ManagedSetting {
  /** The GUID of a device setting, or a key of `hybridSettingKeys`. */
  id: string;
  value: string;
}

/** What the IT department prescribes for one model. */
export interface ManagedDevice extends DeviceIdentification {
  /** The version that the device must run before its settings are applied. */
  firmwareVersion: string;
  /** Further models that the same entry covers. */
  variantIdentifications: DeviceIdentification[];
  managedDeviceSettings: ManagedSetting[];
  managedHybridSettings: ManagedSetting[];
  managedFirmwareSettings: ManagedSetting[];
  isNewSettingsAvailable: boolean;
  hasManagedDeviceSettings: boolean;
  isSettingsApplying: boolean;
}
