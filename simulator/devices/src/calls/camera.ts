/*
 * Answers the camera calls from the camera part of a device's state. Plain values go through the
 * row makers read and write, which refuse what a camera doesn't have; positions and zoom are
 * checked against their limits. Relative moves run on a clock timer registered by axis name until
 * a stop or a new move ends them. Whether the camera is filming depends on another program's flag
 * and on the number of viewers, and whileFilming raises an event when the combined answer changes.
 */
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import {
  deviceSettingGuids,
  enumAPIReturnCode,
  type enumFramoraLatency,
  type enumGalleryVideoMode,
  enumPanDirection,
  enumPTZPreset,
  enumTiltDirection,
  type enumVideoMode,
  type enumVideoModeConfig,
  enumVideoStreamType,
  type enumVideoTransitionStyle,
  enumZoomDirection,
} from '../vocabulary';
import type { ImageQuality } from './image-quality';

const MOVE_EVERY_MS = 50;
/**
 * What a restore puts in place when the camera has a room boundary but no default for it.
 */
const NO_BOUNDARY: RoomBoundary = { width: 0, depth: 0, name: '' };

/**
 * An optional field left undefined means that the camera lacks the feature: read and write then
 * refuse. A camera with the feature switched off needs an explicit false.
 */
export interface Camera {
  panTilt: PanTilt;
  panTiltLimits: { pan: Limits; tilt: Limits };
  zoom: number;
  zoomLimits: Limits;
  image: ImageQuality;
  imageLimits: Record<keyof ImageQuality, Limits>;
  /** By slot; an empty one keeps the picture as it is. */
  presets?: Partial<Record<enumPTZPreset, PanTilt & { zoom: number }>>;
  imagePreset?: ImageQuality;
  /** Another program uses it. */
  isStreaming?: boolean;
  isHdrOn: boolean;
  isHdrDefault: boolean;
  videoMode: enumVideoMode;
  videoModeConfig: enumVideoModeConfig;
  galleryMode: enumGalleryVideoMode;
  isPanoramaInSingleStream: boolean;
  transitionStyle: enumVideoTransitionStyle;
  /** Of the cameras that have them. */
  isPictureInPicture?: boolean;
  whiteboard?: Whiteboard;
  isWhiteboardOnMainStream?: boolean;
  sensorRegions?: SensorRegions;
  roomBoundary?: RoomBoundary;
  roomBoundaryDefault?: RoomBoundary;
  streamNames?: Record<keyof typeof enumVideoStreamType, string>;
}

export interface PanTilt {
  pan: number;
  tilt: number;
}

/**
 * Both ends are allowed values. The step size scales relative moves only; a value set directly
 * needn't be a multiple of it.
 */
export interface Limits {
  min: number;
  max: number;
  stepSize: number;
}

export interface Point {
  x: number;
  y: number;
}

/** In pixels of the panoramic picture, 3840 by 1080. */
export type Whiteboard = Record<`${'upper' | 'lower'}${'Left' | 'Right'}Corner`, Point>;

/** Where the pictures of the three lenses begin and end, in pixels of the panoramic picture. */
export type SensorRegions = Record<`${'start' | 'end'}${0 | 1 | 2}`, number>;

