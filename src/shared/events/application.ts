/** Versions, exit and the main window. */
export enum AppGeneralEvents {
  GetAppVersionInfo = 'get-app-version-info',
  GetAppVersionInfoComplete = 'get-app-version-info-complete',
  ExitKVU = 'exit-KVU',
  ExitApp = 'exit-app',
  OpenPallex = 'open-pallex',
  OpenDotsContextMenu = 'open-dots-context-menu',
  ShowDevice = 'show-device',
  UncaughtException = 'uncaughtException',
  RendererUncaught = 'renderer-uncaught',
  ApplicationLostFocus = 'application-lost-focus',
  SendManagedAppSettingsUpdated = 'send-manged-app-settings-updated',
  GetSdkVersion = 'get-sdk-version',
  GetSdkVersionComplete = 'get-sdk-version-complete',
}

/** Log lines of the pages, a channel for each level. */
export enum LoggingEvents {
  LogDebug = 'log-debug',
  LogVerbose = 'log-verbose',
  LogInfo = 'log-info',
  LogWarn = 'log-warn',
  LogError = 'log-error',
}

/** Used inside the service process; pages have no access. */
export enum PowerManagementEvents {
  StartPowerSaveBlocker = '[Power] Start Power Save Blocker',
  StopPowerSaveBlocker = '[Power] Stop Power Save Blocker',
}
