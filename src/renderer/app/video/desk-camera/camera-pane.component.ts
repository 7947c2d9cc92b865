/*
 * Frames a group of sliders with a button for the preview window, the loading state of the camera,
 * and the buttons to restore and save. The pane around it supplies both actions as functions, and
 * run carries either of them out: it locks the buttons, waits for the answer and shows the
 * matching text. The sliders come from outside, but their values are watched here so that an old
 * message disappears when one changes.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal, signal } from '@angular/core';
import { ButtonComponent } from '../../controls/button/button.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { CameraPartComponent } from '../camera-part.component';
import { FooterHybridComponent } from './footer-hybrid.component';
import { CameraSlidersService } from './camera-sliders.service';

/** What the panes of the camera settings have in common; each puts its sliders in. */
@Component({
  selector: 'app-camera-pane',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, CameraPartComponent, FooterHybridComponent, TooltipDirective],
  template: `
    <footer-hybrid />
    @if (camera.part(); as part) {
      <app-camera-part [part]="part">
        <div class="sliders"><ng-content /></div>
        <p class="outcome" role="status" [class.failed]="!outcome().isDone">{{ outcome().text }}</p>
        <div class="buttons">
          <button
            type="button"
            appButton
            appTooltip="Restore to factory settings"
            [disabled]="isBusy()"
            (click)="run(restore(), 'Restored to factory settings.', 'The camera could not be restored.')"
          >
            Restore
          </button>
          <button
            type="button"
            appButton="primary"
            appTooltip="Save as default settings to the camera"
            [disabled]="isBusy()"
            (click)="run(save(), 'Saved to the camera.', 'The settings could not be saved to the camera.')"
          >
            Save to Camera
          </button>
        </div>
      </app-camera-part>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--space-5);
      min-height: 100%;
      padding: var(--space-5);
    }

    footer-hybrid:empty {
      display: none;
    }

    app-camera-part {
      display: flex;
      flex: 1;
      flex-direction: column;
      gap: var(--space-5);
    }

    .sliders {
      display: grid;
      gap: var(--space-3);
    }

    .buttons {
      display: flex;
      justify-content: flex-end;
      gap: var(--space-3);
    }

    .outcome {
      margin-top: auto;
      color: var(--success);
      text-align: end;
    }

    .outcome.failed {
      color: var(--danger);
    }
  `,
})
export class CameraPaneComponent {
  /** They answer whether the camera did it. */
  readonly restore = input.required<() => Promise<boolean>>();
  /**
   * The template reads the input to get the function and hands it to run, which is the one to call
   * it.
   */
  readonly save = input.required<() => Promise<boolean>>();

  protected readonly camera = inject(CameraSlidersService);
  /**
   * Public because a pane can read it through a template reference and lock its sliders during the
   * work.
   */
  readonly isBusy = signal(false);
  /** How the last of both went, until a slider is moved. */
  protected readonly outcome = linkedSignal({
    // A new array is built whenever either list changes, so it never equals the one before and the
    // outcome is reset each time.
    source: () => [this.camera.cameraControls(), this.camera.ptzControls()],
    // An empty text counts as done, which keeps the failure colour off a message that isn't there.
    computation: () => ({ isDone: true, text: '' }),
  });

  /**
   * A failure is expected as the answer false, which picks the complaint.
   */
  protected async run(work: () => Promise<boolean>, done: string, complaint: string): Promise<void> {
    this.isBusy.set(true);
    // The message of the previous attempt goes before the new one starts, so it can't be taken for
    // the result.
    this.outcome.set({ isDone: true, text: '' });
    const isDone = await work();
    // Must come after the wait: restoring changes the sliders, and that change resets the outcome.
    // Set earlier, the message would be lost.
    this.outcome.set({ isDone, text: isDone ? done : complaint });
    this.isBusy.set(false);
  }
}
