import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { ButtonComponent } from '../../controls/button/button.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { FooterHybridComponent } from './footer-hybrid.component';
import { CameraSlidersService } from './camera-sliders.service';

/** What the panes of the camera settings have in common; each puts its sliders in. */
@Component({
  selector: 'app-camera-pane',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, FooterHybridComponent, TooltipDirective],
  template: `
    <footer-hybrid />
    @switch (camera.loading()) {
      @case ('asked') {
        <p class="waiting" role="status">Waiting for the camera…</p>
      }
      @case ('failed') {
        <div class="failed" role="alert">
          <p>The camera does not answer. Disconnect it and connect it again.</p>
          <button type="button" appButton (click)="camera.load()">Try again</button>
        </div>
      }
      @case ('known') {
        <div class="sliders"><ng-content /></div>
        <p class="complaint" role="alert">{{ complaint() }}</p>
        <div class="buttons">
          <button
            type="button"
            appButton
            appTooltip="Restore to factory settings"
            [disabled]="isBusy()"
            (click)="run(restore(), 'The camera could not be restored.')"
          >
            Restore
          </button>
          <button
            type="button"
            appButton="primary"
            appTooltip="Save as default settings to the camera"
            [disabled]="isBusy()"
            (click)="run(save(), 'The settings could not be saved to the camera.')"
          >
            Save to Camera
          </button>
        </div>
      }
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

    .sliders {
      display: grid;
      gap: var(--space-3);
    }

    .buttons {
      display: flex;
      justify-content: flex-end;
      gap: var(--space-3);
    }

    .complaint {
      margin-top: auto;
      color: var(--danger);
      text-align: end;
    }

    /* Nobody needs to read it when the camera answers at once. */
    .waiting {
      color: var(--text-quiet);
      animation: appear var(--slow) 0.7s backwards;
    }

    @keyframes appear {
      from {
        opacity: 0;
      }
    }

    .failed {
      display: grid;
      justify-items: start;
      gap: var(--space-4);
    }
  `,
})
export class CameraPaneComponent {
  /** They answer whether the camera did it. */
  readonly restore = input.required<() => Promise<boolean>>();
  readonly save = input.required<() => Promise<boolean>>();

  protected readonly camera = inject(CameraSlidersService);
  readonly isBusy = signal(false);
  protected readonly complaint = signal('');

  protected async run(work: () => Promise<boolean>, complaint: string): Promise<void> {
    this.isBusy.set(true);
    this.complaint.set('');
    if (!(await work())) this.complaint.set(complaint);
    this.isBusy.set(false);
  }
}
