/*
 * Simulates a device's network connections and answers the calls that read or change them. The
 * outcome for an interface is its link, which linkOf works out from the on/off setting, the cable,
 * the login and the joined WLAN. Switching on goes through wake, which waits on the device's clock
 * and then hands linkOf's answer to setLink; switching off and changes at the cable reach setLink
 * at once. setLink stores the link and raises the event, and the status calls only read what is
 * stored. Joining and leaving a WLAN happens in wlan.ts, which uses switchInterface, setLink and
 * isLetIn from here.
 */
import type { IPv4Address, IPv4Status } from '@shared/models';
import { isKnownToNetwork, trustsNetwork } from '../certificates';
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

/**
 * Simulated time, multiplied by the clock's pace: at pace 0 the link still comes through a timer,
 * not within the call.
 */
const LINK_UP_MS = 1500;
const SIGNING_MS = 2500;

type WiredOrWireless = 'ethernet' | 'wlan';

export interface Network {
  bluetoothMac: string;
  ethernet: NetworkInterface & { hasCable: boolean };
  wlan?: Wlan;
  certificates: Partial<Record<keyof typeof enumCertificateType, string>>;
}

interface Login {
  userName: string;
  password: string;
}

/** A network that doesn't let the device in gives it no address. */
type Link = 'down' | 'no address' | 'up';

export interface NetworkInterface {
  mac: string;
  /** The address that the network gives it. */
  ip: string;
  /**
   * Absent counts as 'down', for setLink as for ipv4Status.
   */
  link?: Link;
  authentication?: keyof typeof enumNetworkAuthMode;
  identity?: Login;
  /** The login that the network wants, if not a certificate; without one it lets everybody in. */
  login?: Login;
}

const usualLogin: Login = { userName: 'room', password: 'welcome-in' };

/**
 * The switch is no field of the interface but a device setting, kept as 1 or 0 in state.values
 * under these guids.
 */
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
    // An interface that the device lacks has no MAC, so it is refused here too.
    if (!mac) throw new Refusal(enumAPIReturnCode.Not_Supported);
    // Each hexadecimal pair becomes a number: '1f' gives 31.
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
    // The state holds the name of the mode, the call its number. Storing it leaves the link alone;
    // it counts when linkOf or a WLAN join next asks isLetIn.
    interfaceOf(device, which).authentication = enumNetworkAuthMode[mode] as keyof typeof enumNetworkAuthMode;
  },
  setNetworkAuthenticationIdentityAsync: (
    device: SimulatedDevice,
    which: enumNetworkInterface,
    userName: string,
    password: string,
  ): void => {
    interfaceOf(device, which).identity = { userName, password };
  },

  /** An empty text removes the certificate of that kind. What it is worth shows when the device connects. */
  installCertificateAsync: (
    device: SimulatedDevice,
    type: enumCertificateType,
    certificate: string,
  ): void => {
    // Only the PEM header is looked for. A text that has it but can't be read is stored, and later
    // counts as no certificate.
    if (certificate && !certificate.includes('-----BEGIN '))
      throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    const kind = enumCertificateType[type] as keyof typeof enumCertificateType;
    // Empty text is stored, not deleted. For isLetIn that is the same: an empty issuer skips the
    // trust check, and an empty client certificate is unknown to the network.
    device.part('network').certificates[kind] = certificate;
  },
  getCertificateSigningRequestAsync: async (device: SimulatedDevice, _type: number): Promise<string> => {
    device.part('network');
    await device.clock.wait(SIGNING_MS);
    return signingRequest;
  },
};

/** Whether the device can reach a server now. */
export function isOnline({ state: { network } }: SimulatedDevice): boolean {
  // 'no address' is not enough: a device at a guarded network that refuses it is offline, although
  // its cable is connected.
  return network?.ethernet.link === 'up' || network?.wlan?.link === 'up';
}

export function isSwitchedOn(device: SimulatedDevice, which: WiredOrWireless): boolean {
  return Boolean(device.state.network?.[which] && device.setting(SWITCH[which]));
}

/**
 * Off takes effect before the call returns, on only after LINK_UP_MS.
 */
export function switchInterface(device: SimulatedDevice, which: WiredOrWireless, on: boolean): void {
  const network = device.part('network')[which];
  if (!network) throw new Refusal(enumAPIReturnCode.Not_Supported);
  // Written before the link changes, so whoever asks for the status on the event finds the
  // interface already disabled.
  device.state.values[SWITCH[which]] = Number(on);
  if (on) wake(device, which);
  else setLink(device, which, 'down');
}

/** A device that starts looks for its networks. */
export function wakeNetwork(device: SimulatedDevice): void {
  if (!device.state.network) return;
  wake(device, 'ethernet');
  if (device.state.network.wlan) wake(device, 'wlan');
}

