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
import { readPrescribed } from '../settings/setting-values';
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

/** In characters. It stands in the titles of windows, and the system takes seconds for a very long one. */
const LONGEST_NAME = 100;

const text = v.pipe(v.union([v.string(), v.number(), v.boolean()]), v.transform(String));
const deviceSetting = v.object({ key: v.string(), value: v.nullable(text, '') });
const model = v.object({ vid: v.number(), pid: v.number(), variantType: v.nullish(v.string(), '') });
/** With the value as this program understands it. */
const appSetting = v.pipe(
  v.object({ key: v.string(), value: v.unknown() }),
  v.transform(({ key, value }) => ({ key, value: readPrescribed(key, value) })),
  v.object({ key: v.string(), value: v.union([v.string(), v.number(), v.boolean()]) }),
);

/** The package as the management service sends it; a field that isn't named here is ignored. */
function packageDescription(passOver: (entry: string) => void) {
  /** What can be understood of a list: one slip must not cost all that is prescribed. */
  const listOf = <Entry extends v.GenericSchema>(name: string, entry: Entry) =>
    v.pipe(
      v.nullish(v.unknown(), []),
      v.transform((list) => {
        if (!Array.isArray(list)) passOver(name);
        return (Array.isArray(list) ? list : []).flatMap((one, index): v.InferOutput<Entry>[] => {
          const { success, output, issues } = v.safeParse(entry, one);
          if (success) return [output];
          passOver([`${name}[${index}]`, v.getDotPath(issues[0])].filter(Boolean).join('.'));
          return [];
        });
      }),
    );
  const device = v.object({
    identification: model,
    firmwareVersion: v.nullish(v.string(), ''),
    variantIdentifications: listOf('variantIdentifications', model),
    managedDeviceSettings: listOf('managedDeviceSettings', deviceSetting),
    managedHybridSettings: listOf('managedHybridSettings', deviceSetting),
    managedFirmwareSettings: listOf('managedFirmwareSettings', deviceSetting),
  });
  return v.object({
    id: v.fallback(text, ''),
    name: v.pipe(
      v.fallback(text, ''),
      v.transform((name) => name.slice(0, LONGEST_NAME)),
    ),
    lastModified: text,
    managedAppSettings: listOf('managedAppSettings', appSetting),
    managedDevices: listOf('managedDevices', device),
    unsecuredNetworkProtocols: v.pipe(
      v.nullish(v.unknown(), ['UNSUPPORTED', 'WEP', 'WPA_PERSONAL', 'WPA_ENTERPRISE']),
      listOf('unsecuredNetworkProtocols', v.string()),
    ),
  });
}

export interface PackageDescription extends v.InferOutput<ReturnType<typeof packageDescription>> {
  /** Where entries stand that nobody can understand. */
  readonly passedOver: readonly string[];
}

/** Fails for anything that is no package. */
export function readPackage(answer: unknown): PackageDescription {
  const passedOver: string[] = [];
  const schema = packageDescription((entry) => passedOver.push(entry));
  return { ...checked(schema, answer, 'The package'), passedOver };
}

export function configurationOf(description: PackageDescription): MorvaConfiguration {
  const { id, name, lastModified, managedAppSettings, managedDevices } = description;
  const values = new Map(managedAppSettings.map(({ key, value }) => [key, value]));
  const addressIn = (key: appSettingKeys): string => baseOf(String(values.get(key) ?? ''));
  return {
    id,
    name,
    lastModified,
    manifestEndpoint: addressIn(appSettingKeys.KEY_MANIFEST_URL_ENDPOINT),
    firmwareEndpoint: addressIn(appSettingKeys.KEY_FIRMWARE_URL_ENDPOINT),
    analyticsEndpoint: addressIn(appSettingKeys.KEY_ANALYTICS_ENDPOINT),
    cfuEndpoint: addressIn(appSettingKeys.KEY_CFU_ENDPOINT),
    sendUserAndPCToAnalytics: values.get(appSettingKeys.KEY_SEND_USERNAME_TO_ANALYTICS) === true,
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
export function managedSettingsOf({ managedAppSettings }: PackageDescription, system: OS): MorvaAppSetting[] {
  const settings = managedAppSettings.flatMap(({ key, value }): MorvaAppSetting[] => {
    const softphone = preferredSoftphones.get(key);
    if (!softphone) return settingKeys.includes(key) ? [{ key, value, locked: true }] : [];
    if (softphone.on !== system) return [];
    const preferred = softphone.valueOf(String(value));
    return [{ key: appSettingKeys.KEY_PREFERRED_SOFTPHONE, value: preferred, locked: true }];
  });
  return [...new Map(settings.map((setting) => [setting.key, setting])).values()]; // the last one counts
}
