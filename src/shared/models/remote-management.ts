import { type enumProxyType } from './sdk-enums';

/** The proxy through which a device reaches the network. */
export interface ProxySettings {
  type: enumProxyType;
  url: string;
  port: number;
  username: string;
  password: string;
  proxyrootcertcode: string;
}

/** Whether a device reached the remote-management service at an address. */
export interface ManagementUrlValidationResult {
  connectionStatus: boolean;
  ethernetEnabled?: number;
  ondrixManagementEnabled?: number;
  ondrixUrl: string;
  /** What went wrong, or nothing. */
  message: string;
  installCertificateMessage: string | { code: number; message: string };
}
