import { type Clock } from './clock';
import { inTime } from './in-time';

export const delay = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Waits for the work, but no longer than the limit; says whether the work was done in time. */
export const within = (milliseconds: number, work: Promise<unknown>, clock?: Clock): Promise<boolean> =>
  inTime(
    milliseconds,
    work.then(() => true),
    false,
    clock,
  );
