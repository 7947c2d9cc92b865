/*
 * Lays out a row with a heading and optional text on the left and controls on the right. Content
 * marked with slot="text" is placed under the text; whatever else the host puts inside lands among
 * the controls. It holds no state of its own.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';

/** One thing that a dongle can do: its name, and the controls that the host places inside. */
@Component({
  selector: 'app-pairing-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, TooltipDirective],
  template: `
    <div class="texts">
      <h3 [id]="labelId()">
        {{ label() }}
        @if (info()) {
          <span class="info" role="img" aria-label="More" tabindex="0" [appTooltip]="info()">
            <app-icon name="info" />
          </span>
        }
      </h3>
      @if (text()) {
        <p>{{ text() }}</p>
      }
      <ng-content select="[slot=text]" />
    </div>
    <div class="controls"><ng-content /></div>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2) var(--space-5);
      min-height: 4rem;
      padding: var(--space-3) 0;
    }

    .texts {
      flex: 1 1 7rem;
      min-width: 0;
    }

    h3 {
      font-size: var(--text-base);
    }

    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
      color: var(--text-quiet);
    }

    .info {
      display: inline-flex;
      margin-left: var(--space-1);
      border-radius: var(--radius-full);
      color: var(--text-quiet);
      vertical-align: -0.2em;
    }

    .controls {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-width: 0;
      margin-left: auto;
    }
  `,
})
export class PairingRowComponent {
  readonly label = input.required<string>();
  /** Controls without a text of their own name themselves by this element. */
  readonly labelId = input<string | null>(null);
  /**
   * Left out when empty or missing. Line breaks in it are kept, so a host can pass several names
   * separated by '\n', and long words wrap instead of widening the row.
   */
  readonly text = input<string>();
  /**
   * An empty string hides the icon. Otherwise the icon can be focused by keyboard, so the tooltip
   * isn't tied to a mouse.
   */
  readonly info = input('');
}
