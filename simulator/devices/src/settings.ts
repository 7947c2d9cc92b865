import { enumSettingCtrlType, enumSettingDataType, enumSettingVisibility } from './vocabulary';

export type SettingValue = string | number;

/** A setting as a data file writes it. Options count from 0 unless they bring keys of their own. */
export interface SettingRow {
  guid: string;
  group: string;
  name: string;
  help?: string;
  control: keyof typeof enumSettingCtrlType;
  value?: SettingValue;
  options?: (string | SettingOption)[];
  rule?: ValidationRule;
  visibility?: keyof typeof enumSettingVisibility;
  /** Writing it makes the device restart. */
  restarts?: boolean;
}

interface SettingOption {
  key?: number;
  text: string;
  /** Names of the settings that this choice switches on or off. */
  enables?: string[];
  disables?: string[];
}

interface ValidationRule {
  minLength: number;
  /** In bytes of UTF-8. */
  maxLength: number;
  regExp: string;
  errorMessage: string;
}

/** A setting as the SDK describes it to the program. */
export interface DeviceSetting {
  guid: string;
  name: string;
  helpText: string;
  groupName: string;
  groupHelpText: string | null;
  cntrlType: enumSettingCtrlType;
  settingDataType: enumSettingDataType;
  currValue: SettingValue;
  listKeyValue: SettingChoice[];
  listSize: number;
  visibility: enumSettingVisibility;
  isPCsetting: boolean;
  isDeviceRestart: boolean;
  isWirelessConnect: boolean;
  isChildDeviceSetting: boolean;
  isValidationSupport: boolean;
  isSettingProtected: boolean;
  isSettingProtectionEnabled: boolean;
  isDepedentsetting: boolean;
  dependentDefaultValue: SettingValue | null;
  validationRule: ValidationRule | null;
}

interface SettingChoice {
  key: number;
  value: string;
  dependentcount: number;
  dependents: { GUID: string; enableFlag: boolean }[];
}

/** What the SDK answers a read of settings with, and takes for a write. */
export interface DeviceSettings {
  errStatus?: number;
  settingInfo: DeviceSetting[];
}

/** Of a write only the values matter. */
export interface SettingWrites {
  errStatus?: number;
  settingInfo: { guid: string; currValue: SettingValue }[];
}

/** A list starts at its first option. */
export function initialValue({ value, options }: SettingRow): SettingValue {
  return value ?? (options ? 0 : '');
}

export function describeSetting(
  row: SettingRow,
  currValue: SettingValue,
  guidOf: (name: string) => string,
): DeviceSetting {
  const listKeyValue = (row.options ?? []).map((option, index) => describeChoice(option, index, guidOf));
  return {
    guid: row.guid,
    name: row.name,
    helpText: row.help ?? '',
    groupName: row.group,
    groupHelpText: null,
    cntrlType: enumSettingCtrlType[row.control],
    settingDataType: enumSettingDataType[typeof currValue === 'number' ? 'NUMBER' : 'STRING'],
    currValue,
    listKeyValue,
    listSize: listKeyValue.length,
    visibility: enumSettingVisibility[row.visibility ?? 'VISIBLE'],
    isPCsetting: false,
    isDeviceRestart: row.restarts ?? false,
    isWirelessConnect: false,
    isChildDeviceSetting: false,
    isValidationSupport: row.rule !== undefined,
    isSettingProtected: false,
    isSettingProtectionEnabled: false,
    isDepedentsetting: listKeyValue.some(({ dependentcount }) => dependentcount > 0),
    dependentDefaultValue: null,
    validationRule: row.rule ?? null,
  };
}

function describeChoice(
  option: string | SettingOption,
  index: number,
  guidOf: (name: string) => string,
): SettingChoice {
  const {
    key = index,
    text,
    enables = [],
    disables = [],
  } = typeof option === 'string' ? { text: option } : option;
  const dependents = [
    ...enables.map((name) => ({ GUID: guidOf(name), enableFlag: true })),
    ...disables.map((name) => ({ GUID: guidOf(name), enableFlag: false })),
  ];
  return { key, value: text, dependentcount: dependents.length, dependents };
}

/** Whether the device takes this value for this setting. */
export function accepts(setting: DeviceSetting, value: unknown): value is SettingValue {
  if (setting.cntrlType === enumSettingCtrlType.LABEL) return value === setting.currValue;
  if (setting.listSize > 0) return setting.listKeyValue.some(({ key }) => key === value);
  if (typeof value !== typeof setting.currValue) return false;
  return typeof value !== 'string' || !setting.validationRule || obeys(setting.validationRule, value);
}

function obeys(rule: ValidationRule, text: string): boolean {
  return (
    text.trim().length >= rule.minLength &&
    (!rule.maxLength || Buffer.byteLength(text) <= rule.maxLength) &&
    new RegExp(rule.regExp).test(text)
  );
}
