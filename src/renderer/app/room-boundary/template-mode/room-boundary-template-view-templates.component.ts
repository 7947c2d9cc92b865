/*
 * Runs the page of saved spaces: selecting one for the open camera, applying, deleting, importing,
 * and trying one out in a preview window. The selection is derived from the user's `choice` or
 * else the store's default, and the size, the Apply button and the preview's refusal follow from
 * it. The constructor starts the loading and two device queries side by side, and the page works
 * with what has been answered so far. Apply, delete and import go through `trying`, which turns a
 * rejection into a log entry and a message.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { type RoomBoundaryTemplate, WindowType, enumGalleryVideoMode } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { DevicesService } from '../../devices/devices.service';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { type Question, QuestionsService, notice } from '../../controls/dialogs/questions.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { OwnWindow } from '../../window/own-window';
import { WindowService } from '../../window/window.service';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { AppliedModalComponent } from '../applied-modal.component';
import { boundaryOf } from '../lengths';
import { exclamation, noPreviewText } from '../refusal-notice';
import { RoomBoundaryRequests } from '../room-boundary-requests';
import { RoomBoundaryStore } from '../room-boundary-store';
import { RoomBoundaryTemplatePreviewComponent } from '../room-boundary-template-preview.component';
import { UnitSwitchComponent } from '../unit-switch.component';
import { RenameTemplateComponent } from './rename-template.component';
import { RoomBoundaryTemplateExportComponent } from './room-boundary-template-export.component';

/** The saved spaces: one of them, or none, is in use by the camera whose settings are open. */
@Component({
  selector: 'app-room-boundary-template-view-templates',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AppliedModalComponent,
    BootstrapModalComponent,
    ButtonComponent,
    IconComponent,
    RenameTemplateComponent,
    RoomBoundaryTemplateExportComponent,
    RoomBoundaryTemplatePreviewComponent,
    TooltipDirective,
    UnitSwitchComponent,
  ],
  providers: [RoomBoundaryStore],
  templateUrl: './room-boundary-template-view-templates.component.html',
  styleUrl: './room-boundary-template-view-templates.component.css',
})
export class RoomBoundaryTemplateViewTemplatesComponent {
  /**
   * Provided by this component, so the rename and export dialogs in its template inject the same
   * instance and see the same list.
   */
  protected readonly store = inject(RoomBoundaryStore);
  protected readonly settings = inject(OpenSettings);
  protected readonly preview = new OwnWindow(WindowType.RoomBoundaryTemplatePreviewModal);
  private readonly windows = inject(WindowService);
  private readonly devices = inject(DevicesService);
  private readonly requests = inject(RoomBoundaryRequests);
  private readonly questions = inject(QuestionsService);
  private readonly log = inject(LoggingService);

  /** What the user has chosen: an id, or `null` for no space. Until then it is what the camera uses. */
  private readonly choice = signal<string | null | undefined>(undefined);
  /**
   * `undefined` and `null` differ here: the first falls back to the space in use, the second is
   * the user's "None" and matches no id. With "a" in use, no choice selects "a", the choice "b"
   * selects "b", and `null` selects nothing. A chosen id that has left the list, as after a
   * deletion, selects nothing either.
   */
  protected readonly selected = computed(() => {
    const id = this.choice() === undefined ? this.store.defaultTemplate()?.id : this.choice();
    return this.store.allTemplates().find((template) => template.id === id);
  });
  /**
   * `boundaryOf` needs an object, so a nameless one stands in when nothing is selected.
   */
  protected readonly size = computed(() => boundaryOf(this.selected() ?? { name: '' }));
  private readonly isLoading = signal(true);
  /** Neither the user nor the camera has told yet. That isn't "None", which would take the camera's space away. */
  protected readonly isUnknown = computed(
    () => this.isLoading() && this.choice() === undefined && !this.store.defaultTemplate(),
  );
  /**
   * Apply needs an idle page, a known state and a selection that differs from the space in use.
   * With "a" in use, "a" gives false, while "b" and "None" give true. With nothing in use, even
   * "None" can be applied, as `!inUse` settles it.
   */
  protected readonly canApply = computed(() => {
    const inUse = this.store.defaultTemplate();
    return this.work() === 'none' && !this.isUnknown() && (!inUse || inUse.id !== this.selected()?.id);
  });

  /**
   * Apply and import share this, so `canApply` is false during either; a deletion doesn't touch
   * it.
   */
  protected readonly work = signal<'none' | 'applying' | 'importing'>('none');
  protected readonly applied = signal<string | undefined>(undefined);
  protected readonly renamed = signal<RoomBoundaryTemplate | undefined>(undefined);
  protected readonly isExporting = signal(false);

