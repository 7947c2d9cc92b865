/*
 * Builds a table that gives each network and authentication event its handler, most of which pass
 * the page's fields to the devices service and return its answer. Turning remote management on and
 * joining a WLAN first run a refusal check, so a throw there keeps the request from going further.
 * Handlers wrapped in `orElse` carry a fallback answer and a text for the warning. The table
 * itself keeps nothing between calls.
 */
import { NetworkAuthenticationEvents } from '@shared/events';
import { type CameraGuardService } from '../../services/cameras/camera-guard.service';
import { setUpNetwork } from '../../services/cameras/network-set-up';
import { type DevicesService } from '../../services/devices/devices.service';
import { type PackageConfigurationService } from '../../services/cloud/package-configuration.service';
import { type Handlers, orElse } from '../handlers';
import { type PrescribingServices, refuseManagement, refuseWlan } from '../prescribed';

export interface NetworkServices extends PrescribingServices {
  devices: DevicesService;
  /**
   * Narrowed to `during`; the table doesn't use it itself but hands it to the certificate set-up.
   */
  cameraGuard: Pick<CameraGuardService, 'during'>;
  packageConfiguration: PackageConfigurationService;
}

export const networkHandlers = ({
  devices,
  cameraGuard,
  packageConfiguration,
  managedDevices,
}: NetworkServices): Handlers => ({
  [NetworkAuthenticationEvents.GetNetworkStatusAsync]: ({ deviceId, networkInterface }) =>
    devices.getNetworkStatus(deviceId, networkInterface),
  [NetworkAuthenticationEvents.GetNetworkAuthenticationModeAsync]: orElse(
    undefined,
    ({ deviceId, connectionType }) => devices.getNetworkAuthenticationModeAsync(deviceId, connectionType),
    { warn: 'getNetworkAuthenticationModeAsync failed' },
  ),
  [NetworkAuthenticationEvents.GetNetworkSupportedAuthentication]: ({ deviceId, connectionType }) =>
    devices.getSupportedAuthentication(deviceId, connectionType),
  [NetworkAuthenticationEvents.ToggleRemoteManagement]: ({ deviceId, enable }) => {
    // Only turning management on is checked. A request with `enable` false goes straight to the
    // devices service, so this check never stands in the way of turning it off.
    if (enable) refuseManagement({ devices, managedDevices }, deviceId);
    return devices.toggleRemoteManagementAsync(deviceId, enable);
  },

  [NetworkAuthenticationEvents.StartWLANScan]: (id) => devices.startWLANScanAsync(id),
  [NetworkAuthenticationEvents.ResetWLANInterface]: (id) => devices.resetWLANInterfaceAsync(id),
  [NetworkAuthenticationEvents.ConnectWLANInterface]: orElse(
    false,
    async ({ deviceId, networkCertCredentials }) => {
      // Must come before the connect call: a throw here skips it, and the handler doesn't get as
      // far as answering true.
      refuseWlan({ devices, managedDevices }, deviceId);
      await devices.connectWLANInterfaceAsync(deviceId, networkCertCredentials);
      // The connect call's own result is dropped, so true means no more than that it ended without
      // throwing.
      return true;
    },
    { warn: 'connectWLANInterfaceAsync failed' },
  ),
  [NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan]: orElse(
    false,
    async ({ deviceId, network, password }) => {
      // The same check as for a certificate connection, since a network picked from a scan joins
      // the WLAN just as well.
      refuseWlan({ devices, managedDevices }, deviceId);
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
      // Awaited as a whole, so true is answered only after the set-up has run to its end.
      await setUpNetwork(devices, cameraGuard, deviceId, certificateInfo, networkCertCredentials);
      return true;
    },
    { warn: 'setUpCertificateAuthentication failed' },
  ),
});