/** In centimetres; all empty when there is none. */
export interface RoomBoundary {
  width: number;
  depth: number;
  name: string;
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

/** The row that answers a value of the camera as it is, and the one that replaces it; cameras without it refuse. */
const read =
  <Name extends keyof Camera>(name: Name) =>
  (device: SimulatedDevice): NonNullable<Camera[Name]> => {
    const value = device.part('camera')[name];
    // Only undefined refuses. A plain truth test would also turn away false and 0, which are valid
    // answers.
    if (value === undefined) throw new Refusal(enumAPIReturnCode.Not_Supported);
    return value as NonNullable<Camera[Name]>;
  };

const write =
  <Name extends keyof Camera>(name: Name) =>
  (device: SimulatedDevice, value: NonNullable<Camera[Name]>): void => {
    // Called for its refusal alone: without it, writing would give a camera a feature that it
    // doesn't have.
    read(name)(device);
    device.part('camera')[name] = value;
  };

export const cameraCalls = {
  getPanTiltAsync: read('panTilt'),
  getPanTiltLimitsAsync: read('panTiltLimits'),
  setPanTiltAsync: (device: SimulatedDevice, { pan, tilt }: PanTilt): void => {
    const camera = device.part('camera');
    const limits = camera.panTiltLimits;
    // Both values are checked before the assignment, so a tilt out of range leaves the pan
    // unchanged too.
    camera.panTilt = { pan: within(limits.pan, pan), tilt: within(limits.tilt, tilt) };
  },
  /** The camera moves until it is told to stop. */
  setPanTiltRelativeActionAsync: (device: SimulatedDevice, action: PanTiltRelativeAction): void => {
    const { panDirection, panSpeed, tiltDirection, tiltSpeed } = action;
    const { panTiltLimits } = device.part('camera');
    // Distance per timer step, signed by direction. With a step size of 1, a speed of 40
    // counterclockwise gives -40 every 50 ms.
    const pan = sign(panDirection, enumPanDirection.clockwise) * panSpeed * panTiltLimits.pan.stepSize;
    const tilt = sign(tiltDirection, enumTiltDirection.up) * tiltSpeed * panTiltLimits.tilt.stepSize;
    // Pan and tilt share one name, so a new action replaces both movements, and it stops the
    // camera only when both come out as 0.
    move(device, 'pan and tilt', pan !== 0 || tilt !== 0, (camera) => {
      // A move is cut off at the limit and not refused: from -40, a step of -40 ends at a minimum
      // of -60. The timer runs on there until it is told to stop.
      camera.panTilt.pan = clamp(panTiltLimits.pan, camera.panTilt.pan + pan);
      camera.panTilt.tilt = clamp(panTiltLimits.tilt, camera.panTilt.tilt + tilt);
    });
  },

  getZoomAsync: read('zoom'),
  getZoomLimitsAsync: read('zoomLimits'),
  // A zoom outside the limits is refused and the old one stays, unlike a relative zoom, which
  // halts at the limit.
  setZoomAsync: (device: SimulatedDevice, zoom: number): void => {
    const camera = device.part('camera');
    camera.zoom = within(camera.zoomLimits, zoom);
  },
  setZoomRelativeActionAsync: (device: SimulatedDevice, { direction, speed }: ZoomRelativeAction): void => {
    const { zoomLimits } = device.part('camera');
    // Telephoto counts up and another direction down, so a speed of 5 with a step size of 0.01
    // changes the zoom by 0.05 per step.
    const step = sign(direction, enumZoomDirection.telephoto) * speed * zoomLimits.stepSize;
    move(device, 'zoom', step !== 0, (camera) => {
      const zoom = Number((camera.zoom + step).toFixed(2)); // many small steps add up to 1.1500000000000001
      camera.zoom = clamp(zoomLimits, zoom);
    });
  },
  // Takes the values from the model's data, so positions stored in presets are neither used nor
  // changed.
  resetPanTiltZoom: (device: SimulatedDevice): void => {
    const { panTilt, zoom } = factoryCamera(device);
    Object.assign(device.part('camera'), { panTilt, zoom });
  },

  storePTZPresetAsync: (device: SimulatedDevice, slot: enumPTZPreset): void => {
    const camera = device.part('camera');
    // The slot for defaults can't be overwritten. The second test relies on numeric enums having
    // their numbers as keys, so it turns away numbers that name no slot.
    if (slot === enumPTZPreset.DEFAULTS || !(slot in enumPTZPreset))
      throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    // Position and zoom are copied as values. A relative move changes the position object in place
    // and would otherwise drag the stored preset along.
    camera.presets = { ...camera.presets, [slot]: { ...camera.panTilt, zoom: camera.zoom } };
  },
  applyPTZPresetAsync: (device: SimulatedDevice, slot: enumPTZPreset): void => {
    const camera = device.part('camera');
    const preset = camera.presets?.[slot];
    if (!preset) return;
    // Builds a new object for the same reason: a later move must not alter the preset.
    camera.panTilt = { pan: preset.pan, tilt: preset.tilt };
    camera.zoom = preset.zoom;
  },

  getVideoHDRAsync: read('isHdrOn'),
  setVideoHDRAsync: write('isHdrOn'),
  getVideoHDRDefaultAsync: read('isHdrDefault'),
  setVideoHDRDefaultAsync: write('isHdrDefault'),
  getVideoModeAsync: read('videoMode'),
  setVideoModeAsync: write('videoMode'),
  getVideoModeConfigAsync: read('videoModeConfig'),
  getVideoTransitionStyleAsync: read('transitionStyle'),
  setVideoTransitionStyleAsync: write('transitionStyle'),
  getGalleryVideoModeAsync: read('galleryMode'),
  setGalleryVideoModeAsync: write('galleryMode'),
  getSingleStreamPanoramaViewAsync: read('isPanoramaInSingleStream'),
  setSingleStreamPanoramaViewAsync: write('isPanoramaInSingleStream'),
  getPictureInPictureAsync: read('isPictureInPicture'),
  setPictureInPictureAsync: write('isPictureInPicture'),

  /** The same value as the setting. */
  getFramoraLatencyAsync: (device: SimulatedDevice) =>
    Number(device.setting(deviceSettingGuids.ZOOM_MODE_LATENCY)) as enumFramoraLatency,
  setFramoraLatencyAsync: (device: SimulatedDevice, latency: enumFramoraLatency): void => {
    // The lookup comes before the write, so if it throws, the stored values stay as they were.
    device.setting(deviceSettingGuids.ZOOM_MODE_LATENCY);
    device.state.values[deviceSettingGuids.ZOOM_MODE_LATENCY] = latency;
  },

  getWhiteboardPositionAsync: (device: SimulatedDevice, board: number): Whiteboard => {
    expectFirst(board);
    return read('whiteboard')(device);
  },
  setWhiteboardPositionAsync: (device: SimulatedDevice, board: number, corners: Whiteboard): void => {
    expectFirst(board);
    write('whiteboard')(device, corners);
  },
  getWhiteboardOnMainStreamAsync: read('isWhiteboardOnMainStream'),
  setWhiteboardOnMainStreamAsync: write('isWhiteboardOnMainStream'),
  getSensorRegionsAsync: read('sensorRegions'),

  getRoomBoundaryAsync: read('roomBoundary'),
  setRoomBoundaryAsync: write('roomBoundary'),
  getRoomBoundaryDefaultAsync: read('roomBoundaryDefault'),
  setRoomBoundaryDefaultAsync: write('roomBoundaryDefault'),
  // Each value has its own source: the video mode comes from the model, HDR and the room boundary
  // from defaults that can be set by call. Those defaults themselves stay as they are.
  restoreVideoRoomDefaultsAsync: (device: SimulatedDevice): void => {
    const camera = device.part('camera');
    camera.videoMode = factoryCamera(device).videoMode;
    camera.isHdrOn = camera.isHdrDefault;
    // A camera without a room boundary must not gain one here, since read would then answer where
    // it should refuse.
    if (camera.roomBoundary) camera.roomBoundary = camera.roomBoundaryDefault ?? NO_BOUNDARY;
  },

  // The names are stored by the enum's words, so the number is first turned into its word through
  // the reverse mapping of numeric enums.
  getVideoStreamNameAsync: (device: SimulatedDevice, type: enumVideoStreamType): string =>
    read('streamNames')(device)[enumVideoStreamType[type] as keyof typeof enumVideoStreamType],
  getIsCameraStreamingAsync: (device: SimulatedDevice) => isFilming(device),
  isVideoDeviceStreamingAsync: (device: SimulatedDevice) => {
    const isStreaming = isFilming(device);
    // There is one streaming state, and it is given for picture and sound alike.
    return { videoStreamingStatus: isStreaming, audioStreamingStatus: isStreaming };
  },
};

/**
 * Either source is enough: the flag of another program or at least one viewer.
 */
const isFilming = (device: SimulatedDevice): boolean =>
  Boolean(device.part('camera').isStreaming) || device.viewers > 0;

/** Somebody begins or ends to take the camera's picture. */
export function whileFilming(device: SimulatedDevice, change: () => void): void {
  // Compares the combined state before and after, so a viewer leaving while another program still
  // films raises no event. The change must happen within the call; one made later would be missed.
  const before = isFilming(device);
  change();
  if (isFilming(device) !== before) device.raise('onCameraStatusEvent', !before);
}

/** Another program on the computer opens or closes the camera. */
export const setStreaming = (device: SimulatedDevice, isStreaming: boolean): void =>
  whileFilming(device, () => (device.part('camera').isStreaming = isStreaming));

/**
 * A deep copy, so nested values such as the position can be put into the state and changed without
 * touching the model. The model must have a camera part.
 */
export const factoryCamera = ({ model }: SimulatedDevice): Camera => structuredClone(model.parts.camera!);

/**
 * Moves a value to the nearest end of the range, for movements; values set directly go through
 * within.
 */
const clamp = ({ min, max }: Limits, value: number) => Math.min(max, Math.max(min, value));

/**
 * Refuses instead of correcting: with a maximum of 255, 256 clamps to 255, differs and is refused.
 * NaN is refused too, as it never equals itself.
 */
export function within(limits: Limits, value: number): number {
  if (clamp(limits, value) !== value) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
  return value;
}

/** 0 is "stop" in all three tables; the way back is another number than minus one. */
const sign = (direction: number, forward: number) => (direction === 0 ? 0 : direction === forward ? 1 : -1);

function move(device: SimulatedDevice, axis: string, moves: boolean, step: (camera: Camera) => void): void {
  // The old movement ends first, even if the new one is a stop. Otherwise two timers could pull
  // the same axis in different directions.
  device.stop(axis);
  if (moves)
    device.busyWith(
      axis,
      device.clock.every(MOVE_EVERY_MS, () => step(device.part('camera'))),
    );
}

/**
 * Boards are counted from 0 and only that one exists, so another number is refused before the
 * state is read or written.
 */
function expectFirst(board: number): void {
  if (board !== 0) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
}
