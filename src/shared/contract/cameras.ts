/*
 * Describes the camera channels: picture modes, whiteboard, previews, keeping and putting back a
 * camera's state, sliders and single settings. The groups are separate tables that `cameras`
 * spreads into one. Requests with `invoke` return their result to the caller, while those with
 * `send` are answered, if at all, by a push on the channel named in their row. Many of these
 * pushes carry no device id, so a page that deals with several cameras can't tell from the message
 * alone which one it is about.
 */
import {
  CameraGuardEvents,
  DeviceSpecificSettingsEvents,
  EventsDescriptorControls,
  HybridSettingsEvents,
  ImageSettingsEvents,
  PtzEvents,
  Scenara,
  VideoModeEvents,
  VideoSettingsEvents,
  VideoStreamingEvents,
  WhiteboardEvents,
} from '../events';
import {
  type CameraControl,
  type CameraState,
  deviceSettingGuids,
  type enumGalleryVideoMode,
  type enumStreamRequest,
  type enumStreamType,
  type enumVideoMode,
  type MorvaDeviceSetting,
  type SliderData,
  type WhiteboardPosition,
} from '../models';
import { invoke, push, reserved, send } from './channel';

/**
 * The `Scenara` requests carry one record instead of separate arguments: `SetPanoForSingleStream`
 * sends `{ deviceId, enable: true }`, whereas `SetPip` sends the id and then `true`.
 */
type DeviceId = { deviceId: string };

/** In these answers the error is absent when all went well. */
const picture = {
  [VideoModeEvents.GetVideoMode]: invoke<[deviceId: string], enumVideoMode>(),
  [VideoModeEvents.SetVideoMode]: send<[deviceId: string, mode: enumVideoMode]>().answeredOn(
    VideoModeEvents.SetVideoModeResult,
  ),
  [VideoModeEvents.SetVideoModeResult]: push<[error?: string]>(),
  [VideoModeEvents.GetZoom]: send<[deviceId: string]>().answeredOn(VideoModeEvents.GetZoomResult),
  [VideoModeEvents.GetZoomResult]: push<[zoom?: number, error?: string]>(),
  [VideoModeEvents.SetZoom]: send<[deviceId: string, zoom: number]>().answeredOn(
    VideoModeEvents.SetZoomResult,
  ),
  [VideoModeEvents.SetZoomResult]: push<[error?: string]>(),
  [VideoModeEvents.GetPip]: send<[deviceId: string]>().answeredOn(VideoModeEvents.GetPipResult),
  [VideoModeEvents.GetPipResult]: push<[isOn?: boolean, error?: string]>(),
  [VideoModeEvents.SetPip]: send<[deviceId: string, on: boolean]>().answeredOn(VideoModeEvents.SetPipResult),
  [VideoModeEvents.SetPipResult]: push<[error?: string]>(),

  [WhiteboardEvents.GetWhiteboardPosition]: send<[deviceId: string]>().answeredOn(
    WhiteboardEvents.GetWhiteboardPositionResult,
  ),
  [WhiteboardEvents.GetWhiteboardPositionResult]: push<[position?: WhiteboardPosition, error?: string]>(),
  [WhiteboardEvents.SetWhiteboardPosition]: send<
    [deviceId: string, position: WhiteboardPosition]
  >().answeredOn(WhiteboardEvents.SetWhiteboardPositionResult),
  [WhiteboardEvents.SetWhiteboardPositionResult]: push<[error?: string]>(),
  [WhiteboardEvents.GetWhiteboardStreaming]: send<[deviceId: string]>().answeredOn(
    WhiteboardEvents.GetWhiteboardStreamingResult,
  ),
  [WhiteboardEvents.GetWhiteboardStreamingResult]: push<[isOnMainStream?: boolean, error?: string]>(),
  [WhiteboardEvents.SetWhiteboardStreaming]: send<[deviceId: string, on: boolean]>().answeredOn(
    WhiteboardEvents.SetWhiteboardStreamingResult,
  ),
  [WhiteboardEvents.SetWhiteboardStreamingResult]: push<[error?: string]>(),
  /** The set-up window names its parent, which is then told. */
  [WhiteboardEvents.WhiteboardSetupWindowSave]: { ...send<[parentWindowId: number]>(), ...push() },

  [Scenara.GetScenaraMode]: invoke<[of: DeviceId], enumGalleryVideoMode>(),
  [Scenara.SetPanoForSingleStream]: invoke<[of: DeviceId & { enable: boolean }]>(),
  [Scenara.GetPanoForSingleStreamEnabled]: invoke<[of: DeviceId], boolean>(),
  [Scenara.PanicResetSingleStream]: send<[of: DeviceId]>(),
};

