import { type Point, type Rectangle, type Size } from 'electron';
import { between, fitted, overlap } from './screen-room';

/** One with a least width may become smaller, so that it covers nothing. */
export interface WantedSize extends Size {
  readonly minWidth?: number;
}

/**
 * Where a new window goes: beside the one that has asked for it, or else into the lower right corner. If there isn't
 * room for all, it rather covers the one that has asked than another small one, which would be out of sight.
 */
export function placeNewWindow(
  wanted: WantedSize,
  workArea: Rectangle,
  smallOnes: readonly Rectangle[],
  asker?: Rectangle,
): Rectangle {
  const right = workArea.x + workArea.width;
  const bottom = workArea.y + workArea.height;
  const size = fitted(wanted, workArea);
  const at = ({ x, y }: Point, { width, height }: Size): Rectangle => ({
    x: between(workArea.x, x, right - width),
    y: between(workArea.y, y, bottom - height),
    width,
    height,
  });
  const besides = ({ x, y, width }: Rectangle): Rectangle[] => {
    const [onRight, onLeft] = [right - x - width, x - workArea.x].map((room) =>
      narrowed(size, room, wanted.minWidth),
    );
    return [at({ x: x + width, y }, onRight), at({ x: x - onLeft.width, y }, onLeft)];
  };
  const places = [
    ...(asker ? besides(asker) : []),
    at({ x: right, y: bottom }, size),
    ...smallOnes.flatMap(besides),
  ];
  const [place] = least(
    least(places, (one) => smallOnes.reduce((covered, other) => covered + overlap(one, other), 0)),
    (one) => (asker ? overlap(one, asker) : 0),
  );
  return place;
}

/** Its picture keeps its shape. */
function narrowed({ width, height }: Size, room: number, minWidth = width): Size {
  const narrow = between(Math.min(minWidth, width), room, width);
  return { width: narrow, height: Math.round((height * narrow) / width) };
}

function least<Item>(items: readonly Item[], costOf: (item: Item) => number): Item[] {
  const lowest = Math.min(...items.map(costOf));
  return items.filter((item) => costOf(item) === lowest);
}
