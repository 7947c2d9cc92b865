/*
 * Checks how the four corners of a whiteboard are ordered, judged and assigned to a lens. Each
 * test builds a `BoardSelection` from a stored position and reads its computed signals, the last
 * one again after a move.
 */
import { type Point } from '@shared/models';
import { BoardSelection } from './board-selection';

const board = (...corners: [number, number][]) => {
  const [topLeft, topRight, bottomRight, bottomLeft] = corners.map(([x, y]): Point => ({ x, y }));
  return { topLeft, topRight, bottomRight, bottomLeft };
};
/**
 * All zeros stands for a board not yet marked: the selection then begins with its own rectangle, x
 * from 1400 to 2440, inside the center lens.
 */
const nowhere = board([0, 0], [0, 0], [0, 0], [0, 0]);
const regions = { start0: 0, end0: 1340, start1: 1240, end1: 2600, start2: 2500, end2: 3840 };

describe('The selection of a whiteboard', () => {
  // Three corners in a row make both sides of the strict turn comparison equal, so the shape is
  // refused. From 1250 to 1330 the board fits the left and the center lens, and the first that
  // fits wins.
  it.each([
    ['a rectangle', board([1500, 200], [2200, 200], [2200, 700], [1500, 700]), true, 'Center'],
    [
      'one that stands on its corner',
      board([1900, 200], [2200, 500], [1900, 800], [1600, 500]),
      true,
      'Center',
    ],
    ['one with a dent', board([1500, 200], [2200, 200], [1700, 300], [1500, 700]), false, 'Center'],
    ['three corners in a row', board([1500, 200], [2200, 200], [1850, 450], [1500, 700]), false, 'Center'],
    ['none yet', nowhere, true, 'Center'],
    ['where two lenses overlap', board([1250, 200], [1330, 200], [1330, 700], [1250, 700]), true, 'Left'],
  ])('tells of %s whether the camera can cut it out', (_what, position, isValid, lens) => {
    const selection = new BoardSelection(position, regions);
    expect([selection.isShapeValid(), selection.isLensValid()]).toEqual([isValid, true]);
    expect(selection.lens().label).toBe(lens);
  });

  it('must lie in the picture of one lens', () => {
    // The corner at 2700 lies beyond the center lens, which ends at 2600. No lens holds all four,
    // so the nearest middle decides: 1920 is 180 away from the average x of 2100.
    const wide = new BoardSelection(board([1500, 200], [2700, 200], [2700, 700], [1500, 700]), regions);
    expect([wide.isLensValid(), wide.lens().label]).toEqual([false, 'Center']);
  });

  it('keeps what is stored until a corner is moved, and names corners by where they lie', () => {
    const stored = board([0, 0], [1000, 10], [1010, 700], [5, 690]);
    const selection = new BoardSelection(stored, regions);
    expect(selection.position()).toEqual(stored);
    expect(selection.hasChanged()).toBe(false);

    // Rounding gives x 1200, and y is held at 1080 - 21 = 1059. The moved point is now the lowest,
    // so it becomes the bottom left corner and (5, 690) the top left.
    selection.move(0, { x: 1200.4, y: 1200 });
    expect(selection.position()).toEqual(board([5, 690], [1000, 10], [1010, 700], [1200, 1059]));
    expect(selection.hasChanged()).toBe(true);
  });
});
