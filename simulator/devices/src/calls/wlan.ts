/*
 * Simulates scanning for wireless networks, joining one and leaving it. A scan answers later with
 * an event, while join waits, decides by outcome, raises a status event and only then resolves or
 * throws. A success is stored in wlan.joined, from which network.ts brings the link up again after
 * a restart or a switch-on. Joining also switches the wired interface off.
 */
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import {
  deviceSettingGuids,
  enumAPIReturnCode,
  enumWLANConnectionStatus,
  enumWLANProtocol,
} from '../vocabulary';
import { isLetIn, type Network, type NetworkInterface, setLink, switchInterface } from './network';

const SCAN_MS = 1800;
const JOIN_MS = 2500;

export interface Wlan extends NetworkInterface {
  nearby: AccessPoint[];
  /**
   * Stays when the WLAN is merely switched off, so that switching it on finds the network again;
   * leave clears it.
   */
  joined?: ConnectedWlan;
}

interface ConnectedWlan {
  SSID: string;
  BSSID: number;
  /** In MHz. */
  Frequency: number;
  Protocol: enumWLANProtocol;
}

/** What a scan finds. Signals are in dBm, frequencies in MHz; a pair is a protocol and its fast transition. */
export interface WlanNetwork {
  SSID: string;
  BSSID: number;
  frequency: number;
  signalStrength: number;
  protocols?: [enumWLANProtocol, boolean][];
}

interface AccessPoint extends Omit<WlanNetwork, 'protocols'> {
  protocols: (keyof typeof enumWLANProtocol)[];
  /** It doesn't tell its name. */
  isHidden?: boolean;
  /**
   * Without one, outcome lets any password through, except for ENTERPRISE protocols, which it
   * doesn't ask for a password.
   */
  password?: string;
}

export const wlanCalls = {
  /** Answers at once; the list comes as an event. */
  startWLANScanAsync: (device: SimulatedDevice): void => {
    // Looked up before the timer starts, so a device without WLAN is refused at once and not after
    // the scan.
    const { nearby } = wlanOf(device);
    const tell = () => device.raise('onWLANScanResultEvent', nearby.map(asScanned));
    device.busyWith('scan', device.clock.later(SCAN_MS, tell));
  },

  /** An empty name clears the configuration. */
  connectWLANInterfaceAsync: async (
    device: SimulatedDevice,
    SSID: string,
    protocol: enumWLANProtocol,
    _fastTransition: boolean,
    password: string,
    _timeout?: number,
  ): Promise<void> => {
    if (SSID) await join(device, SSID, protocol, password);
    else leave(device);
  },
  // Of the scanned protocols only the first is tried. With none it is UNSUPPORTED, which ends as
  // WRONG_CONFIG unless the access point lists that name.
  connectWLANToNetworkFromScanAsync: (
    device: SimulatedDevice,
    { SSID, protocols }: WlanNetwork,
    password: string,
    _timeout?: number,
  ): Promise<void> => join(device, SSID, protocols?.[0]?.[0] ?? enumWLANProtocol.UNSUPPORTED, password),
  getConnectedWLANConfigurationAsync: (device: SimulatedDevice) => {
    const { joined, link } = wlanOf(device);
    // A network that was joined doesn't count while the link is down.
    if (!joined || link !== 'up') throw new Refusal(enumAPIReturnCode.No_Information);
    return joined;
  },

  resetNetworkConfigurationAsync: (device: SimulatedDevice): void => {
    switchInterface(device, 'ethernet', false);
    // Checked first, because leave refuses a device without WLAN and the reset would fail halfway.
    if (device.part('network').wlan) leave(device);
  },
};

function wlanOf(device: SimulatedDevice): Wlan {
  const { wlan } = device.part('network');
  if (!wlan) throw new Refusal(enumAPIReturnCode.Not_Supported);
  return wlan;
}

async function join(device: SimulatedDevice, SSID: string, protocol: enumWLANProtocol, password: string) {
  const wlan = wlanOf(device);
  await device.clock.wait(JOIN_MS);
  // Compares with the real name, so a hidden network can be joined by whoever knows it, though a
  // scan shows it without one.
  const accessPoint = wlan.nearby.find((one) => one.SSID === SSID);
  const status = accessPoint
    ? outcome(device.part('network'), accessPoint, protocol, password)
    : enumWLANConnectionStatus.NETWORK_NOT_FOUND;
  if (accessPoint && status === enumWLANConnectionStatus.CONNECTED) {
    const { BSSID, frequency } = accessPoint;
    wlan.joined = { SSID, BSSID, Frequency: frequency, Protocol: protocol };
    // The device uses one network at a time.
    switchInterface(device, 'ethernet', false);
    // Set directly, as switchInterface would start another wait of LINK_UP_MS; the link is up as
    // soon as the join succeeds.
    device.state.values[deviceSettingGuids.WLAN_CONNECTION] = 1;
    setLink(device, 'wlan', 'up');
  }
  // The event comes before the promise settles, for failure as for success.
  device.raise('onWLANConnectionStatusEvent', status);
  if (status === enumWLANConnectionStatus.CONNECTED) return;
  // It goes back to the network that it had, and tells that too.
  if (wlan.joined) device.raise('onWLANConnectionStatusEvent', enumWLANConnectionStatus.CONNECTED);
  throw new Refusal(enumAPIReturnCode.NetworkRequest_Fail);
}

/**
 * The protocol is checked first, so a wrong one gives WRONG_CONFIG even with the right password.
 * ENTERPRISE protocols then go by the identity and certificates of the device and ignore the
 * password.
 */
function outcome(
  network: Network,
  accessPoint: AccessPoint,
  protocol: enumWLANProtocol,
  password: string,
): enumWLANConnectionStatus {
  const name = enumWLANProtocol[protocol] as keyof typeof enumWLANProtocol;
  if (!accessPoint.protocols.includes(name)) return enumWLANConnectionStatus.WRONG_CONFIG;
  if (name.endsWith('ENTERPRISE')) {
    // The WLAN is surely there, since join has got it from wlanOf.
    const isIn = isLetIn(network, network.wlan!);
    return enumWLANConnectionStatus[isIn ? 'CONNECTED' : 'AUTHENTICATION_FAILED'];
  }
  const isIn = !accessPoint.password || accessPoint.password === password;
  return enumWLANConnectionStatus[isIn ? 'CONNECTED' : 'INVALID_PSK'];
}

function leave(device: SimulatedDevice): void {
  // Cleared before switching off, so that no later switch-on goes back to this network.
  wlanOf(device).joined = undefined;
  switchInterface(device, 'wlan', false);
  device.raise('onWLANConnectionStatusEvent', enumWLANConnectionStatus.DISCONNECTED);
}

function asScanned({
  SSID,
  isHidden,
  BSSID,
  frequency,
  signalStrength,
  protocols,
}: AccessPoint): WlanNetwork {
  // A whole number from -2 to 2, drawn anew for each network and scan: a signal of -60 shows as
  // -62 to -58.
  const sway = Math.round(Math.random() * 4) - 2;
  return {
    SSID: isHidden ? '' : SSID,
    BSSID,
    frequency,
    signalStrength: signalStrength + sway,
    protocols: protocols.map((name) => [enumWLANProtocol[name], false]),
  };
}
