/*
 * Draws one of two forms depending on whether the protocol is an enterprise one: the shared
 * authentication fields, or a single password field with its own length check. The public members
 * follow the same split, so the parent reads isDisabled, credentials and getCertificates without
 * knowing which form is shown. In the enterprise case they delegate to the child fields.
 */
import { ChangeDetectionStrategy, Component, computed, input, signal, viewChild } from '@angular/core';
import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  type enumWLANConnectionStatus,
  type enumWLANProtocol,
  enumNetworkAuthMode,
  enumNetworkInterface,
} from '@shared/models';
import { AutoFocusDirective } from '../../controls/forms/auto-focus.directive';
import { HintComponent } from '../../controls/hint.component';
import { AuthenticationFieldsComponent } from './authentication-fields.component';
import { securityOf } from './network-texts';
import { TextFieldComponent } from '../../controls/forms/text-field.component';
import { WlanConnectionValidationComponent } from './wlan-connection-validation.component';

/**
 * These limits apply to the password of a personal network only; the enterprise password is
 * checked by the authentication fields.
 */
const MIN_LENGTH = 8;
const MAX_LENGTH = 63;

/** What a wireless network of a known protocol asks of a device: its password, or who it is. */
@Component({
  selector: 'app-wlan-connection-credentials',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AuthenticationFieldsComponent,
    AutoFocusDirective,
    HintComponent,
    TextFieldComponent,
    WlanConnectionValidationComponent,
  ],
  template: `
    @if (isEnterprise()) {
      @if (!isWlanCertificateSupported()) {
        <app-hint>To select Credentials or Certificate, a firmware update is required.</app-hint>
      }
      <app-authentication-fields
        [connectionType]="connectionType"
        [deviceId]="deviceId()"
        [deviceName]="deviceName()"
        [isCertificateSupported]="isWlanCertificateSupported()"
        [disabled]="disable()"
        [connectionStatus]="connectionStatus()"
      />
    } @else {
      <app-wlan-connection-validation [connectionStatus]="failure()" />
      <app-text-field
        isPassword
        label="Password"
        placeholder="Enter password"
        [(value)]="password"
        [problem]="problem()"
        [invalid]="!!failure()"
        [disabled]="disable()"
        [appAutoFocus]="!disable()"
      />
    }
  `,
  styleUrl: './form.css',
})
export class WlanConnectionCredentialsComponent {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  readonly connection = input.required<enumWLANProtocol>();
  /** An attempt is under way. */
  readonly disable = input(false);
  /** How the last one went. */
  readonly connectionStatus = input<enumWLANConnectionStatus>();
  /**
   * Without it an enterprise network shows a hint that a firmware update is required, above the
   * fields.
   */
  readonly isWlanCertificateSupported = input(false);

  /**
   * Templates reach only members of the class, so the enum value is exposed here.
   */
  protected readonly connectionType = enumNetworkInterface.WLAN;
  protected readonly isEnterprise = computed(() => securityOf(this.connection()).isEnterprise);
  /**
   * Hides the last result while a new attempt runs; if the status input is unchanged afterwards,
   * it shows again.
   */
  protected readonly failure = computed(() => (this.disable() ? undefined : this.connectionStatus()));
  protected readonly password = signal('');
  /**
   * Only undefined means valid. 7 characters give the minimum message, 64 the maximum message, and
   * 8 to 63 give undefined. An empty field gets no complaint about its length but still keeps the
   * form disabled.
   */
  protected readonly problem = computed(() => {
    const { length } = this.password();
    if (length > MAX_LENGTH) return `The password must be maximum ${MAX_LENGTH} characters.`;
    if (length === 0) return '';
    return length < MIN_LENGTH ? `The password must be minimum ${MIN_LENGTH} characters.` : undefined;
  });
  /**
   * Exists only in the enterprise form and only once that is rendered; until then isDisabled is
   * true for such a network.
   */
  private readonly fields = viewChild(AuthenticationFieldsComponent);

  /** Something is missing or wrong. */
  readonly isDisabled = computed(() =>
    this.isEnterprise() ? !this.fields()?.isComplete() : this.problem() !== undefined,
  );

  /**
   * The child's credentials win whenever its fields are drawn. A personal network sends its
   * password with no user name and the mode NONE.
   */
  get credentials(): NetworkAuthCredentials {
    return (
      this.fields()?.credentials ?? {
        userName: '',
        password: this.password(),
        connectionType: enumNetworkInterface.WLAN,
        networkAuthMode: enumNetworkAuthMode.NONE,
      }
    );
  }

  /**
   * A personal network has no certificates, so the parent gets an empty list and needs no check of
   * its own.
   */
  getCertificates(): CertificateInfo[] {
    return this.fields()?.getCertificates() ?? [];
  }
}
