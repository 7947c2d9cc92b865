/*
 * Checks where the dashboard goes beside a tray icon, and where that icon is taken to be on Linux,
 * by numbers alone: the rows hold an icon or a pointer, the work area and the expected corner.
 */
import { expect, it } from 'vitest';
import { guessTrayIcon, placeAtTrayIcon } from './tray-placement';

const dashboard = { width: 368, height: 136 };

// In the first row the icon ends at 892, 32 below the work area, so the bottom edge is the
// nearest: y is 860 - 136 = 724, and x is 1200 - 24 - 368 = 808. In the last row x would be -1400
// - 24 - 368 = -1792, but the work area's left edge stops it at -1440.
it.each([
  [
    'bottom',
    { x: 1200, y: 868, width: 24, height: 24 },
    { x: 0, y: 0, width: 1440, height: 860 },
    [808, 724],
  ],
  ['top', { x: 1200, y: 0, width: 24, height: 24 }, { x: 0, y: 25, width: 1440, height: 875 }, [808, 25]],
  ['left', { x: 8, y: 700, width: 24, height: 24 }, { x: 40, y: 0, width: 1400, height: 900 }, [40, 540]],
  [
    'right',
    { x: 1408, y: 700, width: 24, height: 24 },
    { x: 0, y: 0, width: 1400, height: 900 },
    [1032, 540],
  ],
  [
    'hidden',
    { x: 1200, y: 868, width: 24, height: 24 },
    { x: 0, y: 0, width: 1440, height: 900 },
    [808, 764],
  ],
  [
    'second',
    { x: -1400, y: 868, width: 24, height: 24 },
    { x: -1440, y: 0, width: 1440, height: 860 },
    [-1440, 724],
  ],
])('places the dashboard with a taskbar at the %s', (_side, icon, workArea, [x, y]) => {
  expect(placeAtTrayIcon(icon, dashboard, workArea)).toEqual({ x, y, ...dashboard });
});

const bounds = { x: 0, y: 0, width: 1440, height: 900 };
const belowPanel = { x: 0, y: 27, width: 1440, height: 873 };
const abovePanel = { x: 0, y: 0, width: 1440, height: 868 };

// A pointer at y 13 is above a work area that begins at 27, thus on the panel. At (700, 400) it is
// inside, so the corner counts: x is 1440 - 1 = 1439, and y is 0 or 899, depending on the panel's
// side.
it.each([
  ['under the pointer', { x: 1300, y: 13 }, belowPanel, [1300, 13]],
  ['in the corner, when the pointer was last seen elsewhere', { x: 700, y: 400 }, belowPanel, [1439, 0]],
  ['in the corner of a panel at the bottom', { x: 700, y: 400 }, abovePanel, [1439, 899]],
])('finds the icon on Linux %s', (_where, pointer, workArea, [x, y]) => {
  expect(guessTrayIcon(pointer, { bounds, workArea })).toEqual({ x, y, width: 1, height: 1 });
});
