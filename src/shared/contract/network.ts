import { NetworkAuthenticationEvents } from '../events';
import {
  type CertificateInfo,
  type ConnectedWlanConfig,
  type enumCertificateSigningRequestType,
  type enumNetworkAuthMode,
  type enumNetworkInterface,
  type enumWLANProtocol,
  type NetworkAuthCredentials,
  type NetworkStatus,
  type SupportedAuthenticationType,
  type WlanCredentials,
  type WlanNetwork,
} from '../models';
import { invoke, send } from './channel';

type DeviceId = { deviceId: string };
type Connection = DeviceId & { connectionType: enumNetworkInterface };

export const network = {
  [NetworkAuthenticationEvents.GetNetworkStatusAsync]: invoke<
    [of: DeviceId & { networkInterface: enumNetworkInterface }],
    NetworkStatus | undefined
  >(),
  [NetworkAuthenticationEvents.GetNetworkAuthenticationModeAsync]: invoke<
    [of: Connection],
    enumNetworkAuthMode | undefined
  >(),
  [NetworkAuthenticationEvents.GetNetworkSupportedAuthentication]: invoke<
    [of: Connection],
    SupportedAuthenticationType
  >(),
  [NetworkAuthenticationEvents.ToggleRemoteManagement]: send<[of: DeviceId & { enable: boolean }]>(),

  [NetworkAuthenticationEvents.StartWLANScan]: send<[deviceId: string]>(),
  [NetworkAuthenticationEvents.ConnectWLANInterface]: invoke<
    [of: DeviceId & { networkCertCredentials: WlanCredentials }],
    boolean
  >(),
  [NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan]: invoke<
    [of: DeviceId & { network: WlanNetwork; password: string }],
    boolean
  >(),
  [NetworkAuthenticationEvents.ResetWLANInterface]: send<[deviceId: string]>(),
  [NetworkAuthenticationEvents.GetConnectedWlanConfig]: invoke<
    [of: DeviceId],
    ConnectedWlanConfig | null | undefined
  >(),
  [NetworkAuthenticationEvents.GetUnsecuredNetworkProtocols]: invoke<[], enumWLANProtocol[]>(),

  [NetworkAuthenticationEvents.GetCertificateSigningRequest]: invoke<
    [of: DeviceId & { certificateType: enumCertificateSigningRequestType }],
    string
  >(),
  [NetworkAuthenticationEvents.SetUpCertificateAuthentication]: invoke<
    [of: DeviceId & { certificateInfo: CertificateInfo[]; networkCertCredentials: NetworkAuthCredentials }],
    boolean
  >(),
};
