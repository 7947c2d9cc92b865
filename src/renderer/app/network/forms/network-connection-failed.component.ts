/*
 * Shows a fixed failure message with no inputs or state, in an alert region, which screen readers
 * announce at once instead of waiting for a pause.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IconComponent } from '../../controls/icon/icon.component';

@Component({
  selector: 'app-network-connection-failed',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent],
  template: `
    <span class="circled-icon failed"><app-icon name="exclamation" /></span>
    <div role="alert">
      <h3>Connection failed</h3>
      <p>Check your connection and try again.</p>
    </div>
  `,
  styleUrl: './outcome.css',
})
export class NetworkConnectionFailedComponent {}
