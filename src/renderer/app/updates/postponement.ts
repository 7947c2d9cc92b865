const MINUTE = 60_000;

/** So long an update may be put off, counted from when it was first planned. */
const LIMIT_MINUTES = 10 * 60;

/** In place of a number of minutes: the user will see to this version. */
export const NEVER = -1;

export interface PostponeOption {
  readonly text: string;
  readonly minutes: number;
  readonly isDisabled?: boolean;
}

const times: readonly PostponeOption[] = [
  { text: '15 minutes', minutes: 15 },
  { text: '1 hour', minutes: 60 },
  { text: '4 hours', minutes: 240 },
];

const never: PostponeOption = { text: 'Do not update/Manually update later', minutes: NEVER };

export interface PostponeOffer {
  readonly options: readonly PostponeOption[];
  /** Then the update starts at the latest; none once this has passed, as for a device that was away for days. */
  readonly limit?: Date;
}

/** @param isManaged the organisation decides whether devices are updated */
export function postponeOffer(
  firstScheduled: Date | undefined,
  isManaged: boolean,
  now = Date.now(),
): PostponeOffer {
  const always = isManaged ? [] : [never];
  const since = firstScheduled ? now - firstScheduled.getTime() : -1;
  if (!firstScheduled || since < 0) return { options: always };
  const left = LIMIT_MINUTES - since / MINUTE;
  return {
    options: [...times.map((time) => ({ ...time, isDisabled: time.minutes >= left })), ...always],
    limit: left > 0 ? new Date(firstScheduled.getTime() + LIMIT_MINUTES * MINUTE) : undefined,
  };
}
