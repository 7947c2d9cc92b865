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
import { FormsModule } from '@angular/forms';
import { type ProxySettings, enumDeviceFeature, enumNetworkInterface } from '@shared/models';
import { ButtonComponent } from '../../button/button.component';
import { DevicesService } from '../../devices/devices.service';
import { LoggingService } from '../../logging.service';
import { NetworkConnectedComponent } from '../forms/network-connected.component';
import { NetworkRequests } from '../network-requests';
import { OndrixConnectionComponent } from './ondrix-connection.component';
import { OnboardingDialogComponent, OnboardingHost } from './onboarding-dialog.component';

/** Connects a device with the service that manages it. The device tries the address, and keeps it if it works. */
@Component({
  selector: 'app-ondrix-steps',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    FormsModule,
    NetworkConnectedComponent,
    OndrixConnectionComponent,
    OnboardingDialogComponent,
  ],
  template: `
    @if (isConnected()) {
      <app-onboarding-dialog headerTitle="Connected to Morva Ondrix" [showTitle]="false">
        <app-network-connected headerTitle="Connected to Morva Ondrix">
          <p>A connection to Morva Ondrix has been established.</p>
        </app-network-connected>
        <button slot="footer" type="button" appButton="primary" cdkFocusInitial (click)="done.emit()">
          {{ doneText() }}
        </button>
      </app-onboarding-dialog>
    } @else {
      <app-onboarding-dialog headerTitle="Connect to Morva Ondrix" [scrollTop]="!!failure()">
        <form id="ondrix" (ngSubmit)="checkOndrixConnection()">
          <app-ondrix-connection
            [ondrixUrlInput]="ondrixUrl()"
            [isValidating]="isValidating()"
            [failure]="failure()"
            [isProxyRootCertificationSupported]="isProxyRootCertificationSupported.value()"
          />
        </form>
        <ng-container slot="footer">
          <button type="button" appButton [disabled]="isValidating()" (click)="back.emit()">
            {{ backText() }}
          </button>
          <button
            type="submit"
            form="ondrix"
            appButton="primary"
            [busy]="isValidating()"
            [disabled]="!canConnect()"
          >
            Connect
          </button>
        </ng-container>
      </app-onboarding-dialog>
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
  private readonly form = viewChild(OndrixConnectionComponent);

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
  private readonly checkCounter = signal(0);
  protected readonly canConnect = computed(
    () => !this.isValidating() && !!this.form()?.valid() && this.checkCounter() < this.checkMaxCount(),
  );

  protected async checkOndrixConnection(): Promise<void> {
    const { ondrixUrl, proxySettings, rootCertificate } = this.form()!;
    this.failure.set('');
    this.isValidating.set(true);
    const result = await this.requests
      .validateOndrixUrl(this.host.facade.deviceId, ondrixUrl(), proxySettings, rootCertificate)
      .catch((error) => this.log.error('ondrix-steps.component', 'validateOndrixUrl', error));
    const isConnected = !!result?.connectionStatus;
    this.isValidating.set(false);
    this.isConnected.set(isConnected);
    if (!isConnected) {
      this.checkCounter.update((count) => count + 1);
      this.failure.set(result?.message ? this.adviceFor(proxySettings) : this.networkAdvice());
    }
    this.host.onAttempted?.(isConnected);
  }

  private adviceFor(proxy: ProxySettings | undefined): string {
    const what = proxy ? 'Morva Ondrix URL and proxy server details' : 'Morva Ondrix URL';
    return `Connection failed. Verify the ${what} and try again.`;
  }

  private networkAdvice(): string {
    const isWireless = this.host.facade.connectionType() === enumNetworkInterface.WLAN;
    return `Connection failed. Verify the ${isWireless ? 'wifi' : 'ethernet'} connection and try again.`;
  }
}
