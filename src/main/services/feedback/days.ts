const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

/** Days as people count them: a clock that is put forward or back in between makes no difference. */
export const wholeDaysBetween = (start: string | null, end: number): number =>
  Math.trunc((localTime(end) - localTime(Date.parse(start ?? ''))) / DAY_MS);

const localTime = (time: number): number => time - new Date(time).getTimezoneOffset() * MINUTE_MS;
