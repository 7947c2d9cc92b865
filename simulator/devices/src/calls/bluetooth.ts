/*
 * Simulates pairing and connecting headsets through a dongle, on the lists kept in its bluetooth
 * state. Searching, pairing and connecting return at once and finish in clock timers, which are
 * registered under the name "pairing" so that one call can stop them. A new headset goes through
 * pairWith, connect and join; drop undoes what join did. Both of these flip the connected flag,
 * save, raise the button event, send the list, and attach or detach the headset's own device. The
 * calls keep at most one headset connected.
 */
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import {
  enumAPIReturnCode,
  enumBTPairedListType,
  enumDeviceBtnType,
  enumSecureConnectionMode,
} from '../vocabulary';

const FIND_MS = 1500;
const SEARCH_MS = 12_000;
const PAIRING_MODE_MS = 5000;
const CONNECT_MS = 1800;
const DISCONNECT_MS = 600;

/** The Bluetooth side of a dongle. */
export interface Dongle {
  /** The last one is the one used last. */
  pairings: Headset[];
  /** Headsets in pairing mode nearby. */
  nearby: Headset[];
  isAutoPairing: boolean;
  secureConnection: keyof typeof enumSecureConnectionMode;
}

interface PairedDevice {
  deviceName: string;
  deviceBTAddr: string;
  isConnected: boolean;
  isBLE: boolean;
}

export interface Headset extends PairedDevice {
  /** Data file of the device that attaches when this one connects; other makers' headsets have none. */
  device?: string;
}

export interface PairingListChange {
  listType: enumBTPairedListType;
  pairedDevice: PairedDevice[];
}

type Described = [deviceName: string, deviceBTAddr: string, isConnected: boolean, isBLE: boolean];

/**
 * Results of the latest search, kept outside the dongle's saved state. The weak key lets them go
 * together with the device object.
 */
const found = new WeakMap<SimulatedDevice, PairedDevice[]>();

/**
 * Copies the four public fields, so the data file name stays inside and later changes to the
 * headset don't reach a list already sent.
 */
const asListed = ({ deviceName, deviceBTAddr, isConnected, isBLE }: Headset): PairedDevice => ({
  deviceName,
  deviceBTAddr,
  isConnected,
  isBLE,
});

const connectedTo = (dongle: SimulatedDevice) =>
  dongle.part('bluetooth').pairings.find((one) => one.isConnected);

