import { EnvironmentInjector, Injectable, afterNextRender, inject } from '@angular/core';

/** Knows where the keyboard has been in this window, and brings it back when what it is in goes. */
@Injectable({ providedIn: 'root' })
export class FocusHistoryService {
  private readonly injector = inject(EnvironmentInjector);
  /** The latest comes first. */
  private visited: readonly HTMLElement[] = [];

  constructor() {
    document.addEventListener('focusin', ({ target }) => {
      const stillThere = this.visited.filter((element) => element !== target && element.isConnected);
      this.visited = [target as HTMLElement, ...stillThere];
    });
  }

  /**
   * Call it when a dialog goes. The opener may have gone too, or be disabled; then it is the turn of the element before.
   */
  goBack(): void {
    // Until then the page behind the dialog is inert, and nothing in it takes the focus.
    afterNextRender(() => isFocusLost() && this.visited.some(takesFocus), { injector: this.injector });
  }
}

const isFocusLost = (): boolean =>
  document.activeElement === document.body || !!document.activeElement?.closest('[inert]');

function takesFocus(element: HTMLElement): boolean {
  element.focus();
  return document.activeElement === element;
}
