/*
 * Serves what pages ask of cameras: picture modes, previews, sliders and the camera state that a
 * window wants kept. One channel carries many methods, which are told apart by a number and looked
 * up in a table; the others have an event each. The helpers reply, replyError, replyOrError and
 * replyDone set what a page gets when the device fails. Entries with byAsker also learn which
 * window is asking, and pass it on so that the services can tell windows apart.
 */
import { cameraMethods } from '@shared/contract';
import {
  CameraGuardEvents,
  DeviceManagementEvents,
  DeviceSpecificSettingsEvents,
  EventsDescriptorControls,
  HybridSettingsEvents,
  Scenara,
  settings,
  VideoModeEvents,
  VideoSettingsEvents,
  videoSettingsMethod,
  VideoStreamingEvents,
  WhiteboardEvents,
} from '@shared/events';
import { CameraPresetType, deviceSettingGuids, type SliderData } from '@shared/models';
import { type DevicesService } from '../../services/devices/devices.service';
import { type LoggingService } from '../../services/logging/logging.service';
import { type CameraGuardService } from '../../services/cameras/camera-guard.service';
import { type VideoService } from '../../services/cameras/video.service';
import { askForCamera } from '../../services/platform/camera-access';
import { type Handlers, reply, replyDone, replyError, replyOrError, type Safe } from '../handlers';
import { type PrescribingServices, refusePrescribed } from '../prescribed';
import { source } from '../renderer-subscription-manager';

/**
 * The prescribing part is needed by the method channel, which must know whether a setting is
 * prescribed before it writes.
 */
export interface CameraServices extends PrescribingServices {
  devices: DevicesService;
  cameras: VideoService;
  cameraGuard: Pick<CameraGuardService, 'keep' | 'saved' | 'putBack'>;
  logging: Pick<LoggingService, 'debug' | 'error'>;
}

export const cameraHandlers = (services: CameraServices): Handlers => ({
  [settings.VideoSettings]: cameraMethodHandler(services),
  ...pictureHandlers(services),
  ...previewHandlers(services),
  ...controlHandlers(services),
  ...guardHandlers(services),
});

/**
 * Taken from the handler table, so that the cast below follows when the contract of the channel
 * changes.
 */
type CameraMethodHandler = NonNullable<Handlers[typeof settings.VideoSettings]>;

/** Methods that write what also is a row of the camera's settings. */
const rowOfMethod: Partial<Record<videoSettingsMethod, deviceSettingGuids>> = {
  [videoSettingsMethod.setFramoraLatencyAsync]: deviceSettingGuids.ZOOM_MODE_LATENCY,
};

/** The methods of the one channel. A number that is none of them has no reply channel, so nothing is sent for it. */
const cameraMethodHandler = (services: CameraServices) => {
  const { cameras, logging } = services;
  return {
    work: async (deviceId, method, argument) => {
      // Stands outside the try: a number without an entry fails here, before anything is logged or
      // a camera is touched.
      const { kind } = cameraMethods[method];
      // A numeric enum also maps its numbers back to names. That name is used to call the method
      // on cameras.settings, so a member and its method must be spelled alike; renaming one alone
      // breaks the call.
      const name = videoSettingsMethod[method] as keyof typeof videoSettingsMethod;
      logging.debug(source, name, 'enter with args', deviceId, argument);
      try {
        const row = rowOfMethod[method];
        // Most methods have no row and skip this. A refusal lands in the catch below, so the page
        // gets [false] as for a failed write, and the camera isn't asked.
        if (row) refusePrescribed(services, deviceId, row);
        // The compiler can't match an argument to a method that is chosen at run time, hence the
        // cast. It also means that a wrong argument isn't noticed here.
        const data = await cameras.settings[name](deviceId, argument as never);
        // The kind decides the shape of the reply. If data is 5, a "state" is sent as [5], a
        // "read" as [true, 5], and other kinds as [true] without the data. A page that reads the
        // wrong shape would take the success flag for the value.
        if (kind === 'state') return [data];
        return kind === 'read' ? [true, data] : [true];
      } catch (error) {
        // Handled here instead of by otherwise, because the name of the method is known here and
        // belongs in the log.
        logging.error(source, `${name} failed`, error);
        return [false];
      }
    },
    otherwise: () => [false],
    report: 'told',
  } as CameraMethodHandler;
};

