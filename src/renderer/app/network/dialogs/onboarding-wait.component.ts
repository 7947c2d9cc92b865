/*
 * Fills the time until a device has answered, and tells the user if it doesn't. The caller
 * switches between the two by hasFailed, and the one button leads to the host's onCancel in both
 * cases.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { OnboardingDialogComponent, OnboardingHost } from './onboarding-dialog.component';

/** Stands in for a dialog while the device is asked what it has to show. */
@Component({
  selector: 'app-onboarding-wait',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, ButtonComponent, OnboardingDialogComponent],
  template: `
    <app-onboarding-dialog [headerTitle]="headerTitle()">
      @if (hasFailed()) {
        <p role="alert">The device does not answer. Disconnect it and connect it again.</p>
      } @else {
        <app-busy role="status">Waiting for the device…</app-busy>
      }
      <button slot="footer" type="button" appButton cdkFocusInitial (click)="host.onCancel()">
        {{ hasFailed() ? 'Close' : 'Cancel' }}
      </button>
    </app-onboarding-dialog>
  `,
})
export class OnboardingWaitComponent {
  readonly headerTitle = input.required<string>();
  /**
   * Required, so each caller has to say which state it is in: false shows the busy sign with
   * 'Cancel', true the alert with 'Close'.
   */
  readonly hasFailed = input.required<boolean>();

  /**
   * Found through the provider of whichever component shows this dialog.
   */
  protected readonly host = inject(OnboardingHost);
}
