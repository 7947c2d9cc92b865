/*
 * Shows that a connection has succeeded, with the address, the text that the parent puts inside,
 * and one button. It keeps no state and closes nothing itself: the button emits `done`, and the
 * parent decides what follows.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ButtonComponent } from '../../controls/button/button.component';
import { NetworkConnectedComponent } from '../forms/network-connected.component';
import { OnboardingDialogComponent } from './onboarding-dialog.component';

/** The good end of an attempt. It holds what the device is connected to now. */
@Component({
  selector: 'app-connected-dialog',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, NetworkConnectedComponent, OnboardingDialogComponent],
  template: `
    <app-onboarding-dialog [headerTitle]="headerTitle()" [showTitle]="false">
      <app-network-connected [headerTitle]="headerTitle()" [ipAddress]="ipAddress()">
        <p><ng-content /></p>
      </app-network-connected>
      <button slot="footer" type="button" appButton="primary" cdkFocusInitial (click)="done.emit()">
        {{ doneText() }}
      </button>
    </app-onboarding-dialog>
  `,
})
export class ConnectedDialogComponent {
  /**
   * Goes to the dialog, which is told not to show it, and to the content inside.
   */
  readonly headerTitle = input('Connection successful');
  /**
   * May be left out, unlike `doneText`.
   */
  readonly ipAddress = input('');
  readonly doneText = input.required<string>();
  readonly done = output<void>();
}
