import type { IPv4Address, IPv4Status } from '@shared/models';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import {
  deviceSettingGuids,
  enumAPIReturnCode,
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
} from '../vocabulary';
import { signingRequest } from '../signing-request';
import type { Wlan } from './wlan';

const LINK_UP_MS = 1500;
const SIGNING_MS = 2500;

type WiredOrWireless = 'ethernet' | 'wlan';

export interface Network {
  bluetoothMac: string;
  ethernet: NetworkInterface & { hasCable: boolean };
  wlan?: Wlan;
  /** Kinds of the certificates that are installed. */
  certificates: (keyof typeof enumCertificateType)[];
}

export interface NetworkInterface {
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
    const { login } = network;
    network.userName = userName;
    network.isLoginWrong = login && (login.userName !== userName || login.password !== password);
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
    await device.clock.wait(SIGNING_MS);
    return signingRequest;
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
  const network = device.part('network');
  if (!isSwitchedOn(device, which)) return false;
  if (which === 'wlan') return network.wlan?.joined !== undefined;
  return network.ethernet.hasCable && (!network.ethernet.login || isLetIn(network, network.ethernet));
}

/** Whether a network that wants a login takes the device's. */
export function isLetIn(
  { certificates }: Network,
  { authentication = 'NONE', isLoginWrong }: NetworkInterface,
): boolean {
  if (authentication === 'CERT') return certificates.includes('IEEE8021X_CLIENT');
  return authentication === 'MSCHAPv2' && !isLoginWrong;
}

export function setLink(device: SimulatedDevice, which: WiredOrWireless, isUp: boolean): void {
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

function interfaceOf(device: SimulatedDevice, which: enumNetworkInterface): NetworkInterface {
  const { ethernet, wlan } = device.part('network');
  const found = which === enumNetworkInterface.ETHERNET ? ethernet : wlan;
  if (!found || which === enumNetworkInterface.BLUETOOTH) throw new Refusal(enumAPIReturnCode.Not_Supported);
  return found;
}
