/*
 * Takes the entries for a device's settings password, checks them while they are typed and writes
 * them to the device. The entries feed three problem texts, and saving is possible only when none
 * of them is set. `save` moves `state` to 'saving' and then to whatever outcome `write` returns,
 * which in turn feeds the problem texts and the alert. The parent learns of success through
 * `saved`.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { DevicesService } from '../devices.service';
import { AutoFocusDirective } from '../../controls/forms/auto-focus.directive';
import { LoggingService } from '../../window/logging.service';
import { TextFieldComponent } from '../../controls/forms/text-field.component';

/** What a new password needs: at least 6 characters, among them each of these kinds. */
const isGoodPassword = (text: string): boolean =>
  text.length >= 6 && [/[A-Z]/, /[a-z]/, /[0-9]/, /[!@#$%^&*()\-_+.]/].every((kind) => kind.test(text));

/**
 * Shared by all instances in the window: the first form gets the id device-password-1, the second
 * device-password-2, so a button that names a form by id finds the right one.
 */
let count = 0;

export type PasswordChange = 'create' | 'change' | 'remove';

/** The entries with which users create, change or remove the password of a device's settings, and what becomes of them. */
@Component({
  selector: 'app-device-password',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutoFocusDirective, FormsModule, TextFieldComponent],
  template: `
    <form [id]="formId" (ngSubmit)="save()">
      @if (change() !== 'create') {
        <app-text-field
          isPassword
          appAutoFocus
          [label]="change() === 'remove' ? 'Password' : 'Current password'"
          [placeholder]="change() === 'remove' ? 'Enter password' : 'Enter current password'"
          [problem]="currentProblem()"
          [disabled]="isSaving()"
          [value]="current()"
          (valueChange)="editCurrent($event)"
        />
      }
      @if (change() !== 'remove') {
        @let isNew = change() === 'change';
        <app-text-field
          isPassword
          [appAutoFocus]="!isNew"
          [label]="isNew ? 'New password' : 'Password'"
          [placeholder]="isNew ? 'Enter new password' : 'Enter password'"
          [problem]="passwordProblem()"
          [disabled]="isSaving()"
          [(value)]="password"
        />
        <app-text-field
          isPassword
          label="Confirm password"
          [placeholder]="isNew ? 'Confirm new password' : 'Confirm password'"
          [problem]="confirmationProblem()"
          [disabled]="isSaving()"
          [(value)]="confirmation"
        />
      }
      <p role="alert">
        @if (state() === 'failed') {
          The password could not be saved. Please try again.
        }
      </p>
    </form>
  `,
  styles: `
    :host {
      display: block;
    }

    p {
      color: var(--danger);
    }
  `,
})
export class DevicePasswordComponent {
  readonly deviceId = input.required<string>();
  readonly change = input.required<PasswordChange>();
  readonly saved = output<void>();

  /** For the button that submits it. The settings and the wizard can show one each. */
  readonly formId = `device-password-${++count}`;

  private readonly devices = inject(DevicesService);
  private readonly log = inject(LoggingService);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly current = signal('');
  protected readonly password = signal('');
  protected readonly confirmation = signal('');
  /**
   * 'refused' means that the current password was wrong, 'failed' that a call to the device threw.
   * Success goes back to 'typing'.
   */
  protected readonly state = signal<'typing' | 'saving' | 'refused' | 'failed'>('typing');

  /**
   * A refusal counts as a problem and so blocks saving until `editCurrent` sets the state back to
   * 'typing'.
   */
  protected readonly currentProblem = computed(() => {
    if (this.change() === 'create') return undefined;
    if (!this.current()) return 'Current password is required.';
    return this.state() === 'refused' ? 'Password is incorrect.' : undefined;
  });
  /**
   * The first failing test gives the text. 'Abc123' is long enough but has none of the special
   * characters, so it is not valid; 'Abc12!' passes and is then compared with the current
   * password.
   */
  protected readonly passwordProblem = computed(() => {
    if (this.change() === 'remove') return undefined;
    if (!this.password()) return 'Password is required.';
    if (!isGoodPassword(this.password())) return 'Password not valid.';
    return this.password() === this.current()
      ? 'New password cannot be the same as the current password.'
      : undefined;
  });
  /**
   * Depends on both fields: changing the password after a matching confirmation brings the
   * mismatch back.
   */
  protected readonly confirmationProblem = computed(() => {
    if (this.change() === 'remove') return undefined;
    if (!this.confirmation()) return 'Confirm password.';
    return this.confirmation() === this.password() ? undefined : 'Passwords do not match.';
  });
  readonly isSaving = computed(() => this.state() === 'saving');
  /** Whether something was typed that isn't on its way to the device. */
  readonly hasEntries = computed(
    () => !this.isSaving() && !!(this.current() || this.password() || this.confirmation()),
  );
  /**
   * 'failed' doesn't block, so the same entries can be sent again.
   */
  readonly canSave = computed(
    () =>
      !this.isSaving() && !this.currentProblem() && !this.passwordProblem() && !this.confirmationProblem(),
  );

  protected editCurrent(text: string): void {
    this.current.set(text);
    this.state.set('typing');
  }

  protected async save(): Promise<void> {
    // Also stops a second submit while the first is being written, since `canSave` is false during
    // 'saving'.
    if (!this.canSave()) return;
    this.state.set('saving');
    this.state.set(await this.write());
  }

  private async write(): Promise<'typing' | 'refused' | 'failed'> {
    // Read once before any await, so that the check and the write go to the same device even if
    // the input changes in between.
    const deviceId = this.deviceId();
    try {
      // With 'create' there is no password to check, and the short circuit skips the question to
      // the device. In the other cases the write must wait for the answer.
      const isKnown =
        this.change() === 'create' ||
        (await this.devices.getDevicePasswordValidation(deviceId, this.current()));
      if (!isKnown) return 'refused';
      await this.devices.setDevicePassword(deviceId, this.password());
    } catch (error) {
      this.log.error('device-password.component', 'save', error);
      return 'failed';
    }
    // Emitting from a destroyed component throws, and the form may have been closed during the
    // write; the password is set all the same. Listeners run while `state` is still 'saving', so
    // `hasEntries` is false for them and the saved text doesn't count as unsaved.
    if (!this.destroyRef.destroyed) this.saved.emit();
    return 'typing';
  }
}
