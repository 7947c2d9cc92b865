/*
 * Builds the service with given arguments and a given build instead of those of the process, and
 * checks three features for each combination, with the results in the order of `names`.
 */
import { expect, it, vi } from 'vitest';
import { FeatureToggleService } from './feature-toggle.service';

it.each([
  // build, arguments, people count, feedback, token in headers
  ['production', [], true, false, false],
  ['development', [], true, false, true],
  ['production', ['--feedbackaction', '--collectpeoplecount'], true, true, false],
  ['production', ['--FeedbackAction', '--feedbackaction=1'], true, false, false],
] as const)('%s build with %j', async (build, args, ...expected) => {
  const info = vi.fn();
  const toggles = new FeatureToggleService({ info }, args, build);
  const names = ['CollectPeopleCount', 'FeedbackAction', 'TokenInHttpHeaders'];
  expect(await Promise.all(names.map((name) => toggles.isFeatureEnabled(name)))).toEqual(expected);
  expect(await toggles.isFeatureEnabled('feedbackaction')).toBe(false);
  // A switch is logged even if the build has the feature on already: the third row gives two
  // entries, for feedback and people count.
  expect(info).toHaveBeenCalledTimes(expected[1] ? 2 : 0);
});
