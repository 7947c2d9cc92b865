import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import {
  deviceSettingGuids,
  enumAPIReturnCode,
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
  enumWLANConnectionStatus,
  enumWLANProtocol,
} from '../vocabulary';
import { signingRequest } from '../signing-request';

const LINK_UP_MS = 1500;
const SCAN_MS = 1800;
const JOIN_MS = 2500;

type WiredOrWireless = 'ethernet' | 'wlan';

export interface Network {
  bluetoothMac: string;
  ethernet: NetworkInterface & { hasCable: boolean };
  wlan?: NetworkInterface & { nearby: AccessPoint[]; joined?: ConnectedWlan };
  /** Kinds of the certificates that are installed. */
  certificates: (keyof typeof enumCertificateType)[];
}

interface ConnectedWlan {
  SSID: string;
  BSSID: number;
  /** In MHz. */
  Frequency: number;
  Protocol: enumWLANProtocol;
}

interface NetworkInterface {
  mac: string;
  /** The address that the network gives it. */
  ip: string;
  isUp?: boolean;
  authentication?: keyof typeof enumNetworkAuthMode;
  userName?: string;
  /** The login that the network wants; without one it lets everybody in. */
  login?: { userName: string; password: string };
  isLoginWrong?: boolean;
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
  password?: string;
}

export interface IPv4Address {
  octet1: number;
  octet2: number;
  octet3: number;
  octet4: number;
}

export interface IPv4Status {
  interfaceEnabled: boolean;
  DHCPEnabled: boolean;
  connectionStatus: boolean;
  IP: IPv4Address;
  subnetMask: IPv4Address;
}

const SWITCH = {
  ethernet: deviceSettingGuids.ETHERNET_CONNECTION,
  wlan: deviceSettingGuids.WLAN_CONNECTION,
};

