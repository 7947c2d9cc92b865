/*
 * Joins a list of records to an Angular form control and leaves drawing and picking to the choice
 * component. The form's value comes in through `writeValue` and rests in a signal, from which the
 * rows and the shown text are computed. A pick comes back as a row index, which is turned into the
 * record's value, stored and reported to the form. What the form gets is the value under
 * `valueKey`, not the record.
 */
import { ChangeDetectionStrategy, Component, computed, forwardRef, input, signal } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { type TooltipPlacement } from '../tooltip/tooltip.directive';
import { ChoiceComponent } from './choice.component';

/** A form field whose value is one of a list of records. */
@Component({
  selector: 'form-select',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceComponent],
  template: `
    <app-choice
      [choices]="choices()"
      [text]="text()"
      [disabled]="isDisabled()"
      [invalid]="invalid()"
      [labelledBy]="labelledBy()"
      [toggles]="false"
      [tooltipPlacement]="tooltipPlacement()"
      [hasTooltip]="!forceDisableTooltip()"
      (choose)="selectOption($event)"
    />
  `,
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => FormSelectComponent), multi: true },
  ],
})
export class FormSelectComponent<
  Option extends object = Record<string, unknown>,
> implements ControlValueAccessor {
  readonly options = input<readonly Option[]>([]);
  readonly valueKey = input<string>('id');
  readonly labelKey = input<string>('name');
  readonly defaultSelectText = input('Select');
  readonly noOptionsLabel = input('No options');
  readonly disabled = input(false);
  readonly invalid = input(false);
  readonly tooltipPlacement = input<TooltipPlacement>('left');
  readonly forceDisableTooltip = input(false);
  /** Names the field in a form; not shown. */
  readonly name = input('');
  /** The id of the text that names the field to the user. */
  readonly labelledBy = input<string>();

  /**
   * Kept as the form wrote it even if no option matches, so options that arrive later find their
   * active row without another write.
   */
  private readonly value = signal<unknown>(undefined);
  /**
   * Kept apart from the `disabled` input, so that neither the page nor the form can lift the
   * other's block.
   */
  private readonly isDisabledByForm = signal(false);
  /**
   * Does nothing until the form registers its own callback.
   */
  private onChange: (value: unknown) => void = () => undefined;
  private onTouched: () => void = () => undefined;

  /**
   * Stays in the order of `options`, because `selectOption` uses the row's index to find the
   * record.
   */
  protected readonly choices = computed(() =>
    this.options().map((option) => ({
      label: String(field(option, this.labelKey())),
      isActive: isSame(field(option, this.valueKey()), this.value()),
    })),
  );
  /**
   * With records 1 "A" and 2 "B", a value of "2" shows "B". A value that matches none shows the
   * default text, and an empty list has its own text whatever the value is.
   */
  protected readonly text = computed(() => {
    if (this.options().length === 0) return this.noOptionsLabel();
    return this.choices().find(({ isActive }) => isActive)?.label ?? this.defaultSelectText();
  });
  protected readonly isDisabled = computed(
    () => this.disabled() || this.isDisabledByForm() || this.options().length === 0,
  );

  writeValue(value: unknown): void {
    this.value.set(value);
  }

  registerOnChange(onChange: (value: unknown) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabledByForm.set(isDisabled);
  }

  /**
   * The form doesn't write back a value that came from this control, so the signal has to be set
   * here for the active row to follow.
   */
  protected selectOption(index: number): void {
    const value = field(this.options()[index], this.valueKey());
    this.value.set(value);
    this.onChange(value);
    this.onTouched();
  }
}

const field = (option: object, key: string): unknown => (option as Record<string, unknown>)[key];

/** Devices report the same value now as a number, now as its text. */
const isSame = (one: unknown, other: unknown): boolean =>
  one === other || (one != null && other != null && String(one) === String(other));
