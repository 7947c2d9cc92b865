import {
  type CertificateInfo,
  type enumCertificateSigningRequestType,
  type enumDeviceFeature,
  type enumGalleryVideoMode,
  type enumNetworkAuthMode,
  type enumNetworkInterface,
  type enumUSBState,
  type enumVideoStreamType,
  type enumWizardMode,
  type ExtendedBatteryStatus,
  type BatteryStatus,
  type FirmwareRelease,
  type FirmwareVersionBundle,
  type IPv4Status,
  type MorvaDeviceSetting,
  type MusicEqualizerParam,
  type NetworkAuthCredentials,
  type WlanCredentials,
  type WlanNetwork,
} from '@shared/models';
import { type Observable } from 'rxjs';

import { type DeviceDateTime } from '../../models/device-date-time';
import { type ZorDeviceSource } from '../../models/zor-device';

type Ask<Answer = unknown, Args extends unknown[] = []> = (id: string, ...args: Args) => Promise<Answer>;
type Tell<Args extends unknown[] = []> = Ask<void, Args>;
type BluetoothDevice = [deviceName: string, deviceBTAddr: string, isConnected: boolean, isBLE: boolean];

/** A device object of the device SDK. */
export interface SdkDevice extends ZorDeviceSource {
  getSettingsAsync(): Promise<{ settingInfo: MorvaDeviceSetting[] }>;
  setSettingsAsync(settings: { settingInfo: MorvaDeviceSetting[] }): Promise<unknown>;
  isRemoteMorvaPlusManagementEnabledAsync(): Promise<boolean>;
  isFeatureSupportedAsync(feature: enumDeviceFeature): Promise<boolean>;
  getRoomBoundaryDefaultAsync(): Promise<{ name?: string }>;
  triggerDECTPairingSecureAsync(): Promise<unknown>;
  getDECTPairingKeyAsync(): Promise<number>;
  setDECTPairingKeyAsync(key: number): Promise<unknown>;
  getConnectedHeadsetNamesAsync(
    fromDevice: boolean,
    which: { primary: boolean },
  ): Promise<{ primary?: string } | undefined>;
  on(event: 'onBatteryStatusUpdate', listener: (levelInPercent: number) => void): unknown;
  off(event: 'onBatteryStatusUpdate', listener: (levelInPercent: number) => void): unknown;
}

/** The part of `ZorDevicesService` that the registry passes calls on to. */
export interface ZorOperations {
  attachDevice(device: SdkDevice): void;
  detachDevice(id: string): void;
  getDeviceType(id: string): SdkDevice | undefined;
  getDeviceTypeByEsn(esn: string): SdkDevice | undefined;
  isDectDongle(device: SdkDevice): Promise<boolean>;
  batteryStatusUpdated(
    device: SdkDevice,
    levelInPercent: number,
    isCharging: boolean,
    isBatteryLow: boolean,
    isRemoteControl: boolean,
  ): Promise<void>;

  getContrastLimitsAsync: Ask;
  getSharpnessLimitsAsync: Ask;
  getBrightnessLimitsAsync: Ask;
  getSaturationLimitsAsync: Ask;
  getWhiteBalanceLimitsAsync: Ask;
  setContrastLevelAsync: Tell<[level: number]>;
  getContrastLevelAsync: Ask<number>;
  setBrightnessLevelAsync: Tell<[level: number]>;
  getBrightnessLevelAsync: Ask<number>;
  setSharpnessLevelAsync: Tell<[level: number]>;
  getSharpnessLevelAsync: Ask<number>;
  setSaturationLevelAsync: Tell<[level: number]>;
  getSaturationLevelAsync: Ask<number>;
  setWhiteBalanceAsync: Tell<[whiteBalance: never]>;
  getWhiteBalanceAsync: Ask;
  applyColorControlPresetAsync: Tell<[presetSlot: number]>;
  storeColorControlPresetAsync: Tell<[presetSlot: number]>;

  setPanTiltAsync: Tell<[panTilt: never]>;
  getPanTiltAsync: Ask;
  getPanTiltLimitsAsync: Ask;
  setZoomAsync: Tell<[zoom: never]>;
  getZoomAsync: Ask;
  getZoomLimitsAsync: Ask;
  applyPTZPresetAsync: Tell<[presetSlot: number]>;
  storePTZPresetAsync: Tell<[presetSlot: number]>;
  setPanTiltRelativeActionAsync: Tell<[action: never]>;
  setZoomRelativeActionAsync: Tell<[action: never]>;
  restoreVideoRoomDefaultsAsync: Tell;

  isDefaultVideoHDREnabledAsync: Ask<boolean>;
  isVideoHDREnabledAsync: Ask<boolean>;
  defaultVideoHDREnableAsync: Tell<[enable: boolean]>;
  videoHDREnableAsync: Tell<[enable: boolean]>;
  setFramoraLatencyAsync: Tell<[latency: number]>;
  getFramoraLatencyAsync: Ask<number>;

  getScenaraMode: Ask<enumGalleryVideoMode>;
  setPanoForSingleStreamMode: Tell<[enable: boolean]>;
  getPanoForSingleStreamModeEnabled: Ask<boolean>;
  getVideoModeAsync: Ask;
  setVideoModeAsync: Tell<[mode: never]>;
  getVideoStreamNameAsync: Ask<string, [streamType: enumVideoStreamType]>;
  getVideoModeConfigAsync: Ask;
  getSensorRegionsAsync: Ask;
  getDeviceStreamingStatus: Ask<boolean>;
  setPictureInPictureAsync: Tell<[enable: boolean]>;
  getPictureInPictureAsync: Ask<boolean>;
  getWhiteboardPosition: Ask;
  setWhiteboardPosition: Ask<unknown, [position: never]>;
  getWhiteboardOnMainStreamAsync: Ask<boolean>;
  setWhiteboardOnMainStreamAsync: Tell<[enable: boolean]>;

