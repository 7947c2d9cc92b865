/*
 * Shows the time left until a date and works it out anew every second, from the clock and not by
 * counting down, so a late tick does not add up to an error.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map, startWith } from 'rxjs';
import { readableTimeLeft } from './readable-time-left';

/** The time left, in words. */
@Component({
  selector: 'app-countdown',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `{{ text() }}`,
})
export class CountdownComponent {
  readonly to = input<Date | null>();
  /** Shown once the time is over. */
  readonly over = input('');

  /**
   * startWith gives a value at once, which requireSync demands; interval alone would first emit
   * after a second.
   */
  private readonly now = toSignal(
    interval(1000).pipe(
      startWith(0),
      map(() => Date.now()),
    ),
    { requireSync: true },
  );

  protected readonly text = computed(() => {
    const to = this.to();
    // No date gives an empty text, not the one for a time that is over.
    if (!to) return '';
    const parts = readableTimeLeft(to.getTime() - this.now());
    // The no-break space keeps number and unit on one line.
    return parts.map(({ amount, unit }) => `${amount}\u00a0${unit}`).join(' and ') || this.over();
  });
}
