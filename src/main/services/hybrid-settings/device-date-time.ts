/** A moment as devices read and write it. */
export interface DeviceDateTime {
  sec: number;
  min: number;
  hour: number;
  mday: number;
  /** From 0. */
  mon: number;
  /** From 1900. */
  year: number;
  /** From Sunday. */
  wday: number;
}

export const toUtcDateTime = (time: Date): DeviceDateTime => ({
  sec: time.getUTCSeconds(),
  min: time.getUTCMinutes(),
  hour: time.getUTCHours(),
  mday: time.getUTCDate(),
  mon: time.getUTCMonth(),
  year: time.getUTCFullYear() - 1900,
  wday: time.getUTCDay(),
});

export const toLocalDateTime = (time: Date): DeviceDateTime => ({
  sec: time.getSeconds(),
  min: time.getMinutes(),
  hour: time.getHours(),
  mday: time.getDate(),
  mon: time.getMonth(),
  year: time.getFullYear() - 1900,
  wday: time.getDay(),
});

/** The threshold counts within one minute only; on either side of a full minute the two always differ. */
export function differs(clock: DeviceDateTime, other: DeviceDateTime, thresholdSeconds: number): boolean {
  const { sec, ...minute } = clock;
  const isOtherMinute = Object.entries(minute).some(
    ([field, value]) => value !== other[field as keyof DeviceDateTime],
  );
  return isOtherMinute || Math.abs(sec - other.sec) >= thresholdSeconds;
}

export const describeDateTime = ({ hour, min, sec, mon, mday, wday, year }: DeviceDateTime) => ({
  time: `${hour}:${min}:${sec}`,
  date: `${mon}:${mday}:${wday}:${year}`,
});