  /**
   * Stays false until a mode has arrived that the enum contains. A failed query leaves it so, and
   * the preview remains refused.
   */
  private readonly hasPreview = signal(false);
  private readonly wasStreaming = signal(false);
  /**
   * The device's own status wins, even when it is `false`; the answer of the single query at the
   * start counts only while the device carries none.
   */
  private readonly isInUse = computed(
    () => this.store.device().streamingStatus?.isStreaming ?? this.wasStreaming(),
  );
  /** Empty when the preview can be opened. */
  protected readonly previewRefusal = computed(() => {
    // The order decides which reason is shown when several hold. Streaming is no obstacle while
    // the preview window is open, so another space can still be sent to it.
    if (!this.hasPreview()) return noPreviewText;
    if (!this.selected()) return "Preview isn't available for Roomwise - None.";
    if (this.isInUse() && !this.preview.isOpen())
      return "Preview isn't available when the Morva Vidora 50 is in use.";
    return '';
  });

  constructor() {
    const { deviceId } = this.store.device();
    // `inject` must run here, synchronously in the constructor: after the `await` inside `load`
    // there would be no injection context left.
    void this.load(inject(DestroyRef));
    // `in` asks for a key of the enum object. The empty rejection handler keeps a failure from
    // becoming an unhandled rejection, and the signal keeps its `false`; the query below does the
    // same.
    void this.requests.getScenaraMode(deviceId).then(
      (mode) => this.hasPreview.set(mode in enumGalleryVideoMode),
      () => undefined,
    );
    void this.devices.getDeviceStreamingStatus(deviceId).then(
      (isStreaming) => this.wasStreaming.set(isStreaming),
      () => undefined,
    );
  }

  /** Whoever has left meanwhile wants to know nothing of it. */
  private async load(page: DestroyRef): Promise<void> {
    try {
      await this.store.load();
    } catch (error) {
      this.log.error('room-boundary-template-view-templates.component', 'load', error);
      if (!page.destroyed) void this.questions.ask(exclamation('Unknown error. Try again.'));
    }
    // Also set after a failure. Without a choice or a default, `isUnknown` then turns false and
    // the page counts as showing "None".
    this.isLoading.set(false);
  }

  protected select(template: RoomBoundaryTemplate | undefined): void {
    // "None" has to become `null`: `undefined` would read as no choice yet and bring the camera's
    // space back.
    this.choice.set(template?.id ?? null);
  }

  protected async showPreview(template: RoomBoundaryTemplate): Promise<void> {
    const { deviceId, deviceName } = this.store.device();
    // Kept apart from the camera fields because it goes out twice: merged with them as the payload
    // for opening, then alone as the message.
    const space = { ...boundaryOf(template), templateName: template.name };
    try {
      const id = await this.preview.open({ deviceId, deviceName, ...space });
      // One that was open already shows the former space.
      await this.windows.messageWindow(id, space);
    } catch (error) {
      this.log.error(
        'room-boundary-template-view-templates.component',
        'The preview could not be opened',
        error,
      );
    }
  }

  protected async apply(): Promise<void> {
    // Taken before the wait, since the selection may change during the upload and `applied` has to
    // name the space that was sent.
    const template = this.selected();
    this.work.set('applying');
    // A failed upload comes back as `false` instead of an exception, so the line that resets
    // `work` is reached in both cases.
    const isDone = await this.trying(
      () => this.store.applyTemplate(template),
      exclamation('Upload error. Try again.'),
    );
    if (isDone) this.applied.set(template?.name ?? 'None');
    this.work.set('none');
  }

  protected async delete(template: RoomBoundaryTemplate): Promise<void> {
    const isSure = await this.questions.ask({
      title: `Delete “${template.name}”?`,
      answers: [
        { text: 'Cancel', value: false },
        { text: 'Delete', value: true, look: 'primary' },
      ],
    });
    // Only a truthy answer deletes; with any other the template is left alone.
    if (isSure)
      await this.trying(() => this.store.deleteTemplate(template), exclamation('Unknown error. Try again.'));
  }

  protected async import(): Promise<void> {
    this.work.set('importing');
    await this.trying(
      async () => {
        const result = await this.store.importTemplates();
        // An import without a result passes in silence. The report isn't awaited, so `work`
        // returns to "none" while it may still be on screen.
        if (result) void this.questions.ask(outcomeOf(result));
      },
      exclamation('An error occurred while importing.', 'Try again.'),
    );
    this.work.set('none');
  }

  /**
   * Tells by its boolean whether the work succeeded, so that callers need no `catch`. The
   * complaint serves twice: its title goes into the log, the whole of it to the user, whose answer
   * isn't waited for.
   */
  private async trying(work: () => Promise<void>, complaint: Question<void>): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (error) {
      this.log.error('room-boundary-template-view-templates.component', complaint.title, error);
      void this.questions.ask(complaint);
      return false;
    }
  }
}

interface ImportResult {
  readonly templatesToImport: readonly RoomBoundaryTemplate[];
  readonly multipleExistingTemplates: boolean;
}

/**
 * One added space is enough for a success that lists the new names, and the flag then goes unread.
 * Only with an empty list does it count, choosing between the plural and the singular text.
 */
function outcomeOf({ templatesToImport: added, multipleExistingTemplates }: ImportResult): Question<void> {
  if (added.length > 0)
    return { ...notice('Import successful'), icon: 'success', list: added.map(({ name }) => name) };
  return exclamation(
    multipleExistingTemplates
      ? 'The imported Roomwises already exist.'
      : 'The imported Roomwise already exists.',
  );
}
