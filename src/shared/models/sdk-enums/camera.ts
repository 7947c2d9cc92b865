export enum enumColorControlPreset {
  PRESET1 = 0,
}

/** `DEFAULTS` says that no stored position is active. */
export enum enumPTZPreset {
  PRESET1 = 0,
  PRESET2 = 1,
  PRESET3 = 2,
  DEFAULTS = 255,
}

export enum enumAutoWhiteBalance {
  USE_WB_TEMP_VALUE = 0,
  AUTO_ADJUSTMENT = 1,
}

export enum enumNotificationStyle {
  LED = 0,
  LED_AND_TONES = 1,
  LED_TONES_AND_VOICE = 2,
}

export enum enumNotificationUsage {
  WHEN_VIDEO_IS_ENABLED = 0,
  ALWAYS = 1,
}

export enum enumGalleryVideoMode {
  Off = 0,
  SingleStream = 1,
  MultiStreamMicrosoftTeamsRooms = 2,
}

export enum enumVideoModeConfig {
  SingleStream = 0,
  DualStream = 1,
  TripleStream = 2,
  Scenara = 3,
  ZoomRoom = 4,
}

export enum enumVideoStreamType {
  Panoramic = 0,
  Content = 1,
}

export enum enumSecondaryStreamContent {
  Disabled = 0,
  Whiteboard1 = 1,
  Whiteboard2 = 2,
  AIFullscreen = 3,
}

/** `FRAMORA` is the automatic framing of the camera, `FULL_SCREEN` leaves it to the user. */
export enum enumVideoMode {
  FULL_SCREEN = 0,
  FRAMORA = 1,
  ACTIVE_SPEAKER = 2,
}

export enum enumVideoTransitionStyle {
  IMMEDIATE = 0,
  SMOOTH = 1,
}

/** How long the automatic framing rests before it moves on. */
export enum enumFramoraLatency {
  FASTEST = 0,
  FASTER = 1,
  MEDIUM = 3,
  SLOWER = 5,
  SLOWEST = 6,
}

export enum enumPanDirection {
  stop = 0,
  clockwise = 1,
  counterClockwise = 255,
}

export enum enumTiltDirection {
  stop = 0,
  up = 1,
  down = 255,
}

export enum enumZoomDirection {
  stop = 0,
  telephoto = 1,
  wideAngle = 255,
}
