/** @param hours first and last hour, such as "20-05"; nothing is within what can't be understood */
export function isWithin(hours: string, hour: number): boolean {
  const [, first, last] = /^(\d\d?)-(\d\d?)$/.exec(hours.replaceAll(' ', '')) ?? [];
  if (first === undefined) return false;
  const isAfterFirst = hour >= Number(first);
  const isBeforeLast = hour <= Number(last);
  return Number(first) <= Number(last) ? isAfterFirst && isBeforeLast : isAfterFirst || isBeforeLast;
}

const hoursOfDay = Array.from({ length: 24 }, (_, hour) => hour);

/** Mistyped hours have none. */
export const hasAnyHour = (hours: string): boolean => hoursOfDay.some((hour) => isWithin(hours, hour));
