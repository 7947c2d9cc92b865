/*
 * Connects a password input to Angular's forms and lets a button switch its text between hidden
 * and readable. The `value` signal is what the input shows: the form sets it through `writeValue`,
 * the user through `onEdit`, and only the latter reports back to the form. Whether field and
 * button can be used is decided by the `disable` input.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  forwardRef,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { IconComponent } from '../icon/icon.component';

/** A password that can be made visible. */
@Component({
  selector: 'form-password',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent],
  template: `
    <input
      #field
      autocomplete="off"
      spellcheck="false"
      [type]="isPasswordVisible() ? 'text' : 'password'"
      [value]="value()"
      [placeholder]="placeholder()"
      [disabled]="disable()"
      [attr.aria-label]="label()"
      [attr.aria-invalid]="invalid() || null"
      (input)="onEdit(field.value)"
      (blur)="onTouched()"
    />
    <!-- The next field follows with Tab. -->
    <button
      type="button"
      tabindex="-1"
      [class.muted]="!value()"
      [disabled]="disable()"
      [attr.aria-label]="isPasswordVisible() ? 'Hide password' : 'Show password'"
      (click)="togglePasswordVisibility()"
    >
      <app-icon [name]="isPasswordVisible() ? 'visibility-off' : 'visibility-on'" />
    </button>
  `,
  styleUrl: './form-password.component.css',
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => FormPasswordComponent), multi: true },
  ],
})
export class FormPasswordComponent implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly invalid = input(false);
  readonly disable = input(false);
  /** Names the field where no label on the page does. */
  readonly label = input<string>();

  protected readonly value = signal('');
  /** A field that is switched off, or on again, hides its password. */
  protected readonly isPasswordVisible = linkedSignal({ source: this.disable, computation: () => false });

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /**
   * Does nothing until a form registers its own function, so the field also works without one.
   */
  private onChange: (value: string) => void = () => undefined;
  protected onTouched: () => void = () => undefined;

  writeValue(value: string | null): void {
    // A form control that is reset writes null, which shows as an empty field.
    this.value.set(value ?? '');
  }

  registerOnChange(onChange: (value: string) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  /**
   * The signal has to follow each edit: the button is muted while it is empty, and a later
   * `writeValue` is compared with it.
   */
  protected onEdit(value: string): void {
    this.value.set(value);
    this.onChange(value);
  }

  protected togglePasswordVisibility(): void {
    this.isPasswordVisible.update((isVisible) => !isVisible);
    // A press on the button may have taken the focus from the field. Giving it back lets the user
    // type on.
    this.field().nativeElement.focus();
  }
}
