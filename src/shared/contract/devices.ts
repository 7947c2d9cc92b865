import { DeviceManagementEvents, EventsDescriptorDevice, ManagedDevicesEvents } from '../events';
import {
  type CertificateInfo,
  type DeviceAdapter,
  type DeviceFirmware,
  type enumAPIReturnCode,
  type enumUploadStatus,
  type enumVideoModeConfig,
  type enumVideoStreamType,
  type enumWizardMode,
  type ManagedDevice,
  type ManagedSetting,
  type ManagementUrlValidationResult,
  type MorvaAppUpdateStatus,
  type MorvaDeviceSetting,
  type MusicEqualizerParam,
  type ProxySettings,
} from '../models';
import { invoke, push, reserved, send } from './channel';

type DeviceId = { deviceId: string };

const settings = {
  [EventsDescriptorDevice.GetDeviceSettings]: invoke<[of: DeviceId], MorvaDeviceSetting[]>(),
  [EventsDescriptorDevice.GetDeviceSettingDetails]: invoke<
    [of: DeviceId & { settingId: string }],
    MorvaDeviceSetting | undefined
  >(),
  [EventsDescriptorDevice.SetDeviceSettings]: send<
    [deviceId: string, changed: MorvaDeviceSetting[]]
  >().answeredOn(EventsDescriptorDevice.SetDeviceSettingsComplete),
  [EventsDescriptorDevice.SetDeviceSettingsComplete]: push<[result: enumAPIReturnCode]>(),
  /** Answered when the restart that a setting or a reset has led to is over. */
  [EventsDescriptorDevice.IsBackFromRestart]: invoke<[deviceId: string], boolean>(),
  /** Whether a user is busy with the device on the page, in a set-up for one. Nothing that acts by itself touches it. */
  [EventsDescriptorDevice.UseDevice]: send<[deviceId: string, isUsed: boolean]>(),
  [DeviceManagementEvents.RestoreDeviceSettings]: invoke<[deviceId: string], enumAPIReturnCode>(),
  /** `DeviceManagementEvents` has another member for this name. */
  [EventsDescriptorDevice.GetManagedDeviceSettings]: invoke<
    [device: Pick<DeviceAdapter, 'deviceId'>],
    ManagedSetting[]
  >(),
  /** `EventsDescriptorDevice` has another member for this name. */
  [DeviceManagementEvents.GetManagedDeviceHybridSettings]: invoke<
    [device: Pick<DeviceAdapter, 'deviceId'>],
    ManagedSetting[]
  >(),
};

const sound = {
  [EventsDescriptorDevice.IsMusicEqualizerSupported]: invoke<[deviceId: string], boolean>(),
  [EventsDescriptorDevice.IsMusicEqualizerEnabled]: invoke<[deviceId: string], boolean>(),
  [EventsDescriptorDevice.EnableMusicEqualizer]: invoke<[deviceId: string, enable: boolean], unknown>(),
  [EventsDescriptorDevice.GetMusicEqualizer]: invoke<[deviceId: string], MusicEqualizerParam[]>(),
  [EventsDescriptorDevice.SetMusicEqualizer]: invoke<[deviceId: string, gains: number[]], unknown>(),
};

const media = {
  [DeviceManagementEvents.GetDeviceIsImageUploadSupported]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.GetDeviceIsImageUploadSupportedComplete,
  ),
  [DeviceManagementEvents.GetDeviceIsImageUploadSupportedComplete]: push<[isSupported: boolean]>(),
  [DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.GetDeviceIsRingtoneUploadSupportedComplete,
  ),
  [DeviceManagementEvents.GetDeviceIsRingtoneUploadSupportedComplete]: push<[isSupported: boolean]>(),
  [DeviceManagementEvents.DeviceBrowseUploadMedia]: send<
    [deviceId: string, kind: 'image' | 'ringtone']
  >().answeredOn(DeviceManagementEvents.DeviceBrowseUploadMediaComplete),
  /** Empty when nothing was chosen. */
  [DeviceManagementEvents.DeviceBrowseUploadMediaComplete]: push<[filePath: string]>(),
  [DeviceManagementEvents.DeviceUploadImage]: send<[deviceId: string, filePath: string]>().answeredOn(
    DeviceManagementEvents.DeviceUploadImageComplete,
  ),
  [DeviceManagementEvents.DeviceUploadImageComplete]: push<[isUploaded: boolean]>(),
  /** Pages start an upload; the service process tells how far it is. */
  [EventsDescriptorDevice.DeviceRingtoneUploadUpdate]: {
    ...send<[deviceId: string, filePath: string]>().answeredOn(
      EventsDescriptorDevice.DeviceRingtoneUploadComplete,
    ),
    ...push<[deviceId: string, status: enumUploadStatus, percentage: number]>(),
  },
  [EventsDescriptorDevice.DeviceRingtoneUploadComplete]: push<[isUploaded: boolean]>(),
  [DeviceManagementEvents.DeviceGetNamedAsset]: send<[deviceId: string, assetName: string]>().answeredOn(
    DeviceManagementEvents.DeviceGetNamedAssetComplete,
  ),
  [DeviceManagementEvents.DeviceGetNamedAssetComplete]: push<[asset: string]>(),
  [EventsDescriptorDevice.GetDeviceAssetImagePath]: invoke<[of: DeviceId & { assetName: string }], string>(),
  [EventsDescriptorDevice.GetDeviceCertificationUrl]: invoke<[deviceId: string], string | undefined>(),
};

