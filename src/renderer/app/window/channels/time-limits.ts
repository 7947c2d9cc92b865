import { type AnsweredChannel } from '@shared/contract';
import {
  BluetoothPairingEvents,
  DeviceManagementEvents,
  DiagnosticsEvents,
  EventsDescriptorDevice,
} from '@shared/events';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

export const USUAL_LIMIT_MS = 30 * SECOND;

/** Questions whose answer may take longer. A user who is being asked may think as long as they like. */
export const timeLimits: Partial<Record<AnsweredChannel, number>> = {
  [DiagnosticsEvents.CreateDiagnosticsReport]: Infinity,
  [DeviceManagementEvents.DeviceBrowseUploadMedia]: Infinity,
  // The dialog says when pairing takes long.
  [BluetoothPairingEvents.BluetoothConnectToSearchedDevices]: Infinity,
  [DeviceManagementEvents.DeviceUploadImage]: 5 * MINUTE,
  [EventsDescriptorDevice.DeviceRingtoneUploadUpdate]: 10 * MINUTE,
  [EventsDescriptorDevice.SetDeviceSettings]: MINUTE,
};
