/*
 * Shows the setup instructions in one of two forms, chosen by `isFirst`. When they opened by
 * themselves, there is a checkbox to stop that and a button to go back; otherwise only OK remains.
 * The checkbox only fills a signal, whose value leaves with `closed`; storing it is left to the
 * parent.
 */
import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';
import { ButtonComponent } from '../../controls/button/button.component';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';

/** How a new space is set up. Who has opened them needs no way back and no way to be rid of them. */
@Component({
  selector: 'app-room-boundary-instructions',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    <bootstrap-modal [isOpen]="true" [headerWithPadding]="false">
      <div slot="header">
        <img src="assets/images/room-boundary/room-boundary-define-instructions-room.jpg" alt="" />
        <h2>Roomwise setup</h2>
      </div>
      <div slot="content" class="content">
        <p>Enter the <b>depth</b> and <b>width</b> of the meeting room.</p>
        <p>
          Use the video preview to test the Roomwise. People within the defined space will be indicated with a
          green circle. People outside the defined space will be indicated with a red circle.
        </p>
        <p>For the best experience, ensure the <b>Field of view</b> setting is set to 180°</p>
      </div>
      <ng-container slot="footer">
        @if (isFirst()) {
          <label>
            <input #enough type="checkbox" (change)="isEnough.set(enough.checked)" /> Don’t show again
          </label>
          <button type="button" appButton (click)="left.emit()">Back</button>
        }
        <button type="button" appButton="primary" data-closes (click)="closed.emit(isEnough())">OK</button>
      </ng-container>
    </bootstrap-modal>
  `,
  styles: `
    img {
      display: block;
      width: 100%;
    }

    h2 {
      padding: var(--space-5) var(--space-5) var(--space-3);
    }

    .content {
      display: grid;
      gap: var(--space-3);
    }

    label {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      margin-right: auto;
    }
  `,
})
export class InstructionsComponent {
  /** They have opened by themselves. */
  readonly isFirst = input.required<boolean>();
  /** With the wish not to see them again. */
  readonly closed = output<boolean>();
  /**
   * Back was pressed, which is possible only when `isFirst` is true. It carries no value, so a
   * tick in the checkbox is dropped.
   */
  readonly left = output();

  /**
   * Stays false when the checkbox is not rendered, so OK then emits `closed` with false and no
   * wish is changed.
   */
  protected readonly isEnough = signal(false);
}
