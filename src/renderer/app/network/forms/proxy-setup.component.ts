/*
 * Keeps the entries of the proxy form in signals and derives from them what the parent reads:
 * whether they are valid, the settings and the root certificate. The certificate itself lives in
 * the root toggle, a child reached through viewChild, so each reading of it allows for the toggle
 * being absent.
 */
import { ChangeDetectionStrategy, Component, computed, input, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { type CertificateInfo, type ProxySettings, enumCertificateType, enumProxyType } from '@shared/models';
import { FormSelectComponent } from '../../controls/forms/form-select.component';
import { RootToggleComponent } from './root-toggle.component';
import { isServerAddress } from './server-address';
import { TextFieldComponent } from '../../controls/forms/text-field.component';

const { HTTP, SOCKS4, SOCKS4A, SOCKS5, SOCKS5H } = enumProxyType;

/** The proxy through which a device reaches the service that manages it. */
@Component({
  selector: 'app-proxy-setup',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FormSelectComponent, FormsModule, RootToggleComponent, TextFieldComponent],
  templateUrl: './proxy-setup.component.html',
  styleUrls: ['../../controls/forms/field.css', './proxy-setup.component.css'],
  host: { '[class.open]': 'isOpen()', '[inert]': '!isOpen()' },
})
export class ProxySetupComponent {
  /** The last attempt failed. */
  readonly invalid = input(false);
  /** Closed it keeps its entries. */
  readonly isOpen = input(false);
  readonly isDisabled = input(false);
  readonly isProxyRootCertificationSupported = input(false);

  protected readonly proxyProtocolOptions = [HTTP, SOCKS4, SOCKS4A, SOCKS5, SOCKS5H].map((id) => ({
    id,
    name: enumProxyType[id],
  }));
  protected readonly type = signal(HTTP);
  protected readonly url = signal('');
  /**
   * Kept as text, so that an empty field can be told from a typed number until proxySettings
   * converts it.
   */
  protected readonly port = signal('');
  protected readonly username = signal('');
  protected readonly password = signal('');
  /**
   * Takes both the HTTP type and a device that supports it; with any SOCKS type this is false.
   */
  protected readonly isRootCertificateEnabled = computed(
    () => this.type() === HTTP && this.isProxyRootCertificationSupported(),
  );
  /**
   * undefined means that the address is accepted. An empty field and a malformed address get
   * different texts, and both make the form invalid.
   */
  protected readonly urlProblem = computed(() => {
    if (!this.url()) return 'Server address is required';
    return isServerAddress(this.url()) ? undefined : 'Input error. Verify the server address and try again.';
  });
  private readonly rootToggle = viewChild(RootToggleComponent);

  /**
   * Compares with false because an absent toggle yields undefined, which must not block the form;
   * a toggle that is on without a certificate does.
   */
  readonly valid = computed(() => this.urlProblem() === undefined && this.rootToggle()?.isValid() !== false);

  /**
   * Without a typed port, HTTP gets 3128 and the SOCKS types get 1080. The settings are built anew
   * on each reading, so they reflect the entries of that moment.
   */
  get proxySettings(): ProxySettings {
    return {
      type: this.type(),
      url: this.url(),
      port: Number(this.port() || (this.type() === HTTP ? 3128 : 1080)),
      username: this.username(),
      password: this.password(),
      proxyrootcertcode: this.rootToggle()?.certificate() ?? '',
    };
  }

  /**
   * Gives undefined when the toggle is absent, off or still without a certificate.
   */
  get rootCertificate(): CertificateInfo | undefined {
    const certificate = this.rootToggle()?.certificate();
    return certificate ? { certificateType: enumCertificateType.PROXY_SERVER_CA, certificate } : undefined;
  }
}
