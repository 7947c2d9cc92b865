export enum VideoModeEvents {
  GetVideoMode = 'get-video-mode',
  SetVideoModeResult = 'set-video-mode-result',
  SetVideoMode = 'set-video-mode',
  GetZoomResult = 'get-zoom-result',
  GetZoom = 'get-zoom',
  SetZoomResult = 'set-zoom-result',
  SetZoom = 'set-zoom',
  GetPipResult = 'get-pip-result',
  GetPip = 'get-pip',
  SetPipResult = 'set-pip-result',
  SetPip = 'set-pip',
}

export enum WhiteboardEvents {
  GetWhiteboardPositionResult = 'get-whiteboard-position-result',
  GetWhiteboardPosition = 'get-whiteboard-position',
  SetWhiteboardPositionResult = 'set-whiteboard-position-result',
  SetWhiteboardPosition = 'set-whiteboard-position',
  GetWhiteboardStreamingResult = 'get-whiteboard-streaming-result',
  GetWhiteboardStreaming = 'get-whiteboard-streaming',
  SetWhiteboardStreamingResult = 'set-whiteboard-streaming-result',
  SetWhiteboardStreaming = 'set-whiteboard-streaming',
  WhiteboardSetupWindowSave = 'whiteboard-setup-window-save',
}

/** Which window may show the preview of a camera. */
export enum VideoStreamingEvents {
  RequestDeviceStream = 'request-device-stream',
  AddDeviceStream = 'add-device-stream',
  EndDeviceStream = 'end-device-stream',
  GetActiveStreamId = 'get-active-stream-id',
  PreviewStreamReady = 'preview-stream-ready',
  PausePreviewStream = 'pause-preview-stream',
  PreviewStreamUpdated = 'preview-stream-updated',
}

/** A page changes a camera for a while, and has it put back. */
export enum CameraGuardEvents {
  KeepCameraState = 'keep-camera-state',
  CameraStateSaved = 'camera-state-saved',
  PutCameraBack = 'put-camera-back',
}

/** The composition of several people into one picture. */
export enum Scenara {
  GetScenaraMode = '[Scenara]: Get Current Scenara Mode',
  SetPanoForSingleStream = '[Scenara]: Set Panoramic Mode for Single Stream Scenara Mode',
  PanicResetSingleStream = '[Scenara: Turn off Panoramic Mode for Single Stream Scenara on KVU exit',
  GetPanoForSingleStreamEnabled = '[Scenara]: Get Panoramic Mode Enabled State for Single Stream Scenara Mode',
}

export enum VideoSettingsEvents {
  RestoreVideoRoomDefaults = 'restore-video-room-defaults',
  RestoreVideoRoomDefaultsComplete = 'restore-video-room-defaults-complete',
}

export enum EventsDescriptorControls {
  CONTORLS_CAMERA_SAVE = 'save_camera_controls',
  CONTORLS_CAMERA_SAVE_COMPLETE = 'save_camera_controls_complete',
  CONTORLS_CAMERA_RESTORE = 'CONTORLS_CAMERA_RESTORE',
  CONTORLS_CAMERA_RESTORE_COMPLETE = 'CONTORLS_CAMERA_RESTORE_COMPLETE',
  CONTORLS_PTZ_SAVE = 'CONTORLS_PTZ_SAVE',
  CONTORLS_PTZ_SAVE_COMPLETE = 'CONTORLS_PTZ_SAVE_COMPLETE',
  CONTORLS_PTZ_RESTORE = 'CONTORLS_PTZ_RESTORE',
  CONTORLS_PTZ_RESTORE_COMPLETE = 'CONTORLS_PTZ_RESTORE_COMPLETE',
}

export enum HybridSettingsEvents {
  InitSliderData = 'init-slider-data',
  InitSliderDataComplete = 'init-slider-data-complete',
  SetSliderValue = 'set-slider-value',
  SetSliderValueComplete = 'set-slider-value-complete',
  SetSliderAuto = 'set-slider-auto',
  SetSliderAutoComplete = 'set-slider-auto-complete',
}

