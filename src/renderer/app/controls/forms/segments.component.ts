import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

let count = 0;

/** A row of short texts, one of them chosen: what the segmented control and the two-label toggle have in common. */
@Component({
  selector: 'app-segments',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div
      class="bar"
      role="radiogroup"
      [attr.aria-label]="label()"
      [style.--count]="options().length"
      [style.--index]="chosen()"
      [class.disabled]="disabled()"
    >
      @for (option of options(); track option; let index = $index) {
        <label>
          <input
            type="radio"
            class="cdk-visually-hidden"
            [name]="group"
            [checked]="index === chosen()"
            [disabled]="disabled()"
            (click)="pick.emit(index)"
          />
          {{ option }}
        </label>
      }
    </div>
  `,
  styleUrl: './segments.component.css',
})
export class SegmentsComponent {
  readonly options = input.required<readonly string[]>();
  readonly chosen = input.required<number>();
  readonly disabled = input(false);
  readonly label = input<string>();
  /** Also when the text was chosen already. */
  readonly pick = output<number>();

  protected readonly group = `segments-${++count}`;
}
