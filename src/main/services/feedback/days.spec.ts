import { expect, it } from 'vitest';
import { wholeDaysBetween } from './days';

it.each([
  ['2026-03-01T10:00:00', '2026-03-31T09:59:59', 29], // a night is an hour short in many places
  ['2026-03-01T10:00:00', '2026-03-31T10:00:00', 30],
  ['2026-10-20T10:00:00', '2026-10-27T09:59:59', 6], // and an hour long here
  ['no date', '2026-03-31T10:00:00', NaN],
])('from %s to %s', (start, end, days) => {
  process.env.TZ = 'Europe/Copenhagen';
  expect(wholeDaysBetween(start, Date.parse(end))).toBe(days);
});

it('has no days since never', () => expect(wholeDaysBetween(null, Date.now())).toBeNaN());
