import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  contentChild,
  effect,
  inject,
  input,
} from '@angular/core';
import { BusyComponent } from '../busy.component';
import { FocusHistoryService } from '../focus-history.service';

/**
 * `primary`: the one thing that the user most likely wants; `secondary`: everything else; `quiet`: no frame, for
 * toolbars and notices; `icon`: a round button with an icon only, which needs an `aria-label`, and the class
 * `over-picture` where it lies on one; `link`: in a text.
 */
export type ButtonLook = 'primary' | 'secondary' | 'quiet' | 'icon' | 'link';

/** The look of a native button: `<button appButton="primary">Save</button>`. */
@Component({
  selector: 'button[appButton], a[appButton]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent],
  template: `
    <ng-content />
    @if (busy()) {
      <app-busy aria-hidden="true" />
    }
  `,
  styleUrl: './button.component.css',
  host: {
    '[class]': 'look()',
    '[class.danger]': 'danger()',
    '[class.busy]': 'busy()',
    '[attr.aria-busy]': 'busy() || null',
  },
})
export class ButtonComponent {
  readonly look = input<ButtonLook, ButtonLook | ''>('secondary', {
    alias: 'appButton',
    transform: (look) => look || 'secondary',
  });
  /** Something is lost by it. */
  readonly danger = input(false, { transform: booleanAttribute });
  /** A spinner takes the place of the text, the width stays. The page disables the button. */
  readonly busy = input(false, { transform: booleanAttribute });
  /** Some buttons tell with a text of their own what is under way. */
  private readonly busyText = contentChild(BusyComponent);

  constructor() {
    const focusHistory = inject(FocusHistoryService);
    // A disabled button loses the focus. It takes it back unless its work has led elsewhere.
    effect((onCleanup) => {
      if (this.busy() || this.busyText()) onCleanup(() => focusHistory.goBack({ preventScroll: true }));
    });
  }
}
