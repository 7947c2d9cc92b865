/*
 * Collects the address of the managing service and, if wanted, the details of a proxy, and checks
 * them while the user types. It sends nothing itself: the parent reads valid, the address and the
 * proxy getters, makes the attempt, and hands the outcome back as failure.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { type CertificateInfo, type ProxySettings } from '@shared/models';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { webAddresses } from '../../window/web-addresses';
import { ProxySetupComponent } from '../forms/proxy-setup.component';
import { isServiceAddress } from '../forms/server-address';
import { TextFieldComponent } from '../../controls/forms/text-field.component';

/** Where a device finds the service that manages it. */
@Component({
  selector: 'app-ondrix-connection',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ProxySetupComponent, TextFieldComponent],
  template: `
    <p role="alert">{{ failure() }}</p>
    <ol>
      <li>
        Go to <a [href]="site" (click)="openSite($event)">{{ site }}</a> &gt; Ondrix administration &gt;
        Packages.
      </li>
      <li>Click the copy icon for the settings package and paste the URL in the field below.</li>
    </ol>
    <p>This URL is required to connect to Morva Ondrix.</p>
    <app-text-field
      cdkFocusInitial
      label="URL"
      placeholder="Enter URL"
      [(value)]="ondrixUrl"
      [problem]="problem()"
      [invalid]="!!failure()"
      [disabled]="isValidating()"
    />
    <label>
      <input
        #proxy
        type="checkbox"
        role="switch"
        [checked]="isProxyEnabled()"
        [disabled]="isValidating()"
        (change)="isProxyEnabled.set(proxy.checked)"
      />
      Use a proxy server
    </label>
    <app-proxy-setup
      [isOpen]="isProxyEnabled()"
      [isDisabled]="isValidating()"
      [invalid]="hasProxyFailed()"
      [isProxyRootCertificationSupported]="isProxyRootCertificationSupported()"
    />
  `,
  styleUrl: './ondrix-connection.component.css',
})
export class OndrixConnectionComponent {
  /**
   * Only the starting value; what the user types goes into ondrixUrl.
   */
  readonly ondrixUrlInput = input('');
  /**
   * Locks the address, the switch and the proxy fields while an attempt is running.
   */
  readonly isValidating = input(false);
  /** Why the last attempt failed. */
  readonly failure = input('');
  readonly isProxyRootCertificationSupported = input(false);

  private readonly desktop = inject(DesktopBridgeService);
  /**
   * Can be required because the proxy form is in the template even while it is closed.
   */
  private readonly proxySetup = viewChild.required(ProxySetupComponent);

  protected readonly site = webAddresses.ondrix;
  /**
   * Can be typed over, but begins again from the input whenever that changes.
   */
  readonly ondrixUrl = linkedSignal(this.ondrixUrlInput);
  protected readonly isProxyEnabled = signal(false);
  /** A proxy that wasn't part of the attempt isn't to blame. */
  protected readonly hasProxyFailed = linkedSignal({
    source: this.failure,
    // Read without tracking, so the blame is settled when the failure arrives. If an attempt
    // without a proxy fails and the user then turns the proxy on, its fields are not marked as
    // wrong.
    computation: (failure) => !!failure && untracked(this.isProxyEnabled),
  });
  protected readonly problem = computed(() => {
    // An empty field gets a message of its own before the form of the address is checked.
    if (!this.ondrixUrl()) return 'URL is required.';
    return isServiceAddress(this.ondrixUrl())
      ? undefined
      : 'Input error. Verify the Morva Ondrix URL and try again.';
  });
  /**
   * The proxy form counts only while the proxy is switched on, so half-filled fields behind a
   * closed switch don't block the attempt.
   */
  readonly valid = computed(
    () => this.problem() === undefined && (!this.isProxyEnabled() || this.proxySetup().valid()),
  );

  /**
   * Undefined with the proxy switched off, even if its fields still hold entries; the same goes
   * for the certificate below.
   */
  get proxySettings(): ProxySettings | undefined {
    return this.isProxyEnabled() ? this.proxySetup().proxySettings : undefined;
  }

  get rootCertificate(): CertificateInfo | undefined {
    return this.isProxyEnabled() ? this.proxySetup().rootCertificate : undefined;
  }

  protected openSite(event: Event): void {
    // Keeps the app's own window from going to the site; the desktop side opens the link instead.
    event.preventDefault();
    this.desktop.openExternalLink(this.site);
  }
}
