import {
  type PanTiltRelativeAction,
  type ZoomRelativeAction,
  enumPanDirection,
  enumTiltDirection,
  enumZoomDirection,
} from '@shared/models';

const SPEED = 1;

const panTilt = (
  panDirection: enumPanDirection,
  tiltDirection: enumTiltDirection,
): PanTiltRelativeAction => ({
  panDirection,
  panSpeed: SPEED,
  tiltDirection,
  tiltSpeed: SPEED,
});
const zoom = (direction: enumZoomDirection): ZoomRelativeAction => ({ direction, speed: SPEED });

/** Into which the user can turn the camera, and by how much the arrow that points down has to be turned for it. */
export const turns = [
  { name: 'Up', arrow: 180, action: panTilt(enumPanDirection.stop, enumTiltDirection.up) },
  { name: 'Right', arrow: -90, action: panTilt(enumPanDirection.clockwise, enumTiltDirection.stop) },
  { name: 'Left', arrow: 90, action: panTilt(enumPanDirection.counterClockwise, enumTiltDirection.stop) },
  { name: 'Down', arrow: 0, action: panTilt(enumPanDirection.stop, enumTiltDirection.down) },
];
export const standStill = panTilt(enumPanDirection.stop, enumTiltDirection.stop);

export const zoomIn = zoom(enumZoomDirection.telephoto);
export const zoomOut = zoom(enumZoomDirection.wideAngle);
export const stopZoom = zoom(enumZoomDirection.stop);
