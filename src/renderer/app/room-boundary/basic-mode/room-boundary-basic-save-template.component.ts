/*
 * Takes the name of the new space, shows a preview with the size from the store, and lets the
 * store save it. The form and the store share the `templateName` signal, so the name isn't passed
 * along. A successful save changes the store's `basicFlowState`, and that opens the applied
 * dialog; a failure leaves the state alone, so the user can try again.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ButtonComponent } from '../../controls/button/button.component';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { LoggingService } from '../../window/logging.service';
import { AppliedModalComponent } from '../applied-modal.component';
import { refusalNotice } from '../refusal-notice';
import { shortDate } from '../short-date';
import { RoomBoundaryStore } from '../room-boundary-store';
import { RoomBoundaryTemplatePreviewComponent } from '../room-boundary-template-preview.component';
import { SpaceNameComponent, isUsableName } from '../space-name.component';
import { UnitSwitchComponent } from '../unit-switch.component';

/** The second page of a new space: its name. Then the camera uses it. */
@Component({
  selector: 'app-room-boundary-basic-save-template',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AppliedModalComponent,
    ButtonComponent,
    FormsModule,
    RoomBoundaryTemplatePreviewComponent,
    SpaceNameComponent,
    UnitSwitchComponent,
  ],
  template: `
    <p>Enter a name for the Roomwise and apply it to the Morva Vidora 50.</p>
    <div class="sides">
      <app-room-boundary-template-preview [date]="today" [width]="store.width()" [depth]="store.depth()" />
      <form id="new-space" class="naming" (ngSubmit)="save()">
        <app-space-name [(name)]="store.templateName" />
        <app-unit-switch />
      </form>
    </div>
    <footer>
      <button type="button" appButton data-closes (click)="store.basicFlowState.set('DEFINE_BOUNDARY_BASIC')">
        Back
      </button>
      <button
        type="submit"
        form="new-space"
        appButton="primary"
        [busy]="isSaving()"
        [disabled]="isSaving() || !isUsableName(store.templateName())"
      >
        Apply
      </button>
    </footer>
    @if (store.basicFlowState() === 'BOUNDARY_SUCCESSFULLY_DEFINED') {
      <app-applied-modal [name]="store.templateName() + ' / ' + day" (closed)="settings.closeDialog()" />
    }
  `,
  styleUrl: './new-space.css',
})
export class RoomBoundaryBasicSaveTemplateComponent {
  protected readonly store = inject(RoomBoundaryStore);
  protected readonly settings = inject(OpenSettings);
  private readonly questions = inject(QuestionsService);
  private readonly log = inject(LoggingService);

  /**
   * A template reaches only members of its class, hence this reference to the imported function.
   */
  protected readonly isUsableName = isUsableName;
  protected readonly isSaving = signal(false);
  /**
   * Taken once, so the preview and the applied dialog show the same day even past midnight. It
   * must stay above `day`, since fields are initialized in order.
   */
  protected readonly today = new Date();
  protected readonly day = shortDate(this.today);

  /**
   * The store turns metres into centimetres: 4.5 becomes 450. While `isSaving` is true the button
   * is disabled, which keeps a second click from saving twice.
   */
  protected async save(): Promise<void> {
    this.isSaving.set(true);
    try {
      await this.store.saveTemplate();
    } catch (error) {
      this.log.error('room-boundary-basic-save-template.component', 'save', error);
      // Not awaited, so the button is released while the notice is still open.
      void this.questions.ask(refusalNotice(error));
    }
    // Reached after a failure too, because the `catch` doesn't throw again.
    this.isSaving.set(false);
  }
}
