/*
 * Turns the state of an attached camera into the video inputs that a page can open, each with a
 * view that says which part of the room to draw and how to colour it. The main input follows the
 * camera's settings; a second one may show only the whiteboard. Opening an input counts a viewer
 * on the device, and the function it returns takes that viewer away again.
 */
import type { VideoInput } from '../../controls';
import {
  type Area,
  type CameraView,
  type Direction,
  difference,
  inputLabel,
  middleOfRoom,
  position,
  room,
  viewOf,
} from '../../kit/camera-view';
import { type Camera, factoryCamera, type Whiteboard, whileFilming } from './calls/camera';
import type { Attached } from './desk';
import type { SimulatedDevice } from './device';
import { deviceSettingGuids, enumVideoMode } from './vocabulary';

/** A camera with a whiteboard in view offers it as a stream of its own, if the user wants it so. */
const AS_CONTENT_CAMERA = 1;
/** What a camera shows that frames the picture itself. */
const onPeople: Direction = { zoom: 1.37, pan: -0.36, tilt: -0.78 };
const straightAhead: Direction = { zoom: 1, pan: 0, tilt: 0 };

export function videoInputsOf({ device, handle }: Attached): VideoInput[] {
  const { camera, values } = device.state;
  if (!camera) return [];
  const { deviceID, deviceName, productID, vendorID } = handle;
  // The main stream falls back to the device's name, while a camera without a content name never
  // gets a second input.
  const { Panoramic: name = deviceName, Content: contentName } = camera.streamNames ?? {};
  const input = (label: string, view: CameraView): VideoInput => ({
    id: `device-${deviceID}-${label}`,
    label: inputLabel(label, vendorID, productID),
    isTaken: Boolean(camera.isStreaming),
    view,
    open: () => film(device),
  });
  const { whiteboard } = camera;
  const sharesBoard = values[deviceSettingGuids.WHITEBOARD_SHARING_MODE] === AS_CONTENT_CAMERA;
  return [
    input(name, mainView(device, camera)),
    ...(contentName && whiteboard && sharesBoard
      ? [input(contentName, viewOf(boardArea(whiteboard), straightAhead, {}))]
      : []),
  ];
}

/** Whoever unplugs a camera ends all that with it. */
function film(device: SimulatedDevice): () => void {
  const { link } = device;
  whileFilming(device, () => device.viewers++);
  return () => {
    // If the link has changed since opening, the count belongs to another connection, and lowering
    // it would take away somebody else's viewer.
    if (device.link === link) whileFilming(device, () => device.viewers--);
  };
}

function mainView(device: SimulatedDevice, camera: Camera): CameraView {
  const { image, imageLimits, isWhiteboardOnMainStream, whiteboard } = camera;
  const factory = factoryCamera(device).image;
  // With limits 0 to 200, a factory value of 100 and a present value of 150, the level is 50 / 200
  // = 0.25, which becomes brightness(1.25) in the view.
  const level = (name: 'brightness' | 'contrast' | 'saturation') =>
    difference(imageLimits[name], image[name], factory[name]);
  const { value, autoWB } = image.whiteBalance;
  const levels = {
    brightness: level('brightness'),
    contrast: level('contrast'),
    saturation: level('saturation'),
    warmth: autoWB ? 0 : difference(imageLimits.whiteBalance, value, factory.whiteBalance.value),
  };
  // The board comes before the video mode: while it is on the main stream, pan, tilt and zoom have
  // no effect.
  if (isWhiteboardOnMainStream && whiteboard) return viewOf(boardArea(whiteboard), straightAhead, levels);
  const direction = camera.videoMode === enumVideoMode.FULL_SCREEN ? directionOf(camera) : onPeople;
  return viewOf(camera.sensorRegions ? room : middleOfRoom, direction, levels);
}

/** Where somebody has turned the camera. */
const directionOf = ({ panTilt, panTiltLimits, zoom, zoomLimits }: Camera): Direction => ({
  zoom: zoom / zoomLimits.min,
  pan: position(panTiltLimits.pan, panTilt.pan),
  tilt: position(panTiltLimits.tilt, panTilt.tilt),
});

/** The camera also straightens the board; here it shows the box around it. */
function boardArea(board: Whiteboard): Area {
  // Every value of the board has to be a point, in any order. Corners with x of 100, 500, 120 and
  // 480 give x = 100 and a width of 400.
  const corners = Object.values(board);
  const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  const area = { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y };
  return area.width && area.height ? area : room; // it has not been marked yet
}
