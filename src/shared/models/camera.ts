import {
  type enumPanDirection,
  type enumTiltDirection,
  type enumVideoMode,
  type enumZoomDirection,
} from './sdk-enums';

/** A control of a camera, by the number that the camera API gives it. */
export enum CameraControl {
  BRIGHTNESS = 0,
  CONTRAST = 1,
  SATURATION = 2,
  SHARPNESS = 3,
  WHITEBALANCE = 4,
  ZOOM = 5,
  PAN = 6,
  TILT = 7,
}

/** The controls that are saved and restored together. */
export enum CameraPresetType {
  IMAGE_QUALITY = 1,
  PTZ = 2,
}

/** One control of a camera that the camera API serves. */
export interface SliderData {
  control: CameraControl;
  group: CameraPresetType;
  name: string;
  tooltip: string;
  isAvailable: boolean;
  currentValue: number;
  range: { min: number; max: number };
  hasAutoControl: boolean;
  autoControlTooltip: string;
  autoEnabled: boolean;
}

export interface VideoSliderRange {
  min: number;
  max: number;
  stepSize: number;
}

/** One pan, tilt or zoom control of a camera that the device SDK serves. */
export interface VideoSliderData {
  control: CameraControl;
  currentValue: number;
  name: string;
  range: VideoSliderRange;
  tooltip: string;
}

/** One image control of a camera that the device SDK serves. */
export interface ImageQualitySliderData extends VideoSliderData {
  autoEnabled: boolean | number;
  isAvailable: boolean;
  hasAutoControl: boolean;
  autoControlTooltip: string;
  /** The slider and the HDR switch depend on each other. */
  hasLumaraHdrAttached: boolean;
}

export interface WhiteBalance {
  /** The colour temperature. */
  value: number;
  autoWB: boolean | number;
}

/** The image settings to write; what is absent stays as it is. */
export interface ColorControlData {
  brightness?: number;
  contrast?: number;
  saturation?: number;
  sharpness?: number;
  whiteBalance?: WhiteBalance;
}

export interface PanTilt {
  pan: number;
  tilt: number;
}

export interface PanTiltLimits {
  pan: VideoSliderRange;
  tilt: VideoSliderRange;
}

export interface PanTiltRelativeAction {
  panDirection: enumPanDirection;
  panSpeed: number;
  tiltDirection: enumTiltDirection;
  tiltSpeed: number;
}

export interface ZoomRelativeAction {
  direction: enumZoomDirection;
  speed: number;
}

export interface Point {
  x: number;
  y: number;
}

/** The corners of the whiteboard in the picture of the camera. */
export interface WhiteboardPosition {
  topLeft: Point;
  topRight: Point;
  bottomRight: Point;
  bottomLeft: Point;
}

/** Where the picture of each lens begins and ends: `start0`, `end0` for the left one, and so on. */
export type SensorRegions = Record<`${'start' | 'end'}${0 | 1 | 2}`, number>;

/** What pages change in a camera for a while only, as it was before. */
export interface CameraState {
  /** A direction is held. */
  isTurning?: false;
  panTilt?: PanTilt;
  zoom?: number;
  videoMode?: enumVideoMode;
  isHdrEnabled?: boolean;
  imageQuality?: ColorControlData;
  whiteboardPosition?: WhiteboardPosition;
  isWhiteboardOnMainStream?: boolean;
  isPanoramaInSingleStream?: boolean;
  isEthernetOn?: boolean;
  isWlanOn?: boolean;
}
