import { ChangeDetectionStrategy, Component, type Signal, inject, input } from '@angular/core';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { type Question } from '../../controls/dialogs/questions.service';
import { protectEdits } from '../../devices/protect-edits';
import { type OnboardingWizardFacade } from '../onboarding-wizard.facade';

/** The wizard, or a dialog of the settings: whoever shows the dialogs of a set-up decides what they lead to. */
export abstract class OnboardingHost {
  abstract readonly facade: OnboardingWizardFacade;
  /** How far the user has come, such as "4/6". */
  readonly stepText?: Signal<string>;
  /** The set-up is being ended; nothing can be pressed any more. */
  abstract readonly isCancelling: Signal<boolean>;
  /** The close icon or Escape. */
  abstract onCancel(): void;
  /**
   * The device has been told to connect. It may have switched its interfaces even where it didn't get in. The user hears
   * of the outcome once this is done.
   */
  onAttempted?(isConnected: boolean): void | Promise<void>;
}

export const leaveQuestion = (title: string): Question<boolean> => ({
  title,
  icon: 'exclamation',
  text: ['All changed settings will be saved.'],
  answers: [
    { text: 'Back', value: false },
    { text: 'Close', value: true, look: 'primary' },
  ],
});

/** The frame of each dialog of a set-up. Its buttons stand in the slot "footer". */
@Component({
  selector: 'app-onboarding-dialog',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent],
  template: `
    <bootstrap-modal
      canClose
      [isOpen]="true"
      [isClosing]="host.isCancelling()"
      [scrollTop]="scrollTop()"
      (closing)="host.onCancel()"
    >
      <div slot="header">
        @if (host.stepText?.(); as step) {
          <p [attr.aria-label]="'Step ' + step">{{ step }}</p>
        }
        <h2 [class.cdk-visually-hidden]="!showTitle()">{{ headerTitle() }}</h2>
      </div>
      <div slot="content" [inert]="host.isCancelling()" (input)="onInput($event)"><ng-content /></div>
      <div slot="footer" class="footer" [inert]="host.isCancelling()">
        <ng-content select="[slot=footer]" />
      </div>
    </bootstrap-modal>
  `,
  styles: `
    p {
      color: var(--text-quiet);
      font-size: var(--text-sm);
    }

    .footer {
      display: contents;
    }
  `,
})
export class OnboardingDialogComponent {
  readonly headerTitle = input.required<string>();
  /** `false` where the content begins with a title of its own. */
  readonly showTitle = input(true);
  /** Turning true brings the content back to its top, where failures are told. */
  readonly scrollTop = input(false);

  protected readonly host = inject(OnboardingHost);
  private hasEntries = false;

  constructor() {
    protectEdits(
      () => this.host.facade.deviceId,
      () => this.hasEntries,
    );
  }

  /** What was typed goes with the dialog; a choice is made again with one click. */
  protected onInput({ target }: Event): void {
    this.hasEntries ||= !(target as Element).matches('[type=radio], [type=checkbox]');
  }
}
