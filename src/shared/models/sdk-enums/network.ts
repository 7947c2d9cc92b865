/**
 * Numbers for the network side of a device: proxies, interfaces, wireless protection, 802.1X and
 * certificates.
 */
export enum enumProxyType {
  HTTP = 0,
  HTTPS = 1,
  SOCKS4 = 2,
  SOCKS4A = 3,
  SOCKS5 = 4,
  SOCKS5H = 5,
}

export enum enumNetworkInterface {
  ETHERNET = 0,
  WLAN = 1,
  BLUETOOTH = 2,
}

export enum enumNetworkInterfaceStatus {
  LINK_DOWN = 0,
  LINK_UP = 1,
  IPADDRESS_SET = 2,
  IPADDRESS_REMOVED = 3,
  INTERFACE_DOWN = 4,
  INTERFACE_UP = 5,
}

/** 802.1X authentication of a network interface. */
export enum enumNetworkAuthMode {
  NONE = 0,
  MSCHAPv2 = 1,
  CERT = 2,
}

/**
 * The order is not one of safety: WPA2_PERSONAL is 2 and WPA_ENTERPRISE 3, while `wlanProtocols`
 * rates them 3 and 2. Compare `safety` there, not these numbers.
 */
export enum enumWLANProtocol {
  UNSUPPORTED = 0,
  WPA_PERSONAL = 1,
  WPA2_PERSONAL = 2,
  WPA_ENTERPRISE = 3,
  WPA2_ENTERPRISE = 4,
}

/**
 * CONNECTED is 0, so a truthy status means no connection.
 */
export enum enumWLANConnectionStatus {
  CONNECTED = 0,
  DISCONNECTED = 1,
  NETWORK_NOT_FOUND = 2,
  CONNECTION_FAILED = 3,
  AUTHENTICATION_FAILED = 4,
  INVALID_PSK = 5,
  WRONG_CONFIG = 128,
}

export enum enumCertificateType {
  DEVICE = 0,
  PROXY_SERVER_CA = 1,
  IEEE8021X_CLIENT = 2,
  IEEE8021X_SERVER_CA = 3,
}

export enum enumCertificateSigningRequestType {
  DEVICE = 0,
  IEEE8021X_CLIENT = 1,
}
