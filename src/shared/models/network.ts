import {
  type enumCertificateType,
  type enumNetworkAuthMode,
  type enumNetworkInterface,
  enumWLANProtocol,
} from './sdk-enums';

export interface DeviceNetworkInterface {
  type: 'bluetooth' | 'wifi' | 'ethernet';
  /** Upper-case hexadecimal pairs joined by colons. */
  mac: string;
  ip: string;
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

/** One network interface of a device. */
export interface NetworkStatus extends IPv4Status {
  deviceId: string;
  /** `IP` as text. */
  ipAddress: string;
  /** Empty when the device doesn't tell. */
  macAddress: string;
}

/** How a wireless network is protected. */
export interface WlanProtocol {
  readonly name: string;
  /** Tells networks of one name apart. */
  readonly suffix: string;
  /** The network asks who is there (802.1X), not for a password that all share. */
  readonly isEnterprise: boolean;
  /** Devices may change to another access point without a new login (802.11r). */
  readonly hasFastTransition: boolean;
  /** The higher the safer; no device joins a network with 0. */
  readonly safety: number;
}

export const wlanProtocols: Readonly<Record<enumWLANProtocol, WlanProtocol>> = {
  [enumWLANProtocol.UNSUPPORTED]: {
    name: '',
    suffix: '',
    isEnterprise: false,
    hasFastTransition: false,
    safety: 0,
  },
  [enumWLANProtocol.WPA_PERSONAL]: {
    name: 'WPA-Personal',
    suffix: '(WPA-PSK)',
    isEnterprise: false,
    hasFastTransition: false,
    safety: 1,
  },
  [enumWLANProtocol.WPA_ENTERPRISE]: {
    name: 'WPA-Enterprise',
    suffix: '(WPA-EAP)',
    isEnterprise: true,
    hasFastTransition: false,
    safety: 2,
  },
  [enumWLANProtocol.WPA2_PERSONAL]: {
    name: 'WPA2-Personal',
    suffix: '(WPA2-PSK)',
    isEnterprise: false,
    hasFastTransition: true,
    safety: 3,
  },
  [enumWLANProtocol.WPA2_ENTERPRISE]: {
    name: 'WPA2-Enterprise',
    suffix: '(WPA2-EAP)',
    isEnterprise: true,
    hasFastTransition: true,
    safety: 4,
  },
};

export type WlanProtocolSupport = [protocol: enumWLANProtocol, fastTransition: boolean];

/** A wireless network that a device sees. */
export interface WlanScanEntry {
  SSID: string;
  BSSID: number;
  /** In MHz. */
  frequency: number;
  /** In dBm, so 0 is the strongest. */
  signalStrength: number;
  protocols?: WlanProtocolSupport[];
}

/** A network as the user chooses it: one row for each protocol. */
export interface WlanNetwork extends WlanScanEntry {
  /** Tells rows of one network name apart. */
  suffix: string;
  isNetworkSecure: boolean;
}

/** The wireless network that a device is connected to. */
export interface ConnectedWlanConfig {
  SSID: string;
  BSSID: string | number;
  /** In MHz. */
  Frequency: number;
  Protocol?: enumWLANProtocol;
  isNetworkSecure: boolean;
}

export interface WlanCredentials {
  SSID: string;
  wlanProtocol: enumWLANProtocol;
  password: string;
  fastTransition: boolean;
}

/** The 802.1X set-up of one interface. */
export interface NetworkAuthCredentials {
  connectionType: enumNetworkInterface;
  networkAuthMode: enumNetworkAuthMode;
  userName: string;
  password: string;
}

export interface CertificateInfo {
  certificateType: enumCertificateType;
  /** The text of the certificate; an empty one clears what the device holds. */
  certificate: string;
}

/** The 802.1X methods that a device offers on one interface. */
export interface SupportedAuthenticationType {
  credentials: boolean;
  certificate: boolean;
}
