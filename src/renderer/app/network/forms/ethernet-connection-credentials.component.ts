/*
 * Adapts the shared authentication fields to a wired network. It passes device details and
 * supported methods down, and forwards completeness, credentials and certificates up without
 * keeping a copy. A hint about a firmware update appears while certificates aren't supported.
 */
import { ChangeDetectionStrategy, Component, computed, input, viewChild } from '@angular/core';
import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  enumNetworkInterface,
  enumWLANConnectionStatus,
} from '@shared/models';
import { HintComponent } from '../../controls/hint.component';
import { AuthenticationFieldsComponent } from './authentication-fields.component';

/** What a wired network asks of a device. */
@Component({
  selector: 'app-ethernet-connection-credentials',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AuthenticationFieldsComponent, HintComponent],
  template: `
    @if (!isEthernetCertificateSupported()) {
      <app-hint>
        To select {{ isEthernetCredentialsSupported() ? '' : 'Credentials or ' }}Certificate, a firmware
        update is required.
      </app-hint>
    }
    <app-authentication-fields
      [connectionType]="connectionType"
      [deviceId]="deviceId()"
      [deviceName]="deviceName()"
      [isCredentialsSupported]="isEthernetCredentialsSupported()"
      [isCertificateSupported]="isEthernetCertificateSupported()"
      [disabled]="connectionVerifying()"
      [connectionStatus]="connectionFailed() ? failed : undefined"
    />
  `,
  styleUrl: './form.css',
})
export class EthernetConnectionCredentialsComponent {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  /**
   * Locks the fields and hides the last failure while it is true.
   */
  readonly connectionVerifying = input(false);
  readonly connectionFailed = input(false);
  /**
   * Both support flags are off by default, which leaves only the method without authentication to
   * choose.
   */
  readonly isEthernetCredentialsSupported = input(false);
  readonly isEthernetCertificateSupported = input(false);

  protected readonly connectionType = enumNetworkInterface.ETHERNET;
  /**
   * The parent reports a failure only as true or false, while the fields expect a status, so every
   * wired failure is shown as a failed authentication.
   */
  protected readonly failed = enumWLANConnectionStatus.AUTHENTICATION_FAILED;
  /**
   * Required, so reading it before the view exists throws; the members below can be used only once
   * this component has been rendered.
   */
  private readonly fields = viewChild.required(AuthenticationFieldsComponent);

  /** Something is missing or wrong. */
  readonly isDisabled = computed(() => !this.fields().isComplete());

  get credentials(): NetworkAuthCredentials {
    return this.fields().credentials;
  }

  getCertificates(): CertificateInfo[] {
    return this.fields().getCertificates();
  }
}
