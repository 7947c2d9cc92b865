import type { SimulatedDevice } from '../device';

/** How far the device's clock is from the computer's. */
export interface DeviceClock {
  secondsAhead: number;
}

/** A moment as devices write it: `mon` counts from 0, `year` from 1900, `wday` from Sunday. */
export interface DeviceDateTime {
  sec: number;
  min: number;
  hour: number;
  mday: number;
  mon: number;
  year: number;
  wday: number;
}

/** A device knows no time zone: what it is told is what it shows. */
export const clockCalls = {
  isSetDateTimeSupportedAsync: (device: SimulatedDevice) => device.has('SetDateTime'),

  getDateTimeAsync: (device: SimulatedDevice): DeviceDateTime => {
    const now = new Date(Date.now() + device.part('clock').secondsAhead * 1000);
    return {
      sec: now.getUTCSeconds(),
      min: now.getUTCMinutes(),
      hour: now.getUTCHours(),
      mday: now.getUTCDate(),
      mon: now.getUTCMonth(),
      year: now.getUTCFullYear() - 1900,
      wday: now.getUTCDay(),
    };
  },

  setDateTimeAsync: (device: SimulatedDevice, { year, mon, mday, hour, min, sec }: DeviceDateTime): void => {
    const shown = Date.UTC(year + 1900, mon, mday, hour, min, sec);
    device.part('clock').secondsAhead = Math.round((shown - Date.now()) / 1000);
  },
};
