/*
 * Checks placeNewWindow with plain rectangles, so no window has to be opened. A row holds a name,
 * the arguments in their order and the expected place; the small windows passed in are those to
 * keep clear of.
 */
import { type Rectangle } from 'electron';
import { expect, it } from 'vitest';
import { placeNewWindow } from './window-placement';

const at = (x: number, y: number, width: number, height: number): Rectangle => ({ x, y, width, height });

const large = at(0, 0, 1920, 1040);
/** A screen of the same size at 150 %, and a second one on the left of it. */
const scaled = at(0, 0, 1280, 680);
/**
 * Its right edge is at 0 and its lower one at 1080, so controls of 440 by 712 go to -440, 368.
 */
const second = at(-1920, 40, 1920, 1040);

const main = at(448, 144, 1024, 752);
const controls = { width: 440, height: 712 };
/**
 * The least width lets it shrink: with 840 of room it becomes 840 wide and 480 * 840 / 850,
 * rounded to 474, high.
 */
const preview = { width: 850, height: 480, minWidth: 425 };

it.each<[string, ...Parameters<typeof placeNewWindow>, Rectangle]>([
  ['in the corner', controls, second, [], undefined, at(-440, 368, 440, 712)],
  [
    'beside another one in the corner',
    controls,
    large,
    [at(1480, 328, 440, 712)],
    undefined,
    at(1040, 328, 440, 712),
  ],
  ['beside the main window', controls, large, [], main, at(1472, 144, 440, 712)],
  [
    'on its other side, if one is there',
    controls,
    large,
    [at(1472, 144, 440, 712)],
    main,
    at(8, 144, 440, 712),
  ],
  [
    'on the screen of the one that asks',
    controls,
    second,
    [],
    at(-1900, 60, 1024, 752),
    at(-876, 60, 440, 712),
  ],
  [
    'beside the controls',
    preview,
    large,
    [at(1480, 328, 440, 712)],
    at(1480, 328, 440, 712),
    at(630, 328, 850, 480),
  ],
  [
    'smaller beside the controls',
    preview,
    scaled,
    [at(840, 0, 440, 680)],
    at(840, 0, 440, 680),
    at(0, 0, 840, 474),
  ],
  ['over the main window, if that fills the screen', controls, scaled, [], scaled, at(840, 0, 440, 680)],
])('places a new window %s', (_where, wanted, workArea, smallOnes, asker, expected) => {
  expect(placeNewWindow(wanted, workArea, smallOnes, asker)).toEqual(expected);
});
