/*
 * Checks the words for a time left: two units at most, and the rest is cut, so 35 seconds vanish
 * from 2:59:35.
 */
import { readableTimeLeft } from './readable-time-left';

const H = 3600;

it.each([
  [-0.001, ''],
  [0, '0 seconds'],
  [1, '1 second'],
  [61, '1 minute and 1 second'],
  [120, '2 minutes'],
  [H, '1 hour'],
  [2 * H + 35 * 60, '2 hours and 35 minutes'],
  [3 * H - 25, '2 hours and 59 minutes'],
])('tells %s s as "%s"', (seconds, expected) => {
  const parts = readableTimeLeft(seconds * 1000).map(({ amount, unit }) => `${amount} ${unit}`);
  expect(parts.join(' and ')).toBe(expected);
});
