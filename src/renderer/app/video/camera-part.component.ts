/*
 * Runs one reading from the camera and shows its progress: a waiting note, a failure with a button
 * to retry, or the projected content. The `step` signal joins the two classes: `load` sets it and
 * the template switches on it. A reading starts as soon as its part is created, and each retry
 * runs the same function again.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { BusyComponent } from '../controls/busy.component';
import { ButtonComponent } from '../controls/button/button.component';

/** Something that is read from the camera for itself, and can be tried again. */
export class CameraPart {
  readonly step = signal<'asked' | 'failed' | 'ready'>('asked');

  constructor(
    private readonly read: () => Promise<unknown>,
    private readonly onFailed: (error: unknown) => void,
  ) {
    // `read` is called before the constructor returns, so whatever it uses has to exist before the
    // part is made.
    void this.load();
  }

  async load(): Promise<void> {
    // Takes a retry back to the waiting note, which also removes the button that started it.
    this.step.set('asked');
    try {
      await this.read();
      this.step.set('ready');
    } catch (error) {
      // The template only says that the camera doesn't answer, so the error itself goes to whoever
      // made the part.
      this.onFailed(error);
      this.step.set('failed');
    }
  }
}

/** Shows its content once the camera has answered. */
@Component({
  selector: 'app-camera-part',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, ButtonComponent],
  template: `
    @switch (part().step()) {
      @case ('asked') {
        <app-busy class="note" role="status">Waiting for the camera…</app-busy>
      }
      @case ('failed') {
        <p class="note" role="alert">
          The camera does not answer.
          <button type="button" appButton="link" (click)="part().load()">Try again</button>
        </p>
      }
      @default {
        <ng-content />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .note {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--space-3);
      min-height: 3rem;
      margin: 0;
      padding-inline: var(--space-4);
      color: var(--text-quiet);
    }

    /* Nobody needs to read it when the camera answers at once. */
    app-busy {
      animation: appear var(--slow) 0.7s backwards;
    }

    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class CameraPartComponent {
  readonly part = input.required<CameraPart>();
}
