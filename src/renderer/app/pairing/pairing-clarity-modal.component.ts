import { ChangeDetectionStrategy, Component, output, signal } from '@angular/core';
import { ButtonComponent } from '../button/button.component';
import { BootstrapModalComponent } from '../dialogs/bootstrap-modal.component';
import { IconComponent } from '../icon/icon.component';
import { type ConnectionWay, connectionWays } from './connection-ways';

/** Explains to users who see no device how theirs is connected. */
@Component({
  selector: 'app-pairing-clarity-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent, IconComponent],
  template: `
    @if (chosen(); as way) {
      <bootstrap-modal [isOpen]="true">
        <h2 slot="header"><app-icon [name]="way.icon" /> {{ way.stepsTitle }}</h2>
        <div slot="content">
          <ol>
            @for (step of way.steps; track step) {
              <li>{{ step }}</li>
            }
          </ol>
          @if (way.more; as more) {
            <p class="more">
              <strong>{{ more[0] }}</strong> {{ more[1] }}
            </p>
          }
        </div>
        <button slot="footer" type="button" appButton data-closes (click)="chosen.set(undefined)">
          Close
        </button>
      </bootstrap-modal>
    } @else {
      <bootstrap-modal [isOpen]="true">
        <h2 slot="header">Choose how to connect your device</h2>
        <div slot="content" class="ways">
          @for (way of ways; track way.title) {
            <button type="button" class="way" (click)="chosen.set(way)">
              <app-icon [name]="way.icon" />
              <span>
                <strong>{{ way.title }}</strong>
                {{ way.text }}
              </span>
              <app-icon name="chevron-right" />
            </button>
          }
        </div>
        <button slot="footer" type="button" appButton data-closes (click)="cancelled.emit()">Cancel</button>
      </bootstrap-modal>
    }
  `,
  styleUrl: './pairing-clarity-modal.component.css',
})
export class PairingClarityModalComponent {
  readonly cancelled = output<void>();

  protected readonly ways = connectionWays;
  protected readonly chosen = signal<ConnectionWay | undefined>(undefined);
}
