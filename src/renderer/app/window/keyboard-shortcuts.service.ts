/*
 * Maps key combinations to actions with a single listener on the document. A pressed key is turned
 * into a name and looked up; a match is kept from the browser and from other listeners further
 * down.
 */
import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';

/** Key combinations of the open page, written as "ctrl+shift+u". */
@Injectable({ providedIn: 'root' })
export class KeyboardShortcutsService {
  private readonly shortcuts = new Map<string, () => void>();

  constructor() {
    fromEvent<KeyboardEvent>(inject(DOCUMENT), 'keydown', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        const action = this.shortcuts.get(nameOf(event));
        if (!action) return;
        event.preventDefault();
        event.stopPropagation();
        action();
      });
  }

  /** The combination works until its owner is gone. */
  add(combination: string, action: () => void, owner: DestroyRef): void {
    this.shortcuts.set(combination, action);
    owner.onDestroy(() => {
      // If another owner has since registered the same combination, its action stays.
      if (this.shortcuts.get(combination) === action) this.shortcuts.delete(combination);
    });
  }
}

/**
 * The order is fixed, so combinations must be registered as ctrl, alt, shift, meta, key in lower
 * case: Ctrl+Shift+U gives "ctrl+shift+u".
 */
const nameOf = (event: KeyboardEvent): string =>
  [
    event.ctrlKey && 'ctrl',
    event.altKey && 'alt',
    event.shiftKey && 'shift',
    event.metaKey && 'meta',
    event.key?.toLowerCase(),
  ]
    .filter(Boolean)
    .join('+');
