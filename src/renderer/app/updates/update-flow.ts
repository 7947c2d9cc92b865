import { type FirmwareInfo, ShowFirmwareUpdateStep as Step } from '@shared/models';
import { type DeviceUpdateRow } from './device-update-row';

/** The steps at which the user decides whether a device is updated. */
export type QuestionStep =
  Step.ConfirmAndOptionsUpdate | Step.UpdateFromFile | Step.SettingsWithoutUpdate | Step.FirmwareRecovery;

export interface FirmwareFile {
  readonly path: string;
  readonly isBeingRead: boolean;
  /** What the file says of itself; a bare image says nothing. */
  readonly info?: FirmwareInfo;
}

export interface UpdateQuestion {
  readonly step: QuestionStep;
  /** With the options as the user leaves them. */
  readonly device: DeviceUpdateRow;
  /** The device has this firmware already, and these options. */
  readonly isReinstall?: boolean;
  readonly file?: FirmwareFile;
}

export interface Postponement {
  readonly step: Step.PostponeUpdate;
  readonly device: DeviceUpdateRow;
  /** Minutes; `NEVER` for an update that is never to start by itself. */
  readonly choice?: number;
}

/** What the user is doing about updates. A running one is told by the service process. */
export type UpdateFlow =
  | { readonly step: Step.None | Step.CriticalFilesMissing }
  | UpdateQuestion
  | Postponement
  /** Asked for; the service process hasn't begun yet. */
  | { readonly step: Step.ShowUpdate; readonly device: DeviceUpdateRow }
  | { readonly step: Step.FWUProcessError; readonly text: readonly string[] };
