import { Injectable, inject } from '@angular/core';
import {
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  NetworkAuthenticationEvents,
} from '@shared/events';
import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  type WlanCredentials,
  type WlanNetwork,
  enumWLANConnectionStatus,
} from '@shared/models';
import { ChannelRequests } from '../channels/channel-requests';
import { DevicesService } from '../devices/devices.service';

/**
 * What can be asked of a room system about its networks and its management service. What it reports by itself arrives
 * on the streams of `DevicesService`, which listens from the start of the window.
 */
@Injectable({ providedIn: 'root' })
export class NetworkRequests extends ChannelRequests {
  private readonly devices = inject(DevicesService);

  readonly getSupportedAuthentication = this.invokingWith(
    NetworkAuthenticationEvents.GetNetworkSupportedAuthentication,
    'deviceId',
    'connectionType',
  );
  readonly getNetworkAuthenticationModeAsync = this.invokingWith(
    NetworkAuthenticationEvents.GetNetworkAuthenticationModeAsync,
    'deviceId',
    'connectionType',
  );
  readonly getNetworkStatus = this.invokingWith(
    NetworkAuthenticationEvents.GetNetworkStatusAsync,
    'deviceId',
    'networkInterface',
  );
  readonly setUpCertificateAuthentication = this.invokingWith(
    NetworkAuthenticationEvents.SetUpCertificateAuthentication,
    'deviceId',
    'certificateInfo',
    'networkCertCredentials',
  );
  readonly getCertificateSigningRequest = this.invokingWith(
    NetworkAuthenticationEvents.GetCertificateSigningRequest,
    'deviceId',
    'certificateType',
  );
  readonly getConnectedWlanConfig = this.invokingWith(
    NetworkAuthenticationEvents.GetConnectedWlanConfig,
    'deviceId',
  );
  readonly getUnsecuredNetworkProtocols = this.invoking(
    NetworkAuthenticationEvents.GetUnsecuredNetworkProtocols,
  );
  /** The networks arrive on `onWLANScanResultEvent`. */
  readonly startWLANScan = this.sending(NetworkAuthenticationEvents.StartWLANScan);
  readonly resetWLANInterface = this.sending(NetworkAuthenticationEvents.ResetWLANInterface);

  readonly validateOndrixUrl = this.invokingWith(
    EventsDescriptorDevice.ValidateDeviceOndrixUrl,
    'deviceId',
    'url',
    'proxySettings',
    'rootCertificate',
  );
  readonly isRemoteManagementEnabled = this.invoking(EventsDescriptor.GetIsRemoteManagementEnabled);

  async getDeviceOndrixUrl(deviceId: string): Promise<string> {
    const [url, error] = await this.ipc.ask(DeviceManagementEvents.GetDeviceOndrixUrl, deviceId);
    return (!error && url) || '';
  }

  /** How it went is told on `onWLANConnectionStatusEvent`. */
  async connectWLANInterface(
    deviceId: string,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials & WlanCredentials,
  ): Promise<void> {
    await this.connectWlan(deviceId, certificateInfo, credentials, () =>
      this.ipc.invoke(NetworkAuthenticationEvents.ConnectWLANInterface, {
        deviceId,
        networkCertCredentials: credentials,
      }),
    );
  }

  async connectWLANToNetworkFromScan(
    deviceId: string,
    network: WlanNetwork,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials,
  ): Promise<void> {
    const { password } = credentials;
    await this.connectWlan(deviceId, certificateInfo, credentials, () =>
      this.ipc.invoke(NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan, {
        deviceId,
        network,
        password,
      }),
    );
  }

  /** When the device accepts neither the login nor the network it says why by itself. */
  private async connectWlan(
    deviceId: string,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials,
    connect: () => Promise<boolean>,
  ): Promise<void> {
    const { AUTHENTICATION_FAILED, CONNECTED } = enumWLANConnectionStatus;
    if (!(await this.setUpCertificateAuthentication(deviceId, certificateInfo, credentials)))
      this.devices.onWLANConnectionStatusEvent.next(AUTHENTICATION_FAILED);
    else if (await connect()) this.devices.onWLANConnectionStatusEvent.next(CONNECTED);
  }
}
