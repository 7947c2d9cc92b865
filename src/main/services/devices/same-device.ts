/** Enough to know a device again. */
export interface Identified {
  readonly deviceId: string;
  readonly serialNumber: string;
}

/** What a device in update mode gives for its serial number. */
const NO_NUMBER = ['', 'UNKNOWN'];

export const isSameNumber = (one: string, other: string): boolean =>
  one === other && !NO_NUMBER.includes(one.trim());

/** A device that has been unplugged comes back with another id. Its serial number stays. */
export const isSameDevice = (one: Identified, other: Identified): boolean =>
  one.deviceId === other.deviceId || isSameNumber(one.serialNumber, other.serialNumber);
