import {
  type enumCertificateSigningRequestType,
  type enumCertificateType,
  type enumColorControlPreset,
  type enumDeviceProperty,
  type enumFramoraLatency,
  type enumGalleryVideoMode,
  type enumHidState,
  type enumNetworkAuthMode,
  type enumNetworkInterface,
  type enumPanDirection,
  type enumProxyType,
  type enumPTZPreset,
  type enumSecureConnectionMode,
  type enumSubDevice,
  type enumTiltDirection,
  type enumUSBState,
  type enumVideoMode,
  type enumVideoModeConfig,
  type enumVideoStreamType,
  type enumWizardMode,
  type enumWLANProtocol,
  type enumZoomDirection,
  enumAPIReturnCode,
} from '@shared/models/sdk-enums';

import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import type { BatteryStatus } from './battery';

/** A call of the SDK that no simulated device knows yet. Its row goes when a subject's file brings the call. */
const awaited =
  <Args extends unknown[] = [], Result = void>() =>
  (_device: SimulatedDevice, ..._args: Args): Result => {
    throw new Refusal(enumAPIReturnCode.Not_Supported);
  };

interface Range {
  min: number;
  max: number;
  stepSize: number;
}
interface Point {
  x: number;
  y: number;
}
interface PanTilt {
  pan: number;
  tilt: number;
}
type WhiteboardCorners = Record<
  'upperLeftCorner' | 'upperRightCorner' | 'lowerRightCorner' | 'lowerLeftCorner',
  Point
>;
interface WhiteBalance {
  value: number;
  autoWB: boolean | number;
}
export interface PairedDevice {
  deviceName: string;
  deviceBTAddr: string;
  isConnected: boolean;
  isBLE: boolean;
}
type PairedDeviceArguments = [deviceName: string, deviceBTAddr: string, isConnected: boolean, isBLE: boolean];
interface DateTime {
  sec: number;
  min: number;
  hour: number;
  mday: number;
  mon: number;
  year: number;
  wday: number;
}
interface EqualizerBand {
  centerFrequency: number;
  currentGain: number;
  maxGain: number;
}
type Address = Record<'octet1' | 'octet2' | 'octet3' | 'octet4', number>;
interface IPv4Status {
  interfaceEnabled: boolean;
  DHCPEnabled: boolean;
  connectionStatus: boolean;
  IP: Address;
  subnetMask: Address;
}
export interface WlanScanEntry {
  SSID: string;
  BSSID: number;
  frequency: number;
  signalStrength: number;
  protocols?: [protocol: enumWLANProtocol, fastTransition: boolean][];
}
interface ConnectedWlan {
  SSID: string;
  BSSID: string | number;
  Frequency: number;
  Protocol?: enumWLANProtocol;
}
interface ProxySettings {
  type: enumProxyType;
  url: string;
  port: number;
  username: string;
  password: string;
  proxyrootcertcode: string;
}

