import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  afterRenderEffect,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { map, merge, of, switchMap, timer } from 'rxjs';
import { FocusHistoryService } from '../focus-history.service';
import { type SnackRefAdapter } from './snack-ref-adapter';
import { SnackComponent } from './snack.component';
import { type ToastMessage, ToastService } from './toast.service';

const USUAL_MS = 5000;
/** As much room above the notices as below them, in pixels. */
const GAP = 14;

/** Shows the toasts and the snacks of this window over whatever page is open. */
@Component({
  selector: 'app-toast',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SnackComponent],
  template: `
    <div aria-live="assertive">
      @if (toast(); as toast) {
        <div class="toast" [class]="toast.type">{{ toast.message }}</div>
      }
    </div>
    <div #stack class="snacks">
      @for (snack of snacks(); track snack.id) {
        <app-snack [ref]="snack" />
      }
    </div>
  `,
  styleUrl: './toast.component.css',
})
export class ToastComponent {
  private readonly toasts = inject(ToastService);
  protected readonly snacks = signal<readonly SnackRefAdapter[]>([]);

  private readonly stack = viewChild.required<ElementRef<HTMLElement>>('stack');

  /** Each text has its own time: a newer one ends the time of the one that it replaces. */
  protected readonly toast = toSignal(this.toasts.messages$.pipe(switchMap(shownForItsTime)));

  constructor() {
    const focusHistory = inject(FocusHistoryService);
    // Nothing may stay hidden under the notices: what scrolls goes on for their height.
    afterRenderEffect((onCleanup) => {
      if (this.snacks().length === 0) return;
      const { style } = document.documentElement;
      const observer = new ResizeObserver(([{ target }]) =>
        style.setProperty('--notices', `${window.innerHeight - target.getBoundingClientRect().top + GAP}px`),
      );
      observer.observe(this.stack().nativeElement);
      onCleanup(() => {
        observer.disconnect();
        style.removeProperty('--notices');
      });
    });
    this.toasts.snacks$.pipe(takeUntilDestroyed()).subscribe((snack) => {
      this.snacks.update((snacks) => [...snacks, snack]);
      snack.onClosed.subscribe(() => {
        if (this.stack().nativeElement.contains(document.activeElement)) focusHistory.goBack();
        this.snacks.update((snacks) => snacks.filter((other) => other !== snack));
      });
    });
  }
}

const shownForItsTime = (toast: ToastMessage) =>
  merge(of(toast), timer(toast.duration || USUAL_MS).pipe(map(() => undefined)));
