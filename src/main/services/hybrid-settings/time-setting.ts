/*
 * Finds and replaces the choice of one device model in the stored list, with pid and variant
 * together as the key.
 */
import * as v from 'valibot';

/** Whether the clocks of one device model follow the computer's. */
export interface DeviceTimeSyncSetting {
  isComputerTimeSync: boolean;
  pid: number;
  variant: string;
}

/**
 * Asks only for a numeric pid; the other two fields are not checked by it.
 */
export const storedChoice = v.object({ pid: v.number() });

/** The stored record. */
export interface MorvaTimeSetting {
  timeSynchedDevices: DeviceTimeSyncSetting[];
}

export const findModel = (
  { timeSynchedDevices }: MorvaTimeSetting,
  pid: number,
  variant: string,
): DeviceTimeSyncSetting | undefined =>
  timeSynchedDevices.find((entry) => entry.pid === pid && entry.variant === variant);

export function changeDeviceValue(
  setting: MorvaTimeSetting,
  changed: DeviceTimeSyncSetting,
): MorvaTimeSetting {
  // The entry found is replaced in its place and a new one goes to the end, so there is no second
  // entry for a model. The list passed in stays unchanged.
  const known = findModel(setting, changed.pid, changed.variant);
  const { timeSynchedDevices: entries } = setting;
  return {
    timeSynchedDevices: known
      ? entries.map((entry) => (entry === known ? changed : entry))
      : [...entries, changed],
  };
}
