import { DestroyRef, type Signal, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  type NetworkStatus,
  type SerializedDevice,
  type SupportedAuthenticationType,
  type WlanCredentials,
  type WlanNetwork,
  enumNetworkInterface,
  enumWLANConnectionStatus,
  enumWizardMode,
} from '@shared/models';
import { type Observable, debounceTime, filter, map } from 'rxjs';
import { ConnectionService } from '../connection/connection.service';
import { DevicesService } from '../devices/devices.service';
import { LoggingService } from '../window/logging.service';
import { ToastService } from '../controls/toasts/toast.service';
import { NetworkRequests } from './network-requests';

/** A network that changes reports it several times. */
const SETTLING_MS = 2000;
const POLL_MS = 1000;
const ADDRESS_MS = 4000;
/** A guarded network checks the login before it gives an address. */
const LOGIN_MS = 15_000;

/** A network that doesn't let a device in leaves it without an address. */
export const isUnavailableIP = (address: string | undefined): boolean => !address || address === '0.0.0.0';

export const isUnavailableMac = (address: string | undefined): boolean =>
  !address || address === '00:00:00:00:00:00';

/** Whether a device can reach others by this interface. */
export const isOnline = (status: NetworkStatus | undefined): boolean =>
  !!status?.connectionStatus && !isUnavailableIP(status.ipAddress);

/**
 * One network interface of one device while it is being set up. The wizard and each dialog of the settings create their
 * own, in a constructor, so that nothing of one set-up reaches another.
 */
export class OnboardingWizardFacade {
  private readonly requests = inject(NetworkRequests);
  private readonly devices = inject(DevicesService);
  private readonly connection = inject(ConnectionService);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);
  private readonly ended = new AbortController();
  /** What a closed dialog has asked no longer matters. */
  readonly gone = this.ended.signal;

  readonly connectionType = signal(enumNetworkInterface.ETHERNET);
  readonly supportedAuthentication = signal<SupportedAuthenticationType>({
    credentials: false,
    certificate: false,
  });
  /** As it was last read from the device. */
  readonly networkStatus = signal<NetworkStatus | undefined>(undefined);
  readonly isConnected = computed(() => this.networkStatus()?.connectionStatus ?? false);
  readonly ipAddress = computed(() => this.networkStatus()?.ipAddress ?? '');

  constructor(readonly device: Signal<SerializedDevice>) {
    inject(DestroyRef).onDestroy(() => this.ended.abort());
    // The device reports all its interfaces, and doesn't say which one it means: so it is asked.
    this.devices.networkStatusChanged
      .pipe(
        filter(({ deviceId }) => deviceId === this.deviceId),
        debounceTime(SETTLING_MS),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.getNetworkStatus().catch(() => undefined));
  }

  get deviceId(): string {
    return this.device().deviceId;
  }

  get wlanScanResults$(): Observable<WlanNetwork[]> {
    return this.devices.onWLANScanResultEvent.pipe(
      filter(({ deviceId }) => deviceId === this.deviceId),
      map(({ networks }) => networks),
    );
  }

  /** Turns to this interface. Resolves with how it stands. */
  async setConnectionType(connectionType: enumNetworkInterface): Promise<NetworkStatus | undefined> {
    this.connectionType.set(connectionType);
    const [status, support] = await Promise.all([
      this.getNetworkStatus(),
      this.requests.getSupportedAuthentication(this.deviceId, connectionType),
    ]);
    this.supportedAuthentication.set(support);
    return status;
  }

  async getNetworkStatus(): Promise<NetworkStatus | undefined> {
    const connectionType = this.connectionType();
    const status = await this.requests.getNetworkStatus(this.deviceId, connectionType);
    if (connectionType === this.connectionType()) this.networkStatus.set(status);
    return status;
  }

  /** The device reports its network only while it is managed remotely. */
  async toggleRemoteManagementAsync(): Promise<void> {
    this.requests.toggleRemoteManagement({ deviceId: this.deviceId, enable: true });
    await this.syncNetworkConnectionStatus(ADDRESS_MS);
  }

  /** Whether the network has let the device in. */
  async connectToEthernetAsync(
    certificates: CertificateInfo[],
    credentials: NetworkAuthCredentials,
  ): Promise<boolean> {
    try {
      return (
        (await this.requests.setUpCertificateAuthentication(this.deviceId, certificates, credentials)) &&
        (await this.syncNetworkConnectionStatus(LOGIN_MS))
      );
    } catch (error) {
      this.log.error('onboarding-wizard.facade', 'connectToEthernetAsync', error);
      return false;
    }
  }

  connectWLANInterface(
    certificates: CertificateInfo[],
    credentials: NetworkAuthCredentials & WlanCredentials,
  ): Promise<enumWLANConnectionStatus> {
    return this.joining(this.requests.connectWLANInterface(this.deviceId, certificates, credentials));
  }

  connectWLANToNetworkFromScan(
    network: WlanNetwork,
    certificates: CertificateInfo[],
    credentials: NetworkAuthCredentials,
  ): Promise<enumWLANConnectionStatus> {
    return this.joining(
      this.requests.connectWLANToNetworkFromScan(this.deviceId, network, certificates, credentials),
    );
  }

  /** The address of the management service that the device holds, and the one to begin with: else the organisation's. */
  async prepareOndrixUrl(): Promise<{ stored: string; proposed: string }> {
    const stored = await this.requests.getDeviceOndrixUrl(this.deviceId);
    const isOrganised = !stored && (await this.connection.getIsOndrixManaged());
    return { stored, proposed: isOrganised ? await this.connection.getLegacyOndrixConfigPath() : stored };
  }

  /** Ends the first set-up of the device, however far it has come. */
  async cancelOnboarding(): Promise<void> {
    try {
      await this.devices.setDeviceWizardMode(this.deviceId, enumWizardMode.NO_WIZARD);
    } catch (error) {
      this.log.error('onboarding-wizard.facade', 'cancelOnboarding', error);
      if (this.gone.aborted) return;
      this.toasts.alertBottom('Onboarding flow cancelled with errors. Some settings are still applied.');
    }
  }

  private async joining(attempt: Promise<enumWLANConnectionStatus>): Promise<enumWLANConnectionStatus> {
    try {
      const outcome = await attempt;
      if (outcome === enumWLANConnectionStatus.CONNECTED)
        await this.syncNetworkConnectionStatus(ADDRESS_MS).catch(() => false);
      return outcome;
    } catch (error) {
      this.log.error('onboarding-wizard.facade', 'connect to a wireless network', error);
      return enumWLANConnectionStatus.CONNECTION_FAILED;
    }
  }

  /** Gives the network time for an address. Tells whether there is one then. */
  private async syncNetworkConnectionStatus(limit: number): Promise<boolean> {
    const end = Date.now() + limit;
    while (!this.gone.aborted) {
      if (isOnline(await this.getNetworkStatus())) return true;
      if (Date.now() >= end) break;
      await new Promise((resolve) => setTimeout(resolve, POLL_MS));
    }
    return false;
  }
}
