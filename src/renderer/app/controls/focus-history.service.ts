import { EnvironmentInjector, Injectable, afterNextRender, inject } from '@angular/core';

/** Knows where the keyboard has been in this window, and brings it back when what it is in goes. */
@Injectable({ providedIn: 'root' })
export class FocusHistoryService {
  private readonly injector = inject(EnvironmentInjector);
  /** The latest comes first. Whatever brings this service with it does so after its button was pressed. */
  private visited: readonly HTMLElement[] = [document.activeElement as HTMLElement];
  private isGoingBack = false;
  /** Has the focus for the user, who may have been at something that can't be used for the moment. */
  private standIn?: Element | null;

  constructor() {
    document.addEventListener('focusin', ({ target }) => {
      if (this.isGoingBack) return; // what can't be used for the moment is still where the user was
      this.visited = [...new Set([target as HTMLElement, ...this.visited.flatMap(stillThere)])];
    });
  }

  /**
   * Call it when a dialog or a page goes, or something is disabled that may have the focus. Where the latest element
   * can't be used either, it is the turn of the one before; call it again once it can be used. Say `preventScroll` where
   * the user may have scrolled on.
   */
  goBack(options?: FocusOptions): void {
    // Until then the page behind a dialog is inert, and nothing in it takes the focus.
    afterNextRender(() => this.focusLatest(options), { injector: this.injector });
  }

  private focusLatest(options?: FocusOptions): void {
    if (!isFocusLost() && document.activeElement !== this.standIn) return;
    this.isGoingBack = true;
    this.visited.flatMap(stillThere).some((element) => takesFocus(element, options));
    this.isGoingBack = false;
    this.standIn = document.activeElement;
  }
}

/**
 * Each page has a rail of its own, and a button may give way while it works: what has gone then is the element that now
 * has its id.
 */
function stillThere(element: HTMLElement): HTMLElement[] {
  const present = element.isConnected ? element : element.id && document.getElementById(element.id);
  return present ? [present] : [];
}

/**
 * The browser takes it from an element that can't be used any more, but not at once. A dialog has it where nothing in it
 * does.
 */
const isFocusLost = (): boolean =>
  !!document.activeElement?.matches('body, [role=dialog], [inert], [inert] *, :disabled');

function takesFocus(element: HTMLElement, options?: FocusOptions): boolean {
  element.focus(options);
  return !isFocusLost();
}
