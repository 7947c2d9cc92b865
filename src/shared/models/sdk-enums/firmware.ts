/**
 * Numbers for firmware work: how far a download or an update has come or why it ended, which of
 * the two an event is about, which packs exist and which region is meant.
 */
export enum enumFirmwareEventStatus {
  Initiating = 0,
  InProgress = 1,
  Completed = 2,
  Cancelled = 3,
  File_NotAvailable = 4,
  File_NotAccessible = 5,
  File_AlreadyPresent = 6,
  Network_Error = 7,
  SSL_Error = 8,
  Download_Error = 9,
  Update_Error = 10,
  Invalid_Authentication = 11,
  File_UnderDownload = 12,
  Not_Allowed = 13,
  Sdk_TooOldForUpdate = 14,
}

export enum enumFirmwareEventType {
  Firmware_Download = 0,
  Firmware_Update = 1,
}

export enum enumLanguagePack {
  LanguagePackInfo = 2001,
  TunePackInfo = 2002,
}

/**
 * Counting starts at 1, so 0 names no region.
 */
export enum enumRegion {
  EMEA_AU_NZ = 1,
  North_America = 2,
  North_America_Japan = 3,
  UK_APAC = 4,
  Korea = 5,
  EA_Oceania = 6,
  Global = 7,
  Japan = 8,
}