/**
 * Reads and writes have their own helpers, as a write has no value to return but its error
 * matters. The zoom is passed through ?? so that null becomes undefined while a zoom of 0 stays 0;
 * with || it would be lost.
 */
const pictureHandlers = ({ devices }: CameraServices): Handlers => ({
  [VideoModeEvents.GetVideoMode]: (id) => devices.getVideoModeAsync(id),
  [VideoModeEvents.SetVideoMode]: replyError((id, mode) => devices.setVideoModeAsync(id, mode)),
  [VideoModeEvents.GetZoom]: replyOrError(async (id) => (await devices.getZoomAsync(id)) ?? undefined),
  [VideoModeEvents.SetZoom]: replyError((id, zoom) => devices.setZoomAsync(id, zoom)),
  [VideoModeEvents.GetPip]: replyOrError((id) => devices.getPictureInPictureAsync(id)),
  [VideoModeEvents.SetPip]: replyError((id, isOn) => devices.setPictureInPictureAsync(id, isOn)),

  [WhiteboardEvents.GetWhiteboardPosition]: replyOrError((id) => devices.getWhiteboardPosition(id)),
  [WhiteboardEvents.SetWhiteboardPosition]: replyError((id, position) =>
    devices.setWhiteboardPosition(id, position),
  ),
  [WhiteboardEvents.GetWhiteboardStreaming]: replyOrError((id) => devices.getWhiteboardOnMainStreamAsync(id)),
  [WhiteboardEvents.SetWhiteboardStreaming]: replyError((id, isOn) =>
    devices.setWhiteboardOnMainStreamAsync(id, isOn),
  ),

  [Scenara.GetScenaraMode]: ({ deviceId }) => devices.getScenaraMode(deviceId),
  [Scenara.GetPanoForSingleStreamEnabled]: ({ deviceId }) =>
    devices.getPanoForSingleStreamModeEnabled(deviceId),
  [Scenara.SetPanoForSingleStream]: ({ deviceId, enable }) =>
    devices.setPanoForSingleStreamMode(deviceId, enable),
  // The same call as switching the mode off, but without a value from the page.
  [Scenara.PanicResetSingleStream]: ({ deviceId }) => devices.setPanoForSingleStreamMode(deviceId, false),

  [VideoSettingsEvents.RestoreVideoRoomDefaults]: replyDone(
    (id) => devices.restoreVideoRoomDefaultsAsync(id),
    {
      error: 'restore-video-room-defaults failed',
    },
  ),
  [DeviceSpecificSettingsEvents.GetDeviceSpecificSetting]: reply(undefined, (id, settingId) =>
    devices.getDeviceSettingDetails(id, settingId),
  ),
});

const previewHandlers = ({ devices, cameras }: CameraServices): Handlers => ({
  [DeviceManagementEvents.GetDeviceStreamingStatus]: {
    // Success is one argument, failure is undefined followed by the failure. A page has to look at
    // the second argument to tell a failure from a missing status.
    work: async (id) => [await devices.getDeviceStreamingStatus(id)],
    otherwise: (failure) => [undefined, failure],
    report: { error: 'get-device-streaming-status failed' },
  },
  [VideoStreamingEvents.RequestDeviceStream]: {
    // The stream is requested first, and its answer is held back until askForCamera is through. If
    // that fails, the page gets no answer from the request.
    byAsker: async ({ windowId }, id, type, previewId) => {
      const answer = cameras.requestStream(id, type, previewId, windowId);
      await askForCamera();
      return answer;
    },
  },
  [VideoStreamingEvents.AddDeviceStream]: {
    // The window comes first here but last in the service. Pages that leave out isNewWindow get
    // false.
    byAsker: ({ windowId }, id, type, previewId, isNewWindow = false) =>
      cameras.addStream(id, type, previewId, isNewWindow, windowId),
  },
  [VideoStreamingEvents.EndDeviceStream]: (id, type, previewId) => cameras.endStream(id, type, previewId),
  [VideoStreamingEvents.GetActiveStreamId]: (id, type) => cameras.getActivePreview(id, type),
});