/**
 * The preview id ties these messages together: the pushes name the preview but not the device, so
 * a page compares the id with its own. Its place differs, first in `PreviewStreamReady` and
 * `PausePreviewStream` but second, after the status, in `PreviewStreamUpdated`. `EndDeviceStream`
 * is a plain `send` without a reply, so the page isn't told on this channel when the stream has
 * ended.
 */
const previews = {
  [VideoStreamingEvents.RequestDeviceStream]: invoke<
    [deviceId: string, type: enumStreamType, previewId: string],
    enumStreamRequest
  >(),
  [VideoStreamingEvents.AddDeviceStream]:
    invoke<[deviceId: string, type: enumStreamType, previewId: string, isNewWindow?: boolean]>(),
  [VideoStreamingEvents.EndDeviceStream]: send<[deviceId: string, type: enumStreamType, previewId: string]>(),
  [VideoStreamingEvents.GetActiveStreamId]: invoke<
    [deviceId: string, type: enumStreamType],
    string | undefined
  >(),
  [VideoStreamingEvents.PreviewStreamReady]: push<[previewId: string]>(),
  [VideoStreamingEvents.PausePreviewStream]: push<[previewId: string, isNewWindow: boolean]>(),
  /** The `StreamingStatus` travels as JSON. */
  [VideoStreamingEvents.PreviewStreamUpdated]: push<[status: string, previewId: string]>(),
};

/**
 * `PutCameraBack` names only the camera, so the state has to be handed over beforehand with
 * `KeepCameraState`, and `CameraStateSaved` then replaces it. A partial refusal resolves to false
 * instead of rejecting: a caller has to look at the result as well as catch failures.
 */
const guard = {
  /** Whatever the state holds is put back when the page says so, and when it is gone. */
  [CameraGuardEvents.KeepCameraState]: invoke<[deviceId: string, state: CameraState]>(),
  /** By the user: this is what is put back from now on. */
  [CameraGuardEvents.CameraStateSaved]: invoke<[deviceId: string, state: CameraState]>(),
  /** False when the camera refused some of it. */
  [CameraGuardEvents.PutCameraBack]: invoke<[deviceId: string], boolean>(),
};

/** The controls of cameras that the camera API serves. */
const controls = {
  [HybridSettingsEvents.InitSliderData]: send<[deviceId: string]>().answeredOn(
    HybridSettingsEvents.InitSliderDataComplete,
  ),
  [HybridSettingsEvents.InitSliderDataComplete]: push<[image: SliderData[], panTiltZoom: SliderData[]]>(),
  [HybridSettingsEvents.SetSliderValue]: send<
    [deviceId: string, control: CameraControl, value: number]
  >().answeredOn(HybridSettingsEvents.SetSliderValueComplete),
  [HybridSettingsEvents.SetSliderValueComplete]: push<[isSet: boolean]>(),
  [HybridSettingsEvents.SetSliderAuto]: send<
    [deviceId: string, control: CameraControl, currentValue: number, isAutomatic: boolean]
  >().answeredOn(HybridSettingsEvents.SetSliderAutoComplete),
  [HybridSettingsEvents.SetSliderAutoComplete]: push<[isSet: boolean]>(),

  [EventsDescriptorControls.CONTORLS_CAMERA_SAVE]: send<[deviceId: string]>().answeredOn(
    EventsDescriptorControls.CONTORLS_CAMERA_SAVE_COMPLETE,
  ),
  [EventsDescriptorControls.CONTORLS_CAMERA_SAVE_COMPLETE]: push<[isSaved: boolean]>(),
  [EventsDescriptorControls.CONTORLS_CAMERA_RESTORE]: send<[deviceId: string]>().answeredOn(
    EventsDescriptorControls.CONTORLS_CAMERA_RESTORE_COMPLETE,
  ),
  [EventsDescriptorControls.CONTORLS_CAMERA_RESTORE_COMPLETE]: push<[image?: SliderData[]]>(),
  [EventsDescriptorControls.CONTORLS_PTZ_SAVE]: send<[deviceId: string]>().answeredOn(
    EventsDescriptorControls.CONTORLS_PTZ_SAVE_COMPLETE,
  ),
  [EventsDescriptorControls.CONTORLS_PTZ_SAVE_COMPLETE]: push<[isSaved: boolean]>(),
  [EventsDescriptorControls.CONTORLS_PTZ_RESTORE]: send<[deviceId: string]>().answeredOn(
    EventsDescriptorControls.CONTORLS_PTZ_RESTORE_COMPLETE,
  ),
  [EventsDescriptorControls.CONTORLS_PTZ_RESTORE_COMPLETE]: push<[panTiltZoom?: SliderData[]]>(),
};

