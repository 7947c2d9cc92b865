import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  inject,
  input,
  signal,
} from '@angular/core';
import { ButtonComponent } from '../controls/button/button.component';
import { protectEdits } from '../devices/protect-edits';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { BootstrapModalComponent } from '../controls/dialogs/bootstrap-modal.component';
import { LoggingService } from '../window/logging.service';
import { ToastService } from '../controls/toasts/toast.service';
import { TooltipDirective } from '../controls/tooltip/tooltip.directive';
import { type CameraGuard } from './camera-guard';
import { CameraPart, CameraPartComponent } from './camera-part.component';
import { VideoPreviewComponent } from './video-preview.component';

export interface CameraEdit {
  /** The edit changes the camera through it only. */
  readonly camera: CameraGuard;
  /** Makes the camera show what is edited; may be tried again. Fails, as `save` does, when the camera refuses. */
  begin(): Promise<void>;
  save(): Promise<void>;
}

/**
 * The dialog in which something that the camera has stored is changed while its picture is watched. The sliders stand
 * inside, other buttons in the slot "actions".
 */
@Component({
  selector: 'app-camera-editor',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BootstrapModalComponent,
    ButtonComponent,
    CameraPartComponent,
    TooltipDirective,
    VideoPreviewComponent,
  ],
  template: `
    <bootstrap-modal [isOpen]="true">
      <h2 slot="header">{{ name() }}</h2>
      <app-video-preview
        slot="preview"
        takeOver="here"
        canPopOut
        [deviceId]="settings.device().deviceId"
        [deviceName]="settings.device().deviceName"
      />
      <app-camera-part slot="content" [part]="part"><ng-content /></app-camera-part>
      <ng-container slot="footer">
        <ng-content select="[slot=actions]" />
        <button
          type="button"
          appButton
          data-closes
          [busy]="work() === 'ending'"
          [disabled]="work() === 'ending'"
          (click)="close()"
        >
          Cancel
        </button>
        <button
          type="button"
          appButton="primary"
          appTooltip="Save as default settings to the camera"
          [busy]="work() === 'saving'"
          [disabled]="!isEditing() || !hasChanges()"
          (click)="save()"
        >
          Save
        </button>
      </ng-container>
    </bootstrap-modal>
  `,
  styles: `
    app-video-preview {
      flex: none;
      height: 12rem;
    }

    [slot='content'] {
      padding-top: var(--space-4);
    }
  `,
})
export class CameraEditorComponent implements OnInit {
  /** Also tells the user later what has been saved. */
  readonly name = input.required<string>();
  readonly edit = input.required<CameraEdit>();
  readonly hasChanges = input.required<boolean>();

  protected readonly settings = inject(OpenSettings);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);
  private readonly destroyRef = inject(DestroyRef);
  protected part!: CameraPart;
  protected readonly work = signal<'none' | 'saving' | 'ending'>('none');
  /** The user can change something: the camera is neither waited for nor on its way back. */
  readonly isEditing = () => this.part.step() === 'ready' && this.work() === 'none';

  constructor() {
    protectEdits(
      () => this.settings.device().deviceId,
      () => this.isEditing() && this.hasChanges(),
    );
  }

  ngOnInit(): void {
    this.part = new CameraPart(
      () => this.edit().begin(),
      (error) => this.logFailure(error),
    );
  }

  protected async save(): Promise<void> {
    this.work.set('saving');
    try {
      await this.edit().save();
      this.settings.addSaved(this.name());
      await this.close(true);
    } catch (error) {
      this.logFailure(error);
      this.toasts.alert('An error occured while saving');
      this.work.set('none');
    }
  }

  protected async close(isSaved = false): Promise<void> {
    this.work.set('ending');
    const isBack = await this.edit().camera.putBack();
    if (this.destroyRef.destroyed) return;
    // After "Save" it would read as if that had failed.
    if (!isBack && !isSaved) this.toasts.alert('An error occured');
    this.settings.closeDialog();
  }

  private logFailure(error: unknown): void {
    this.log.error('camera-editor.component', this.name(), error);
  }
}