const controlHandlers = ({ devices }: CameraServices): Handlers => ({
  [HybridSettingsEvents.InitSliderData]: {
    // One result is split into two arguments, camera sliders first, then those for pan, tilt and
    // zoom. The fallback keeps that shape, so a page can go through both lists after a failure as
    // well.
    work: async (id) => {
      const { cameraControls, ptzControls } = await devices.getCameraControls(id);
      return [cameraControls, ptzControls];
    },
    otherwise: () => [[], []],
    report: { error: 'getCameraControls failed' },
  },
  [HybridSettingsEvents.SetSliderValue]: reply(
    false,
    (id, control, value) => devices.setCameraControlValue(id, control, value),
    { error: 'setCameraControlValue failed' },
  ),
  [HybridSettingsEvents.SetSliderAuto]: reply(
    false,
    (id, control, currentValue, isAutomatic) =>
      devices.setCameraControlAutoEnabled(id, control, currentValue, isAutomatic),
    { error: 'setCameraControlAutoEnabled failed' },
  ),
  [EventsDescriptorControls.CONTORLS_CAMERA_SAVE]: saveControls(devices, CameraPresetType.IMAGE_QUALITY),
  [EventsDescriptorControls.CONTORLS_CAMERA_RESTORE]: restoreControls(
    devices,
    CameraPresetType.IMAGE_QUALITY,
  ),
  [EventsDescriptorControls.CONTORLS_PTZ_SAVE]: saveControls(devices, CameraPresetType.PTZ),
  [EventsDescriptorControls.CONTORLS_PTZ_RESTORE]: restoreControls(devices, CameraPresetType.PTZ),
});

/**
 * The window id is taken from the asker and not from the arguments, so a page can't keep or put
 * back a state in the name of another window.
 */
const guardHandlers = ({ cameraGuard }: CameraServices): Handlers => ({
  [CameraGuardEvents.KeepCameraState]: {
    byAsker: ({ windowId }, deviceId, state) => cameraGuard.keep({ windowId, deviceId, state }),
  },
  // Goes by device alone; the window that reports the save isn't passed on.
  [CameraGuardEvents.CameraStateSaved]: (deviceId, state) => cameraGuard.saved(deviceId, state),
  [CameraGuardEvents.PutCameraBack]: {
    byAsker: ({ windowId }, deviceId) => cameraGuard.putBack({ windowId, deviceId }),
  },
});

/**
 * The group is fixed when the table is built, so the page sends just the device id, and image
 * quality and PTZ share this code.
 */
const saveControls = (devices: DevicesService, group: CameraPresetType): Safe<[string], [boolean]> =>
  reply(false, (id) => devices.saveCameraControls(id, group), {
    error: 'saveCameraControls failed',
  });

const restoreControls = (
  devices: DevicesService,
  group: CameraPresetType,
): Safe<[string], [SliderData[] | undefined]> =>
  reply(
    undefined,
    async (id) => {
      // The service may return sliders of other groups as well. If it returns one for PTZ and two
      // for image quality, a PTZ restore answers with the one. An undefined result stays
      // undefined, which a page can tell from an empty list.
      const controls = await devices.restoreCameraControls(id, group);
      return controls?.filter((control) => control.group === group);
    },
    { error: 'restoreCameraControls failed' },
  );
