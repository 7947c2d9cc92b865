/*
 * Lets the user try an address for the managing service and shows either the form again with
 * advice or the confirmation. The form is a child that only holds the entries; canConnect combines
 * its validity with the number of attempts left. An attempt sends the entries to the device, sets
 * isConnected or failure from the answer, and then informs the host. Failed attempts are counted,
 * and once checkMaxCount is reached the button stays disabled and the message sends the user back
 * to the network.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { type ProxySettings, enumDeviceFeature, enumNetworkInterface } from '@shared/models';
import { DevicesService } from '../../devices/devices.service';
import { LoggingService } from '../../window/logging.service';
import { NetworkRequests } from '../network-requests';
import { ConnectDialogComponent } from './connect-dialog.component';
import { ConnectedDialogComponent } from './connected-dialog.component';
import { OndrixConnectionComponent } from './ondrix-connection.component';
import { OnboardingHost } from './onboarding-dialog.component';

/** Connects a device with the service that manages it. The device tries the address, and keeps it if it works. */
@Component({
  selector: 'app-ondrix-steps',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ConnectDialogComponent, ConnectedDialogComponent, OndrixConnectionComponent],
  template: `
    @if (isConnected()) {
      <app-connected-dialog
        headerTitle="Connected to Morva Ondrix"
        [doneText]="doneText()"
        (done)="done.emit()"
      >
        A connection to Morva Ondrix has been established.
      </app-connected-dialog>
    } @else {
      <app-connect-dialog
        headerTitle="Connect to Morva Ondrix"
        [backText]="backText()"
        [canConnect]="canConnect"
        [isConnecting]="isValidating()"
        [hasFailed]="!!failure()"
        (back)="back.emit()"
        (connect)="checkOndrixConnection()"
      >
        <app-ondrix-connection
          [ondrixUrlInput]="ondrixUrl()"
          [isValidating]="isValidating()"
          [failure]="failure()"
          [isProxyRootCertificationSupported]="isProxyRootCertificationSupported.value()"
        />
      </app-connect-dialog>
    }
  `,
})
export class OndrixStepsComponent {
  /** The address to begin with. */
  readonly ondrixUrl = input.required<string>();
  readonly backText = input('Back');
  readonly doneText = input('OK');
  /** So many attempts may fail before the user has to look at the network again. */
  readonly checkMaxCount = input(Infinity);
  readonly back = output<void>();
  readonly done = output<void>();

  private readonly host = inject(OnboardingHost);
  private readonly requests = inject(NetworkRequests);
  private readonly devices = inject(DevicesService);
  private readonly log = inject(LoggingService);
  /**
   * Undefined once the connection is made, because the confirmation then takes the form's place.
   */
  private readonly form = viewChild(OndrixConnectionComponent);

  /**
   * Asked once, as the loader depends on no signal through params. Until the answer is there, and
   * also if the request fails, the feature counts as not supported.
   */
  protected readonly isProxyRootCertificationSupported = resource({
    loader: () =>
      this.devices
        .isFeatureSupported(this.host.facade.deviceId, enumDeviceFeature.ProxyAuthenticationCertificate)
        .catch(() => false),
    defaultValue: false,
  });
  protected readonly isValidating = signal(false);
  protected readonly isConnected = signal(false);
  protected readonly failure = signal('');
  /**
   * Counts failures only and isn't reset here, so correcting the address doesn't give back any
   * attempts.
   */
  private readonly checkCounter = signal(0);
  /**
   * With a checkMaxCount of 3, two failures still allow a try and the third ends it, as 3 < 3 is
   * false. The default of Infinity sets no limit.
   */
  private readonly mayTry = computed(() => this.checkCounter() < this.checkMaxCount());
  protected readonly canConnect = computed(() => !!this.form()?.valid() && this.mayTry());

  protected async checkOndrixConnection(): Promise<void> {
    // Needs the form on screen, which holds because its dialog is what emits connect.
    const { ondrixUrl, proxySettings, rootCertificate } = this.form()!;
    // Emptied first so that the same message after a second failure counts as a change; the form
    // decides anew from it whether to mark the proxy.
    this.failure.set('');
    this.isValidating.set(true);
    // A rejected request is logged and then treated like an answer without a connection or a
    // message, so it counts as a failed attempt.
    const result = await this.requests
      .validateOndrixUrl(this.host.facade.deviceId, ondrixUrl(), proxySettings, rootCertificate)
      .catch((error) => this.log.error('ondrix-steps.component', 'validateOndrixUrl', error));
    const isConnected = !!result?.connectionStatus;
    this.isValidating.set(false);
    this.isConnected.set(isConnected);
    if (!isConnected) {
      // Has to come before mayTry is read below, so that the last allowed failure already shows
      // the final message.
      this.checkCounter.update((count) => count + 1);
      // A message shows that there was an answer about the entries, so the advice is to check
      // them. Without one the advice points to the network.
      const advice = result?.message ? this.adviceFor(proxySettings) : this.networkAdvice();
      this.failure.set(
        this.mayTry() ? advice : 'Connection failed. Go back and check the network connection.',
      );
    }
    // Told of failures too; the host decides what to make of them.
    void this.host.onAttempted?.(isConnected);
  }

  /**
   * Mentions the proxy only if one was part of the attempt.
   */
  private adviceFor(proxy: ProxySettings | undefined): string {
    const what = proxy ? 'Morva Ondrix URL and proxy server details' : 'Morva Ondrix URL';
    return `Connection failed. Verify the ${what} and try again.`;
  }

  private networkAdvice(): string {
    // Any type other than Wi-Fi is described as ethernet.
    const isWireless = this.host.facade.connectionType() === enumNetworkInterface.WLAN;
    return `Connection failed. Verify the ${isWireless ? 'wifi' : 'ethernet'} connection and try again.`;
  }
}
