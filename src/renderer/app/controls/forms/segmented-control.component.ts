import { ChangeDetectionStrategy, Component, type OnDestroy, input, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, delay } from 'rxjs';
import { SegmentsComponent } from './segments.component';

/** The highlight has arrived when the choice is told. */
const TRANSITION_MS = 300;

/** One of two to five short texts. */
@Component({
  selector: 'app-segmented-control',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SegmentsComponent],
  template: `
    @if (segmentedControlOptions(); as options) {
      <app-segments
        [options]="options"
        [chosen]="shownIndex()"
        [disabled]="isDisabled()"
        [label]="label()"
        (pick)="onSelectOption($event)"
      />
    }
  `,
})
export class SegmentedControlComponent implements OnDestroy {
  readonly segmentedControlOptions = input<string[]>();
  readonly isDisabled = input(false);
  /** Says what is chosen, for those who don't see it. */
  readonly label = input<string>();
  readonly selectedIndex = output<number>();
  readonly selectedValue = output<string>();

  protected readonly shownIndex = signal(0);
  private readonly clicks = new Subject<number>();

  constructor() {
    this.clicks.pipe(delay(TRANSITION_MS), takeUntilDestroyed()).subscribe((index) => this.tell(index));
  }

  /** A page that hides the control returns to its first part. */
  ngOnDestroy(): void {
    this.tell(0);
  }

  protected onSelectOption(index: number): void {
    this.shownIndex.set(index);
    this.clicks.next(index);
  }

  private tell(index: number): void {
    const option = this.segmentedControlOptions()?.[index];
    if (option === undefined) return;
    this.selectedIndex.emit(index);
    this.selectedValue.emit(option);
  }
}
