import { Directive, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, debounceTime } from 'rxjs';
import { SnackStore } from './snack-store';

/** The pointer often only crosses a snack on its way. */
const HOVER_MS = 100;

/** What every snack's content can do. A content provides its own `SnackStore` and extends this. */
@Directive()
export abstract class AppSnackItemComponent {
  protected readonly snack = inject(SnackStore);
  private readonly hovers = new Subject<boolean>();

  constructor() {
    this.hovers
      .pipe(debounceTime(HOVER_MS), takeUntilDestroyed())
      .subscribe((isOver) => this.snack.hover(isOver));
  }

  protected onMouseHover(isOver: boolean): void {
    this.hovers.next(isOver);
  }

  protected onMinify(): void {
    this.snack.minify();
  }

  protected onEnlarge(): void {
    this.snack.enlarge();
  }

  protected onExpand(): void {
    this.snack.expand();
  }
}
