import { type Boundary } from '../lengths';
import { type IDetectedFace } from './head-model';

/** The picture for which the distances hold: it shows half a circle around the camera. */
export const picture = { width: 1280, height: 360 };

/** Measured distances against those that the size of a head suggests, in centimetres. */
const RB_PARAM_SLOPE = 0.4689;
const RB_PARAM_CONSTANT = -32.74;
const CM_PER_INCH = 2.54;
const trackerPadding = 10;

/** Where a head is, in the picture and in the room. */
export class FaceLocation {
  /** The middle and the size of the square around the head, in pixels. */
  readonly center: number;
  readonly middle: number;
  readonly size: number;
  /** From the camera, in metres. */
  readonly distance: number;
  readonly isInside: boolean;

  constructor({ coords: [left, top, right, bottom] }: IDetectedFace, boundary: Boundary) {
    const width = (right - left) * picture.width;
    const height = (bottom - top) * picture.height;
    this.center = ((left + right) / 2) * picture.width;
    this.middle = ((top + bottom) / 2) * picture.height;
    this.size = Math.max(width, height) + trackerPadding;
    this.distance = calculateDistance(width, height);
    this.isInside = isInsideRoomBoundary(this.distance, this.center, boundary);
  }
}

export function calculateDistance(boundingBoxWidth: number, boundingBoxHeight: number): number {
  const inches = ((2 * Math.PI * 180) / (boundingBoxWidth + 360 * boundingBoxHeight)) * 1000 + 3;
  const centimetres = inches * CM_PER_INCH;
  return (centimetres + centimetres * RB_PARAM_SLOPE + RB_PARAM_CONSTANT) / 100;
}

/** The boundary is a rectangle in front of the camera, which looks from the middle of one side. */
export function isInsideRoomBoundary(
  distance: number,
  xPosition: number,
  { width, depth }: Boundary,
): boolean {
  const angle = (xPosition / picture.width) * Math.PI;
  return Math.abs(distance * Math.cos(angle)) < width / 2 && distance * Math.sin(angle) < depth;
}
