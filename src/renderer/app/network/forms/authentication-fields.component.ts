/*
 * Collects what an 802.1X login needs and tells the surrounding form when it is complete. The
 * connection type selects a set of rules, which decide the methods on offer and how strictly the
 * login is checked. The chosen method then decides which fields count towards completeness.
 * Parents read the completeness first and afterwards fetch the credentials and certificates, while
 * attempts and their outcomes come back in through the inputs.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  type enumWLANConnectionStatus,
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
} from '@shared/models';
import { AutoFocusDirective } from '../../controls/forms/auto-focus.directive';
import { DropdownControlComponent } from '../../controls/forms/dropdown-control.component';
import { SegmentedControlComponent } from '../../controls/forms/segmented-control.component';
import { CertificateInputComponent } from './certificate-input.component';
import { NetworkCertificateStep1Component } from './network-certificate-step1.component';
import { eapMethodName } from './network-texts';
import { RootToggleComponent } from './root-toggle.component';
import { TextFieldComponent } from '../../controls/forms/text-field.component';
import { WlanConnectionValidationComponent } from './wlan-connection-validation.component';

const { NONE, MSCHAPv2, CERT } = enumNetworkAuthMode;

/** What each kind of network asks for. */
const rules = {
  [enumNetworkInterface.ETHERNET]: {
    methods: [NONE, MSCHAPv2, CERT],
    isLoginRequired: true,
    maxLength: Infinity,
  },
  [enumNetworkInterface.WLAN]: { methods: [MSCHAPv2, CERT], isLoginRequired: false, maxLength: 55 },
};

/** How a device shows itself to a network that asks who is there (802.1X): by a login or by a certificate. */
@Component({
  selector: 'app-authentication-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutoFocusDirective,
    CertificateInputComponent,
    DropdownControlComponent,
    NetworkCertificateStep1Component,
    RootToggleComponent,
    SegmentedControlComponent,
    TextFieldComponent,
    WlanConnectionValidationComponent,
  ],
  templateUrl: './authentication-fields.component.html',
  styleUrl: './form.css',
})
export class AuthenticationFieldsComponent {
  /**
   * Must be a key of the rules above, so supporting another kind of network starts with an entry
   * there.
   */
  readonly connectionType = input.required<keyof typeof rules>();
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  readonly isCredentialsSupported = input(true);
  readonly isCertificateSupported = input(false);
  /** An attempt is under way. */
  readonly disabled = input(false);
  /** How the last one went. */
  readonly connectionStatus = input<enumWLANConnectionStatus>();

  protected readonly MSCHAPv2 = MSCHAPv2;
  protected readonly CERT = CERT;
  protected readonly steps = ['Step 1', 'Step 2'];

  /**
   * Undefined until the user chooses, which keeps the form incomplete even on a wired network
   * where NONE is a valid choice.
   */
  protected readonly method = signal<enumNetworkAuthMode | undefined>(undefined);
  protected readonly step = signal(this.steps[0]);
  protected readonly userName = signal('');
  protected readonly password = signal('');
  /** Until the next attempt, or until the user tries another way. */
  protected readonly failure = linkedSignal(() => (this.disabled() ? undefined : this.connectionStatus()));

  // Only what is on the screen counts.
  protected readonly rootToggle = viewChild(RootToggleComponent);
  /**
   * Undefined whenever the input isn't rendered, so a certificate entered for a method that has
   * since been left is neither checked nor handed out.
   */
  private readonly clientCertificate = viewChild(CertificateInputComponent);

  /**
   * Unsupported methods stay in the list but are disabled; NONE depends on no support flag and can
   * be chosen wherever the rules offer it.
   */
  protected readonly options = computed(() =>
    rules[this.connectionType()].methods.map((id) => ({
      id,
      label: eapMethodName(id),
      active: id === this.method(),
      disabled:
        (id === MSCHAPv2 && !this.isCredentialsSupported()) ||
        (id === CERT && !this.isCertificateSupported()),
    })),
  );
  protected readonly userNameProblem = computed(() => this.problemOf('username', this.userName()));
  protected readonly passwordProblem = computed(() => this.problemOf('password', this.password()));

  readonly isComplete = computed(() => {
    // Compared with false on purpose: a toggle that isn't on the screen gives undefined and must
    // not block the form.
    if (this.rootToggle()?.isValid() === false) return false;
    switch (this.method()) {
      case NONE:
        return true;
      case MSCHAPv2:
        // An empty string is a problem too, so the test is for undefined and not for falsiness.
        return this.userNameProblem() === undefined && this.passwordProblem() === undefined;
      case CERT:
        return !!this.clientCertificate()?.certificate();
      default:
        return false;
    }
  });

  /**
   * The user name and password are passed along whatever the method is; choosing a method empties
   * both, so nothing typed for an earlier one remains. Without a choice the mode falls back to
   * NONE, though the form doesn't count as complete then.
   */
  get credentials(): NetworkAuthCredentials {
    return {
      userName: this.userName(),
      password: this.password(),
      connectionType: this.connectionType(),
      networkAuthMode: this.method() ?? NONE,
    };
  }

  /** In the order in which the device takes them. */
  getCertificates(): CertificateInfo[] {
    // Entries without a certificate are filtered out, so the result holds none, one or two, with
    // the server's CA before the client's.
    return [
      {
        certificateType: enumCertificateType.IEEE8021X_SERVER_CA,
        certificate: this.rootToggle()?.certificate(),
      },
      {
        certificateType: enumCertificateType.IEEE8021X_CLIENT,
        certificate: this.clientCertificate()?.certificate(),
      },
    ].filter((info): info is CertificateInfo => !!info.certificate);
  }

  protected chooseMethod(method: enumNetworkAuthMode): void {
    this.method.set(method);
    this.userName.set('');
    this.password.set('');
    // Hides the last failure by hand; the linked signal takes it up again when the disabled state
    // or the status changes.
    this.failure.set(undefined);
  }

  protected chooseStep(step: string): void {
    this.step.set(step);
    this.failure.set(undefined);
  }

  /**
   * Has three kinds of answer: undefined is fine, a text is shown to the user, and an empty string
   * blocks the form without a message. An empty wired user name gives the empty string, an empty
   * wireless one gives undefined, and a wireless one of 56 characters gives the message about the
   * maximum of 55.
   */
  private problemOf(what: string, text: string): string | undefined {
    const { isLoginRequired, maxLength } = rules[this.connectionType()];
    if (text.length > maxLength) return `The ${what} must be maximum ${maxLength} characters.`;
    return isLoginRequired && !text ? '' : undefined;
  }
}