export enum DeviceSpecificSettingsEvents {
  GetDeviceSpecificSetting = 'get-device-specific-setting',
  GetDeviceSpecificSettingZoomModesComplete = 'get-device-specific-setting-zoom-modes-complete',
  GetDeviceSpecificSettingZoomModeLatencyComplete = 'get-device-specific-setting-zoom-mode-latency-complete',
}

/** Kept for old peers; the image settings travel on `settings.VideoSettings`. */
export enum ImageSettingsEvents {
  GetImageSettingsDataAsyncDone = 'GetImageSettingsDataAsyncDone',
  GetImageSettingsDataAsync = 'getImageSettingsDataAsync',
  SetImageSettingsDataAsyncDone = 'SetImageSettingsDataAsyncDone',
  SetImageSettingsDataAsync = 'setImageSettingsDataAsync',
  ApplyColorControlPresetAsyncDone = 'ApplyColorControlPresetAsyncDone',
  ApplyColorControlPresetAsync = 'applyColorControlPresetAsync',
  StoreColorControlPresetAsyncDone = 'StoreColorControlPresetAsyncDone',
  StoreColorControlPresetAsync = 'storeColorControlPresetAsync',
  GetWhiteBalanceAsyncDone = 'GetWhiteBalanceAsyncDone',
  GetWhiteBalanceAsync = 'getWhiteBalanceAsync',
  SetWhiteBalanceAsyncDone = 'SetWhiteBalanceAsyncDone',
  SetWhiteBalanceAsync = 'setWhiteBalanceAsync',
  SetBrightnessLevelAsyncDone = 'SetBrightnessLevelAsyncDone',
  SetBrightnessLevelAsync = 'setBrightnessLevelAsync',
  IsDefaultVideoHDREnabledAsyncDone = 'IsDefaultVideoHDREnabledAsyncDone',
  IsDefaultVideoHDREnabledAsync = 'isDefaultVideoHDREnabledAsync',
  IsVideoHDREnabledAsyncDone = 'IsVideoHDREnabledAsyncDone',
  IsVideoHDREnabledAsync = 'isVideoHDREnabledAsync',
  DefaultVideoHDREnableAsyncDone = 'DefaultVideoHDREnableAsyncDone',
  DefaultVideoHDREnableAsync = 'defaultVideoHDREnableAsync',
  VideoHDREnableAsyncDone = 'VideoHDREnableAsyncDone',
  VideoHDREnableAsync = 'videoHDREnableAsync',
}

/** Kept for old peers; pan, tilt and zoom travel on `settings.VideoSettings`. */
export enum PtzEvents {
  GetPtzDataAsyncDone = 'GetPtzDataAsyncDone',
  GetPtzDataAsync = 'getPtzDataAsync',
  SetPtzDataAsyncDone = 'SetPtzDataAsyncDone',
  SetPtzDataAsync = 'setPtzDataAsync',
  StorePTZPresetAsyncDone = 'StorePTZPresetAsyncDone',
  StorePTZPresetAsync = 'storePTZPresetAsync',
  ApplyPTZPresetAsyncDone = 'ApplyPTZPresetAsyncDone',
  ApplyPTZPresetAsync = 'applyPTZPresetAsync',
  SetPanTiltRelativeActionAsyncDone = 'SetPanTiltRelativeActionAsyncDone',
  SetPanTiltRelativeActionAsync = 'setPanTiltRelativeActionAsync',
  SetZoomRelativeActionAsyncDone = 'SetZoomRelativeActionAsyncDone',
  SetZoomRelativeActionAsync = 'setZoomRelativeActionAsync',
  GetFramoraLatencyAsyncDone = 'GetFramoraLatencyAsyncDone',
  GetFramoraLatencyAsync = 'getFramoraLatencyAsync',
  SetFramoraLatencyAsync = 'setFramoraLatencyAsync',
}
