import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { type Subscription, timer } from 'rxjs';
import { UnitConversionPipe } from './unit-conversion.pipe';
import { clamp, lengthPattern, readLength } from './length-text';

const STEP_M = 0.1;
const FIRST_REPEAT_MS = 250;
const REPEAT_MS = 50;

let count = 0;

/** A length between two bounds, in metres or feet, with buttons that go on while they are held. */
@Component({
  selector: 'app-counter-number',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './input-counter.component.html',
  styleUrl: './input-counter.component.css',
})
export class InputCounterComponent {
  readonly label = input<string>();
  readonly minMeters = input(0);
  readonly maxMeters = input(Infinity);
  readonly unit = input<string>();
  /** Counts as long as the counter has no value. */
  readonly initialValue = input<number | null>();
  readonly disabled = input(true);
  /** The value in metres, after every change. */
  readonly toggleChange = output<number | null>();

  protected readonly id = `counter-${++count}`;
  protected readonly text = signal('');
  protected readonly isValid = computed(() => lengthPattern.test(this.text()));
  protected readonly range = computed(
    () => `Min: ${this.show(this.minMeters(), true)} Max: ${this.show(this.maxMeters(), true)}`,
  );

  private readonly conversion = new UnitConversionPipe();
  private value: number | null = null;
  private holding?: Subscription;

  constructor() {
    effect(() => {
      if (this.unit() !== undefined) untracked(() => this.setValue(this.value));
    });
    effect(() => {
      const initial = this.initialValue();
      if (initial && this.value === null) untracked(() => this.setValue(initial));
    });
    inject(DestroyRef).onDestroy(() => this.onMouseUp());
  }

  protected onMouseHeldDown(direction: -1 | 1): void {
    this.onMouseUp();
    if (this.text() && this.isEdited) this.takeText(); // the press comes before the field loses the focus
    this.step(direction * STEP_M);
    this.holding = timer(FIRST_REPEAT_MS, REPEAT_MS).subscribe(() => this.step(direction * STEP_M));
  }

  protected onMouseUp(): void {
    this.holding?.unsubscribe();
  }

  /** A click without a press comes from the keyboard. */
  protected onClick(event: MouseEvent, direction: -1 | 1): void {
    if (event.detail === 0) this.step(direction * STEP_M);
  }

  /**
   * The page follows a length that will do, so that its buttons are ready before the field is left. Any other counts as
   * none until then: the user sees what becomes of it first.
   */
  protected onInput(text: string): void {
    this.text.set(text);
    const metres = this.typedMetres();
    this.value = metres !== null && this.isWithin(metres) ? this.clamped(metres) : null;
    this.toggleChange.emit(this.value);
  }

  /** A length that was only looked at stays as exact as it is; an empty field takes the shortest. */
  protected onFocusLost(): void {
    if (this.isEdited || this.value === null) this.takeText();
  }

  private get isEdited(): boolean {
    return this.text() !== this.show(this.value, false);
  }

  private takeText(): void {
    const metres = this.typedMetres();
    this.setValue(metres === null ? null : this.clamped(metres));
  }

  private typedMetres(): number | null {
    const typed = readLength(this.text());
    return typed !== null && this.unit() === 'ft' ? this.conversion.convertToMeters(typed) : typed;
  }

  /** Feet are rounded: the bound that the field names itself must do. */
  private isWithin(metres: number): boolean {
    return this.show(metres, false) === this.show(this.clamped(metres), false);
  }

  private clamped(metres: number): number {
    return clamp(metres, this.minMeters(), this.maxMeters());
  }

  private step(by: number): void {
    if (!this.value || !this.text()) return this.setValue(this.minMeters());
    const next = Math.round((this.value + by) * 10) / 10;
    const isWithin = by < 0 ? next >= this.minMeters() : next <= this.maxMeters();
    if (isWithin) this.setValue(next);
  }

  private setValue(value: number | null): void {
    this.value = value;
    this.text.set(this.show(value, false));
    this.toggleChange.emit(value);
  }

  private show(metres: number | null, withUnit: boolean): string {
    return this.conversion.transform(metres, this.unit(), withUnit);
  }
}
