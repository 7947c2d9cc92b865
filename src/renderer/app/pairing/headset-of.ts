import { type MorvaBluetoothDevice, type SerializedDevice, enumConnectionStatus } from '@shared/models';

type Devices = readonly SerializedDevice[];

/** The device that is reached through the dongle. A hub may name the dongle as its parent too. */
export const headsetOf = (dongleId: string, devices: Devices): SerializedDevice | undefined =>
  devices.find(({ parentDeviceId, isUSBHub }) => parentDeviceId === dongleId && !isUSBHub);

/** The headset, if it is one that works with this dongle without being supported by it. */
export function unsupportedHeadsetOf(
  { deviceId, bt }: SerializedDevice,
  devices: Devices,
): SerializedDevice | undefined {
  const isAnyConnected = bt?.pairedBTDevices?.some(
    ({ connectionStatus }) => connectionStatus === enumConnectionStatus.CONNECTED,
  );
  const headset = isAnyConnected ? headsetOf(deviceId, devices) : undefined;
  return headset?.isConnectedWithBLEWithoutSupport ? headset : undefined;
}

/** Connected ones first, then those that can be connected, then those under way. */
export const sortedPairings = (bt: MorvaBluetoothDevice | null | undefined) =>
  (bt?.pairedBTDevices ?? []).toSorted((one, other) => one.connectionStatus - other.connectionStatus);
