import { EventsDescriptor } from '../events';
import {
  type BatteryStatus,
  type BluetoothPairedDevice,
  type ConnectedDevices,
  type DeviceAdapter,
  type enumDeviceFeature,
  type enumWLANConnectionStatus,
  type MorvaAppSetting,
  type MorvaBluetoothDevice,
  type NetworkStatus,
  type SensorRegions,
  type SerializedDevice,
  type StreamingStatus,
  type WindowData,
  type WindowQuery,
  type WindowType,
  type WlanNetwork,
} from '../models';
import { invoke, push, reserved, send } from './channel';

/** Empty when the operation went well. */
export type ErrorText = string;

export const general = {
  [EventsDescriptor.DeviceAttached]: push<[device: SerializedDevice, place?: number]>(),
  [EventsDescriptor.DeviceDettached]: push<[deviceId: string]>(),
  [EventsDescriptor.DeviceUpdated]: push<[device: DeviceAdapter, namesChanged: boolean]>(),
  [EventsDescriptor.DeviceBatteryStatusUpdated]: push<[deviceId: string, battery: BatteryStatus]>(),
  [EventsDescriptor.DeviceBluetoothDataUpdated]: push<[deviceId: string, bt: MorvaBluetoothDevice]>(),
  [EventsDescriptor.DeviceStreamingStatusUpdated]: push<[deviceId: string, status: StreamingStatus]>(),
  [EventsDescriptor.NetworkStatusChanged]: push<[status: NetworkStatus]>(),
  [EventsDescriptor.OndrixConnectionStatusChanged]:
    push<[change: { deviceId: string; status: boolean | number }]>(),
  [EventsDescriptor.OnWLANScanResultEvent]: push<[networks: WlanNetwork[], deviceId: string]>(),
  [EventsDescriptor.OnWLANConnectionStatusEvent]:
    push<[status: enumWLANConnectionStatus, deviceId: string]>(),
  [EventsDescriptor.NpsDevicesChanged]: push<[products: ConnectedDevices[]]>(),
  [EventsDescriptor.OnlineStatus]:
    push<[isTokenValid: boolean, isOnline: boolean, isConfigServerError: boolean]>(),
  [EventsDescriptor.MusicEqualizerOptionDeviceChanged]: reserved,

  [EventsDescriptor.RequestConnectedDevices]: invoke<[], DeviceAdapter[]>(),
  [EventsDescriptor.RequestUpdateRefresh]: send(),
  [EventsDescriptor.IsFeatureSupported]: invoke<[deviceId: string, feature: enumDeviceFeature], boolean>(),
  [EventsDescriptor.GetSensorRegions]: invoke<[deviceId: string], SensorRegions>(),
  [EventsDescriptor.GetIsRemoteManagementEnabled]: invoke<[deviceId: string], boolean>(),
  [EventsDescriptor.SetFirmwareUpdateFocusedDeviceId]: send<[deviceId: string | null]>(),

  [EventsDescriptor.ShowUpdatesPage]: push<[deviceId?: string]>(),
  [EventsDescriptor.ShowPairingPage]: push<[deviceId?: string]>(),
  [EventsDescriptor.ShowFeedbackPage]: push(),
  [EventsDescriptor.ShowHelpPage]: push(),
  [EventsDescriptor.ShowSettingsPage]: push(),

  [EventsDescriptor.OpenWindow]: invoke<
    [
      type: WindowType,
      showIfExists?: boolean,
      asChild?: boolean,
      context?: string,
      payload?: Record<string, unknown>,
    ],
    number
  >(),
  [EventsDescriptor.CloseWindow]: send<[windowId?: number]>(),
  [EventsDescriptor.HideWindow]: send<[windowId?: number]>(),
  [EventsDescriptor.ShowWindow]: send<[windowId?: number]>(),
  [EventsDescriptor.QueryWindows]: invoke<[query: WindowQuery], number[]>(),
  /** The data comes as any change of it does. */
  [EventsDescriptor.GetWindowDataUpdates]: send(),
  [EventsDescriptor.WindowDataUpdate]: push<[data: WindowData]>(),
  [EventsDescriptor.WindowTitleUpdated]: push<[title: string]>(),

  [EventsDescriptor.GetPackageId]: invoke<[], string>(),
  [EventsDescriptor.GetOndrixUrl]: invoke<[], string>(),
  [EventsDescriptor.GetIsOndrixManaged]: invoke<[], boolean>(),
  [EventsDescriptor.GetIsWindows10OrEarlier]: invoke<[], boolean>(),
  [EventsDescriptor.IsFwuToolInstalled]: invoke<[], boolean>(),
  [EventsDescriptor.DownloadFile]: invoke<[download: { url: string; filePath: string }]>(),

  [EventsDescriptor.BluetoothGetPairingListAsync]: invoke<
    [of: { deviceId: string }],
    BluetoothPairedDevice[]
  >(),
  [EventsDescriptor.BluetoothClearPairedDeviceAsync]: invoke<
    [of: { deviceId: string; pairedDevice: BluetoothPairedDevice }],
    ErrorText
  >(),
  /** Without a text the connect still follows: another device has to be disconnected first. */
  [EventsDescriptor.BluetoothConnectPairedDeviceAsync]: invoke<
    [of: { deviceId: string; btDevice: BluetoothPairedDevice }],
    ErrorText | undefined
  >(),
  [EventsDescriptor.BluetoothDisconnectPairedDeviceAsync]: invoke<
    [of: { deviceId: string; pairedDevice: BluetoothPairedDevice }],
    ErrorText
  >(),
  [EventsDescriptor.BluetoothUnpairSelectedDevice]: invoke<
    [of: { deviceId: string; btDevice: BluetoothPairedDevice }],
    ErrorText
  >(),

  [EventsDescriptor.IsKvuAutoStartupEnabled]: invoke<[], boolean>(),
  [EventsDescriptor.IsKvuAutoStartupEnabledLocalMachine]: invoke<[], boolean>(),
  [EventsDescriptor.SetKvuAutoStartup]: send<[setting: MorvaAppSetting]>(),
  [EventsDescriptor.GetRendererAccessibleStorageItem]: invoke<
    [of: { key: string }],
    MorvaAppSetting | undefined
  >(),
  [EventsDescriptor.SetRendererAccessibleStorageItem]:
    invoke<[item: { key: string; value: MorvaAppSetting }]>(),
};
