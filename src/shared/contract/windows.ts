import { BrowserWindowEvents, TrayDashboardEvents, WindowMessagingEventType } from '../events';
import { type DeviceFirmware } from '../models';
import { invoke, push, reserved, send } from './channel';

type Message = Record<string, unknown>;

export const windows = {
  [WindowMessagingEventType.RequestClose]: push<[requestId: number]>(),
  [WindowMessagingEventType.ConfirmClose]: send<[requestId: number, shouldClose: boolean]>(),
  [WindowMessagingEventType.MessageWindowById]: invoke<[message: { windowId: number; args: Message }]>(),
  [WindowMessagingEventType.MessageParentWindow]: send<[message: Message]>(),
  [WindowMessagingEventType.MessageWindowWithData]: push<[message: Message]>(),

  [BrowserWindowEvents.CloseFocusedWindow]: invoke(),
  [BrowserWindowEvents.OpenExternalLink]: send<[address: string]>(),
  [BrowserWindowEvents.SetCriticalState]: { ...send<[on: boolean]>(), ...push<[on: boolean]>() },
  [BrowserWindowEvents.WindowIsFullScreen]: invoke<[], boolean>(),
  [BrowserWindowEvents.WindowSetFullScreen]: invoke<[on: boolean]>(),
  [BrowserWindowEvents.GetFocusedWindow]: invoke<[], number | undefined>(),
  [BrowserWindowEvents.GetWindowTitle]: reserved,

  [TrayDashboardEvents.TrayHeightUpdated]: send<[height: number]>(),
  [TrayDashboardEvents.TrayUpdateClicked]: send<[deviceId?: string]>(),
  [TrayDashboardEvents.TrayDeviceClicked]: send<[deviceId: string]>(),
  [TrayDashboardEvents.TrayPairDeviceClicked]: send<[deviceId: string]>(),
  /** The icon as a data URL. */
  [TrayDashboardEvents.ChangeTrayIcon]: send<[image: string]>(),
  [TrayDashboardEvents.GetStoredDeviceUpdates]: send().answeredOn(
    TrayDashboardEvents.GetStoredDeviceUpdatesComplete,
  ),
  [TrayDashboardEvents.GetStoredDeviceUpdatesComplete]: push<[devices: DeviceFirmware[]]>(),
};