const clock = {
  [DeviceManagementEvents.DeviceSetDatetime]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.DeviceSetDatetimeComplete,
  ),
  [DeviceManagementEvents.DeviceSetDatetimeComplete]: push<[isWritten: boolean]>(),
  [DeviceManagementEvents.StoreTimeSyncForDevice]: send<
    [productId: number, variant: string, isSynchronised: boolean]
  >().answeredOn(DeviceManagementEvents.StoreTimeSyncForDeviceComplete),
  [DeviceManagementEvents.StoreTimeSyncForDeviceComplete]: push(),
  [DeviceManagementEvents.GetTimeSyncForDevice]: send<[productId: number, variant: string]>().answeredOn(
    DeviceManagementEvents.GetTimeSyncForDeviceComplete,
  ),
  [DeviceManagementEvents.GetTimeSyncForDeviceComplete]: push<[isSynchronised: boolean]>(),
};

const setUp = {
  [EventsDescriptorDevice.OnboardingSupport]: invoke<[deviceId: string], boolean>(),
  [DeviceManagementEvents.SetDeviceName]: send<[deviceId: string, name: string]>().answeredOn(
    DeviceManagementEvents.DeviceName,
  ),
  [DeviceManagementEvents.DeviceName]: push<[isWritten: boolean]>(),
  /** The mode travels back as text. */
  [DeviceManagementEvents.GetDeviceWizardMode]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.GetDeviceWizardModeDone,
  ),
  [DeviceManagementEvents.GetDeviceWizardModeDone]: push<[mode: string, error?: string]>(),
  [DeviceManagementEvents.SetDeviceWizardMode]: send<
    [deviceId: string, mode: enumWizardMode | string]
  >().answeredOn(DeviceManagementEvents.SetDeviceWizardModeDone),
  [DeviceManagementEvents.SetDeviceWizardModeDone]: push<[error?: string]>(),

  [DeviceManagementEvents.GetDevicePasswordProtection]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.DevicePasswordProtection,
  ),
  [DeviceManagementEvents.DevicePasswordProtection]: push<[isProtected: boolean]>(),
  [DeviceManagementEvents.GetDevicePasswordValidation]: send<
    [deviceId: string, password: string]
  >().answeredOn(DeviceManagementEvents.DevicePasswordValidation),
  [DeviceManagementEvents.DevicePasswordValidation]: push<[isRight: boolean, error?: string]>(),
  [DeviceManagementEvents.SetDevicePassword]: send<[deviceId: string, password: string]>().answeredOn(
    DeviceManagementEvents.DevicePassword,
  ),
  [DeviceManagementEvents.DevicePassword]: push<[isWritten: boolean]>(),
};

const remoteManagement = {
  [EventsDescriptorDevice.ValidateDeviceOndrixUrl]: invoke<
    [of: DeviceId & { url: string; proxySettings?: ProxySettings; rootCertificate?: CertificateInfo }],
    ManagementUrlValidationResult | undefined
  >(),
  [DeviceManagementEvents.GetDeviceOndrixUrl]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.GetDeviceOndrixUrlResult,
  ),
  [DeviceManagementEvents.GetDeviceOndrixUrlResult]: push<[url?: string, error?: string]>(),
  [DeviceManagementEvents.ApplyOndrixManagement]: send<[deviceId: string, url: string]>().answeredOn(
    DeviceManagementEvents.ApplyOndrixManagementResult,
  ),
  [DeviceManagementEvents.ApplyOndrixManagementResult]: push<[isApplied: boolean, error?: string]>(),
};

const dect = {
  [EventsDescriptorDevice.CheckIfIsDectHeadset]: invoke<[of: DeviceId], boolean>(),
  [EventsDescriptorDevice.PairViaCable]: invoke<
    [devices: { dongleId: string; headsetId: string }],
    { error: string } | undefined
  >(),
};

const video = {
  [EventsDescriptorDevice.GetVideoStreamName]: invoke<
    [of: DeviceId & { streamType: enumVideoStreamType }],
    string
  >(),
  [EventsDescriptorDevice.GetVideoModeConfig]: invoke<[of: DeviceId], enumVideoModeConfig>(),
  [DeviceManagementEvents.GetDeviceStreamingStatus]: send<[deviceId: string]>().answeredOn(
    DeviceManagementEvents.GetDeviceStreamingStatusComplete,
  ),
  [DeviceManagementEvents.GetDeviceStreamingStatusComplete]:
    push<[isStreaming?: boolean, failure?: unknown]>(),
  [DeviceManagementEvents.DeviceStreamingStatusChanged]: reserved,
};

const lists = {
  [EventsDescriptorDevice.UpdateDataRefresh]:
    push<
      [data: { devices: DeviceFirmware[]; appUpdateStatus: MorvaAppUpdateStatus; updatesCount: number }]
    >(),
  [DeviceManagementEvents.DevicesNumberUpdated]: reserved,
  [ManagedDevicesEvents.GetStoredManagedDevices]: send().answeredOn(
    ManagedDevicesEvents.GetStoredManagedDevicesComplete,
  ),
  [ManagedDevicesEvents.GetStoredManagedDevicesComplete]: push<[devices: ManagedDevice[]]>(),
  /** Something else may be prescribed for the device that is named; for any device when none is. */
  [ManagedDevicesEvents.UpdateManagedDeviceSettingsComplete]:
    push<[devices: ManagedDevice[], deviceId?: string]>(),
  [ManagedDevicesEvents.UpdateManagedDeviceSettingsIsUpdating]: push<[deviceId: string]>(),
  [ManagedDevicesEvents.UpdateManagedDeviceSettingsIsUpdatingComplete]: push<[deviceId: string]>(),
};

export const devices = {
  ...settings,
  ...sound,
  ...media,
  ...clock,
  ...setUp,
  ...remoteManagement,
  ...dect,
  ...video,
  ...lists,
};
