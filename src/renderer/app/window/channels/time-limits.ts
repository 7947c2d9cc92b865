import { type AnsweredChannel, type InvokeChannel } from '@shared/contract';
import {
  BluetoothPairingEvents,
  CameraGuardEvents,
  DeviceManagementEvents,
  DiagnosticsEvents,
  DialogEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  NetworkAuthenticationEvents,
  RoomBoundaryEvents,
  Scenara,
  UpdatesEvents,
  VideoStreamingEvents,
} from '@shared/events';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

const USUAL_LIMIT_MS = 30 * SECOND;

/** A device gives up by itself after 30 s on a network, and after 60 s on its management service. */
const CONNECTION_MS = 45 * SECOND;
const MANAGEMENT_MS = 75 * SECOND;

const limits: Partial<Record<AnsweredChannel | InvokeChannel, number>> = {
  // A user who is being asked may think as long as they like.
  [DialogEvents.ShowSaveDialog]: Infinity,
  [DeviceManagementEvents.DeviceBrowseUploadMedia]: Infinity,
  [DiagnosticsEvents.CreateDiagnosticsReport]: Infinity,
  [RoomBoundaryEvents.ExportRoomBoundaryTemplates]: Infinity,
  [RoomBoundaryEvents.ImportRoomBoundaryTemplatesBrowseFile]: Infinity,
  [VideoStreamingEvents.RequestDeviceStream]: Infinity, // on macOS: may the program use the camera?

  // The page says how it goes, or that it takes long.
  [BluetoothPairingEvents.BluetoothConnectToSearchedDevices]: Infinity,
  [EventsDescriptor.BluetoothConnectPairedDeviceAsync]: Infinity,
  [EventsDescriptor.DownloadFile]: Infinity,
  [EventsDescriptorDevice.PairViaCable]: Infinity,
  [UpdatesEvents.UpdateFirmware]: Infinity,

  [DeviceManagementEvents.DeviceUploadImage]: 5 * MINUTE,
  [EventsDescriptorDevice.DeviceRingtoneUploadUpdate]: 10 * MINUTE,
  [EventsDescriptorDevice.SetDeviceSettings]: MINUTE,
  [DeviceManagementEvents.RestoreDeviceSettings]: MINUTE,
  [EventsDescriptorDevice.IsBackFromRestart]: 4 * MINUTE,
  [UpdatesEvents.CheckCloudForUpdate]: 2 * MINUTE,

  [NetworkAuthenticationEvents.ConnectWLANInterface]: CONNECTION_MS,
  [NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan]: CONNECTION_MS,
  [NetworkAuthenticationEvents.SetUpCertificateAuthentication]: CONNECTION_MS,
  [EventsDescriptorDevice.ValidateDeviceOndrixUrl]: MANAGEMENT_MS,

  // The page goes on without the answer, and the user is waiting.
  [CameraGuardEvents.PutCameraBack]: 5 * SECOND,
  [DeviceManagementEvents.SetDeviceWizardMode]: 15 * SECOND,
  [EventsDescriptorDevice.CheckIfIsDectHeadset]: 5 * SECOND,
  [Scenara.GetScenaraMode]: 5 * SECOND,
  [Scenara.GetPanoForSingleStreamEnabled]: 5 * SECOND,
  [Scenara.SetPanoForSingleStream]: 5 * SECOND,
};

/** How long a page waits for the answer on a channel before it counts as failed. */
export const limitOf = (channel: AnsweredChannel | InvokeChannel): number =>
  limits[channel] ?? USUAL_LIMIT_MS;
