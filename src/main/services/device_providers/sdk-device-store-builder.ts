import type { DeviceSettings, DeviceType } from '@ostrel/morva-sdk';
import { enumRemoteMmiType } from '@shared/models';
import { existsSync, readFileSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { inspect } from 'node:util';

import { plainName } from '../../helpers/file-helpers';
import { withoutPasswords } from '../zor-devices/passwords';

/** How one device answered: a value for each of its members, and which of them were answered later. */
export interface DeviceStore {
  /** Members whose call resolved. */
  __promises?: string[];
  /** Members whose call failed. */
  __promises_rejected?: string[];
  [member: string]: unknown;
}

type Outcomes = '__promises' | '__promises_rejected';

/** The calls that read a device, with the arguments they are made with. Whatever changes a device is left out. */
const readings = (firmwareVersion: string): [member: string, ...args: unknown[]][] => [
  ['isOffHookSupportedAsync'],
  ['isOnlineSupportedAsync'],
  ['isBatterySupportedAsync'],
  ['isPairingListSupportedAsync'],
  ['isBusyLightSupportedAsync'],
  ['isDevLogEnabledAsync'],
  ['isEqualizerEnabledAsync'],
  ['isFactoryResetSupportedAsync'],
  ['isFirmwareLockEnabledAsync'],
  ['isHoldSupportedAsync'],
  ['isMuteSupportedAsync'],
  ['isRemoteManagementEnabledAsync'],
  ['isRingerSupportedAsync'],
  ['isSetDateTimeSupportedAsync'],
  ['isUploadRingtoneSupportedAsync'],
  ['isEqualizerSupportedAsync'],
  ['isQxHidStdHidSupportedAsync'],
  ['isRemoteMmiInFocusaAsync', enumRemoteMmiType.MMI_TYPE_BUSYLIGHT],
  ['isSettingProtectionEnabledAsync'],
  ['isUploadImageSupportedAsync'],
  ['getAutoPairingAsync'],
  ['getBatteryStatusAsync'],
  ['getExtendedBatteryStatusAsync'],
  ['getBusyLightStatusAsync'],
  ['getConnectedBTDeviceNameAsync'],
  ['getESNAsync'],
  ['getEqualizerParametersAsync'],
  ['getFirmwareFilePathAsync', firmwareVersion],
  ['getImagePathAsync'],
  ['getImageThumbnailPathAsync'],
  ['getPairingListAsync'],
  ['getPanTiltAsync'],
  ['getPanTiltLimitsAsync'],
  ['getPanicsAsync'],
  ['getSearchDeviceListAsync'],
  ['getSecureConnectionModeAsync'],
  ['getSerialNumberAsync'],
  ['getSettingsAsync'],
  ['getSettingAsync', 'someguid'],
  ['getSupportedButtonEventsAsync'],
  ['getSupportedFeaturesAsync'],
  ['getTimestampAsync'],
  ['getWhiteboardPositionAsync', 0],
  ['getWizardModeAsync'],
  ['getOndrixUrlAsync'],
  ['getZoomAsync'],
  ['getZoomLimitsAsync'],
  ['isFeatureSupportedAsync', 0],
  ['getFirmwareVersionAsync'],
  ['on', 'onondrixConnectionStatusEvent', () => undefined],
  ['getContrastLimitsAsync'],
  ['getSharpnessLimitsAsync'],
  ['getBrightnessLimitsAsync'],
  ['getSaturationLimitsAsync'],
  ['getWhiteBalanceLimitsAsync'],
  ['getVideoHDRDefaultAsync'],
  ['getVideoHDRAsync'],
  ['getVideoTransitionStyleAsync'],
  ['getFramoraLatencyAsync'],
  ['getHidWorkingStateAsync'],
  ['getVideoModeAsync'],
  ['isVideoDeviceStreamingAsync'],
  ['getWhiteboardOnMainStreamAsync'],
  ['getContrastLevelAsync'],
  ['getBrightnessLevelAsync'],
  ['getSharpnessLevelAsync'],
  ['getSaturationLevelAsync'],
  ['getWhiteBalanceAsync'],
  ['getRoomCapacityAsync'],
  ['getRoomCapacityNotificationEnabledAsync'],
  ['getNotificationStyleAsync'],
  ['getNotificationUsageAsync'],
  ['getPictureInPictureAsync'],
  ['isVideoDeviceStreamingAsync'],
  ['getLocalManifestVersionAsync'],
];

/** Records a device in a file, so that the program can run without the device. */
export class SDKDeviceStoreBuilder {
  private device?: DeviceType;
  private deviceStore?: DeviceStore;
  private firmwareVersion = '0.0.0';

  static getFakeDevicesFolderPath(appDataFolder: string): string {
    return `${appDataFolder}/fake_devices/`;
  }

  static async createStore(device: DeviceType): Promise<SDKDeviceStoreBuilder> {
    const calls = Object.getOwnPropertyNames(Object.getPrototypeOf(device));
    const members = [
      ...calls.filter((name) => name !== 'constructor'),
      ...Object.getOwnPropertyNames(device),
    ];
    const builder = new SDKDeviceStoreBuilder();
    builder.device = device;
    builder.deviceStore = {
      ...Object.fromEntries(members.map((name) => [name, null])),
      __promises: [],
      __promises_rejected: [],
    };
    try {
      builder.firmwareVersion = await device.getFirmwareVersionAsync();
    } catch {
      // A device that doesn't tell is recorded as 0.0.0.
    }
    return builder;
  }

  /** Reads the store that a developer edited, else the recorded one. Without either, there is no store. */
  static fromFile(deviceFolder: string): SDKDeviceStoreBuilder {
    const builder = new SDKDeviceStoreBuilder();
    const edited = `${deviceFolder}device-store.json`;
    const recorded = `${deviceFolder}device-store.default.json`;
    try {
      const store = JSON.parse(readFileSync(existsSync(edited) ? edited : recorded, 'utf8')) as DeviceStore;
      builder.firmwareVersion = store['getFirmwareVersionAsync'] as string;
      builder.deviceStore = store;
    } catch {
      // `hasDeviceStore` tells.
    }
    return builder;
  }

  get hasDeviceStore(): boolean {
    return this.deviceStore !== undefined;
  }

  addDevice(device: DeviceType): void {
    this.device = device;
  }

  addFirmwareVersion(version: string): void {
    this.firmwareVersion = version;
  }

  buildStore(): DeviceStore | undefined {
    return this.deviceStore;
  }

  /** Asks the device all that can be asked without changing it, one question after another. */
  async serialize(): Promise<void> {
    const { device, deviceStore } = this;
    if (!device || !deviceStore) return;
    for (const [member, ...args] of readings(this.firmwareVersion))
      await this.setMethodReturnValue(member, ...args);
    const fields = device as unknown as Record<string, unknown>;
    for (const name of Object.keys(deviceStore)) {
      if (name.startsWith('__promises') || typeof fields[name] === 'function') continue;
      this.setValue(name, fields[name]);
    }
  }

  /** Calls the device and records what comes of it. */
  async setMethodReturnValue(member: string, ...args: unknown[]): Promise<void> {
    if (!this.device || !this.deviceStore) return;
    if (!(member in this.device)) throw new Error(`The device SDK has no call ${member}`);
    let value: unknown;
    try {
      value = (this.device as unknown as Record<string, (...args: unknown[]) => unknown>)[member]!(...args);
      if (isPromise(value)) {
        value = await value;
        this.file(member, '__promises');
      }
    } catch (error) {
      value = error;
      this.file(member, '__promises_rejected');
    }
    this.deviceStore[member] = withoutSecrets(value ?? null);
  }

  /** Records what somebody else's call of the device came to. */
  serializeValue(member: string, value: unknown, isAnsweredLater = true, isRejected = false): void {
    if (!this.deviceStore || !(member in this.deviceStore)) return;
    this.setValue(member, value);
    if (isAnsweredLater) this.addPromise(member, isRejected ? '__promises_rejected' : '__promises');
  }

  addPromise(member: string, list: Outcomes): void {
    if (!this.deviceStore?.[list]?.includes(member)) this.file(member, list);
  }

  setValue(member: string, value: unknown): void {
    if (this.deviceStore && member in this.deviceStore) this.deviceStore[member] = withoutSecrets(value);
  }

  /** Writes the recorded store; an edited one beside it stays as it is. */
  async buildFile(appDataFolder: string): Promise<void> {
    if (!this.device) throw new Error('A store without a device has no folder');
    const folder = join(
      SDKDeviceStoreBuilder.getFakeDevicesFolderPath(appDataFolder),
      deviceFolderName(this.device),
      plainName(this.firmwareVersion),
    );
    const text = JSON.stringify(this.deviceStore, null, 2);
    try {
      await mkdir(folder, { recursive: true });
      await writeFile(join(folder, 'device-store.default.json'), text);
    } catch (error) {
      print(error);
    }
  }

  private file(member: string, list: Outcomes): void {
    if (this.deviceStore) (this.deviceStore[list] ??= []).push(member);
  }
}

/** For whoever develops with recordings: on the console, not in the log. */
export const print = (error: unknown): void => void process.stdout.write(`${inspect(error)}\n`);

/** Among the settings may be a password, which has no place in a file. */
function withoutSecrets(value: unknown): unknown {
  const settings = value as Partial<DeviceSettings> | null | undefined;
  if (!Array.isArray(settings?.settingInfo)) return value;
  return { ...settings, settingInfo: withoutPasswords(settings.settingInfo, '') };
}

export const isPromise = (value: unknown): value is Promise<unknown> =>
  typeof (value as Partial<Promise<unknown>> | null | undefined)?.then === 'function';

/** One folder for all devices of a kind. */
export const deviceFolderName = ({ productID, variant }: DeviceType): string =>
  `${productID}_${plainName(variant)}`;
