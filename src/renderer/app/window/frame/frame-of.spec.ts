/*
 * Pins which of three looks an address gets, including a missing address and one whose query must
 * not count.
 */
import { frameOf } from './frame-of';

it.each([
  [undefined, 'overlay'],
  ['/devices/device', 'overlay'],
  ['/help/term-conditions?index=1', 'overlay'],
  ['/exit-confirmation', 'strip'],
  ['/camera-controller', 'strip'],
  ['/dashboard', 'hidden'],
])('frames %s as %s', (address, expected) => {
  const { isVisible, isTransparent } = frameOf(address);
  expect(!isVisible ? 'hidden' : isTransparent ? 'overlay' : 'strip').toBe(expected);
});
