/*
 * Answers for updates without finding one: a check goes straight to sendUpdates, which tells the
 * windows of an empty device list, a count of 0 and an application whose latest version is the one
 * that runs. The state starts at None and no method here moves it on. Requests to write firmware
 * or to fetch a file end in an error.
 */
import {
  type DeviceFirmware,
  DeviceFirmwareUpdateState,
  type FirmwareUpdateStateContext,
  type MorvaAppUpdateStatus,
} from '@shared/models';
import { app } from 'electron';
import { BehaviorSubject } from 'rxjs';

interface Windows {
  UpdateFirmwareInfoRefresh(
    devices: DeviceFirmware[],
    appUpdateStatus: MorvaAppUpdateStatus,
    updatesCount: number,
  ): void;
}

/** Knows of no updates, as there is no cloud to ask. */
export class UpdateService {
  readonly updateState$ = new BehaviorSubject<FirmwareUpdateStateContext>({
    type: DeviceFirmwareUpdateState.None,
  });
  readonly deviceUpdatesList: DeviceFirmware[] = [];

  constructor(private readonly windows: Windows) {}

  get updateState(): FirmwareUpdateStateContext {
    return this.updateState$.value;
  }

  /**
   * Neither flag changes the answer, and the windows are told before the promise is returned.
   */
  async checkCloudForUpdate(_noticeOfApplication = true, _noticeOfFirmware = false): Promise<void> {
    this.sendUpdates();
  }

  sendUpdates(): void {
    const version = app.getVersion();
    const status = {
      releaseNotes: '',
      downloadUrl: '',
      updateAvailable: false,
      currentVersion: version,
      latestVersion: version,
    };
    this.windows.UpdateFirmwareInfoRefresh(this.deviceUpdatesList, status, 0);
  }

  async updateFirmware(deviceId: string): Promise<void> {
    // Being async, this rejects its promise, while updateFirmwareFromFile throws straight at its
    // caller.
    throw new Error(`Could not find device ${deviceId}`);
  }

  updateFirmwareFromFile(deviceId: string): void {
    throw new Error(`Could not find device ${deviceId}`);
  }

  async downloadFile(url: string): Promise<number> {
    throw new Error(`Could not download ${url}`);
  }

  setFocusedDeviceId(): void {}
  abortUpdateFirmware(): void {}
  resetUpdateState(): void {}
  async postponeUpdate(): Promise<void> {}
}
