/*
 * Emits the system's own events by hand and looks at whether the end was held back and a quit was
 * begun. followSessionEnd runs once for all cases, so they steer it through the shared holds
 * object, which its callbacks read at each event.
 */
import { app, BrowserWindow, powerMonitor } from 'electron';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { followSessionEnd } from './session-end';

const holds = { isUpdating: false, hasToPutAway: false };
const quit = vi.spyOn(app, 'quit').mockImplementation(() => undefined);
followSessionEnd({ isUpdating: () => holds.isUpdating, hasToPutAway: () => holds.hasToPutAway });
/**
 * The window has to be created after followSessionEnd has run, as it gets its handler only on
 * creation.
 */
const tellers: Record<string, [NodeJS.EventEmitter, event: string]> = {
  Windows: [new BrowserWindow(), 'query-session-end'],
  'another system': [powerMonitor, 'shutdown'],
};

beforeEach(() => quit.mockClear());
afterAll(() => powerMonitor.removeAllListeners('shutdown'));

it.each([
  ['Windows', {}, { isHeld: false, quits: true }],
  ['Windows', { hasToPutAway: true }, { isHeld: true, quits: true }],
  ['Windows', { isUpdating: true }, { isHeld: true, quits: false }],
  ['another system', {}, { isHeld: true, quits: true }], // which goes on once the program has ended
  ['another system', { isUpdating: true }, { isHeld: true, quits: false }],
])('at the end of a session of %s with %j: %j', (system, now, expected) => {
  // Both flags go back to false first, or one case would leak into the next.
  Object.assign(holds, { isUpdating: false, hasToPutAway: false }, now);
  const preventDefault = vi.fn();
  const [teller, event] = tellers[system];
  teller.emit(event, { preventDefault });
  expect({ isHeld: preventDefault.mock.calls.length > 0, quits: quit.mock.calls.length > 0 }).toEqual(
    expected,
  );
});
