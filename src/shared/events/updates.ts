/**
 * Names for messages about updates of the program and of device firmware, both on request and
 * scheduled.
 */
export enum UpdatesEvents {
  CheckCloudForUpdate = '[Updates] Check Cloud For KVU Or Device Updates',
  UpdateKVU = '[Updates] Update KVU',
  IsUpdateFromFileAllowed = '[Updates] Check If Updating From File Is Allowed',
  UpdateFirmware = '[Updates] Update Firmware',
  UpdateFirmwareFromFile = '[Updates] Update Firmware From File',
  AbortFirmwareUpdate = '[Updates] Abort Firmware Update',
  UnpackInfoFromFirmwareFile = '[Updates] Unpack Info From Firmware File',
  /**
   * Has no "[Updates]" prefix, so picking messages by that prefix would miss it.
   */
  ResetUpdateState = 'reset-update-state',
}

/** Scheduled updates and the state of the running one. */
export enum ScheduledFirmwareEvents {
  /**
   * Compare whole values: this text also begins that of `LoadState`, as `Updated` begins
   * `UpdatedState`.
   */
  Load = '[Firmware] Load',
  Updated = '[Firmware] Updated',
  Cancel = '[Firmware] Cancel',
  Forget = '[Firmware] Forget',
  LoadState = '[Firmware] Load State',
  UpdatedState = '[Firmware] Updated State',
  Postpone = '[Firmware] Postpone',
  GetUnableToUpdateDevices = '[Firmware] Get unable to update devices',
  UpdateUnableToUpdateDevices = '[Firmware] Update unable to update devices',
}
