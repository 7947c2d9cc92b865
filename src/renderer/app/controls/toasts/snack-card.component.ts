import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  effect,
  inject,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, debounceTime } from 'rxjs';
import { MouseOverDirective } from './mouse-over.directive';
import { SnackStore } from './snack-store';

/** The pointer often only crosses a snack on its way. */
const HOVER_MS = 100;

/**
 * How the content of a snack is laid out: `slot="icon"` beside the text; below it, as long as the pointer or the
 * keyboard focus is on the card, `slot="details"` and `slot="buttons"`. Minified, only the icon is left.
 */
@Component({
  selector: 'app-snack-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MouseOverDirective],
  template: `
    <div
      #card
      class="card"
      [class.minified]="snack.minified()"
      [class.hovered]="snack.hovered()"
      (appMouseOver)="tellWhetherUsed(card)"
      (focusin)="tellWhetherUsed(card)"
      (focusout)="tellWhetherUsed(card)"
    >
      <button #icon type="button" class="icon" aria-label="Show the whole notice" (click)="snack.expand()">
        <ng-content select="[slot=icon]" />
      </button>
      <div class="text">
        <div class="line"><ng-content /></div>
        <div class="toolbar">
          <div>
            <ng-content select="[slot=details]" />
            <div class="buttons"><ng-content select="[slot=buttons]" /></div>
          </div>
        </div>
      </div>
    </div>
  `,
  styleUrl: './snack-card.component.css',
})
export class SnackCardComponent {
  protected readonly snack = inject(SnackStore);
  private readonly uses = new Subject<boolean>();
  private readonly icon = viewChild.required<ElementRef<HTMLElement>>('icon');

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    const injector = inject(Injector);
    this.uses
      .pipe(debounceTime(HOVER_MS), takeUntilDestroyed())
      .subscribe((isUsed) => this.snack.hover(isUsed));
    // The button that made it small goes with the rest.
    effect(() => {
      if (this.snack.minified() && host.contains(document.activeElement))
        afterNextRender(() => this.icon().nativeElement.focus(), { injector });
    });
  }

  /**
   * When the pointer leaves, the focus may still be there, and the other way round. A focus that a click has left behind
   * doesn't count: the user has gone with the pointer.
   */
  protected tellWhetherUsed(card: HTMLElement): void {
    this.uses.next(card.matches(':hover') || !!card.querySelector(':focus-visible'));
  }
}