  isMusicEqualizerSupported: Ask<boolean>;
  isMusicEqualizerEnabled: Ask<boolean>;
  enableMusicEqualizer: Tell<[enable: boolean]>;
  getMusicEqualizerParameters: Ask<MusicEqualizerParam[]>;
  setMusicEqualizerParameters: Tell<[values: number[]]>;

  getImagePath: Ask<string>;
  getImageThumbnailPath: Ask<string>;
  getDeviceNamedAsset: Ask<unknown, [assetName: string]>;
  getDeviceIsImageUploadSupported: Ask<boolean>;
  getDeviceIsRingtoneUploadSupported: Ask<boolean>;
  uploadToDeviceImage: Ask<boolean, [filePath: string]>;
  uploadToDeviceRingtone: Ask<boolean, [filePath: string]>;

  fw_downloadFirmware: Ask<string, [release: FirmwareRelease, isStreamFile?: boolean]>;
  fw_updateFirmware(id: string, firmwareFile: string, options?: never): Observable<never>;
  fw_getFirmwareFilePath: Ask<string, [version: string]>;
  fw_getFirmwareVersion: Ask<FirmwareVersionBundle>;
  fw_getLatestFirmwareInformation: Ask<FirmwareRelease[] | undefined>;

  bt_searchNewDevices: Tell;
  bt_getSecureConnectionModeAsync: Ask<number>;
  bt_connectBTDevice: Ask;
  bt_connectNewDevice: Ask<unknown, BluetoothDevice>;
  bt_connectPairedDevice: Ask<unknown, BluetoothDevice>;
  bt_disconnectBTDevice: Ask;
  bt_disconnectPairedDevice: Ask<unknown, BluetoothDevice>;
  bt_unpairSelectedDevice: Ask<unknown, BluetoothDevice>;
  bt_clearPairingList: Ask;
  bt_clearPairedDeviceAsync: Ask<string, [pairedDevice: never]>;
  bt_stopBTPairing: Ask;
  bt_setAutoPairing: Ask<unknown, [status: boolean]>;
  bt_setBTPairing: Ask;
  bt_getPairingList: Ask<never[]>;
  bt_getAutoPairing: Ask<boolean>;
  bt_getConnectedBTDeviceName: Ask<string>;
  bt_isPairingListSupported: Ask<boolean>;
  getDeviceBlueToothName: Ask<string>;
  setDeviceBlueToothName: Ask<unknown, [name: string]>;

  validateDeviceOndrixUrl: Ask<unknown, [url: string, proxy: never, rootCertificate: CertificateInfo | null]>;
  getDeviceOndrixUrl: Ask<string>;
  setDeviceOndrixUrl: Ask<unknown, [url: string]>;
  applyOndrixManagement: Ask<boolean, [url: string]>;
  isRemoteManagementEnabledAsync: Ask<boolean>;
  getDevicePassword: Ask<unknown>;
  setDevicePassword: Ask<unknown, [password: string]>;
  getWizardMode: Ask<enumWizardMode>;
  setWizardMode: Tell<[mode: enumWizardMode]>;

  getDeviceSystemLogs: Tell<[filePath: string]>;
  triggerDeviceDiagnostics: Tell;
  enableDevLog: Ask;
  getDeviceSerialNumber: Ask<string>;
  getDevicePanicCodes: Ask<unknown[]>;
  getRemoteControlFirmwareVersionAsync: Ask<string>;
  getUSBStateAsync: Ask<enumUSBState>;

  isSetDateTimeSupported: Ask<boolean>;
  setDateTime: Tell<[dateTime: DeviceDateTime]>;
  getDateTimeAsync: Ask<DeviceDateTime | null>;
  getBatteryStatus: Ask<BatteryStatus>;
  getExtendedBatteryStatus: Ask<ExtendedBatteryStatus | null>;
  setSoftphoneOnAttach: Tell<[HIDstate: number]>;

  isFeatureSupported: Ask<boolean, [feature: enumDeviceFeature]>;
  isFactoryResetSupported: Ask<boolean>;
  isSettingProtectionEnabled: Ask<boolean>;
  enableFirmwareLock: Tell<[enable: boolean]>;
  getDeviceCustomName: Ask<string>;
  isDectHeadset: Ask<boolean>;

  getDeviceSettings: Ask<MorvaDeviceSetting[]>;
  setDeviceSettings: Ask<number, [settings: MorvaDeviceSetting[], managed?: boolean]>;
  getDeviceSettingDetails: Ask<MorvaDeviceSetting[] | undefined, [guid: string]>;
  restoreDefaultSettings: Ask<number>;

  connectWLANInterfaceAsync: Ask<unknown, [credentials: WlanCredentials]>;
  resetWLANInterfaceAsync: Ask;
  connectWLANToNetworkFromScanAsync: Ask<unknown, [network: WlanNetwork, password: string]>;
  getEthernetIPv4StatusAsync: Ask<IPv4Status>;
  getWLANIPv4StatusAsync: Ask<IPv4Status>;
  getMACAddressAsync: Ask<number[], [networkInterface: enumNetworkInterface]>;
  getNetworkAuthenticationModeAsync: Ask<enumNetworkAuthMode, [networkInterface: enumNetworkInterface]>;
  setUpCertificateAuthentication: Tell<
    [certificates: CertificateInfo[], credentials: NetworkAuthCredentials]
  >;
  getCertificateSigningRequest: Ask<string, [type: enumCertificateSigningRequestType]>;
  getConnectedWlanConfig: Ask;
  startWLANScanAsync: Tell;
  toggleRemoteManagementAsync: Tell<[enable: boolean]>;
}
