/*
 * Shows the name of the applied space with a success picture and a single button. It keeps no
 * state: the name comes in, and the click on OK goes out as `closed`.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ButtonComponent } from '../controls/button/button.component';
import { BootstrapModalComponent } from '../controls/dialogs/bootstrap-modal.component';

/** Confirms that the camera uses a space. */
@Component({
  selector: 'app-applied-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    <bootstrap-modal size="small" [isOpen]="true">
      <h2 slot="header">Roomwise applied</h2>
      <div slot="content" class="content">
        <p>{{ name() }}</p>
        <img src="assets/images/success.svg" alt="Success icon" />
      </div>
      <button slot="footer" type="button" appButton="primary" data-closes (click)="closed.emit()">OK</button>
    </bootstrap-modal>
  `,
  styles: `
    .content {
      display: grid;
      justify-items: center;
      gap: var(--space-4);
    }

    p {
      justify-self: start;
      overflow-wrap: anywhere;
    }

    img {
      width: 7rem;
    }
  `,
})
export class AppliedModalComponent {
  readonly name = input.required<string>();
  /**
   * The template holds `isOpen` at true, so the parent has to remove this component when it hears
   * this.
   */
  readonly closed = output();
}
