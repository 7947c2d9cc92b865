import {
  ChangeDetectionStrategy,
  Component,
  type OnInit,
  computed,
  input,
  output,
  signal,
} from '@angular/core';
import { SegmentsComponent } from './segments.component';

/** One of two texts, such as two units. */
@Component({
  selector: 'app-toggle-button-text',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SegmentsComponent],
  template: `
    <app-segments
      [options]="labels()"
      [chosen]="side()"
      [disabled]="disabled()"
      [label]="label()"
      (pick)="onClick($event)"
    />
  `,
})
export class ToggleButtonTextComponent implements OnInit {
  readonly dataLeft = input('');
  readonly dataRight = input('');
  /** The text that is chosen at the start; without one it is the left. */
  readonly startWith = input<string>();
  readonly disabled = input(false);
  /** Says what is chosen, for those who don't see it. */
  readonly label = input<string>();
  // eslint-disable-next-line @angular-eslint/no-output-on-prefix
  readonly onToggleChange = output<string>();

  protected readonly labels = computed(() => [this.dataLeft(), this.dataRight()]);
  protected readonly side = signal(0);

  ngOnInit(): void {
    this.onClick(Math.max(0, this.labels().indexOf(this.startWith() ?? '')));
  }

  protected onClick(side: number): void {
    this.side.set(side);
    this.onToggleChange.emit(this.labels()[side]);
  }
}
