/*
 * Turns calls from the program's services into messages to pages, and keeps no state of its own.
 * Apart from the critical state, which goes to the window service as a switch, a call picks an
 * audience, a channel and the arguments, and leaves delivery to messageWindows. Main windows are
 * the usual audience; firmware data also goes to the tray window, and preview messages go to all
 * windows. Steps of the diagnostics report share one channel through tellOfReport, where the first
 * argument tells them apart.
 */
import { type DiagnosticsProgress } from '@shared/contract';
import {
  AppGeneralEvents,
  DiagnosticsEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  MainEvents,
  ManagedDevicesEvents,
  NpsFeedbackEvents,
  SoftphoneEvents,
  VideoStreamingEvents,
} from '@shared/events';
import {
  type ConnectedDevices,
  type DeviceFirmware,
  type enumUploadStatus,
  type ManagedDevice,
  type MorvaAppUpdateStatus,
  type SoftphoneIntegration,
  type SoftphoneStatus,
  type StreamingStatus,
} from '@shared/models';
import { type WindowService } from './window.service';
import { everyWindow, mainAndTrayWindows, mainWindows } from './audience';

/** Tells the windows what the services of the program are doing. */
export class WindowEventsSenderService {
  /**
   * Asks for two methods rather than the whole service, so a plain object that has both will do in
   * a test.
   */
  constructor(private readonly windows: Pick<WindowService, 'messageWindows' | 'setCriticalState'>) {}

  /** For updates, those of cameras included. */
  SetCriticalState(isOn: boolean): void {
    // The state is held by name and lasts until its last holder lets go, so false here ends only
    // what "updates" holds. On and off must use the same name.
    this.windows.setCriticalState('updates', isOn);
  }

  // -- diagnostics report

  SendDiagnosticsStatusCollecting(): void {
    this.tellOfReport('collecting');
  }

  SendDiagnosticStatusPacking(): void {
    this.tellOfReport('packing');
  }

  SendDiagnosticsCountLogIncr(count: number): void {
    this.tellOfReport('diag-reply-log-increment', count);
  }

  SendDiagnosticsCountLogTotal(total: number): void {
    this.tellOfReport('diag-reply-log-total', total);
  }

  SendDiagnosticStatusComplete(): void {
    this.tellOfReport('diag-reply-complete');
  }

  SendDiagnosticStatusCancel(): void {
    this.tellOfReport('diag-reply-cancel');
  }

  SendDiagnosticStatusFailed(): void {
    this.tellOfReport('diag-reply-failed');
  }

  // -- updates and device settings

  UpdateFirmwareInfoRefresh(
    devices: DeviceFirmware[],
    appUpdateStatus: MorvaAppUpdateStatus,
    updatesCount: number,
  ): void {
    // Travels as one object, so pages read these three by name; renaming a field here changes the
    // message.
    const data = { devices, appUpdateStatus, updatesCount };
    this.windows.messageWindows(mainAndTrayWindows, EventsDescriptorDevice.UpdateDataRefresh, data);
  }

  UpdateStatusDeviceRingtoneUpload(deviceId: string, status: enumUploadStatus, percentage: number): void {
    this.windows.messageWindows(
      mainWindows,
      EventsDescriptorDevice.DeviceRingtoneUploadUpdate,
      deviceId,
      status,
      percentage,
    );
  }

  SendUpdateManagedDeviceSettingsUpdating(deviceId: string): void {
    this.windows.messageWindows(
      mainWindows,
      ManagedDevicesEvents.UpdateManagedDeviceSettingsIsUpdating,
      deviceId,
    );
  }

  SendUpdateManagedDeviceSettingsUpdatingComplete(deviceId: string): void {
    this.windows.messageWindows(
      mainWindows,
      ManagedDevicesEvents.UpdateManagedDeviceSettingsIsUpdatingComplete,
      deviceId,
    );
  }

  /**
   * The whole list comes first. Without a deviceId the last argument is undefined, so a page can't
   * rely on it.
   */
  SendUpdateManagedDeviceSettingsComplete(devices: ManagedDevice[], deviceId?: string): void {
    this.windows.messageWindows(
      mainWindows,
      ManagedDevicesEvents.UpdateManagedDeviceSettingsComplete,
      devices,
      deviceId,
    );
  }

  /**
   * Carries no data: it is only a signal, and a page that needs the settings must get them another
   * way.
   */
  SendUpdateManagedAppSettings(): void {
    this.windows.messageWindows(mainWindows, AppGeneralEvents.SendManagedAppSettingsUpdated);
  }

  // -- feedback

  UpdateShowFeedback(show: boolean): void {
    this.windows.messageWindows(mainWindows, MainEvents.UpdateShowFeedback, show);
  }

  SetCountNPS(unratedDevices: number): void {
    this.windows.messageWindows(mainWindows, NpsFeedbackEvents.SetNpsCount, unratedDevices);
  }

  UpdateDevicesNPS(products: ConnectedDevices[]): void {
    this.windows.messageWindows(mainWindows, EventsDescriptor.NpsDevicesChanged, products);
  }

  // -- softphones

  SendSoftphoneServiceReady(isReady: boolean): void {
    this.windows.messageWindows(mainWindows, SoftphoneEvents.GetServiceReadyComplete, isReady);
  }

  sendSoftphoneData(softphoneList: SoftphoneStatus[], softphoneActiveList: SoftphoneIntegration[]): void {
    this.windows.messageWindows(mainWindows, SoftphoneEvents.SendData, {
      softphoneList,
      softphoneActiveList,
    });
  }

  // -- camera previews; each page knows its own by the id

  pauseStream(previewId: string, isNewWindow: boolean): void {
    // The id comes first here but last in previewStreamUpdated; arguments are told apart by
    // position alone.
    this.windows.messageWindows(everyWindow, VideoStreamingEvents.PausePreviewStream, previewId, isNewWindow);
  }

  streamReady(previewId: string): void {
    this.windows.messageWindows(everyWindow, VideoStreamingEvents.PreviewStreamReady, previewId);
  }

  previewStreamUpdated(status: StreamingStatus, previewId: string): void {
    // The status crosses as JSON text, which the page has to parse. Fields that are undefined are
    // lost on the way.
    this.windows.messageWindows(
      everyWindow,
      VideoStreamingEvents.PreviewStreamUpdated,
      JSON.stringify(status),
      previewId,
    );
  }

  /**
   * Spread again when sent, so a page gets the step and its number as separate arguments, such as
   * 'diag-reply-log-total' and 40, not as one array.
   */
  private tellOfReport(...progress: DiagnosticsProgress): void {
    this.windows.messageWindows(mainWindows, DiagnosticsEvents.CreateDiagnosticsReportUpdate, ...progress);
  }
}
