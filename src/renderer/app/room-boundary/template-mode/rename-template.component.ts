/*
 * Gives a saved space another name, in a modal that is open for as long as the component exists.
 * Submitting the form runs `save`, which hands the template and the typed name to the store.
 * Success emits `closed`; failure keeps the dialog up with a reason in `refusal`, which the next
 * edit of the name clears.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { type RoomBoundaryTemplate } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { FocusHistoryService } from '../../controls/focus-history.service';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { LoggingService } from '../../window/logging.service';
import { duplicateText, isDuplicate } from '../refusal-notice';
import { RoomBoundaryStore } from '../room-boundary-store';
import { SpaceNameComponent, isUsableName } from '../space-name.component';

@Component({
  selector: 'app-rename-template',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent, FormsModule, SpaceNameComponent],
  template: `
    <bootstrap-modal [isOpen]="true">
      <h2 slot="header">Edit Roomwise name</h2>
      <form slot="content" id="rename-space" (ngSubmit)="save()">
        <app-space-name
          [name]="name()"
          [refusal]="refusal()"
          (nameChange)="name.set($event); refusal.set('')"
        />
      </form>
      <ng-container slot="footer">
        <button type="button" appButton data-closes (click)="closed.emit()">Cancel</button>
        <button
          type="submit"
          form="rename-space"
          appButton="primary"
          [disabled]="!isUsableName(name()) || name() === template().name || !!refusal()"
        >
          Save
        </button>
      </ng-container>
    </bootstrap-modal>
  `,
})
export class RenameTemplateComponent {
  readonly template = input.required<RoomBoundaryTemplate>();
  readonly closed = output();

  private readonly store = inject(RoomBoundaryStore);
  private readonly log = inject(LoggingService);
  private readonly focusHistory = inject(FocusHistoryService);
  /**
   * The template can reach only members of the class, hence the imported function is held here.
   */
  protected readonly isUsableName = isUsableName;
  /**
   * A writable draft that starts as the present name. If another `template` comes in, the draft
   * falls back to that one's name and the typed text is gone.
   */
  protected readonly name = linkedSignal(() => this.template().name);
  protected readonly refusal = signal('');

  protected async save(): Promise<void> {
    try {
      await this.store.renameTemplate(this.template(), this.name());
      // Reached only once the store has accepted the name; a rejection skips it, so the dialog and
      // the typed text remain.
      this.closed.emit();
    } catch (error) {
      this.log.error('rename-template.component', 'save', error);
      // A duplicate has its own text, since another name cures it. Either text disables Save until
      // the name is edited.
      this.refusal.set(isDuplicate(error) ? duplicateText : 'Unknown error. Try again.');
      this.focusHistory.goBack(); // "Save" can't be pressed before the name has changed
    }
  }
}
