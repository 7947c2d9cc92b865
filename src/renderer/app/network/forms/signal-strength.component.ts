/*
 * Converts the signal to a level and draws that many of the four shapes at full strength, the
 * others faintly. Level 0 leaves all four faint and adds the diagonal stroke.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { signalStrength } from './wlan-networks';

/** A signal in dBm as its arcs; crossed out when there is none. */
@Component({
  selector: 'app-signal-strength',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <svg viewBox="0 0 24 24" aria-hidden="true">
      @for (arc of arcs; track arc) {
        <path [attr.d]="arc" [class.weak]="$index >= level()" />
      }
      @if (level() === 0) {
        <path d="m4 4 16 16" />
      }
    </svg>
  `,
  styles: `
    :host {
      display: inline-flex;
      flex: none;
      width: 1.25em;
      height: 1.25em;
    }

    svg {
      width: 100%;
      fill: none;
      stroke: currentcolor;
      stroke-linecap: round;
      stroke-width: 2;
    }

    .weak {
      opacity: 0.25;
    }
  `,
})
export class SignalStrengthComponent {
  readonly signal = input(0);

  protected readonly level = computed(() => signalStrength(this.signal()));
  /**
   * Ordered from the dot to the widest arc, because the index is compared with the level: at level
   * 2 the dot and the smallest arc are strong and the two wider ones faint.
   */
  protected readonly arcs = [
    'M12 20h.01',
    'M8.5 16.4a5 5 0 0 1 7 0',
    'M5 12.9a10 10 0 0 1 14 0',
    'M1.5 9.3a15 15 0 0 1 21 0',
  ];
}
