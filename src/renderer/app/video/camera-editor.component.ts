import {
  ChangeDetectionStrategy,
  Component,
  type OnDestroy,
  type OnInit,
  inject,
  input,
  signal,
} from '@angular/core';
import { BusyComponent } from '../busy/busy.component';
import { ButtonComponent } from '../button/button.component';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { BootstrapModalComponent } from '../dialogs/bootstrap-modal.component';
import { LoggingService } from '../logging.service';
import { ToastService } from '../toasts/toast.service';
import { TooltipDirective } from '../tooltip/tooltip.directive';
import { VideoPreviewComponent } from './video-preview.component';

/** Each fails when the camera refuses. */
export interface CameraEdit {
  /** Remembers how the camera stands, and makes it show what is edited. */
  begin(): Promise<void>;
  save(): Promise<void>;
  /** The camera stands again as it did. */
  restore(): Promise<void>;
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
        <button type="button" appButton data-closes [disabled]="step() === 'ending'" (click)="cancel()">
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
export class CameraEditorComponent implements OnInit, OnDestroy {
  /** Also tells the user later what has been saved. */
  readonly name = input.required<string>();
  readonly edit = input.required<CameraEdit>();
  readonly hasChanges = input.required<boolean>();

  protected readonly settings = inject(OpenSettings);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);
  protected readonly step = signal<'beginning' | 'failed' | 'editing' | 'saving' | 'ending'>('beginning');

  async ngOnInit(): Promise<void> {
    const hasBegun = await this.trying('begin');
    if (this.step() === 'beginning') this.step.set(hasBegun ? 'editing' : 'failed');
  }

  /** The settings were left in another way. */
  ngOnDestroy(): void {
    if (this.step() !== 'ending') void this.trying('restore');
  }

  protected async save(): Promise<void> {
    this.step.set('saving');
    if (await this.trying('save')) {
      this.settings.addSaved(this.name());
      this.close();
    } else {
      this.toasts.alert('An error occured while saving');
      this.step.set('editing');
    }
  }

  /** A camera that doesn't answer keeps nobody in the dialog. */
  protected async cancel(): Promise<void> {
    this.step.set('ending');
    await this.trying('restore');
    this.close();
  }

  private close(): void {
    this.step.set('ending');
    this.settings.closeDialog();
  }

  private async trying(what: keyof CameraEdit): Promise<boolean> {
    try {
      await this.edit()[what]();
      return true;
    } catch (error) {
      this.log.error('camera-editor.component', what, error);
      return false;
    }
  }
}
