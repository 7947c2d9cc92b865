/** Keys of the application settings; each holds a `MorvaAppSetting`. */
export enum appSettingKeys {
  KEY_SYNC_TIME = 'DeviceSyncPcTime',
  KEY_SET_PRESENCE = 'SoftphoneSetPresence',
  KEY_PREFERRED_SOFTPHONE = 'SoftphonePreferred',
  KEY_FIRMWARE_FROM_FILE = 'FirmwareUpdateFromFile',
  KEY_PALLEX_NOTIFICATIONS = 'PallexShowNotification',
  KEY_PALLEX_TRAY = 'PallexShowTray',
  KEY_ENABLE_FEEDBACK = 'EnableFeedback',
  KEY_ANALYTICS_ENDPOINT = 'AnalyticsEndpoint',
  KEY_CFU_ENDPOINT = 'CfuEndpoint',
  KEY_SEND_USERNAME_TO_ANALYTICS = 'SendUserNameToAnalytics',
  KEY_MANIFEST_URL_ENDPOINT = 'ManifestUrl',
  KEY_MICROPHONE_POSITIONING_ALERTS = 'MicrophonePositioningAlerts',
  KEY_FIRMWARE_URL_ENDPOINT = 'FirmwareUrl',
  KEY_NPS_DAYSBETWEEN_1st = 'NPSDAYSBETWEEN_1st',
  KEY_NPS_DAYSBETWEEN_2nd = 'NPSDAYSBETWEEN_2nd',
  KEY_ANALYTICS_LOGGING_LEVEL = 'OndrixAnalyticsLevel',
  KEY_PEOPLE_COUNT_INTERVAL = 'PeopleCountInterval',
  KEY_HEARTBEAT_FREQUENCY = 'KvuAnalyticsHeartbeatFrequency',
  KEY_FIRMWARE_AUTOUPDATE = 'FirmwareScheduleAllowAutomaticStart',
  KEY_FIRMWARE_AUTOUPDATE_POSTPONE = 'FirmwareScheduleAllowPostpone',
  KEY_FIRMWARE_AUTOUPDATE_INTERVAL = 'FirmwareScheduleAllowedTime',
  KEY_FIRMWARE_AUTOUPDATE_OnlyOnPower = 'FirmwareScheduleAllowOnlyOnPower',
  KEY_APPINSIGHTS_INSTRUMENTATION = 'ApplictionInsightsInstrumentationKey',
  KEY_START_MORVA_PALLEX_AT_STARTUP = 'StartMorvaPallexAtSystemStartup',
}

/** Only a package tells these, and only the service process uses them. */
type PackageOnlyKey =
  | appSettingKeys.KEY_ANALYTICS_ENDPOINT
  | appSettingKeys.KEY_CFU_ENDPOINT
  | appSettingKeys.KEY_MANIFEST_URL_ENDPOINT
  | appSettingKeys.KEY_FIRMWARE_URL_ENDPOINT
  | appSettingKeys.KEY_APPINSIGHTS_INSTRUMENTATION;

/** The settings that pages get. Each has a row in the service process's table, or the compiler names it. */
export type PageSettingKey = Exclude<appSettingKeys, PackageOnlyKey>;

/** Keys of the settings file that hold no application setting. */
export enum storageKeys {
  KEY_CLIENT_COOKIE = 'morva-pallex-online-client-cookie',
  KEY_SOFTPHONE = 'SoftphonePreferred',
  KEY_CHOSEN_SOFTPHONE = 'SoftphoneChosen',
  KEY_PROXY_USERNAME = 'morva-pallex-online-proxy-username',
  KEY_PROXY_PASSWORD = 'morva-pallex-online-proxy-password',
  KEY_ONDRIX_PACKAGE = 'OndrixPackageName',
  KEY_SYSTEM_STARTUP_DATA = 'system-startup-data',
}

/** The only keys that pages may read and write as they like. */
export enum rendererAccessibleStorageKeys {
  KEY_SHOW_ROOM_BOUNDARY_INSTRUCTION = 'ShouldOpenRoomBoundaryInstructions',
}

/** Settings that the program keeps for itself. */
export enum hiddenStorageSettingKeys {
  KEY_MANIFEST_COPIED_DEVICE_PIDS = 'ManifestCopiedDevicePids',
}

export enum npsDevicesKeys {
  KEY_NPS_DEVICES_LIST = 'NpsDevicesList',
}

export interface MorvaAppSetting {
  key: string;
  value: boolean | number | string;
  /** Prescribed by the IT department, or by another setting: the user can't change it. */
  locked: boolean;
}
