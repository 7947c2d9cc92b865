/*
 * Wraps projected content in a tab panel that stays hidden until `isActive` is set from outside;
 * the content is hidden, not removed, while another tab is shown.
 */
import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';

/**
 * Shared by all tabs, so that no two get the same id: the first has `tab-1` and `tab-1-panel`.
 */
let count = 0;

/** One tab: the strip shows its title, it holds the content. */
@Component({
  selector: 'tab-item',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
      flex: 1;
      min-height: 0;
      overflow: auto;
      background: var(--surface);
    }

    :host([hidden]) {
      display: none;
    }
  `,
  host: {
    role: 'tabpanel',
    tabindex: '0',
    '[id]': 'panelId',
    '[attr.aria-labelledby]': 'headId',
    '[hidden]': '!isActive()',
  },
})
export class TabItemComponent {
  readonly tabTitle = input('');
  // eslint-disable-next-line @angular-eslint/no-output-on-prefix
  readonly onSelect = output<void>();

  readonly isActive = signal(false);
  readonly headId = `tab-${++count}`;
  readonly panelId = `${this.headId}-panel`;
}
