import { type DeviceSettingCustomControl, type EditButtonTypes } from './device-setting-controls';
import { type enumSettingCtrlType, type enumSettingDataType, type enumSettingVisibility } from './sdk-enums';

/** What choosing an option does to another row. */
export interface DependentControl {
  GUID: string;
  enableFlag: boolean;
}

/** One option of a list setting. */
export interface ListKeyValue {
  key: number | string;
  value: string;
  dependentcount?: number;
  dependents?: DependentControl[];
}

export type listKeyValue = ListKeyValue;

export interface SettingValidationRule {
  minLength: number;
  maxLength: number;
  regExp: string;
  errorMessage: string;
}

/** One row of a device's settings. */
export interface MorvaDeviceSetting {
  guid: string;
  name: string;
  helpText: string;
  groupName: string;
  cntrlType: enumSettingCtrlType;
  settingDataType: enumSettingDataType;
  /** Of a list: the key of the chosen option. */
  currValue: number | string;
  listKeyValue?: ListKeyValue[];
  listSize?: number;
  /** Writing the row restarts the device. */
  isDeviceRestart?: boolean;
  /** Options of this row enable and disable other rows. */
  isDepedentsetting?: boolean;
  isValidationSupport?: boolean;
  validationRule?: SettingValidationRule | null;
  visibility?: enumSettingVisibility;

  customCntrlType?: DeviceSettingCustomControl;
  customEditType?: EditButtonTypes;
  btnText?: string;
  link?: string;
  linkText?: string;
  /** A row of the program's own, never written to the device. */
  isKvuOnlySetting?: boolean;
  __locked?: boolean;
  /** Of a camera: it can't be changed as the other rows stand. */
  __disable?: boolean;
  /** Part of the record, and empty: the settings view finds out anew what other rows make of this one. */
  __guidRequestDisable?: string[];
  __dependentSettingNames?: string[];
  dependencyTooltip?: string;
}

/** The options of the "Network type" row. */
export const CustomSettingDropdown = {
  OFF: { key: 0, value: 'Off' },
  ETHERNET: { key: 1, value: 'Ethernet' },
  WLAN: { key: 2, value: 'WiFi' },
} as const;
