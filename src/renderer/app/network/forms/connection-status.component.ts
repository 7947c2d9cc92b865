/*
 * Displays the link state that its parent passes in and doesn't watch the cable itself.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** Asks for a network cable, and tells when it is there. */
@Component({
  selector: 'app-connection-status',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <p>To manage the device using Morva Ondrix, an Ethernet connection is required.</p>
    <p>Plug an Ethernet cable into the {{ deviceName() }}.</p>
    <p role="status">
      Link state:
      <strong [class.connected]="status()">{{ status() ? 'connected' : 'not connected' }}</strong>
    </p>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
    }

    strong {
      color: var(--danger);
    }

    .connected {
      color: var(--success);
    }
  `,
})
export class ConnectionStatusComponent {
  /**
   * False until the parent sets it, so the state first reads "not connected" in the danger colour;
   * the status role lets screen readers announce a change.
   */
  readonly status = input(false);
  readonly deviceName = input('');
}