export const networkCalls = {
  getMACAddressAsync: (device: SimulatedDevice, which: enumNetworkInterface): number[] => {
    const { bluetoothMac, ethernet, wlan } = device.part('network');
    const macs = {
      [enumNetworkInterface.ETHERNET]: ethernet.mac,
      [enumNetworkInterface.WLAN]: wlan?.mac,
      [enumNetworkInterface.BLUETOOTH]: bluetoothMac,
    };
    const mac = macs[which];
    if (!mac) throw new Refusal(enumAPIReturnCode.Not_Supported);
    return mac.split(':').map((byte) => parseInt(byte, 16));
  },

  enableEthernetAsync: (device: SimulatedDevice, enable: boolean) =>
    switchInterface(device, 'ethernet', enable),
  enableWLANAsync: (device: SimulatedDevice, enable: boolean) => switchInterface(device, 'wlan', enable),
  getEthernetIPv4StatusAsync: (device: SimulatedDevice) => ipv4Status(device, 'ethernet'),
  getWLANIPv4StatusAsync: (device: SimulatedDevice) => ipv4Status(device, 'wlan'),

  /** Answers at once; the list comes as an event. */
  startWLANScanAsync: (device: SimulatedDevice): void => {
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
  connectWLANToNetworkFromScanAsync: (
    device: SimulatedDevice,
    { SSID, protocols }: WlanNetwork,
    password: string,
    _timeout?: number,
  ): Promise<void> => join(device, SSID, protocols?.[0]?.[0] ?? enumWLANProtocol.UNSUPPORTED, password),
  getConnectedWLANConfigurationAsync: (device: SimulatedDevice) => {
    const { joined, isUp } = wlanOf(device);
    if (!joined || !isUp) throw new Refusal(enumAPIReturnCode.No_Information);
    return joined;
  },

  getNetworkAuthenticationModeAsync: (device: SimulatedDevice, which: enumNetworkInterface) =>
    enumNetworkAuthMode[interfaceOf(device, which).authentication ?? 'NONE'],
  setNetworkAuthenticationModeAsync: (
    device: SimulatedDevice,
    which: enumNetworkInterface,
    mode: enumNetworkAuthMode,
  ): void => {
    interfaceOf(device, which).authentication = enumNetworkAuthMode[mode] as keyof typeof enumNetworkAuthMode;
  },
  setNetworkAuthenticationIdentityAsync: (
    device: SimulatedDevice,
    which: enumNetworkInterface,
    userName: string,
    password: string,
  ): void => {
    const network = interfaceOf(device, which);
    const { login, authentication = 'NONE' } = network;
    network.userName = userName;
    const isRight = login?.userName === userName && login.password === password;
    network.isLoginWrong = login !== undefined && authentication !== 'CERT' && !isRight;
  },

  /** An empty text removes the certificate of that kind. */
  installCertificateAsync: (
    device: SimulatedDevice,
    type: enumCertificateType,
    certificate: string,
  ): void => {
    const network = device.part('network');
    const kind = enumCertificateType[type] as keyof typeof enumCertificateType;
    if (certificate && !certificate.includes('-----BEGIN '))
      throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    const others = network.certificates.filter((installed) => installed !== kind);
    network.certificates = certificate ? [...others, kind] : others;
  },
  getCertificateSigningRequestAsync: async (device: SimulatedDevice, _type: number): Promise<string> => {
    device.part('network');
    await device.clock.wait(JOIN_MS);
    return signingRequest;
  },

  resetNetworkConfigurationAsync: (device: SimulatedDevice): void => {
    switchInterface(device, 'ethernet', false);
    if (device.part('network').wlan) leave(device);
  },
};

/** Whether the device can reach a server now. */
export function isOnline({ state: { network } }: SimulatedDevice): boolean {
  return Boolean(network?.ethernet.isUp || network?.wlan?.isUp);
}

export function isSwitchedOn(device: SimulatedDevice, which: WiredOrWireless): boolean {
  return Boolean(device.state.network?.[which] && device.setting(SWITCH[which]));
}

export function switchInterface(device: SimulatedDevice, which: WiredOrWireless, on: boolean): void {
  const network = device.part('network')[which];
  if (!network) throw new Refusal(enumAPIReturnCode.Not_Supported);
  device.state.values[SWITCH[which]] = Number(on);
  if (on) wake(device, which);
  else setLink(device, which, false);
}

/** A device that starts looks for its networks. */
export function wakeNetwork(device: SimulatedDevice): void {
  if (!device.state.network) return;
  wake(device, 'ethernet');
  if (device.state.network.wlan) wake(device, 'wlan');
}

function wake(device: SimulatedDevice, which: WiredOrWireless): void {
  const connect = () => setLink(device, which, canConnect(device, which));
  device.busyWith(which, device.clock.later(LINK_UP_MS, connect));
}

/** The cable is plugged in or pulled out. */
export function setCable(device: SimulatedDevice, hasCable: boolean): void {
  device.part('network').ethernet.hasCable = hasCable;
  setLink(device, 'ethernet', canConnect(device, 'ethernet'));
}

function canConnect(device: SimulatedDevice, which: WiredOrWireless): boolean {
  const { ethernet, wlan } = device.part('network');
  if (!isSwitchedOn(device, which)) return false;
  if (which === 'wlan') return wlan?.joined !== undefined;
  const isAuthenticated =
    !ethernet.login || (ethernet.authentication !== undefined && !ethernet.isLoginWrong);
  return ethernet.hasCable && isAuthenticated;
}

function setLink(device: SimulatedDevice, which: WiredOrWireless, isUp: boolean): void {
  const network = device.part('network')[which];
  if (!network || Boolean(network.isUp) === isUp) return;
  network.isUp = isUp;
  device.keep();
  device.raise('onNetworkStatusChangedEvent', enumNetworkInterface[which === 'wlan' ? 'WLAN' : 'ETHERNET']);
}

function ipv4Status(device: SimulatedDevice, which: WiredOrWireless): IPv4Status {
  const network = device.part('network')[which];
  if (!network) throw new Refusal(enumAPIReturnCode.Not_Supported);
  const isUp = network.isUp ?? false;
  const interfaceEnabled = isSwitchedOn(device, which);
  return {
    interfaceEnabled,
    DHCPEnabled: interfaceEnabled,
    connectionStatus: isUp,
    IP: asOctets(isUp ? network.ip : '0.0.0.0'),
    subnetMask: asOctets(isUp ? '255.255.255.0' : '0.0.0.0'),
  };
}

function asOctets(address: string): IPv4Address {
  const [octet1, octet2, octet3, octet4] = address.split('.').map(Number);
  return { octet1, octet2, octet3, octet4 };
}

function wlanOf(device: SimulatedDevice) {
  const { wlan } = device.part('network');
  if (!wlan) throw new Refusal(enumAPIReturnCode.Not_Supported);
  return wlan;
}

function interfaceOf(device: SimulatedDevice, which: enumNetworkInterface): NetworkInterface {
  if (which === enumNetworkInterface.WLAN) return wlanOf(device);
  if (which === enumNetworkInterface.ETHERNET) return device.part('network').ethernet;
  throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
}

async function join(device: SimulatedDevice, SSID: string, protocol: enumWLANProtocol, password: string) {
  const wlan = wlanOf(device);
  await device.clock.wait(JOIN_MS);
  const accessPoint = wlan.nearby.find((one) => one.SSID === SSID);
  const status = accessPoint
    ? outcome(wlan, accessPoint, protocol, password)
    : enumWLANConnectionStatus.NETWORK_NOT_FOUND;
  if (accessPoint && status === enumWLANConnectionStatus.CONNECTED) {
    const { BSSID, frequency } = accessPoint;
    wlan.joined = { SSID, BSSID, Frequency: frequency, Protocol: protocol };
    // The device uses one network at a time.
    switchInterface(device, 'ethernet', false);
    device.state.values[SWITCH.wlan] = 1;
    setLink(device, 'wlan', true);
  }
  device.raise('onWLANConnectionStatusEvent', status);
  if (status !== enumWLANConnectionStatus.CONNECTED) throw new Refusal(enumAPIReturnCode.NetworkRequest_Fail);
}

function outcome(
  { authentication = 'NONE', isLoginWrong }: NetworkInterface,
  accessPoint: AccessPoint,
  protocol: enumWLANProtocol,
  password: string,
): enumWLANConnectionStatus {
  const name = enumWLANProtocol[protocol] as keyof typeof enumWLANProtocol;
  if (!accessPoint.protocols.includes(name)) return enumWLANConnectionStatus.WRONG_CONFIG;
  if (name.endsWith('ENTERPRISE')) {
    const isIn = authentication !== 'NONE' && !isLoginWrong;
    return enumWLANConnectionStatus[isIn ? 'CONNECTED' : 'AUTHENTICATION_FAILED'];
  }
  const isIn = !accessPoint.password || accessPoint.password === password;
  return enumWLANConnectionStatus[isIn ? 'CONNECTED' : 'INVALID_PSK'];
}

function leave(device: SimulatedDevice): void {
  wlanOf(device).joined = undefined;
  switchInterface(device, 'wlan', false);
  device.raise('onWLANConnectionStatusEvent', enumWLANConnectionStatus.DISCONNECTED);
}

function asScanned({ SSID, BSSID, frequency, signalStrength, protocols }: AccessPoint): WlanNetwork {
  const sway = Math.round(Math.random() * 4) - 2;
  return {
    SSID,
    BSSID,
    frequency,
    signalStrength: signalStrength + sway,
    protocols: protocols.map((name) => [enumWLANProtocol[name], false]),
  };
}