export const bluetoothCalls = {
  isPairingListSupportedAsync: (dongle: SimulatedDevice) => dongle.has('PairingList'),
  getPairingListAsync: (dongle: SimulatedDevice) => dongle.part('bluetooth').pairings.map(asListed),
  getConnectedBTDeviceNameAsync: (dongle: SimulatedDevice) => connectedTo(dongle)?.deviceName ?? '',
  getSecureConnectionModeAsync: (dongle: SimulatedDevice) =>
    enumSecureConnectionMode[dongle.part('bluetooth').secureConnection],
  getAutoPairingAsync: (dongle: SimulatedDevice) => dongle.part('bluetooth').isAutoPairing,
  setAutoPairingAsync: (dongle: SimulatedDevice, status: boolean): void => {
    dongle.part('bluetooth').isAutoPairing = status;
  },

  /** Answers at once; what is found comes as events. */
  searchNewDevicesAsync: (dongle: SimulatedDevice): void => {
    const candidates = strangers(dongle);
    const results: PairedDevice[] = [];
    // The timers below push into this same array, so a list asked for in the middle of a search
    // holds what has turned up so far. A new search starts from an empty one.
    found.set(dongle, results);
    // Each event gets its own copy, since the array goes on growing after it is sent.
    const tell = (type: keyof typeof enumBTPairedListType) =>
      dongle.raise('onBTParingListChange', {
        listType: enumBTPairedListType[type],
        pairedDevice: [...results],
      });
    // Headsets turn up one by one: three of them come after 1500, 3000 and 4500 ms.
    const stops = candidates.map((headset, index) =>
      dongle.clock.later(FIND_MS * (index + 1), () => {
        results.push(asListed(headset));
        tell('SearchResult');
      }),
    );
    // The end has to follow the last find. Up to seven headsets fit into the 12 seconds; with
    // eight, the last comes at 12,000 ms and the search ends at 13,500.
    stops.push(
      dongle.clock.later(Math.max(SEARCH_MS, FIND_MS * (candidates.length + 1)), () =>
        tell('SearchComplete'),
      ),
    );
    // Stopping has to cancel each pending find and the closing event as well, so all the stop
    // functions are called together.
    dongle.busyWith('pairing', () => stops.forEach((stop) => stop()));
  },
  getSearchDeviceListAsync: (dongle: SimulatedDevice) => found.get(dongle) ?? [],
  stopBTPairingAsync: (dongle: SimulatedDevice): void => dongle.stop('pairing'),

  /** Pairs with the first headset that answers. */
  setBTPairingAsync: (dongle: SimulatedDevice): void => {
    const [headset] = strangers(dongle);
    // The headset was chosen when the call came, not when the timer fires. With none nearby the
    // time passes and nothing is paired.
    const pair = () => headset && pairWith(dongle, headset);
    dongle.busyWith('pairing', dongle.clock.later(PAIRING_MODE_MS, pair));
  },

  // Of the four arguments only the address counts. It must belong to a headset nearby that isn't
  // paired yet, otherwise the call refuses.
  connectNewDeviceAsync: (dongle: SimulatedDevice, ...[, address]: Described): void => {
    const headset = strangers(dongle).find(({ deviceBTAddr }) => deviceBTAddr === address);
    if (!headset) throw new Refusal(enumAPIReturnCode.Device_Unknown);
    pairWith(dongle, headset);
  },

  connectPairedDeviceAsync: (dongle: SimulatedDevice, ...[, address]: Described): void =>
    connect(dongle, pairing(dongle, address)),
  connectBTDeviceAsync: (dongle: SimulatedDevice): void => {
    // The end of the list is where pairWith puts a new headset. An empty list is refused.
    const lastUsed = dongle.part('bluetooth').pairings.at(-1);
    if (!lastUsed) throw new Refusal(enumAPIReturnCode.Device_Unknown);
    connect(dongle, lastUsed);
  },

  disconnectPairedDeviceAsync: (dongle: SimulatedDevice, ...[, address]: Described): void =>
    disconnect(dongle, pairing(dongle, address)),
  disconnectBTDeviceAsync: (dongle: SimulatedDevice): void => disconnect(dongle, connectedTo(dongle)),

  clearPairedDeviceAsync: (dongle: SimulatedDevice, ...[, address]: Described): void => {
    const gone = pairing(dongle, address);
    // A connected headset can't be cleared. It has to be disconnected first, and that takes effect
    // only after the delay in disconnect.
    if (gone.isConnected) throw new Refusal(enumAPIReturnCode.CannotClear_DeviceConnected);
    forget(dongle, (headset) => headset !== gone);
  },
  // The connected headset stays in the list, so clearing never leaves a connection without its
  // pairing.
  clearPairingListAsync: (dongle: SimulatedDevice): void => forget(dongle, ({ isConnected }) => isConnected),
};

/** Headsets nearby that the dongle isn't paired with. */
function strangers(dongle: SimulatedDevice): Headset[] {
  const { nearby, pairings } = dongle.part('bluetooth');
  // Headsets are compared by address because pairing stores a copy, so the objects in the two
  // lists differ.
  const known = new Set(pairings.map(({ deviceBTAddr }) => deviceBTAddr));
  return nearby.filter(({ deviceBTAddr }) => !known.has(deviceBTAddr));
}

function pairing(dongle: SimulatedDevice, address: string): Headset {
  const headset = dongle.part('bluetooth').pairings.find(({ deviceBTAddr }) => deviceBTAddr === address);
  if (!headset) throw new Refusal(enumAPIReturnCode.Device_Unknown);
  return headset;
}

function pairWith(dongle: SimulatedDevice, stranger: Headset): void {
  const bluetooth = dongle.part('bluetooth');
  // The copy keeps the connected flag of the pairing apart from the entry in the nearby list.
  const headset = { ...stranger, isConnected: false };
  const former = connectedTo(dongle);
  // The former headset must go before the list changes and before connect runs. Connect refuses
  // while one is connected, and a dongle without a pairing list would lose the entry with its
  // device still attached.
  if (former) drop(dongle, former);
  bluetooth.pairings = dongle.has('PairingList') ? [...bluetooth.pairings, headset] : [headset];
  tellList(dongle);
  connect(dongle, headset);
}

