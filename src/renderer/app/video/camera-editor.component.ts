import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  inject,
  input,
  signal,
} from '@angular/core';
import { BusyComponent } from '../controls/busy.component';
import { ButtonComponent } from '../controls/button/button.component';
import { protectEdits } from '../devices/protect-edits';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { BootstrapModalComponent } from '../controls/dialogs/bootstrap-modal.component';
import { LoggingService } from '../window/logging.service';
import { ToastService } from '../controls/toasts/toast.service';
import { TooltipDirective } from '../controls/tooltip/tooltip.directive';
import { type CameraGuard } from './camera-guard';
import { VideoPreviewComponent } from './video-preview.component';

export interface CameraEdit {
  /** The edit changes the camera through it only. */
  readonly camera: CameraGuard;
  /** Makes the camera show what is edited. Fails, as `save` does, when the camera refuses. */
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
  imports: [BootstrapModalComponent, BusyComponent, ButtonComponent, TooltipDirective, VideoPreviewComponent],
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
      <div slot="content">
        @switch (step()) {
          @case ('beginning') {
            <app-busy role="status">Waiting for the camera…</app-busy>
          }
          @case ('failed') {
            <p role="alert">The camera does not answer. Disconnect it and connect it again.</p>
          }
          @default {
            <ng-content />
          }
        }
      </div>
      <ng-container slot="footer">
        <ng-content select="[slot=actions]" />
        <button
          type="button"
          appButton
          data-closes
          [busy]="step() === 'ending'"
          [disabled]="step() === 'ending'"
          (click)="close()"
        >
          Cancel
        </button>
        <button
          type="button"
          appButton="primary"
          appTooltip="Save as default settings to the camera"
          [busy]="step() === 'saving'"
          [disabled]="step() !== 'editing' || !hasChanges()"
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
  protected readonly step = signal<'beginning' | 'failed' | 'editing' | 'saving' | 'ending'>('beginning');

  constructor() {
    protectEdits(
      () => this.settings.device().deviceId,
      () => this.step() === 'editing' && this.hasChanges(),
    );
  }

  async ngOnInit(): Promise<void> {
    const hasBegun = await this.trying('begin');
    if (this.step() === 'beginning') this.step.set(hasBegun ? 'editing' : 'failed');
  }

  protected async save(): Promise<void> {
    this.step.set('saving');
    if (await this.trying('save')) {
      this.settings.addSaved(this.name());
      await this.close();
    } else {
      this.toasts.alert('An error occured while saving');
      this.step.set('editing');
    }
  }

  protected async close(): Promise<void> {
    this.step.set('ending');
    await this.edit().camera.putBack();
    if (!this.destroyRef.destroyed) this.settings.closeDialog();
  }

  private async trying(what: 'begin' | 'save'): Promise<boolean> {
    try {
      await this.edit()[what]();
      return true;
    } catch (error) {
      this.log.error('camera-editor.component', what, error);
      return false;
    }
  }
}
