/*
 * Draws the text of a tooltip in a small dark box that fades in. It decides nothing itself: the
 * directive creates it in an overlay and sets `text` from there. Line breaks in the text are kept.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'app-tooltip',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '{{ text() }}',
  styles: `
    :host {
      display: block;
      max-width: 18rem;
      padding: var(--space-2) var(--space-3);
      border-radius: var(--radius-sm);
      background: var(--surface-sunken);
      box-shadow: var(--shadow-2);
      font-size: var(--text-sm);
      line-height: 1.4;
      white-space: pre-line;
      animation: appear var(--quick) var(--ease);
    }

    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
  // Whoever is described has the text already.
  host: { 'data-tone': 'dark', 'aria-hidden': 'true' },
})
export class TooltipComponent {
  readonly text = input('');
}
