/** What pages ask of the application settings. */
export enum RendererEvents {
  GetAppSettingsFromStore = 'get-appsettings-store-data',
  GetDefaultAppSettings = 'get-default-app-settings',
  SetItemStoreData = 'set-item-store-data',
  GetItemStoreData = 'get-item-store-data',
  SetAppSettingShowTray = 'set-app-setting-show-tray',
  SetAppSettingShowFeedback = 'set-app-setting-show-feedback',
  GetAppSettingShowFeedback = 'get-app-setting-show-feedback',
  SetAppSettingAutomaticDeviceUpdate = 'set-app-setting-automatic-device-update',
}

/** What the service process tells about the application settings. */
export enum MainEvents {
  GetAppSettingsFromStoreComplete = 'get-appsettings-store-data-complete',
  GetDefaultAppSettingsComplete = 'get-default-app-settings-complete',
  GetItemStoreDataComplete = 'get-item-store-data-complete',
  UpdateShowFeedback = 'update-show-feedback',
  SettingNotStored = 'setting-not-stored',
}
