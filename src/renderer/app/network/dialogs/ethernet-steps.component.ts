/*
 * Leads from the cable through the form to a result, with `step` holding the current place. The
 * facade of the surrounding OnboardingHost knows the network status and makes the connection; this
 * component reads the form, waits for the attempt and chooses the next step. A failure either
 * moves on to a step of its own or stays in the form, marked by `hasFailed`.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { enumNetworkAuthMode } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { displayName } from '../../devices/device-name';
import { IconComponent } from '../../controls/icon/icon.component';
import { ConnectionStatusComponent } from '../forms/connection-status.component';
import { EthernetConnectionCredentialsComponent } from '../forms/ethernet-connection-credentials.component';
import { NetworkConnectionFailedComponent } from '../forms/network-connection-failed.component';
import { ConnectDialogComponent } from './connect-dialog.component';
import { ConnectedDialogComponent } from './connected-dialog.component';
import { OnboardingDialogComponent, OnboardingHost } from './onboarding-dialog.component';

type Step = 'ConnectEthernetCable' | 'ConfigureEthernetConnection' | 'ConnectionFailed' | 'Connected';

/** Brings a device into a wired network: first its cable, then what the network asks for. */
@Component({
  selector: 'app-ethernet-steps',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    ConnectDialogComponent,
    ConnectedDialogComponent,
    ConnectionStatusComponent,
    EthernetConnectionCredentialsComponent,
    IconComponent,
    NetworkConnectionFailedComponent,
    OnboardingDialogComponent,
  ],
  templateUrl: './ethernet-steps.component.html',
})
export class EthernetStepsComponent {
  readonly backText = input('Back');
  readonly doneText = input('OK');
  readonly back = output<void>();
  readonly done = output<void>();

  private readonly host = inject(OnboardingHost);
  /**
   * Must stand above `step`, whose first value is worked out by `isCableMissing` from this facade
   * while the fields are being set.
   */
  protected readonly facade = this.host.facade;
  protected readonly deviceName = computed(() => displayName(this.facade.device()));
  /**
   * Undefined as long as the form is not drawn.
   */
  private readonly form = viewChild(EthernetConnectionCredentialsComponent);

  /**
   * Chosen once at creation; a later change of the network status doesn't move it.
   */
  readonly step = signal<Step>(
    this.isCableMissing() ? 'ConnectEthernetCable' : 'ConfigureEthernetConnection',
  );
  protected readonly isRefreshing = signal(false);
  protected readonly isConnecting = signal(false);
  protected readonly hasFailed = signal(false);
  /**
   * Without a form the comparison is `undefined === false`, so connecting stays locked until the
   * form is there and enabled.
   */
  protected readonly canConnect = computed(() => this.form()?.isDisabled() === false);

  /** A device on Wi-Fi has its Ethernet switched off and can't tell; connecting switches it on. */
  private isCableMissing(): boolean {
    // With no status known yet, `undefined !== false` holds, so an unconnected device starts at
    // the cable. With `interfaceEnabled` false it starts at the form.
    return !this.facade.isConnected() && this.facade.networkStatus()?.interfaceEnabled !== false;
  }

  protected async refreshConnectionStatus(): Promise<void> {
    this.isRefreshing.set(true);
    await this.facade.getNetworkStatus().catch(() => undefined); // what was shown is still the best to be known
    this.isRefreshing.set(false);
  }

  protected configure(): void {
    // Clears the last failure, so that the form doesn't open with it.
    this.hasFailed.set(false);
    this.step.set('ConfigureEthernetConnection');
  }

  protected async connectToEthernetAsync(): Promise<void> {
    // Needs the form to be drawn, which `canConnect` requires as well. Both values are taken
    // before the waiting starts, and the same credentials decide the step after a failure.
    const { credentials } = this.form()!;
    const certificates = this.form()!.getCertificates();
    this.hasFailed.set(false);
    this.isConnecting.set(true);
    const isConnected = await this.facade.connectToEthernetAsync(certificates, credentials);
    // The host may have something to do after an attempt, good or bad. It is awaited first, so the
    // dialog stays busy and the step doesn't change until it has finished.
    await this.host.onAttempted?.(isConnected);
    this.isConnecting.set(false);
    // The form explains a refused login; without one there is nothing to correct in it.
    if (isConnected) this.step.set('Connected');
    else if (credentials.networkAuthMode === enumNetworkAuthMode.NONE) this.step.set('ConnectionFailed');
    else this.hasFailed.set(true);
  }
}
