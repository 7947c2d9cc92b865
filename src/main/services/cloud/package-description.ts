import {
  appSettingKeys,
  enumWLANProtocol,
  type ManagedDevice,
  type ManagedSetting,
  type MorvaAppSetting,
  OS,
} from '@shared/models';
import * as v from 'valibot';
import { baseOf } from './addresses';
import { checked } from './checked';

/** What the program knows from its package: where the maker's services are, and what is prescribed. */
export interface MorvaConfiguration {
  /** Empty until a package has come, as are the addresses. */
  readonly id: string;
  readonly name: string;
  readonly lastModified?: string;
  readonly manifestEndpoint: string;
  readonly firmwareEndpoint: string;
  readonly analyticsEndpoint: string;
  readonly cfuEndpoint: string;
  readonly sendUserAndPCToAnalytics: boolean;
  readonly managedDevices: ManagedDevice[];
  readonly unsecuredNetworkProtocols: enumWLANProtocol[];
}

export const noConfiguration: MorvaConfiguration = {
  id: '',
  name: '',
  manifestEndpoint: '',
  firmwareEndpoint: '',
  analyticsEndpoint: '',
  cfuEndpoint: '',
  sendUserAndPCToAnalytics: false,
  managedDevices: [],
  unsecuredNetworkProtocols: [],
};

const text = v.pipe(v.union([v.string(), v.number(), v.boolean()]), v.transform(String));
const deviceSettings = v.nullish(v.array(v.object({ key: v.string(), value: text })), []);
const model = v.object({ vid: v.number(), pid: v.number(), variantType: v.nullish(v.string(), '') });

/** The package as the management service sends it; a field that isn't named here is ignored. */
const packageDescription = v.object({
  id: v.string(),
  name: v.nullish(v.string(), ''),
  lastModified: v.string(),
  managedAppSettings: v.nullish(
    v.array(v.object({ key: v.string(), value: v.union([v.string(), v.number(), v.boolean()]) })),
    [],
  ),
  managedDevices: v.nullish(
    v.array(
      v.object({
        identification: model,
        firmwareVersion: v.nullish(v.string(), ''),
        variantIdentifications: v.nullish(v.array(model), []),
        managedDeviceSettings: deviceSettings,
        managedHybridSettings: deviceSettings,
        managedFirmwareSettings: deviceSettings,
      }),
    ),
    [],
  ),
  unsecuredNetworkProtocols: v.nullish(v.array(v.string()), [
    'UNSUPPORTED',
    'WEP',
    'WPA_PERSONAL',
    'WPA_ENTERPRISE',
  ]),
});

export type PackageDescription = v.InferOutput<typeof packageDescription>;

/** Fails for anything that is no package. */
export const readPackage = (answer: unknown): PackageDescription =>
  checked(packageDescription, answer, 'The package');

export function configurationOf(description: PackageDescription): MorvaConfiguration {
  const { id, name, lastModified, managedAppSettings, managedDevices } = description;
  const addressIn = (key: appSettingKeys): string => {
    const value = managedAppSettings.find((setting) => setting.key === key)?.value;
    return typeof value === 'string' ? baseOf(value) : '';
  };
  return {
    id,
    name,
    lastModified,
    manifestEndpoint: addressIn(appSettingKeys.KEY_MANIFEST_URL_ENDPOINT),
    firmwareEndpoint: addressIn(appSettingKeys.KEY_FIRMWARE_URL_ENDPOINT),
    analyticsEndpoint: addressIn(appSettingKeys.KEY_ANALYTICS_ENDPOINT),
    cfuEndpoint: addressIn(appSettingKeys.KEY_CFU_ENDPOINT),
    sendUserAndPCToAnalytics: addressIn(appSettingKeys.KEY_SEND_USERNAME_TO_ANALYTICS) === '1',
    managedDevices: managedDevices.map(managedDeviceOf),
    unsecuredNetworkProtocols: description.unsecuredNetworkProtocols
      .map((protocol) => enumWLANProtocol[protocol as keyof typeof enumWLANProtocol])
      .filter((protocol) => typeof protocol === 'number'),
  };
}

type DeviceEntry = PackageDescription['managedDevices'][number];

const managedDeviceOf = ({ identification, ...entry }: DeviceEntry): ManagedDevice => ({
  ...identification,
  firmwareVersion: entry.firmwareVersion,
  variantIdentifications: entry.variantIdentifications,
  managedDeviceSettings: settingsOf(entry.managedDeviceSettings),
  managedHybridSettings: settingsOf(entry.managedHybridSettings),
  managedFirmwareSettings: settingsOf(entry.managedFirmwareSettings),
  isNewSettingsAvailable: false,
  hasManagedDeviceSettings: false,
  isSettingsApplying: false,
});

/** Of several values for one setting the last counts. */
const settingsOf = (entries: readonly { key: string; value: string }[]): ManagedSetting[] =>
  Array.from(new Map(entries.map(({ key, value }) => [key, value])), ([id, value]) => ({ id, value }));

/** Softphones differ from system to system, and so does the one that is prescribed. */
const preferredSoftphones = new Map([
  ['SoftphonePreferred_mac', { on: OS.Mac, valueOf: (value: string) => value }],
  ['SoftphonePreferred_windows', { on: OS.Windows, valueOf: (value: string) => value.toLowerCase() }],
]);

const settingKeys: readonly string[] = Object.values(appSettingKeys);

/** The prescribed settings as the program keeps them: locked. Whatever else it remembers is no business of a server. */
export const managedSettingsOf = (
  { managedAppSettings }: PackageDescription,
  system: OS,
): MorvaAppSetting[] =>
  managedAppSettings.flatMap(({ key, value }): MorvaAppSetting[] => {
    const softphone = preferredSoftphones.get(key);
    if (!softphone) return settingKeys.includes(key) ? [{ key, value: toFlag(value), locked: true }] : [];
    if (softphone.on !== system) return [];
    const preferred = softphone.valueOf(String(value));
    return [{ key: appSettingKeys.KEY_PREFERRED_SOFTPHONE, value: preferred, locked: true }];
  });

/** The service writes switches as "0" and "1". */
function toFlag(value: MorvaAppSetting['value']): MorvaAppSetting['value'] {
  if (value === '0') return false;
  return value === '1' || value;
}
