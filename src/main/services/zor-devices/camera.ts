import {
  type WhiteboardPosition,
  enumDeviceFeature,
  enumGalleryVideoMode,
  enumVideoStreamType,
} from '@shared/models';

import { type AttachedDevices } from './attached-devices';
import { answer, ask, operationsOf, passOn, passOnIfStarted, rethrow, tell } from './device-calls';
import { type IdentityOperations } from './identity';

/** The SDK counts whiteboards; the program uses the first. */
const WHITEBOARD = 0;

/** Steering and adjusting the cameras that the device SDK serves. */
export function cameraOperations(
  devices: AttachedDevices,
  { isFeatureSupported }: Pick<IdentityOperations, 'isFeatureSupported'>,
) {
  const camera = operationsOf(devices, {
    setPanTiltAsync: tell('setPanTiltAsync'),
    setPanTiltRelativeActionAsync: tell('setPanTiltRelativeActionAsync'),
    setZoomAsync: tell('setZoomAsync'),
    setZoomRelativeActionAsync: tell('setZoomRelativeActionAsync'),
    applyPTZPresetAsync: tell('applyPTZPresetAsync'),
    storePTZPresetAsync: tell('storePTZPresetAsync'),
    applyColorControlPresetAsync: tell('applyColorControlPresetAsync'),
    storeColorControlPresetAsync: tell('storeColorControlPresetAsync'),
    setContrastLevelAsync: tell('setContrastLevelAsync'),
    setBrightnessLevelAsync: tell('setBrightnessLevelAsync'),
    setSharpnessLevelAsync: tell('setSharpnessLevelAsync'),
    setSaturationLevelAsync: tell('setSaturationLevelAsync'),
    setWhiteBalanceAsync: tell('setWhiteBalanceAsync'),
    videoHDREnableAsync: tell('setVideoHDRAsync'),
    defaultVideoHDREnableAsync: tell('setVideoHDRDefaultAsync'),
    setFramoraLatencyAsync: tell('setFramoraLatencyAsync'),
    restoreVideoRoomDefaultsAsync: tell('restoreVideoRoomDefaultsAsync'),

    getPanTiltAsync: ask('getPanTiltAsync', passOnIfStarted),
    getPanTiltLimitsAsync: ask('getPanTiltLimitsAsync', passOnIfStarted),
    getZoomAsync: ask('getZoomAsync', passOnIfStarted),
    getZoomLimitsAsync: ask('getZoomLimitsAsync', passOnIfStarted),
    getContrastLevelAsync: ask('getContrastLevelAsync', passOnIfStarted),
    getBrightnessLevelAsync: ask('getBrightnessLevelAsync', passOnIfStarted),
    getSharpnessLevelAsync: ask('getSharpnessLevelAsync', passOnIfStarted),
    getSaturationLevelAsync: ask('getSaturationLevelAsync', passOnIfStarted),
    getContrastLimitsAsync: ask('getContrastLimitsAsync', passOnIfStarted),
    getBrightnessLimitsAsync: ask('getBrightnessLimitsAsync', passOnIfStarted),
    getSharpnessLimitsAsync: ask('getSharpnessLimitsAsync', passOnIfStarted),
    getSaturationLimitsAsync: ask('getSaturationLimitsAsync', passOnIfStarted),
    getWhiteBalanceAsync: ask('getWhiteBalanceAsync', passOnIfStarted),
    getWhiteBalanceLimitsAsync: ask('getWhiteBalanceLimitsAsync', passOnIfStarted),
    isVideoHDREnabledAsync: ask('getVideoHDRAsync', passOnIfStarted),
    isDefaultVideoHDREnabledAsync: ask('getVideoHDRDefaultAsync', passOnIfStarted),
    getFramoraLatencyAsync: ask('getFramoraLatencyAsync', passOnIfStarted),

    getWhiteboardOnMainStreamAsync: ask('getWhiteboardOnMainStreamAsync', passOn),
    setWhiteboardOnMainStreamAsync: ask('setWhiteboardOnMainStreamAsync', passOn),
    getSensorRegionsAsync: ask('getSensorRegionsAsync', passOn),
    getVideoModeAsync: ask('getVideoModeAsync', passOn),
    setVideoModeAsync: ask('setVideoModeAsync', passOn),
    getVideoModeConfigAsync: ask('getVideoModeConfigAsync', rethrow),
    getPictureInPictureAsync: ask('getPictureInPictureAsync', answer(false)),
    setPictureInPictureAsync: ask('setPictureInPictureAsync', passOn),
    getUSBStateAsync: ask('getUSBStateAsync', passOn),

    getScenaraMode: ask('getGalleryVideoModeAsync', answer(enumGalleryVideoMode.Off)),
    getPanoForSingleStreamModeEnabled: ask('getSingleStreamPanoramaViewAsync', answer(false)),
    setPanoForSingleStreamMode: tell('setSingleStreamPanoramaViewAsync', answer(undefined)),
  });
  const stream = operationsOf(devices, {
    getName: ask('getVideoStreamNameAsync', rethrow, { logAs: 'getVideoStreamNameAsync' }),
  });

  return {
    ...camera,

    async getVideoStreamNameAsync(id: string, streamType: enumVideoStreamType): Promise<string> {
      devices.get(id);
      if (!(await isFeatureSupported(id, enumDeviceFeature.VideoStreamNames)))
        throw new Error('Video Stream Names feature is not supported on this device');
      const name = await stream.getName(id, streamType);
      if (streamType === enumVideoStreamType.Content && name.includes('Not Available'))
        throw new Error('Content Stream Name Not Available');
      return name;
    },

    async getWhiteboardPosition(id: string): Promise<WhiteboardPosition> {
      const corners = await devices.get(id).getWhiteboardPositionAsync(WHITEBOARD);
      return {
        topLeft: corners.upperLeftCorner,
        topRight: corners.upperRightCorner,
        bottomRight: corners.lowerRightCorner,
        bottomLeft: corners.lowerLeftCorner,
      };
    },

    async setWhiteboardPosition(id: string, position: WhiteboardPosition) {
      return devices.get(id).setWhiteboardPositionAsync(WHITEBOARD, {
        upperLeftCorner: position.topLeft,
        upperRightCorner: position.topRight,
        lowerRightCorner: position.bottomRight,
        lowerLeftCorner: position.bottomLeft,
      });
    },
  };
}
