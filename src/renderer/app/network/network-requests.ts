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
import { ChannelRequests } from '../window/channels/channel-requests';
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

  readonly validateOndrixUrl = this.invokingWith(
    EventsDescriptorDevice.ValidateDeviceOndrixUrl,
    'deviceId',
    'url',
    'proxySettings',
    'rootCertificate',
  );
  readonly isRemoteManagementEnabled = this.invoking(EventsDescriptor.GetIsRemoteManagementEnabled);
  /** A device without a network also switches its Ethernet on for it. */
  readonly toggleRemoteManagement = this.sending(NetworkAuthenticationEvents.ToggleRemoteManagement);

  async getDeviceOndrixUrl(deviceId: string): Promise<string> {
    const [url, error] = await this.ipc.ask(DeviceManagementEvents.GetDeviceOndrixUrl, deviceId);
    return (!error && url) || '';
  }

  connectWLANInterface(
    deviceId: string,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials & WlanCredentials,
  ): Promise<enumWLANConnectionStatus> {
    return this.connectWlan(deviceId, certificateInfo, credentials, () =>
      this.ipc.invoke(NetworkAuthenticationEvents.ConnectWLANInterface, {
        deviceId,
        networkCertCredentials: credentials,
      }),
    );
  }

  connectWLANToNetworkFromScan(
    deviceId: string,
    network: WlanNetwork,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials,
  ): Promise<enumWLANConnectionStatus> {
    const { password } = credentials;
    return this.connectWlan(deviceId, certificateInfo, credentials, () =>
      this.ipc.invoke(NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan, {
        deviceId,
        network,
        password,
      }),
    );
  }

  /** Resolves with how it ended. A device that doesn't get in tells the reason by itself. */
  private async connectWlan(
    deviceId: string,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials,
    connect: () => Promise<boolean>,
  ): Promise<enumWLANConnectionStatus> {
    const { AUTHENTICATION_FAILED, CONNECTED, CONNECTION_FAILED } = enumWLANConnectionStatus;
    if (!(await this.setUpCertificateAuthentication(deviceId, certificateInfo, credentials)))
      return AUTHENTICATION_FAILED;
    let reason = CONNECTION_FAILED;
    const reasons = this.devices.onWLANConnectionStatusEvent.subscribe((event) => {
      // A device that is refused may go back to the network that it had, and tells that too.
      if (event.deviceId === deviceId && event.status !== CONNECTED) reason = event.status;
    });
    try {
      return (await connect()) ? CONNECTED : reason;
    } finally {
      reasons.unsubscribe();
    }
  }
}
