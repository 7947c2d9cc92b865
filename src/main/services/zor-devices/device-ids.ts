import type { DeviceType } from '@ostrel/morva-sdk';

import { isSameNumber } from '../devices/same-device';

interface Identity {
  readonly id: string;
  /** The dongle or base that the connection leads through. */
  parent?: DeviceType;
}

/**
 * A device can be connected in several ways at once. The device SDK has an object for each connection, with a number of
 * its own; the program has one id for the device, which is text. So the compiler tells the two apart, and no page can
 * bring a connection.
 */
const identities = new WeakMap<object, Identity>();

/** The id of the device that the connection belongs to. */
export const idOf = (connection: Pick<DeviceType, 'deviceID'>): string =>
  identities.get(connection)?.id ?? String(connection.deviceID);

/** The id of the dongle or base that the connection leads through. */
export function parentIdOf(connection: Pick<DeviceType, 'parentDeviceId'>): string | undefined {
  const parent = identities.get(connection)?.parent;
  return parent ? idOf(parent) : connection.parentDeviceId?.toString();
}

let numbersGivenAgain = 0;

/**
 * Gives a new connection the id of its device, before anybody asks for it.
 *
 * @param others the connections that are there already
 * @param formerId of a device that comes back from its restart
 * @param takenIds also those of devices that are away for a restart
 */
export function identify(
  connection: DeviceType,
  others: readonly DeviceType[],
  formerId: string | undefined,
  takenIds: readonly string[],
): void {
  const number = String(connection.deviceID);
  const sibling = others.find(
    ({ ESN, isNonZorDevice }) =>
      isNonZorDevice === connection.isNonZorDevice && isSameNumber(ESN, connection.ESN),
  );
  // The SDK may give a number again while the device that came with it is still there, by another connection.
  const newId = () => (takenIds.includes(number) ? `${number}-${++numbersGivenAgain}` : number);
  const id = sibling ? idOf(sibling) : (formerId ?? newId());
  identities.set(connection, { id, parent: others.find(isParentOf(connection)) });
  // A headset may have come before its dongle.
  for (const other of others) if (isParentOf(other)(connection)) identities.get(other)!.parent = connection;
}

const isParentOf =
  ({ parentDeviceId }: DeviceType) =>
  ({ deviceID }: DeviceType): boolean =>
    deviceID === parentDeviceId;
