import { NetworkAuthenticationEvents } from '@shared/events';
import { type DevicesService } from '../../services/devices/devices.service';
import { type PackageConfigurationService } from '../../services/cloud/package-configuration.service';
import { type Handlers, orElse } from '../handlers';

export interface NetworkServices {
  devices: DevicesService;
  packageConfiguration: PackageConfigurationService;
}

export const networkHandlers = ({ devices, packageConfiguration }: NetworkServices): Handlers => ({
  [NetworkAuthenticationEvents.GetNetworkStatusAsync]: ({ deviceId, networkInterface }) =>
    devices.getNetworkStatus(deviceId, networkInterface),
  [NetworkAuthenticationEvents.GetNetworkAuthenticationModeAsync]: orElse(
    undefined,
    ({ deviceId, connectionType }) => devices.getNetworkAuthenticationModeAsync(deviceId, connectionType),
    { warn: 'getNetworkAuthenticationModeAsync failed' },
  ),
  [NetworkAuthenticationEvents.GetNetworkSupportedAuthentication]: ({ deviceId, connectionType }) =>
    devices.getSupportedAuthentication(deviceId, connectionType),
  [NetworkAuthenticationEvents.ToggleRemoteManagement]: ({ deviceId, enable }) =>
    devices.toggleRemoteManagementAsync(deviceId, enable),

  [NetworkAuthenticationEvents.StartWLANScan]: (id) => devices.startWLANScanAsync(id),
  [NetworkAuthenticationEvents.ResetWLANInterface]: (id) => devices.resetWLANInterfaceAsync(id),
  [NetworkAuthenticationEvents.ConnectWLANInterface]: orElse(
    false,
    async ({ deviceId, networkCertCredentials }) => {
      await devices.connectWLANInterfaceAsync(deviceId, networkCertCredentials);
      return true;
    },
    { warn: 'connectWLANInterfaceAsync failed' },
  ),
  [NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan]: orElse(
    false,
    async ({ deviceId, network, password }) => {
      await devices.connectWLANToNetworkFromScanAsync(deviceId, network, password);
      return true;
    },
    { warn: 'connectWLANToNetworkFromScanAsync failed' },
  ),
  [NetworkAuthenticationEvents.GetConnectedWlanConfig]: ({ deviceId }) =>
    devices.getConnectedWlanConfig(deviceId),
  [NetworkAuthenticationEvents.GetUnsecuredNetworkProtocols]: () =>
    packageConfiguration.getUnsecuredNetworkProtocols(),

  [NetworkAuthenticationEvents.GetCertificateSigningRequest]: ({ deviceId, certificateType }) =>
    devices.getCertificateSigningRequest(deviceId, certificateType),
  [NetworkAuthenticationEvents.SetUpCertificateAuthentication]: orElse(
    false,
    async ({ deviceId, certificateInfo, networkCertCredentials }) => {
      await devices.setUpCertificateAuthentication(deviceId, certificateInfo, networkCertCredentials);
      return true;
    },
    { warn: 'setUpCertificateAuthentication failed' },
  ),
});
