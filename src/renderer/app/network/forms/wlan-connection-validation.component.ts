import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { enumNetworkAuthMode, enumWLANConnectionStatus } from '@shared/models';

const notFound = 'Network not found. Check your network and try again.';

const texts: Partial<Record<enumWLANConnectionStatus, string>> = {
  [enumWLANConnectionStatus.CONNECTED]: '',
  [enumWLANConnectionStatus.DISCONNECTED]: notFound,
  [enumWLANConnectionStatus.NETWORK_NOT_FOUND]: notFound,
  [enumWLANConnectionStatus.INVALID_PSK]: 'Authentication failed. Verify your password and try again.',
  [enumWLANConnectionStatus.WRONG_CONFIG]:
    'Incorrect Wi-Fi configuration. Check your network configuration and try again.',
};

/** Why a device didn't get into a network, and what the user can do about it. */
@Component({
  selector: 'app-wlan-connection-validation',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (text()) {
      <p role="alert">{{ text() }}</p>
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    p {
      color: var(--danger);
      font-weight: var(--medium);
    }
  `,
})
export class WlanConnectionValidationComponent {
  /** How the last attempt went. */
  readonly connectionStatus = input<enumWLANConnectionStatus>();
  readonly authMode = input<enumNetworkAuthMode>();
  readonly isRootToggleActive = input(false);

  protected readonly text = computed(() => {
    const status = this.connectionStatus();
    if (status === undefined) return '';
    if (status === enumWLANConnectionStatus.AUTHENTICATION_FAILED)
      return `Authentication failed. Verify your ${this.suspects()} try again.`;
    return texts[status] ?? 'Connection failed. Please try again.';
  });

  private suspects(): string {
    if (this.authMode() === enumNetworkAuthMode.CERT) return 'certificate and';
    const hasRoot = this.authMode() === enumNetworkAuthMode.MSCHAPv2 && this.isRootToggleActive();
    return hasRoot ? 'credentials and certificate, then' : 'credentials and';
  }
}