function wake(device: SimulatedDevice, which: WiredOrWireless): void {
  // linkOf runs when the time is up, not now. If the cable is pulled during the 1500 ms, the
  // result is 'down'.
  const connect = () => setLink(device, which, linkOf(device, which));
  device.busyWith(which, device.clock.later(LINK_UP_MS, connect));
}

/** The cable is plugged in or pulled out. */
export function setCable(device: SimulatedDevice, hasCable: boolean): void {
  device.part('network').ethernet.hasCable = hasCable;
  // No waiting here, unlike in wake. Plugging a cable into an interface that is switched off
  // leaves it 'down'.
  setLink(device, 'ethernet', linkOf(device, 'ethernet'));
}

/** The wired network asks who is there, or lets everybody in again. */
export function guardCable(device: SimulatedDevice, isGuarded: boolean): void {
  device.part('network').ethernet.login = isGuarded ? usualLogin : undefined;
  // A device without authentication falls from 'up' to 'no address' at once, and rises again when
  // the guard goes.
  setLink(device, 'ethernet', linkOf(device, 'ethernet'));
}

/**
 * The order matters: a switched-off interface is 'down' whatever else holds. WLAN then needs only
 * a joined network, since join has checked the password or login before. A wired network without a
 * login skips isLetIn, so modes and certificates play no part there.
 */
function linkOf(device: SimulatedDevice, which: WiredOrWireless): Link {
  const network = device.part('network');
  if (!isSwitchedOn(device, which)) return 'down';
  if (which === 'wlan') return network.wlan?.joined ? 'up' : 'down';
  if (!network.ethernet.hasCable) return 'down';
  return !network.ethernet.login || isLetIn(network, network.ethernet) ? 'up' : 'no address';
}

/** Whether a network that asks who is there takes the device, and the device the network. */
export function isLetIn(
  { certificates: { IEEE8021X_CLIENT, IEEE8021X_SERVER_CA } }: Network,
  { authentication = 'NONE', identity, login }: NetworkInterface,
): boolean {
  // Comes before the mode: an installed issuer that isn't the network's own keeps the device out
  // even with the right login. Without one, the device accepts any network.
  if (IEEE8021X_SERVER_CA && !trustsNetwork(IEEE8021X_SERVER_CA)) return false;
  if (authentication === 'CERT') return isKnownToNetwork(IEEE8021X_CLIENT);
  // If no identity is set, the user names differ and the passwords are never compared.
  const isLoginRight =
    !login || (login.userName === identity?.userName && login.password === identity.password);
  // The mode 'NONE' ends here with false, even where the network names no login.
  return authentication === 'MSCHAPv2' && isLoginRight;
}

export function setLink(device: SimulatedDevice, which: WiredOrWireless, link: Link): void {
  const network = device.part('network')[which];
  // Setting the same link again raises no event, and a missing link equals 'down', so switching
  // off an idle interface stays quiet.
  if (!network || (network.link ?? 'down') === link) return;
  // Stored before the event is raised, so that listeners read the new status.
  network.link = link;
  device.keep();
  device.raise('onNetworkStatusChangedEvent', enumNetworkInterface[which === 'wlan' ? 'WLAN' : 'ETHERNET']);
}

/**
 * 'no address' shows as connected with IP and mask 0.0.0.0. While wake is waiting for a link that
 * was down, the interface is enabled but not connected.
 */
function ipv4Status(device: SimulatedDevice, which: WiredOrWireless): IPv4Status {
  const network = device.part('network')[which];
  if (!network) throw new Refusal(enumAPIReturnCode.Not_Supported);
  const { link = 'down', ip } = network;
  const interfaceEnabled = isSwitchedOn(device, which);
  return {
    interfaceEnabled,
    DHCPEnabled: interfaceEnabled,
    connectionStatus: link !== 'down',
    IP: asOctets(link === 'up' ? ip : '0.0.0.0'),
    subnetMask: asOctets(link === 'up' ? '255.255.255.0' : '0.0.0.0'),
  };
}

function asOctets(address: string): IPv4Address {
  const [octet1, octet2, octet3, octet4] = address.split('.').map(Number);
  return { octet1, octet2, octet3, octet4 };
}

function interfaceOf(device: SimulatedDevice, which: enumNetworkInterface): NetworkInterface {
  const { ethernet, wlan } = device.part('network');
  // Whatever isn't ETHERNET picks the WLAN here, so the next line has to turn BLUETOOTH away by
  // itself.
  const found = which === enumNetworkInterface.ETHERNET ? ethernet : wlan;
  if (!found || which === enumNetworkInterface.BLUETOOTH) throw new Refusal(enumAPIReturnCode.Not_Supported);
  return found;
}