export const awaitedCalls = {
  // identity
  getUserDefinedDeviceNameAsync: awaited<[], string>(),
  getSerialNumberAsync: awaited<[], string>(),
  getPanicsAsync: awaited<[], unknown[]>(),
  isFeatureSupportedAsync: awaited<[feature: number], boolean>(),
  isFactoryResetSupportedAsync: awaited<[], boolean>(),
  isSettingProtectionEnabledAsync: awaited<[], boolean>(),
  getImagePathAsync: awaited<[], string>(),
  getImageThumbnailPathAsync: awaited<[], string>(),
  getNamedAssetAsync: awaited<[assetName: string], unknown>(),
  getSubDevicePropertyAsync: awaited<[unit: enumSubDevice, property: enumDeviceProperty], string>(),
  getUSBStateAsync: awaited<[], enumUSBState>(),

  // settings, resources and logs
  resetSettingsAsync: awaited(),
  rebootDeviceAsync: awaited(),
  getWizardModeAsync: awaited<[], enumWizardMode>(),
  setWizardModeAsync: awaited<[mode: enumWizardMode]>(),
  getLocalManifestVersionAsync: awaited<[], number | string>(),
  preloadAttachedDeviceInfoAsync: awaited<[archive: string]>(),
  getFirmwareFilePathAsync: awaited<[version: string], string>(),
  getRemoteControlFirmwareVersionAsync: awaited<[], string>(),
  getRemoteControlBatteryStatusAsync: awaited<[], BatteryStatus>(),
  enableDevLogAsync: awaited<[enable: boolean]>(),
  triggerDiagnosticLogGenerationAsync: awaited(),
  getDiagnosticLogFileAsync: awaited<[fileName: string]>(),

  // Bluetooth and DECT
  searchNewDevicesAsync: awaited(),
  setBTPairingAsync: awaited(),
  stopBTPairingAsync: awaited(),
  connectNewDeviceAsync: awaited<PairedDeviceArguments>(),
  connectPairedDeviceAsync: awaited<PairedDeviceArguments>(),
  connectBTDeviceAsync: awaited(),
  disconnectPairedDeviceAsync: awaited<PairedDeviceArguments>(),
  disconnectBTDeviceAsync: awaited(),
  clearPairedDeviceAsync: awaited<PairedDeviceArguments>(),
  clearPairingListAsync: awaited(),
  setAutoPairingAsync: awaited<[enable: boolean]>(),
  getAutoPairingAsync: awaited<[], boolean>(),
  isPairingListSupportedAsync: awaited<[], boolean>(),
  getPairingListAsync: awaited<[], PairedDevice[]>(),
  getConnectedBTDeviceNameAsync: awaited<[], string>(),
  getSecureConnectionModeAsync: awaited<[], enumSecureConnectionMode>(),
  setDECTPairingKeyAsync: awaited<[key: number]>(),

  // media, clock and softphones
  isEqualizerSupportedAsync: awaited<[], boolean>(),
  isEqualizerEnabledAsync: awaited<[], boolean>(),
  enableEqualizerAsync: awaited<[enable: boolean]>(),
  getEqualizerParametersAsync: awaited<[maxBands?: number], EqualizerBand[]>(),
  setEqualizerParametersAsync: awaited<[gains: number[]]>(),
  isUploadImageSupportedAsync: awaited<[], boolean>(),
  uploadImageAsync: awaited<[path: string]>(),
  isUploadRingtoneSupportedAsync: awaited<[], boolean>(),
  uploadWavRingtoneAsync: awaited<[path: string]>(),
  isSetDateTimeSupportedAsync: awaited<[], boolean>(),
  getDateTimeAsync: awaited<[], DateTime>(),
  setDateTimeAsync: awaited<[dateTime: DateTime]>(),
  isQxHidStdHidSupportedAsync: awaited<[], boolean>(),
  setHidWorkingStateAsync: awaited<[state: enumHidState]>(),

  // cameras
  getIsCameraStreamingAsync: awaited<[], boolean>(),
  isVideoDeviceStreamingAsync: awaited<
    [],
    Record<'videoStreamingStatus' | 'audioStreamingStatus', boolean>
  >(),
  getPanTiltAsync: awaited<[], PanTilt>(),
  setPanTiltAsync: awaited<[panTilt: PanTilt]>(),
  getPanTiltLimitsAsync: awaited<[], Record<keyof PanTilt, Range>>(),
  setPanTiltRelativeActionAsync: awaited<
    [
      action: {
        panDirection: enumPanDirection;
        panSpeed: number;
        tiltDirection: enumTiltDirection;
        tiltSpeed: number;
      },
    ]
  >(),
  getZoomAsync: awaited<[], number>(),
  setZoomAsync: awaited<[zoom: number]>(),
  getZoomLimitsAsync: awaited<[], Range>(),
  setZoomRelativeActionAsync: awaited<[action: { direction: enumZoomDirection; speed: number }]>(),
  applyPTZPresetAsync: awaited<[slot: enumPTZPreset]>(),
  storePTZPresetAsync: awaited<[slot: enumPTZPreset]>(),
  applyColorControlPresetAsync: awaited<[slot: enumColorControlPreset]>(),
  storeColorControlPresetAsync: awaited<[slot: enumColorControlPreset]>(),
  getContrastLevelAsync: awaited<[], number>(),
  setContrastLevelAsync: awaited<[level: number]>(),
  getContrastLimitsAsync: awaited<[], Range>(),
  getBrightnessLevelAsync: awaited<[], number>(),
  setBrightnessLevelAsync: awaited<[level: number]>(),
  getBrightnessLimitsAsync: awaited<[], Range>(),
  getSharpnessLevelAsync: awaited<[], number>(),
  setSharpnessLevelAsync: awaited<[level: number]>(),
  getSharpnessLimitsAsync: awaited<[], Range>(),
  getSaturationLevelAsync: awaited<[], number>(),
  setSaturationLevelAsync: awaited<[level: number]>(),
  getSaturationLimitsAsync: awaited<[], Range>(),
  getWhiteBalanceAsync: awaited<[], WhiteBalance>(),
  setWhiteBalanceAsync: awaited<[whiteBalance: WhiteBalance]>(),
  getWhiteBalanceLimitsAsync: awaited<[], Range>(),
  getVideoHDRAsync: awaited<[], boolean>(),
  setVideoHDRAsync: awaited<[enable: boolean]>(),
  getVideoHDRDefaultAsync: awaited<[], boolean>(),
  setVideoHDRDefaultAsync: awaited<[enable: boolean]>(),
  getFramoraLatencyAsync: awaited<[], enumFramoraLatency>(),
  setFramoraLatencyAsync: awaited<[latency: enumFramoraLatency]>(),
  restoreVideoRoomDefaultsAsync: awaited(),
  getGalleryVideoModeAsync: awaited<[], enumGalleryVideoMode>(),
  getSingleStreamPanoramaViewAsync: awaited<[], boolean>(),
  setSingleStreamPanoramaViewAsync: awaited<[enable: boolean]>(),
  getVideoModeAsync: awaited<[], enumVideoMode>(),
  setVideoModeAsync: awaited<[mode: enumVideoMode]>(),
  getVideoModeConfigAsync: awaited<[], enumVideoModeConfig>(),
  getVideoStreamNameAsync: awaited<[stream: enumVideoStreamType], string>(),
  getPictureInPictureAsync: awaited<[], boolean>(),
  setPictureInPictureAsync: awaited<[enable: boolean]>(),
  getWhiteboardPositionAsync: awaited<[whiteboard: number], WhiteboardCorners>(),
  setWhiteboardPositionAsync: awaited<[whiteboard: number, corners: WhiteboardCorners]>(),
  getWhiteboardOnMainStreamAsync: awaited<[], boolean>(),
  setWhiteboardOnMainStreamAsync: awaited<[enable: boolean]>(),
  getSensorRegionsAsync: awaited<[], Record<`${'start' | 'end'}${0 | 1 | 2}`, number>>(),

  // network
  getMACAddressAsync: awaited<[which: enumNetworkInterface], number[]>(),
  enableEthernetAsync: awaited<[enable: boolean]>(),
  enableWLANAsync: awaited<[enable: boolean]>(),
  getEthernetIPv4StatusAsync: awaited<[], IPv4Status>(),
  getWLANIPv4StatusAsync: awaited<[], IPv4Status>(),
  getConnectedWLANConfigurationAsync: awaited<[], ConnectedWlan>(),
  startWLANScanAsync: awaited(),
  connectWLANInterfaceAsync:
    awaited<
      [SSID: string, protocol: enumWLANProtocol, fastTransition: boolean, password: string, timeout?: number]
    >(),
  connectWLANToNetworkFromScanAsync: awaited<[network: WlanScanEntry, password: string, timeout?: number]>(),
  getNetworkAuthenticationModeAsync: awaited<[which: enumNetworkInterface], enumNetworkAuthMode>(),
  setNetworkAuthenticationModeAsync: awaited<[which: enumNetworkInterface, mode: enumNetworkAuthMode]>(),
  setNetworkAuthenticationIdentityAsync:
    awaited<[which: enumNetworkInterface, userName: string, password: string]>(),
  installCertificateAsync: awaited<[type: enumCertificateType, certificate: string]>(),
  getCertificateSigningRequestAsync: awaited<[type: enumCertificateSigningRequestType], string>(),

  // remote management
  isRemoteManagementEnabledAsync: awaited<[], boolean>(),
  isRemoteMorvaPlusManagementEnabledAsync: awaited<[], boolean>(),
  enableRemoteManagementAsync: awaited<[enable: boolean, timeout: number]>(),
  configureOndrixManagementAsync:
    awaited<[url: string, proxy: ProxySettings | null | undefined, timeout: number]>(),
  getOndrixManagementNetworkStatusAsync: awaited<[], { message: string }>(),
  getOndrixUrlAsync: awaited<[], string>(),
  setOndrixUrlAsync: awaited<[url: string, timeout?: number]>(),
  getPasswordProvisioningAsync: awaited<[], string>(),
  setPasswordProvisioningAsync: awaited<[password: string]>(),
};
