/**
 * String names for requests about a device's network: certificates, authentication, status,
 * Ethernet and Wlan. Sender and receiver meet by the text, which can differ from the member name:
 * `ToggleRemoteManagement` stands for "Toggle Ethernet Connection", so trace a message by its
 * value.
 */
export enum NetworkAuthenticationEvents {
  GetCertificateSigningRequest = '[NetworkAuth] Get Network Certificate',
  GetNetworkAuthenticationModeAsync = '[NetworkAuth] Get Network Auth Mode',
  GetNetworkStatusAsync = '[NetworkAuth] Get Network Status',
  ToggleRemoteManagement = '[NetworkAuth] Toggle Ethernet Connection',
  StartWLANScan = '[NetworkAuth] Start Wlan Scan',
  ConnectWLANInterface = '[NetworkAuth] Connect Wlan',
  ResetWLANInterface = '[NetworkAuth] Reset Wlan',
  ConnectWLANToNetworkFromScan = '[NetworkAuth] Connect Wlan From Scan',
  SetUpCertificateAuthentication = '[NetworkAuth] Install certificate on device and set auth mode',
  GetNetworkSupportedAuthentication = '[NetworkAuth] Get Supported Authentication',
  GetConnectedWlanConfig = '[NetworkAuth] Get Connected Wlan Config',
  GetUnsecuredNetworkProtocols = '[NetworkAuth] Get Unsecured Network Protocols',
}
