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

export const wait = (milliseconds: number, clock: Clock = systemClock): Promise<void> =>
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

/**
 * For work that may be called for without end: it is done at once, then ever more rarely. Each time is followed by a pause
 * twice as long as the last one, until nobody has called for it during the longest.
 */
export function everMoreRarely(
  clock: Clock,
  { shortest, longest }: { shortest: number; longest: number },
  work: () => void,
): () => void {
  let last = -Infinity;
  let pause = shortest;
  let isPlanned = false;
  const begin = () => {
    isPlanned = false;
    pause = clock.now() - last > longest ? shortest : Math.min(2 * pause, longest);
    last = clock.now();
    work();
  };
  return () => {
    const timeLeft = last + pause - clock.now();
    if (timeLeft <= 0) return begin();
    if (!isPlanned) clock.after(timeLeft, begin);
    isPlanned = true;
  };
}

/** The answer, or the substitute when it fails to come in time. A failure within the time is passed on. */
export async function inTime<Answer, Substitute>(
  milliseconds: number,
  answer: Promise<Answer>,
  substitute: Substitute,
  clock: Clock = systemClock,
): Promise<Answer | Substitute> {
  let callOff = () => {};
  const late = new Promise<Substitute>((resolve) => {
    callOff = clock.after(milliseconds, () => resolve(substitute));
  });
  try {
    return await Promise.race([answer, late]);
  } finally {
    callOff();
  }
}

/** Waits for the work, but no longer than the limit; says whether the work was done in time. */
export const within = (milliseconds: number, work: Promise<unknown>, clock?: Clock): Promise<boolean> =>
  inTime(
    milliseconds,
    work.then(() => true),
    false,
    clock,
  );

/** The answer, or a failure with this text when it does not come in time. */
export async function inTimeOrFail<Answer>(
  milliseconds: number,
  answer: Promise<Answer>,
  text: string,
): Promise<Answer> {
  if (!(await within(milliseconds, answer))) throw new Error(text);
  return answer;
}
