import { type BluetoothPairedDevice, type MorvaBluetoothDevice, enumConnectionStatus } from '@shared/models';

/** An entry as a dongle lists it. */
export type PairingListEntry = Omit<BluetoothPairedDevice, 'connectionStatus'>;

const { CONNECTED, DISCONNECTED, CONNECTING, DISCONNECTING } = enumConnectionStatus;

export const withStatus = (entry: PairingListEntry): BluetoothPairedDevice => ({
  ...entry,
  connectionStatus: entry.isConnected ? CONNECTED : DISCONNECTED,
});

/** Nobody is being connected or let go any more. */
export function settle({ pairedBTDevices = [], selectedBTDevice }: MorvaBluetoothDevice): void {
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

/** A list that the dongle sent by itself says nothing of who is being connected; the entries before it do. */
export function showTold(bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): void {
  const list = entries.map((entry) => {
    const before = entryOf(bt, entry.deviceBTAddr);
    const isStillUnderWay = before?.connectionStatus === (entry.isConnected ? DISCONNECTING : CONNECTING);
    return isStillUnderWay ? { ...entry, connectionStatus: before!.connectionStatus } : withStatus(entry);
  });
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

/** After the dongle connected somebody: whatever was under way has come to its end. */
export function showConnected(bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): void {
  bt.pairedBTDevices = entries.map(withStatus);
  bt.searchedBTDevices = [];
  const connected = bt.pairedBTDevices.findLast(({ isConnected }) => isConnected);
  if (!connected) return;
  bt.selectedBTDevice = connected;
  bt.connectedBTDeviceName = connected.deviceName;
}

/** After the headset left: a device that is being connected in its place keeps its state. */
export function showDisconnected(bt: MorvaBluetoothDevice, entries: readonly PairingListEntry[]): void {
  const gone = { isConnected: false, connectionStatus: DISCONNECTED };
  const selected = bt.selectedBTDevice;
  if (selected && selected.connectionStatus !== CONNECTING) Object.assign(selected, gone);
  bt.pairedBTDevices = entries.map((entry) => ({ ...entry, ...gone }));
  bt.connectedBTDeviceName = '';
}
