/*
 * Computes the box of a window that is being moved or resized, without touching the page. Both
 * functions take the box from the start of the drag and the whole distance since then, so limits
 * hit on the way leave no error behind.
 */
import type { Box, WindowView } from '../scene';

export const edges = ['n', 'e', 's', 'w', 'ne', 'se', 'sw', 'nw'] as const;
export type Edge = (typeof edges)[number];

export const moved = (start: Box, dx: number, dy: number): Box => ({
  ...start,
  x: start.x + dx,
  y: Math.max(0, start.y + dy), // the title bar stays within reach
});

type Limits = Pick<WindowView, 'minimum' | 'ratio'>;

/** The box after one of its edges was pulled; the opposite edge stays. */
export function resized(start: Box, dx: number, dy: number, edge: Edge, { minimum, ratio }: Limits): Box {
  // A pull outward counts as positive: the west edge dragged 30 to the left has dx -30 and adds 30
  // to the width.
  const pull = { x: edge.includes('w') ? -dx : edge.includes('e') ? dx : 0, y: 0 };
  pull.y = edge.includes('n') ? -dy : edge.includes('s') ? dy : 0;
  let width = Math.max(start.width + pull.x, minimum[0], 120);
  let height = Math.max(start.height + pull.y, minimum[1], 60);
  // A sideways pull lets the width lead, also at a corner: 400 by 300 with ratio 2, pulled 100 to
  // the east, becomes 500 by 250.
  if (ratio && pull.x) height = Math.round(width / ratio);
  else if (ratio) width = Math.round(height * ratio);
  // The position follows from the final size. At x 100 and width 400, a west edge pulled 350
  // inward stops at width 120, and x becomes 380: the right side stays at 500.
  return {
    x: edge.includes('w') ? start.x + start.width - width : start.x,
    y: edge.includes('n') ? start.y + start.height - height : start.y,
    width,
    height,
  };
}
