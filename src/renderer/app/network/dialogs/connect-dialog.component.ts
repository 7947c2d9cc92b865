import { ChangeDetectionStrategy, Component, type Signal, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ButtonComponent } from '../../controls/button/button.component';
import { OnboardingDialogComponent } from './onboarding-dialog.component';

let count = 0;

/** Holds the fields that a connection needs, and the buttons to try it. */
@Component({
  selector: 'app-connect-dialog',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, FormsModule, OnboardingDialogComponent],
  template: `
    <app-onboarding-dialog [headerTitle]="headerTitle()" [scrollTop]="hasFailed()">
      <form [id]="formId" (ngSubmit)="connect.emit()"><ng-content /></form>
      <ng-container slot="footer">
        <button type="button" appButton [disabled]="isConnecting()" (click)="back.emit()">
          {{ backText() }}
        </button>
        <button
          type="submit"
          [attr.form]="formId"
          appButton="primary"
          [busy]="isConnecting()"
          [disabled]="isConnecting() || !canConnect()()"
        >
          Connect
        </button>
      </ng-container>
    </app-onboarding-dialog>
  `,
})
export class ConnectDialogComponent {
  readonly headerTitle = input.required<string>();
  readonly backText = input('Back');
  /** Whether the fields hold all that it takes. They stand inside, and can't tell before this dialog is drawn. */
  readonly canConnect = input.required<Signal<boolean>>();
  readonly isConnecting = input.required<boolean>();
  readonly hasFailed = input.required<boolean>();
  readonly back = output<void>();
  readonly connect = output<void>();

  /** One such dialog can lie over another. */
  protected readonly formId = `connect-${++count}`;
}
