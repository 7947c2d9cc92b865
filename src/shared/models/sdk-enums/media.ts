export enum AudioFileFormatEnum {
  AUDIO_FILE_FORMAT_NOT_USED = 0,
  AUDIO_FILE_FORMAT_WAV_UNCOMPRESSED = 1,
  AUDIO_FILE_FORMAT_ULAW_COMPRESSED = 2,
  AUDIO_FILE_FORMAT_SBC_COMPRESSED = 3,
  AUDIO_FILE_FORMAT_G72_COMPRESSED = 4,
}

/** `AudioFileFormatEnum` under the name that the enumeration module of the device SDK gives it. */
export enum audioFileFormat {
  AUDIO_FILE_FORMAT_NOT_USED = 0,
  AUDIO_FILE_FORMAT_WAV_UNCOMPRESSED = 1,
  AUDIO_FILE_FORMAT_ULAW_COMPRESSED = 2,
  AUDIO_FILE_FORMAT_SBC_COMPRESSED = 3,
  AUDIO_FILE_FORMAT_G72_COMPRESSED = 4,
}

/** Levels of the native log of the device SDK. */
export enum AddonLogSeverity {
  none = 0,
  fatal = 1,
  error = 2,
  warning = 3,
  info = 4,
  debug = 5,
  verbose = 6,
}
