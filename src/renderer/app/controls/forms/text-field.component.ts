import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  model,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { FormPasswordComponent } from './form-password.component';
import { InputRegexDirective } from './input-regex.directive';

let count = 0;

/** A captioned text or password. It says what is wrong with the entry once the user has been at it. */
@Component({
  selector: 'app-text-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FormPasswordComponent, FormsModule, InputRegexDirective],
  template: `
    @if (isPassword()) {
      <div class="caption" [class.disabled]="disabled()">{{ label() }}</div>
      <form-password
        [label]="label()"
        [placeholder]="placeholder()"
        [disable]="disabled()"
        [invalid]="isMarked()"
        [ngModel]="value()"
        (ngModelChange)="edit($event)"
      />
    } @else {
      <label class="caption" [class.disabled]="disabled()" [for]="id">{{ label() }}</label>
      <input
        autocomplete="off"
        spellcheck="false"
        [id]="id"
        [placeholder]="placeholder()"
        [disabled]="disabled()"
        [inputRegex]="pattern()"
        [attr.aria-invalid]="isMarked() || null"
        [ngModel]="value()"
        (ngModelChange)="edit($event)"
      />
    }
    <p role="alert">{{ isTouched() ? problem() : '' }}</p>
  `,
  styleUrl: './field.css',
  host: { '(focusout)': 'isTouched.set(true)' },
})
export class TextFieldComponent {
  readonly label = input.required<string>();
  readonly placeholder = input('');
  readonly isPassword = input(false, { transform: booleanAttribute });
  readonly value = model('');
  /** What the user can't enter at all; see `inputRegex`. */
  readonly pattern = input('.*');
  /** What is wrong with the entry; empty where the mark says enough. */
  readonly problem = input<string | undefined>();
  /** Something that it was used for has failed. */
  readonly invalid = input(false);
  readonly disabled = input(false);

  protected readonly id = `text-field-${++count}`;
  protected readonly isTouched = signal(false);
  protected readonly isMarked = computed(
    () => this.invalid() || (this.isTouched() && this.problem() !== undefined),
  );

  protected edit(value: string): void {
    this.isTouched.set(true);
    this.value.set(value);
  }
}
