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
import { USUAL_LIMIT_MS } from '../window/channels/time-limits';
import { failAfter } from '../window/channels/fail-after';
import { DevicesService } from '../devices/devices.service';

/** A device gives up by itself after 30 s on a network, and after 60 s on its management service. */
const CONNECTION_LIMIT_MS = 45_000;
const MANAGEMENT_LIMIT_MS = 75_000;

/** A device that stalls keeps nobody waiting for good. */
const limited =
  <Args extends unknown[], Answer>(ask: (...args: Args) => Promise<Answer>, limit = USUAL_LIMIT_MS) =>
  (...args: Args): Promise<Answer> =>
    failAfter(limit, 'network request', ask(...args));

/**
 * What can be asked of a room system about its networks and its management service. What it reports by itself arrives
 * on the streams of `DevicesService`, which listens from the start of the window.
 */
@Injectable({ providedIn: 'root' })
export class NetworkRequests extends ChannelRequests {
  private readonly devices = inject(DevicesService);

  readonly getSupportedAuthentication = limited(
    this.invokingWith(
      NetworkAuthenticationEvents.GetNetworkSupportedAuthentication,
      'deviceId',
      'connectionType',
    ),
  );
  readonly getNetworkAuthenticationModeAsync = limited(
    this.invokingWith(
      NetworkAuthenticationEvents.GetNetworkAuthenticationModeAsync,
      'deviceId',
      'connectionType',
    ),
  );
  readonly getNetworkStatus = limited(
    this.invokingWith(NetworkAuthenticationEvents.GetNetworkStatusAsync, 'deviceId', 'networkInterface'),
  );
  readonly setUpCertificateAuthentication = limited(
    this.invokingWith(
      NetworkAuthenticationEvents.SetUpCertificateAuthentication,
      'deviceId',
      'certificateInfo',
      'networkCertCredentials',
    ),
    CONNECTION_LIMIT_MS,
  );
  readonly getCertificateSigningRequest = limited(
    this.invokingWith(
      NetworkAuthenticationEvents.GetCertificateSigningRequest,
      'deviceId',
      'certificateType',
    ),
  );
  readonly getConnectedWlanConfig = limited(
    this.invokingWith(NetworkAuthenticationEvents.GetConnectedWlanConfig, 'deviceId'),
  );
  readonly getUnsecuredNetworkProtocols = this.invoking(
    NetworkAuthenticationEvents.GetUnsecuredNetworkProtocols,
  );
  /** The networks arrive on `onWLANScanResultEvent`. */
  readonly startWLANScan = this.sending(NetworkAuthenticationEvents.StartWLANScan);
  readonly resetWLANInterface = this.sending(NetworkAuthenticationEvents.ResetWLANInterface);

  readonly validateOndrixUrl = limited(
    this.invokingWith(
      EventsDescriptorDevice.ValidateDeviceOndrixUrl,
      'deviceId',
      'url',
      'proxySettings',
      'rootCertificate',
    ),
    MANAGEMENT_LIMIT_MS,
  );
  readonly isRemoteManagementEnabled = limited(this.invoking(EventsDescriptor.GetIsRemoteManagementEnabled));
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
      return (await limited(connect, CONNECTION_LIMIT_MS)()) ? CONNECTED : reason;
    } finally {
      reasons.unsubscribe();
    }
  }
}
