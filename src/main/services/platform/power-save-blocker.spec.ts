/*
 * Counts the calls that reach Electron's powerSaveBlocker through spies that are not reset between
 * the steps, so each expectation counts from the start.
 */
import { powerSaveBlocker } from 'electron';
import { expect, it, vi } from 'vitest';
import { startPowerSaveBlocker, stopPowerSaveBlocker } from './power-save-blocker';

it('keeps one blocker at most, and starts a new one when the system ended it', () => {
  const start = vi.spyOn(powerSaveBlocker, 'start');
  const stop = vi.spyOn(powerSaveBlocker, 'stop');
  stopPowerSaveBlocker();
  startPowerSaveBlocker();
  startPowerSaveBlocker();
  expect([start.mock.calls.length, stop.mock.calls.length]).toEqual([1, 0]);

  // This stop goes through the spy as well, so it is the first of the two counted at the end.
  powerSaveBlocker.stop(start.mock.results[0].value as number);
  startPowerSaveBlocker();
  expect(start).toHaveBeenCalledTimes(2);

  stopPowerSaveBlocker();
  stopPowerSaveBlocker();
  expect(stop).toHaveBeenCalledTimes(2);
});
