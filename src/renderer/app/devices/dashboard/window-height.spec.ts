/*
 * Checks `windowHeight` with a header of 40 pixels: 600 + 40 fits, 1100 + 40 exceeds 1080 and
 * gives 1080 - 40, and 1035 + 40 fits the screen but is cut to the available 1020.
 */
import { windowHeight } from './window-height';

it.each([
  [600, { height: 1080, availHeight: 1080 }, 640],
  [1100, { height: 1080, availHeight: 1080 }, 1040],
  [1035, { height: 1080, availHeight: 1020 }, 1020], // a high taskbar
])('fits %i pixels of content on %o with %i', (content, screen, expected) => {
  expect(windowHeight(40, content, screen)).toBe(expected);
});
