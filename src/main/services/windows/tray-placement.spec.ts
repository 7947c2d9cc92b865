import { expect, it } from 'vitest';
import { placeAtTrayIcon } from './tray-placement';

const dashboard = { width: 368, height: 136 };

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
  expect(placeAtTrayIcon(icon, dashboard, workArea)).toEqual({ x, y });
});