/** Each of these settings is answered on a channel of its own. */
const singleSettingReplies = new Map<string, SingleSettingReply>([
  [deviceSettingGuids.ZOOM_MODES, DeviceSpecificSettingsEvents.GetDeviceSpecificSettingZoomModesComplete],
  [
    deviceSettingGuids.ZOOM_MODE_LATENCY,
    DeviceSpecificSettingsEvents.GetDeviceSpecificSettingZoomModeLatencyComplete,
  ],
]);

/**
 * Leaves the request's own name out, so the map above can't send an answer back on the channel
 * that asked. Names added to the enum later are admitted without a change here.
 */
type SingleSettingReply = Exclude<
  DeviceSpecificSettingsEvents,
  DeviceSpecificSettingsEvents.GetDeviceSpecificSetting
>;

/**
 * The reply channel for a single setting depends on the second argument: the id `ZOOM_MODES` is
 * looked up in `singleSettingReplies` and gives `GetDeviceSpecificSettingZoomModesComplete`. An id
 * that isn't in the map gives undefined, so there is no channel to answer on; a further setting
 * needs both a map entry and a push row.
 */
const settings = {
  [VideoSettingsEvents.RestoreVideoRoomDefaults]: send<[deviceId: string]>().answeredOn(
    VideoSettingsEvents.RestoreVideoRoomDefaultsComplete,
  ),
  [VideoSettingsEvents.RestoreVideoRoomDefaultsComplete]: push<[isRestored: boolean]>(),
  [DeviceSpecificSettingsEvents.GetDeviceSpecificSetting]: send<
    [deviceId: string, settingId: string]
  >().answeredOn((_deviceId, settingId) => singleSettingReplies.get(settingId)),
  [DeviceSpecificSettingsEvents.GetDeviceSpecificSettingZoomModesComplete]:
    push<[rows?: MorvaDeviceSetting[]]>(),
  [DeviceSpecificSettingsEvents.GetDeviceSpecificSettingZoomModeLatencyComplete]:
    push<[rows?: MorvaDeviceSetting[]]>(),
};

/**
 * Keys the rows by wire name, not by member name: a table { A: 'a', B: 'b' } becomes { a:
 * reserved, b: reserved }. The cast gives back the exact names, which `Object.fromEntries` widens
 * to string; without it the contract's type would lose track of them.
 */
const allReserved = <Channel extends string>(table: Record<string, Channel>) =>
  Object.fromEntries(Object.values(table).map((channel) => [channel, reserved])) as Record<
    Channel,
    typeof reserved
  >;

/**
 * Spreading replaces whole rows and doesn't merge their uses. If two groups held the same name,
 * the later one would win, which is why a name used both ways, such as
 * `WhiteboardSetupWindowSave`, has its uses joined within a single row. The reserved tables come
 * first, so a row in a later group would take precedence over them.
 */
export const cameras = {
  ...allReserved(ImageSettingsEvents),
  ...allReserved(PtzEvents),
  ...picture,
  ...previews,
  ...guard,
  ...controls,
  ...settings,
};
