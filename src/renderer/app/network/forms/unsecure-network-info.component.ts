/*
 * Shows one of two fixed warnings about WPA, a hint box that speaks of the network or a quiet line
 * that speaks of the protocol. It judges no network itself; whoever places it decides when the
 * warning is due.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { HintComponent } from '../../controls/hint.component';
import { IconComponent } from '../../controls/icon/icon.component';

/** Warns of a network that anybody can listen to: in a box, or in a line below the choice of the protocol. */
@Component({
  selector: 'app-unsecure-network-info',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [HintComponent, IconComponent],
  template: `
    @if (displayMode() === 'infoBox') {
      <app-hint icon="warning">
        <h3>This Wi-Fi network may not be secure</h3>
        <p>
          WPA networks do not meet current security standards and may expose your personal data to
          unauthorized access. It is recommended to select a WPA2 network for better protection.
        </p>
      </app-hint>
    } @else {
      <p class="line">
        <app-icon name="info" />
        WPA protocols do not meet current security standards and may expose your personal data to unauthorized
        access. It is recommended to select a WPA2 protocol for better protection.
      </p>
    }
  `,
  styles: `
    h3 {
      font-size: var(--text-base);
    }

    .line {
      display: flex;
      gap: var(--space-2);
      color: var(--text-quiet);
      font-size: var(--text-sm);
    }
  `,
})
export class UnsecureNetworkInfoComponent {
  /**
   * Has no default, so each use has to choose. The template tests for infoBox alone, which means
   * that a further mode added to this type would be drawn as the line.
   */
  readonly displayMode = input.required<'infoBox' | 'iconInfo'>();
}
