/*
 * Shows a checkmark, a heading, whatever content the parent places inside and, where there is one,
 * the IP address, in a status region that screen readers announce politely.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../../controls/icon/icon.component';

/** The device has reached what it was connected to; the page says what that is. */
@Component({
  selector: 'app-network-connected',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent],
  template: `
    <span class="circled-icon"><app-icon name="checkmark" /></span>
    <div role="status">
      <h3>{{ headerTitle() }}</h3>
      <ng-content />
      @if (ipAddress() && ipAddress() !== '0.0.0.0') {
        <p>
          IP Address: <span class="selectable">{{ ipAddress() }}</span>
        </p>
      }
    </div>
  `,
  styleUrl: './outcome.css',
})
export class NetworkConnectedComponent {
  readonly headerTitle = input('');
  readonly ipAddress = input('');
}
