/**
 * Numbers with which the device SDK describes a device: how it is connected, what it can do, which
 * button or part is meant and what state something is in. The enums hold no logic and stand side
 * by side. Several start at 0 with a real answer, such as USB here, so a plain truth test can't
 * tell that answer from a missing value.
 */
export enum enumDeviceConnectionType {
  USB = 0,
  BT = 1,
  DECT = 2,
  NativeBT = 3,
  NativeBLE = 4,
}

/** What a device may be able to do; the device SDK answers for each device. */
export enum enumDeviceFeature {
  /**
   * The numbers run from 1000 to 1065 without a gap, so no feature is falsy.
   */
  BusyLight = 1000,
  FactoryReset = 1001,
  PairingList = 1002,
  RemoteMMI = 1003,
  MusicEqualizer = 1004,
  EarbudInterconnectionStatus = 1005,
  StepRate = 1006,
  HeartRate = 1007,
  RRInterval = 1008,
  RingtoneUpload = 1009,
  ImageUpload = 1010,
  NeedsExplicitRebootAfterOta = 1011,
  NeedsToBePutIncCradleToCompleteFwu = 1012,
  RemoteMMIv2 = 1013,
  Logging = 1014,
  PreferredSoftphoneListInDevice = 1015,
  VoiceAssistant = 1016,
  PlayRingtone = 1017,
  SetDateTime = 1018,
  FullWizardMode = 1019,
  LimitedWizardMode = 1020,
  OnHeadDetection = 1021,
  SettingsChangeNotification = 1022,
  AudioStreaming = 1023,
  CustomerSupport = 1024,
  Tunely = 1025,
  UIConfigurableButtons = 1026,
  ManualBusyLight = 1027,
  Whiteboard = 1028,
  Video = 1029,
  AmbienceModes = 1030,
  SealingTest = 1031,
  AMASupport = 1032,
  AmbienceModesLoop = 1033,
  FFANC = 1034,
  GoogleBisto = 1035,
  Cueline = 1036,
  PictureInPicture = 1037,
  DateTimeIsUTC = 1038,
  RemoteControl = 1039,
  UserConfigurableHDR = 1040,
  DECTBasicPairing = 1041,
  DECTSecurePairing = 1042,
  DECTOTAFWUSupported = 1043,
  OndrixURL = 1044,
  PasswordProvisioning = 1045,
  Ethernet = 1046,
  WLAN = 1047,
  EthernetAuthenticationCertificate = 1048,
  EthernetAuthenticationMSCHAPv2 = 1049,
  WLANAuthenticationCertificate = 1050,
  WLANAuthenticationMSCHAPv2 = 1051,
  WarmResetRequiresReconnection = 1052,
  ProductRegistration = 1053,
  ScenaraWhiteboard = 1054,
  ResetPTZToDefaults = 1055,
  ResetImageQualityToDefaults = 1056,
  Nexo390Support = 1057,
  Nexo390Dongle = 1058,
  NetworkReset = 1059,
  ProxyAuthenticationCertificate = 1060,
  VideoStreamNames = 1061,
  UniversalMAC = 1062,
  AndroidVideo = 1063,
  VideoStreamCheck = 1064,
  VideoController = 1065,
}

/**
 * A digit key is its digit plus 5: Key0 is 5 and Key9 is 14. KeyStar and KeyPound follow at once,
 * so check for 5 to 14 before subtracting.
 */
export enum enumDeviceBtnType {
  Undefined = 0,
  OffHook = 1,
  Mute = 2,
  Flash = 3,
  Redial = 4,
  Key0 = 5,
  Key1 = 6,
  Key2 = 7,
  Key3 = 8,
  Key4 = 9,
  Key5 = 10,
  Key6 = 11,
  Key7 = 12,
  Key8 = 13,
  Key9 = 14,
  KeyStar = 15,
  KeyPound = 16,
  KeyClear = 17,
  Online = 18,
  SpeedDial = 19,
  VoiceMail = 20,
  LineBusy = 21,
  RejectCall = 22,
  OutOfRange = 23,
  PseudoOffHook = 24,
  Button1 = 25,
  Button2 = 26,
  Button3 = 27,
  VolumeUp = 28,
  VolumeDown = 29,
  FireAlarm = 30,
  JackConnection = 31,
  QDConnection = 32,
  HeadsetConnection = 33,
}

export enum enumBTPairedListType {
  SearchResult = 0,
  PairedDevices = 1,
  SearchComplete = 2,
}

export enum enumUploadEventStatus {
  Upload_InProgress = 0,
  Upload_Completed = 1,
  Upload_Error = 2,
}

export enum enumHidState {
  NOT_SUPPORTED = 0,
  STD_HID = 1,
  QX_HID = 2,
}

/**
 * The full wizard is 0 and no wizard is 2, so a truth test would get it the wrong way round.
 */
export enum enumWizardMode {
  FULL_WIZARD = 0,
  LIMITED_WIZARD = 1,
  NO_WIZARD = 2,
}

export enum enumSecureConnectionMode {
  SC_LEGACY_MODE = 0,
  SC_SECURE_MODE = 1,
  SC_RESTRICTED_MODE = 2,
}

/**
 * These are no bits: Local is 0, so Local | Cloud gives 1, which is Cloud alone. Only All stands
 * for both.
 */
export enum enumLogging {
  Local = 0,
  Cloud = 1,
  All = 2,
}

/** The part of a device that a battery reading belongs to. */
export enum enumBatteryComponent {
  unknown = 0,
  main = 1,
  combined = 2,
  right = 3,
  left = 4,
  cradle = 5,
}

/**
 * From 2 on the values rise with speed; 0 and 1 name no speed at all.
 */
export enum enumUSBState {
  Unplugged = 0,
  Error = 1,
  USB_2_0_HighSpeed = 2,
  USB_3_0_SuperSpeed = 3,
  USB_3_2_Gen2 = 4,
}

export enum enumBTLinkQuality {
  Off = 0,
  Low = 1,
  High = 2,
}

export enum enumDECTHeadsetPairingState {
  PRIMARY = 0,
  SECONDARY = 1,
}

/**
 * The headsets take 4 to 9. The primary one is 4 here but 0 in `enumDECTHeadsetPairingState`, so
 * the two enums can't stand in for each other.
 */
export enum enumSubDevice {
  BASE = 0,
  BASE_2 = 1,
  DESKSTAND = 2,
  CRADLE = 3,
  PRIMARY_HEADSET = 4,
  SECONDARY_HEADSET = 5,
  SECONDARY_2_HEADSET = 6,
  SECONDARY_3_HEADSET = 7,
  DOCKED_HEADSET = 8,
  USB_HEADSET = 9,
  HUB = 10,
  BLE_DEVICE = 11,
  BLE_2_DEVICE = 12,
}

/**
 * The versions are no closed range: ESN, at 8, lies between FWVERSION and the versions of the
 * packs.
 */
export enum enumDeviceProperty {
  NAME_DEVICE = 0,
  NAME_USB = 1,
  NAME_BLUETOOTH = 2,
  NAME_CONNECTED_HEADSET = 3,
  ASSET_TAG = 4,
  PID = 5,
  PID_DFU = 6,
  FWVERSION = 7,
  ESN = 8,
  FWVERSION_LANGUAGEPACK = 9,
  FWVERSION_TUNEPACK = 10,
  FWVERSION_GRAPHICSPACK = 11,
  FWVERSION_BOOT = 12,
}
