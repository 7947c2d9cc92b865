import { RoomBoundaryLimitsDefined, type RoomBoundaryTemplate } from '@shared/models';

/** How wide and deep a room is, in metres. Cameras and saved rooms count in centimetres. */
export interface Boundary {
  readonly width: number;
  readonly depth: number;
}

const inMetres = ({ min, max }: { min: number; max: number }) => ({ min: min / 100, max: max / 100 });

export const limits = {
  width: inMetres(RoomBoundaryLimitsDefined.width),
  depth: inMetres(RoomBoundaryLimitsDefined.depth),
};

export const boundaryOf = ({ width = 0, depth = 0 }: RoomBoundaryTemplate): Boundary => ({
  width: width / 100,
  depth: depth / 100,
});
