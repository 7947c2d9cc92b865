import { enumPanDirection, enumTiltDirection, enumZoomDirection } from '@shared/models';

/** Into which direction the camera moves. Each axis goes on until it is told otherwise. */
export interface Movement {
  readonly pan: enumPanDirection;
  readonly tilt: enumTiltDirection;
  readonly zoom: enumZoomDirection;
}

export const standStill: Movement = {
  pan: enumPanDirection.stop,
  tilt: enumTiltDirection.stop,
  zoom: enumZoomDirection.stop,
};

/** What a button does while it is held, and how it ends that. The other axes go on: their buttons may be held too. */
const pan = (direction: enumPanDirection) => ({ start: { pan: direction }, end: { pan: standStill.pan } });
const tilt = (direction: enumTiltDirection) => ({
  start: { tilt: direction },
  end: { tilt: standStill.tilt },
});
const zoom = (direction: enumZoomDirection) => ({
  start: { zoom: direction },
  end: { zoom: standStill.zoom },
});

/** Into which the user can turn the camera, and by how much the arrow that points down has to be turned for it. */
export const turns = [
  { name: 'Up', arrow: 180, ...tilt(enumTiltDirection.up) },
  { name: 'Right', arrow: -90, ...pan(enumPanDirection.clockwise) },
  { name: 'Left', arrow: 90, ...pan(enumPanDirection.counterClockwise) },
  { name: 'Down', arrow: 0, ...tilt(enumTiltDirection.down) },
];

export const zoomIn = zoom(enumZoomDirection.telephoto);
export const zoomOut = zoom(enumZoomDirection.wideAngle);
