/*
 * Checks which choices are still enabled at different ages of a plan, and when its limit falls.
 */
import { NEVER, postponeOffer } from './postponement';

const HOUR = 3_600_000;

// At 9.8 hours 12 minutes are left, fewer than the shortest choice of 15.
it.each([
  ['just planned', 0, false, [15, 60, 240, NEVER]],
  ['6 hours old', 6, false, [15, 60, NEVER]],
  ['nearly 10 hours old', 9.8, false, [NEVER]],
  ['of a managed computer', 5, true, [15, 60, 240]],
])('puts off a plan that is %s within its limit', (_what, hours, isManaged, possible) => {
  // Starting at time zero makes the third argument equal to the plan's age.
  const first = new Date(0);
  const { options, limit } = postponeOffer(first, isManaged, hours * HOUR);
  expect(options.filter(({ isDisabled }) => !isDisabled).map(({ minutes }) => minutes)).toEqual(possible);
  expect(limit).toEqual(new Date(10 * HOUR));
});

it('tells no time left of a plan that is older than its limit', () => {
  expect(postponeOffer(new Date(0), true, 11 * HOUR).limit).toBeUndefined();
});
