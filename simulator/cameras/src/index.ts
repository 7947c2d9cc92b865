export { CameraControl, CameraPresetType } from '@shared/models/camera';
export { createCameraApi } from './camera-api';
export type { CameraApi, CameraApiEvents } from './camera-api';
export type {
  CameraApiDevice,
  CameraControlDescriptor,
  CameraControlValue,
  CameraProperty,
  CameraPropertyValue,
} from './camera-api-device';
export type { CameraFailure } from './refusal';
