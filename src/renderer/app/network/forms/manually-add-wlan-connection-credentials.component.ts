/*
 * Lets the user describe a Wi-Fi network by name and protocol, and leaves the login itself to a
 * nested credentials form. The chosen protocol determines whether fast transition is offered and
 * whether a warning about an unsecure network applies. The parent waits until the form is no
 * longer disabled, then reads the credentials, which merge the network's description with the
 * nested form's login, and the certificates.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  type WlanCredentials,
  type enumWLANConnectionStatus,
  type enumWLANProtocol,
  enumNetworkAuthMode,
  wlanProtocols,
} from '@shared/models';
import { AutoFocusDirective } from '../../controls/forms/auto-focus.directive';
import { DropdownControlComponent } from '../../controls/forms/dropdown-control.component';
import { NetworkRequests } from '../network-requests';
import { securityOf } from './network-texts';
import { TextFieldComponent } from '../../controls/forms/text-field.component';
import { UnsecureNetworkInfoComponent } from './unsecure-network-info.component';
import { WlanConnectionCredentialsComponent } from './wlan-connection-credentials.component';

const MAX_LENGTH = 32;

/** For a network that doesn't show itself: the user knows its name and how it is protected. */
@Component({
  selector: 'app-manually-add-wlan-connection-credentials',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutoFocusDirective,
    DropdownControlComponent,
    FormsModule,
    TextFieldComponent,
    UnsecureNetworkInfoComponent,
    WlanConnectionCredentialsComponent,
  ],
  templateUrl: './manually-add-wlan-connection-credentials.component.html',
  styleUrls: ['./form.css', './manually-add-wlan-connection-credentials.component.css'],
})
export class ManuallyAddWlanConnectionCredentialsComponent {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  /** An attempt is under way. */
  readonly disable = input(false);
  /** How the last one went. */
  readonly connectionStatus = input<enumWLANConnectionStatus>();
  readonly isWlanCertificateSupported = input(false);

  /**
   * Protocols with a safety of 0 or less are left out, and the rest run from the lowest safety to
   * the highest. Object keys are always strings, so the id is turned back into a number; otherwise
   * the strict comparison in chooseSecurity would find nothing.
   */
  protected readonly securityList = Object.entries(wlanProtocols)
    .filter(([, { safety }]) => safety > 0)
    .sort(([, one], [, other]) => one.safety - other.safety)
    .map(([id, { name }]) => ({ id: Number(id) as enumWLANProtocol, label: name, active: false }));

  protected readonly SSID = signal('');
  /** None or one of the list. */
  protected readonly security = signal<typeof this.securityList>([]);
  /** Until the user chooses another protocol. */
  protected readonly failure = linkedSignal(() => (this.disable() ? undefined : this.connectionStatus()));
  /**
   * Undefined until a protocol is chosen.
   */
  private readonly protocol = computed(() => this.security()[0]?.id);
  protected readonly fastTransition = signal(false);
  /**
   * Measures the name as typed: 32 characters pass, 33 don't, and neither does an empty name.
   */
  protected readonly problem = computed(() => {
    const { length } = this.SSID();
    return length < 1 || length > MAX_LENGTH ? 'The SSID must be 1-32 characters' : undefined;
  });
  protected readonly hasFastTransition = computed(() => securityOf(this.protocol()).hasFastTransition);
  /**
   * Without a chosen protocol, or before the list has arrived, this is false; it is worked out
   * again when either changes.
   */
  protected readonly isNetworkUnsecure = computed(() => this.unsecureNetworkList().includes(this.protocol()));
  private readonly unsecureNetworkList = signal<enumWLANProtocol[]>([]);
  private readonly login = viewChild(WlanConnectionCredentialsComponent);

  /**
   * The request isn't awaited, so the form can be used before the answer is there.
   */
  constructor() {
    inject(NetworkRequests)
      .getUnsecuredNetworkProtocols()
      .then((protocols) => this.unsecureNetworkList.set(protocols))
      .catch(() => undefined); // then nobody is warned
  }

  /** Something is missing or wrong. */
  readonly isDisabled = computed(() => {
    const login = this.login();
    // A name of three spaces passes the length check, so the trimmed name is tested as well. A
    // missing login form also counts as incomplete.
    if (this.problem() !== undefined || !this.SSID().trim() || !login || login.isDisabled()) return true;
    const { networkAuthMode, password } = login.credentials;
    // Only a certificate login can do without a password; for the other modes one made of spaces
    // is refused too.
    return networkAuthMode !== enumNetworkAuthMode.CERT && !password.trim();
  });

  get credentials(): NetworkAuthCredentials & WlanCredentials {
    // Needs the login form on the screen, which holds once isDisabled is false. The login is
    // spread last, so its values win if both sides have a field of the same name.
    return {
      SSID: this.SSID(),
      wlanProtocol: this.protocol(),
      fastTransition: this.fastTransition(),
      ...this.login()!.credentials,
    };
  }

  getCertificates(): CertificateInfo[] {
    return this.login()?.getCertificates() ?? [];
  }

  protected chooseSecurity(protocol: enumWLANProtocol): void {
    this.failure.set(undefined);
    // Yields a list with the one matching entry, or an empty one if the protocol isn't offered.
    this.security.set(this.securityList.filter(({ id }) => id === protocol));
  }
}
