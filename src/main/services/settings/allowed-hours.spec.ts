/*
 * Checks that both end hours count, also across midnight, and that text without hours allows
 * nothing.
 */
import { expect, it } from 'vitest';
import { isWithin } from './allowed-hours';

it.each([
  ['00-23', 13, true],
  ['08-12', 12, true],
  ['08-12', 13, false],
  ['20-06', 23, true],
  ['20-06', 6, true],
  ['20-06', 7, false],
  ['undefined', 12, false],
])('allows updates within %s at %i: %s', (hours, hour, allowed) => {
  expect(isWithin(hours, hour)).toBe(allowed);
});
