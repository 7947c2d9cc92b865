/*
 * Keeps in one signal whether a snack is minified and whether it is hovered, so that both change
 * in one step and are never true together.
 */
import { Injectable, computed, signal } from '@angular/core';

interface SnackState {
  minified: boolean;
  hovered: boolean;
}

/** How much a snack shows. Each content provides its own, and `app-snack-card` shows it. */
@Injectable()
export class SnackStore {
  private readonly state = signal<SnackState>({ minified: false, hovered: false });

  readonly minified = computed(() => this.state().minified);
  readonly hovered = computed(() => this.state().hovered);

  minify(): void {
    this.state.set({ minified: true, hovered: false });
  }

  enlarge(): void {
    this.state.update((state) => ({ ...state, minified: false }));
  }

  expand(): void {
    this.state.set({ minified: false, hovered: true });
  }

  hover(isOver: boolean): void {
    // Over a minified snack `hover(true)` still gives false; only `enlarge` or `expand` makes it
    // whole again.
    this.state.update(({ minified }) => ({ minified, hovered: isOver && !minified }));
  }
}
