import { type BluetoothPairedDevice, type MorvaBluetoothDevice, enumConnectionStatus } from '@shared/models';

/** An entry as a dongle lists it. */
export type PairingListEntry = Omit<BluetoothPairedDevice, 'connectionStatus'>;

const { CONNECTED, DISCONNECTED, CONNECTING, DISCONNECTING } = enumConnectionStatus;

export const withStatus = (entry: PairingListEntry): BluetoothPairedDevice => ({
  ...entry,
  connectionStatus: entry.isConnected ? CONNECTED : DISCONNECTED,
});

/** Nobody is being connected or let go any more. */
export function settle(bt: MorvaBluetoothDevice): void {
  const { pairedBTDevices = [], selectedBTDevice } = bt;
  bt.isConnecting = false;
  bt.isSearchingAndConnecting = false;
  bt.isConnectingToLastPariedDev = false;
  bt.isDisconnectingToLastPariedDev = false;
  for (const entry of pairedBTDevices.concat(selectedBTDevice ?? [])) Object.assign(entry, withStatus(entry));
}

export const isOnItsWay = ({ connectionStatus }: BluetoothPairedDevice): boolean =>
  connectionStatus === CONNECTING || connectionStatus === DISCONNECTING;

export const entryOf = (bt: MorvaBluetoothDevice, address: string): BluetoothPairedDevice | undefined =>
  bt.pairedBTDevices?.find(({ deviceBTAddr }) => deviceBTAddr === address);

/** Pages show the selected device, which may be a copy of its entry since the list was last told. */
export function mark(
  bt: MorvaBluetoothDevice,
  entry: BluetoothPairedDevice,
  status: enumConnectionStatus,
): void {
  entry.connectionStatus = status;
  if (bt.selectedBTDevice?.deviceBTAddr === entry.deviceBTAddr) bt.selectedBTDevice = entry;
}

/** The dongle's list says nothing of who is being connected or let go; the entries before it do. */
const asTold = (bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): BluetoothPairedDevice[] =>
  entries.map((entry) => {
    const before = entryOf(bt, entry.deviceBTAddr);
    const isStillUnderWay = before?.connectionStatus === (entry.isConnected ? DISCONNECTING : CONNECTING);
    return isStillUnderWay ? { ...entry, connectionStatus: before!.connectionStatus } : withStatus(entry);
  });

/** After the dongle sent its list by itself. */
export function showTold(bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): void {
  const list = asTold(bt, entries);
  bt.pairedBTDevices = list;
  // The dongle may have forgotten the one that was selected.
  const address = bt.selectedBTDevice?.deviceBTAddr;
  if (!list.some(({ deviceBTAddr }) => deviceBTAddr === address)) bt.selectedBTDevice = toWorkWith(list);
}

const toWorkWith = (list: readonly BluetoothPairedDevice[]): BluetoothPairedDevice | null =>
  list.find(({ isConnected }) => isConnected) ?? list[0] ?? null;

/** After the dongle was asked from scratch: the newest entry first, and the one to work with selected. */
export function showList(bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): void {
  const list = entries.map(withStatus).reverse();
  const selected =
    list.find(({ deviceBTAddr }) => deviceBTAddr === bt.selectedBTDevice?.deviceBTAddr) ?? toWorkWith(list);
  bt.pairedBTDevices = list;
  bt.selectedBTDevice = selected;
  if (selected?.isConnected) bt.connectedBTDeviceName = selected.deviceName;
}

/**
 * After the dongle said that it has a headset, but not which: the one in its list, or who was being connected. Answers
 * whether that is known.
 */
export function showJoined(bt: MorvaBluetoothDevice): boolean {
  const list = bt.pairedBTDevices ?? [];
  const joined =
    list.find(({ connectionStatus }) => connectionStatus === CONNECTED) ??
    [...list, bt.selectedBTDevice].find((entry) => entry?.connectionStatus === CONNECTING) ??
    bt.searchedBTDevices.find(({ isConnecting }) => isConnecting);
  settle(bt);
  bt.searchedBTDevices = [];
  if (!joined) return false;
  const { deviceBTAddr, deviceName } = joined;
  showConnected(
    bt,
    list.map((entry) => ({ ...entry, isConnected: entry.deviceBTAddr === deviceBTAddr })),
  );
  bt.connectedBTDeviceName = deviceName; // a new one may not be in the list yet
  return true;
}

/** After the dongle connected somebody. */
export function showConnected(bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): void {
  bt.pairedBTDevices = asTold(bt, entries);
  const connected = bt.pairedBTDevices.findLast(({ isConnected }) => isConnected);
  if (!connected) return;
  bt.selectedBTDevice = connected;
  bt.connectedBTDeviceName = connected.deviceName;
}

/** After the headset left: a device that is being connected in its place keeps its state. */
export function showLeft(
  bt: MorvaBluetoothDevice,
  entries: readonly PairingListEntry[] = bt.pairedBTDevices ?? [],
): void {
  const selected = bt.selectedBTDevice;
  if (selected && selected.connectionStatus !== CONNECTING)
    Object.assign(selected, { isConnected: false, connectionStatus: DISCONNECTED });
  bt.pairedBTDevices = asTold(
    bt,
    entries.map((entry) => ({ ...entry, isConnected: false })),
  );
  bt.isConnecting = false;
  bt.isDisconnectingToLastPariedDev = false;
  bt.connectedBTDeviceName = '';
}
