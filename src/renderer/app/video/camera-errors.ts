/** Why a camera's picture can't be shown. */
export enum enumCameraError {
  NO_DEVICE = 'no_device',
  DEVICE_USED_IN_APP = 'device_in_use',
  DEVICE_ERROR = 'device_error',
  MULTIPLE_DEVICES = 'multiple_devices',
  DEVICE_UNAVAILABLE = 'device_unavailable',
  DEVICE_OCCUPIED = 'device_occupied',
  PREVIEW_PAUSED = 'preview_paused',
}

/**
 * The Record type asks for a text for each code, so a new member of the enum doesn't compile until
 * it has one here.
 */
export const cameraErrorTexts: Record<enumCameraError, string> = {
  [enumCameraError.NO_DEVICE]: 'Could not find video device',
  [enumCameraError.DEVICE_USED_IN_APP]: 'Camera preview is open in new window',
  [enumCameraError.DEVICE_ERROR]: 'Failed loading camera stream',
  [enumCameraError.MULTIPLE_DEVICES]:
    'Multiple streams of same device detected. Please disconnect one of them and try again',
  [enumCameraError.DEVICE_UNAVAILABLE]: 'Camera preview is unavailable',
  [enumCameraError.DEVICE_OCCUPIED]: 'Preview unavailable. Camera occupied',
  [enumCameraError.PREVIEW_PAUSED]: 'Preview paused',
};

/**
 * Carries the code besides the text. `CameraStream` shows that code as the reason, and treats an
 * error of another class as `DEVICE_ERROR`.
 */
export class CameraError extends Error {
  constructor(readonly code: enumCameraError) {
    super(cameraErrorTexts[code]);
  }
}
