/** The time as services see it; a test brings its own. */
export interface Clock {
  /** In milliseconds since 1970. */
  now(): number;
  /** Returns the way to call the work off. */
  after(milliseconds: number, work: () => void): () => void;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after(milliseconds, work) {
    const timer = setTimeout(work, milliseconds);
    return () => clearTimeout(timer);
  },
};

export const wait = (clock: Clock, milliseconds: number): Promise<void> =>
  new Promise((resolve) => void clock.after(milliseconds, resolve));

/** Does the work again and again, the first time after one period. Returns the way to end it. */
export function every(clock: Clock, milliseconds: number, work: () => void): () => void {
  let stop = clock.after(milliseconds, again);
  function again(): void {
    stop = clock.after(milliseconds, again);
    work();
  }
  return () => stop();
}
