import { computed, signal } from '@angular/core';
import { type Point, type SensorRegions, type WhiteboardPosition } from '@shared/models';

/** The picture in which a camera's whiteboard is marked, in its own pixels. */
export const picture = { width: 3840, height: 1080 };

/** The part of the picture that one lens of the camera sees. Neighbours overlap. */
export interface Lens {
  readonly label: string;
  readonly start: number;
  readonly end: number;
}

/** Corners stay a little inside the picture, where they can be seen and grasped. */
const MARGIN = 21;

/** Where the user begins when no whiteboard has been marked yet. */
const inTheMiddle: readonly Point[] = [
  { x: 1400, y: 273 },
  { x: 2440, y: 273 },
  { x: 2440, y: 807 },
  { x: 1400, y: 807 },
];

/** A camera that can't tell has three equal ones. */
const thirds: SensorRegions = { start0: 0, end0: 1280, start1: 1280, end1: 2560, start2: 2560, end2: 3840 };

/** The outline of a whiteboard while the user marks it. */
export class BoardSelection {
  readonly lenses: readonly Lens[];
  /** In the order in which they were given: which corner each of them is depends on where it lies. */
  readonly points = signal<readonly Point[]>(inTheMiddle);
  readonly position = computed(() => cornersOf(this.points()));
  readonly isShapeValid = computed(() => isConvex(this.position()));
  /** The camera cuts the whiteboard out of the picture of one lens. */
  readonly isLensValid = computed(() => this.points().every((point) => isWithin(this.lens(), point)));
  /** The one that sees all of the whiteboard, or else most of it. */
  readonly lens = computed(() => lensOf(this.lenses, this.points()));
  readonly hasChanged = computed(() => this.points() !== this.before);
  private readonly before: readonly Point[];

  constructor(position: WhiteboardPosition, regions: SensorRegions = thirds) {
    this.lenses = (['Left', 'Center', 'Right'] as const).map((label, index) => ({
      label,
      start: regions[`start${index as 0 | 1 | 2}`],
      end: regions[`end${index as 0 | 1 | 2}`],
    }));
    const { topLeft, topRight, bottomRight, bottomLeft } = position;
    const corners = [topLeft, topRight, bottomRight, bottomLeft];
    if (corners.some(({ x, y }) => x !== 0 || y !== 0)) this.points.set(corners);
    this.before = this.points();
  }

  move(index: number, { x, y }: Point): void {
    const moved = { x: inside(x, picture.width), y: inside(y, picture.height) };
    this.points.update((points) => points.with(index, moved));
  }
}

const inside = (value: number, length: number): number =>
  Math.round(Math.min(length - MARGIN, Math.max(MARGIN, value)));

/** Goes around from the upper left corner, so that the outline never crosses itself unless it has to. */
function cornersOf(points: readonly Point[]): WhiteboardPosition {
  const [first, second, ...lower] = [...points].sort((a, b) => a.y - b.y || a.x - b.x);
  const [topLeft, other] = first.x < second.x ? [first, second] : [second, first];
  const angle = ({ x, y }: Point) => Math.atan2(y - topLeft.y, x - topLeft.x);
  const distance = ({ x, y }: Point) => Math.hypot(y - topLeft.y, x - topLeft.x);
  const [topRight, bottomRight, bottomLeft] = [other, ...lower].sort(
    (a, b) => angle(a) - angle(b) || distance(a) - distance(b),
  );
  return { topLeft, topRight, bottomRight, bottomLeft };
}

/** Every corner turns the same way. */
function isConvex({ topLeft, topRight, bottomRight, bottomLeft }: WhiteboardPosition): boolean {
  const corners = [topLeft, topRight, bottomRight, bottomLeft];
  return corners.every((corner, index) => {
    const [next, afterNext] = [corners[(index + 1) % 4], corners[(index + 2) % 4]];
    return (next.x - corner.x) * (afterNext.y - next.y) > (next.y - corner.y) * (afterNext.x - next.x);
  });
}

const isWithin = ({ start, end }: Lens, { x }: Point): boolean => start <= x && x < end;

function lensOf(lenses: readonly Lens[], points: readonly Point[]): Lens {
  const middle = points.reduce((sum, { x }) => sum + x, 0) / points.length;
  const distance = ({ start, end }: Lens) => Math.abs((start + end) / 2 - middle);
  const nearest = [...lenses].sort((a, b) => distance(a) - distance(b))[0];
  return lenses.find((lens) => points.every((point) => isWithin(lens, point))) ?? nearest;
}
