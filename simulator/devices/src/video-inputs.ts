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

export function videoInputsOf({ device, handle }: Attached): VideoInput[] {
  const { camera, values } = device.state;
  if (!camera) return [];
  const { deviceID, deviceName, productID, vendorID } = handle;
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
    ...(contentName && whiteboard && sharesBoard ? [input(contentName, boardView(whiteboard))] : []),
  ];
}

/** Whoever unplugs a camera ends all that with it. */
function film(device: SimulatedDevice): () => void {
  const { link } = device;
  whileFilming(device, () => device.viewers++);
  return () => {
    if (device.link === link) whileFilming(device, () => device.viewers--);
  };
}

function mainView(device: SimulatedDevice, camera: Camera): CameraView {
  const { image, imageLimits, sensorRegions } = camera;
  const factory = factoryCamera(device).image;
  const level = (name: 'brightness' | 'contrast' | 'saturation') =>
    difference(imageLimits[name], image[name], factory[name]);
  const { value, autoWB } = image.whiteBalance;
  return viewOf(
    sensorRegions ? room : middleOfRoom,
    camera.videoMode === enumVideoMode.FULL_SCREEN ? directionOf(camera) : onPeople,
    {
      brightness: level('brightness'),
      contrast: level('contrast'),
      saturation: level('saturation'),
      warmth: autoWB ? 0 : difference(imageLimits.whiteBalance, value, factory.whiteBalance.value),
    },
  );
}

/** Where somebody has turned the camera. */
const directionOf = ({ panTilt, panTiltLimits, zoom, zoomLimits }: Camera): Direction => ({
  zoom: zoom / zoomLimits.min,
  pan: position(panTiltLimits.pan, panTilt.pan),
  tilt: position(panTiltLimits.tilt, panTilt.tilt),
});

function boardView({ upperLeftCorner, lowerRightCorner }: Whiteboard): CameraView {
  const { x, y } = upperLeftCorner;
  const area: Area = { x, y, width: lowerRightCorner.x - x, height: lowerRightCorner.y - y };
  return viewOf(area, { zoom: 1, pan: 0, tilt: 0 }, {});
}
