/*
 * Leads through two steps in one component: a list of the ways to connect, then the steps of the
 * way that was clicked. The signal `way` alone decides which of them shows. As the loop in the
 * template tracks its title, a change of `way` destroys the dialog and builds a new one.
 */
import { ChangeDetectionStrategy, Component, output, signal } from '@angular/core';
import { ButtonComponent } from '../controls/button/button.component';
import { BootstrapModalComponent } from '../controls/dialogs/bootstrap-modal.component';
import { IconComponent } from '../controls/icon/icon.component';
import { type ConnectionWay, connectionWays } from './connection-ways';

/** Explains to users who see no device how theirs is connected. */
@Component({
  selector: 'app-pairing-clarity-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent, IconComponent],
  template: `
    <!-- A new dialog for each step takes the focus to its beginning. -->
    @for (chosen of [way()]; track chosen?.title) {
      <bootstrap-modal canClose [isOpen]="true" (closing)="back()">
        <h2 slot="header">
          @if (chosen) {
            <app-icon [name]="chosen.icon" /> {{ chosen.stepsTitle }}
          } @else {
            Choose how to connect your device
          }
        </h2>
        <div slot="content">
          @if (chosen) {
            <ol>
              @for (step of chosen.steps; track step) {
                <li>{{ step }}</li>
              }
            </ol>
            @if (chosen.more; as more) {
              <p class="more">
                <strong>{{ more[0] }}</strong> {{ more[1] }}
              </p>
            }
          } @else {
            <div class="ways" cdkFocusInitial>
              @for (each of ways; track each.title) {
                <button type="button" class="way" (click)="way.set(each)">
                  <app-icon [name]="each.icon" />
                  <span>
                    <strong>{{ each.title }}</strong>
                    {{ each.text }}
                  </span>
                  <app-icon name="chevron-right" />
                </button>
              }
            </div>
          }
        </div>
        <button slot="footer" type="button" appButton (click)="back()">
          {{ chosen ? 'Close' : 'Cancel' }}
        </button>
      </bootstrap-modal>
    }
  `,
  styleUrl: './pairing-clarity-modal.component.css',
})
export class PairingClarityModalComponent {
  /**
   * Emitted from the list only, not when the steps are left. `isOpen` is constantly true in the
   * template, so the parent has to take this component away.
   */
  readonly cancelled = output<void>();

  protected readonly ways = connectionWays;
  /** The one whose steps are shown. */
  protected readonly way = signal<ConnectionWay | undefined>(undefined);

  /**
   * Serves both the footer button and the closing of the dialog itself. With a way chosen, the
   * first call clears it and the list returns; the second call finds none and cancels. Closing the
   * steps therefore takes the user back to the list, not out of the dialog.
   */
  protected back(): void {
    if (this.way()) this.way.set(undefined);
    else this.cancelled.emit();
  }
}
