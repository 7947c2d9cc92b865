/** Enough to know a device again. */
export interface Identified {
  readonly deviceId: string;
  readonly serialNumber: string;
}

/** What a device in update mode gives for its serial number. */
const NO_NUMBER = ['', 'UNKNOWN'];

/**
 * A device gets another id each time it attaches, and a headset has one for each way in which it is connected. Its
 * serial number stays.
 */
export const isSameDevice = (one: Identified, other: Identified): boolean =>
  one.deviceId === other.deviceId ||
  (one.serialNumber === other.serialNumber && !NO_NUMBER.includes(one.serialNumber.trim()));
