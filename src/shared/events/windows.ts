/** The close question, and messages from window to window. */
export enum WindowMessagingEventType {
  RequestClose = '[Window] Request close',
  ConfirmClose = '[Window] Confirm Close',
  MessageWindowById = '[Window] Message window by ID',
  MessageParentWindow = '[Window] Message Parent Window',
  MessageWindowWithData = '[Window] Message window with data',
}

/** The focused window and the critical state. */
export enum BrowserWindowEvents {
  CloseFocusedWindow = 'close-focused-window',
  OpenExternalLink = 'open-external-link',
  SetCriticalState = 'set-critical-state',
  WindowIsFullScreen = '[Browser Window Events]: Is Full Screen',
  WindowSetFullScreen = '[Browser Window Events]: Set Full Screen',
  GetFocusedWindow = 'get-focused-window',
  GetWindowTitle = '[Browser Window Events]: Get Window Title',
}

/** What the dashboard at the tray icon tells. */
export enum TrayDashboardEvents {
  TrayHeightUpdated = 'tray-height-updated',
  TrayUpdateClicked = 'tray-update-clicked',
  TrayDeviceClicked = 'tray-device-clicked',
  GetStoredDeviceUpdates = 'get-stored-device-updates',
  GetStoredDeviceUpdatesComplete = 'get-stored-device-updates-complete',
  ChangeTrayIcon = 'change-tray-icon',
  TrayPairDeviceClicked = 'tray-pair-device-clicked',
}
