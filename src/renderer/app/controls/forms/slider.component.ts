import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { TooltipDirective } from '../tooltip/tooltip.directive';

let count = 0;

/** A number out of a range. The position is told as text, as the page's range element has it. */
@Component({
  selector: 'app-slider',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TooltipDirective],
  template: `
    <label [for]="id" [appTooltip]="tooltip()" tooltipPlacement="bottom-left">{{ label() }}</label>
    <input
      type="range"
      [id]="id"
      [attr.aria-label]="label() ? null : ariaLabel()"
      [min]="min()"
      [max]="max()"
      [step]="step()"
      [value]="position()"
      [disabled]="disabled()"
      [class.filled]="fill() && !disabled()"
      [style.--filled]="filled()"
      (input)="onSliderInput($event)"
      (change)="onChange.emit(position())"
    />
    <output [for]="id">{{ position() }}</output>
  `,
  styleUrl: './slider.component.css',
  host: { '[class.upright]': 'upright()' },
})
export class SliderComponent {
  readonly min = input(0);
  readonly max = input(100);
  readonly step = input(1);
  readonly value = input<number | string>(50);
  readonly label = input<string>();
  /** Names a slider without a visible label. */
  readonly ariaLabel = input<string>();
  readonly tooltip = input<string>();
  readonly fill = input(true);
  readonly disabled = input(false);
  /** Stands in a chart, whose axes say what its positions mean. */
  readonly upright = input(false, { transform: booleanAttribute });

  /* eslint-disable @angular-eslint/no-output-on-prefix */
  /** Every movement. */
  readonly onInput = output<string>();
  /** The thumb was let go. */
  readonly onChange = output<number | string>();
  /* eslint-enable @angular-eslint/no-output-on-prefix */

  protected readonly id = `slider-${++count}`;
  protected readonly position = linkedSignal(() => this.value());
  protected readonly filled = computed(() => filledPart(Number(this.position()), this.min(), this.max()));

  protected onSliderInput(event: Event): void {
    const { value } = event.target as HTMLInputElement;
    this.position.set(value);
    this.onInput.emit(value);
  }
}

/** From 0 to 1; a range without extent has no filled part. */
export function filledPart(value: number, min: number, max: number): number {
  const [below, above] = [Math.abs(value - min), Math.abs(value - max)];
  return below === 0 ? 0 : below / (below + above);
}
