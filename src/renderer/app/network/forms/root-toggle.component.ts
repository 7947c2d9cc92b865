/*
 * Pairs a switch with the certificate field it reveals and tells the parent whether the two are
 * complete. The switch position is kept here, while the certificate is read from the child field
 * for as long as that is drawn. The same pair serves network logins and the proxy, which differ in
 * the label and in what is passed on to the field.
 */
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { CertificateInputComponent } from './certificate-input.component';

/** Whoever wants to check the server gives the device the certificate of its issuer. */
@Component({
  selector: 'app-root-toggle',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CertificateInputComponent, TooltipDirective],
  template: `
    <label
      [class.disabled]="isOff()"
      [appTooltip]="isSupported() ? '' : 'To use a Root certificate, a firmware update is required.'"
    >
      <input
        #toggle
        type="checkbox"
        role="switch"
        [checked]="isActive()"
        [disabled]="isOff()"
        (change)="isActive.set(toggle.checked)"
      />
      {{ isProxySetup() ? 'Use CA certificate' : 'Root certificate for authentication server' }}
    </label>
    @if (isActive()) {
      <app-certificate-input
        isRoot
        [isProxySetup]="isProxySetup()"
        [disabled]="isOff()"
        [invalid]="invalid()"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-4);
      padding-top: var(--space-4);
      border-top: 1px solid var(--line);
    }

    label {
      display: flex;
      align-items: center;
      gap: var(--space-3);
    }

    .disabled {
      color: var(--text-quiet);
    }
  `,
})
export class RootToggleComponent {
  readonly invalid = input(false);
  readonly isSupported = input(false);
  /**
   * The transform lets the bare attribute in a template count as true.
   */
  readonly isProxySetup = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);

  readonly isActive = signal(false);
  /**
   * Turning the switch off removes the field, so the certificate reads as empty and is not handed
   * over.
   */
  readonly certificate = computed(() => this.entry()?.certificate() ?? '');
  /** A switch that is on asks for a certificate. */
  readonly isValid = computed(() => !this.isActive() || !!this.certificate());

  /**
   * Locks the switch without changing its position: one that was on keeps its field, disabled, and
   * its certificate still counts.
   */
  protected readonly isOff = computed(() => this.disabled() || !this.isSupported());
  /**
   * Undefined until the field has been rendered, so right after switching on the toggle is not yet
   * valid.
   */
  private readonly entry = viewChild(CertificateInputComponent);
}
