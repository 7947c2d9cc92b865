import { type DeviceFirmware } from './firmware';

/** How far the running firmware update is. */
export enum DeviceFirmwareUpdateState {
  None = 'none',
  Preparing = 'preparing',
  Downloading = 'downloading',
  Starting = 'starting',
  Progress = 'progress',
  FinishedWithNoAction = 'finished',
  RequirePostInstallAction = 'requireAction',
  Error = 'error',
}

/** How serious the end of a firmware update is. */
export enum ReturnCodeType {
  Success = 'success',
  Info = 'info',
  Error = 'error',
}

/** The dialog that the update pages show. */
export enum ShowFirmwareUpdateStep {
  None = 0,
  ConfirmAndOptionsUpdate = 1,
  UpdateFromFile = 2,
  PostponeUpdate = 3,
  ShowUpdate = 4,
  FWUProcessError = 5,
  FWUActionError = 6,
  CriticalFilesMissing = 7,
  FirmwareRecovery = 8,
  SettingsWithoutUpdate = 9,
}

/** Why a firmware update has to wait. */
export enum PostponeReason {
  PcOnBattery = 0,
  DeviceNoEnoughBattery = 1,
  AnotherDeviceUpdating = 2,
  DeviceBusy = 3,
}

/** What the firmware updater ended with, worded for the user. */
export interface FirmwareReturnCode {
  /** The exit code of the updater tool; -1 when there is none. */
  code: number;
  type: ReturnCodeType;
  title: string;
  text: string;
}

/** Why the firmware didn't get to the device. What the updater then ends with is told by its return code. */
export type UpdateFailure = 'unplugged' | 'no network' | 'disk full' | 'not downloaded';

/** The firmware update that runs now, or the end of the last one. */
export interface FirmwareUpdateStateContext {
  type: DeviceFirmwareUpdateState;
  deviceId?: string;
  deviceFirmware?: DeviceFirmware;
  /** The update started by itself. */
  isForcedUpdate?: boolean;
  /** In percent. */
  progress?: number;
  /** How the updater has ended. */
  action?: FirmwareReturnCode;
  /** Of an error, where the user can do something about it. */
  failure?: UpdateFailure;
}