/**
 * Checks twice for a connected headset: now, to refuse the call, and again after 1.8 seconds, when
 * a headset that was switched on may have joined by itself. In the second case the attempt ends
 * silently.
 */
function connect(dongle: SimulatedDevice, headset: Headset): void {
  if (connectedTo(dongle)) throw new Refusal(enumAPIReturnCode.Device_AlreadyConnected);
  const joinUnlessTaken = () => connectedTo(dongle) ?? join(dongle, headset); // another may have come by itself
  dongle.busyWith('pairing', dongle.clock.later(CONNECT_MS, joinUnlessTaken));
}

function join(dongle: SimulatedDevice, headset: Headset): void {
  // The flag comes first, because the list that is sent and the search for the device to attach
  // both read it.
  headset.isConnected = true;
  dongle.keep();
  tellList(dongle);
  dongle.raise('btnPress', enumDeviceBtnType.HeadsetConnection, true);
  bringBluetoothHeadset(dongle);
}

/**
 * Does nothing without a connected headset, so disconnecting twice is no error. The connection
 * lasts until the delay is over.
 */
function disconnect(dongle: SimulatedDevice, headset?: Headset): void {
  if (headset?.isConnected) dongle.clock.later(DISCONNECT_MS, () => drop(dongle, headset));
}

function drop(dongle: SimulatedDevice, headset: Headset): void {
  // The headset may have been lost during the delay of disconnect. Returning here keeps the events
  // from being sent a second time.
  if (!headset.isConnected) return;
  headset.isConnected = false;
  dongle.keep();
  dongle.raise('btnPress', enumDeviceBtnType.HeadsetConnection, false);
  const connections = headset.device ? dongle.desk.device(headset.device).connections : [];
  // The same headset may also be connected in another way, so only the connection that hangs on
  // this dongle is detached.
  for (const connection of connections)
    if (connection.link?.parent === dongle) dongle.desk.detach(connection);
  tellList(dongle);
}

/**
 * The function given names the headsets that stay, not those that go. The shortened list is sent
 * even if nothing was removed.
 */
function forget(dongle: SimulatedDevice, stays: (headset: Headset) => boolean): void {
  const bluetooth = dongle.part('bluetooth');
  bluetooth.pairings = bluetooth.pairings.filter(stays);
  tellList(dongle);
}

function tellList(dongle: SimulatedDevice): void {
  const pairedDevice = dongle.part('bluetooth').pairings.map(asListed);
  dongle.raise('onBTParingListChange', { listType: enumBTPairedListType.PairedDevices, pairedDevice });
}

/** Attaches the headset that is connected to the dongle. */
export function bringBluetoothHeadset(dongle: SimulatedDevice): void {
  // A device without a Bluetooth side, or a headset without a data file, gives no name here, and
  // nothing is attached.
  const name = dongle.state.bluetooth?.pairings.find(({ isConnected }) => isConnected)?.device;
  const headset = name && dongle.desk.device(name);
  if (headset && dongle.hasRadio && headset.isFreeToJoin) dongle.desk.attach(headset, dongle);
}

/** The headset went out of range or was switched off. */
export function loseBluetoothHeadset(dongle: SimulatedDevice, { name }: SimulatedDevice): void {
  // The search goes by data file name, the only link between a pairing and a simulated device. A
  // headset connected elsewhere finds no match and changes nothing.
  const lost = dongle.state.bluetooth?.pairings.find(
    ({ device, isConnected }) => isConnected && device === name,
  );
  if (lost) drop(dongle, lost);
}

/** A headset that was switched on looks for its dongle. */
export function rejoinDongle(dongle: SimulatedDevice, { name }: SimulatedDevice): void {
  const known = dongle.state.bluetooth?.pairings.find(({ device }) => device === name);
  // Joins without the connecting delay, and only if no other headset holds the connection.
  if (known && !connectedTo(dongle)) join(dongle, known);
}
