/*
 * Offers the saved spaces as checkboxes and hands the ticked ones to `exportTemplates`. Only ids
 * are kept, in `ticked`; `chosen` joins them with the current list, and the checkboxes, "Select
 * all" and the Export button follow from it. A truthy answer closes the dialog and reports
 * success, a falsy one leaves it open without a word, and a rejection leaves it open with a
 * notice.
 */
import { ChangeDetectionStrategy, Component, computed, inject, output, signal } from '@angular/core';
import { type RoomBoundaryTemplate } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { QuestionsService, notice } from '../../controls/dialogs/questions.service';
import { LoggingService } from '../../window/logging.service';
import { exclamation } from '../refusal-notice';
import { RoomBoundaryRequests } from '../room-boundary-requests';
import { RoomBoundaryStore } from '../room-boundary-store';

/** Writes the saved spaces that the user ticks into a file. */
@Component({
  selector: 'app-room-boundary-template-export',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    <bootstrap-modal [isOpen]="true">
      <h2 slot="header">Export Roomwises</h2>
      <div slot="content">
        <label class="all">
          <input #all type="checkbox" [checked]="isAll()" (change)="toggleAll(all.checked)" /> Select all
        </label>
        @for (space of spaces(); track space.id) {
          <label>
            <input type="checkbox" [checked]="chosen().includes(space)" (change)="toggle(space)" />
            <span>{{ space.name }}</span>
          </label>
        }
      </div>
      <ng-container slot="footer">
        <button type="button" appButton data-closes (click)="closed.emit()">Cancel</button>
        <button
          type="button"
          appButton="primary"
          [busy]="isExporting()"
          [disabled]="isExporting() || chosen().length === 0"
          (click)="export()"
        >
          Export
        </button>
      </ng-container>
    </bootstrap-modal>
  `,
  styles: `
    label {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      padding: var(--space-2) 0;
      cursor: pointer;
    }

    .all {
      border-bottom: 1px solid var(--line);
      margin-bottom: var(--space-2);
    }

    span {
      overflow-wrap: anywhere;
    }
  `,
})
export class RoomBoundaryTemplateExportComponent {
  readonly closed = output();

  private readonly requests = inject(RoomBoundaryRequests);
  private readonly questions = inject(QuestionsService);
  private readonly log = inject(LoggingService);

  /**
   * The store isn't provided here but comes from a parent injector, and this is its signal, not a
   * copy: changes to the list show up in the open dialog.
   */
  protected readonly spaces = inject(RoomBoundaryStore).allTemplates;
  /** By their ids: the list is read anew while the camera still tells which space it uses. */
  private readonly ticked = signal<readonly (string | undefined)[]>([]);
  /** In the order of the list. */
  protected readonly chosen = computed(() => this.spaces().filter(({ id }) => this.ticked().includes(id)));
  /**
   * Comparing counts is enough, because `chosen` is a subset of `spaces`: two ticked of three
   * gives 2 === 3, false. An empty list gives 0 === 0, true, yet Export stays disabled as nothing
   * is chosen.
   */
  protected readonly isAll = computed(() => this.chosen().length === this.spaces().length);
  protected readonly isExporting = signal(false);

  protected toggleAll(isOn: boolean): void {
    // Takes the ids that the list has at this moment; a space that joins later isn't ticked by it.
    this.ticked.set(isOn ? this.spaces().map(({ id }) => id) : []);
  }

  protected toggle({ id }: RoomBoundaryTemplate): void {
    // Builds a new array each time, as a signal given the same array wouldn't notify. From [a, b],
    // toggling a gives [b], and once more gives [b, a]; `chosen` still follows the list. An id
    // whose space has left the list may remain here, and `chosen` passes over it.
    this.ticked.update((ticked) =>
      ticked.includes(id) ? ticked.filter((other) => other !== id) : [...ticked, id],
    );
  }

  protected async export(): Promise<void> {
    // Set before the first `await`, so that the button is busy and disabled for the whole request.
    this.isExporting.set(true);
    try {
      if (await this.requests.exportTemplates([...this.chosen()])) {
        this.closed.emit();
        // Not awaited, so the method ends without waiting for the user to dismiss the notice.
        void this.questions.ask({ ...notice('Export successful'), icon: 'success' });
      }
    } catch (error) {
      this.log.error('room-boundary-template-export.component', 'export', error);
      void this.questions.ask(exclamation('An error occurred while exporting. Try again.'));
    }
    // Runs after success, a falsy answer and a failure alike, because the `catch` doesn't throw
    // again.
    this.isExporting.set(false);
  }
}
