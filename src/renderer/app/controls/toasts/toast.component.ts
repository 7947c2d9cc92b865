import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { map, merge, of, switchMap, timer } from 'rxjs';
import { type SnackRefAdapter } from './snack-ref-adapter';
import { SnackComponent } from './snack.component';
import { type ToastMessage, ToastService } from './toast.service';

const USUAL_MS = 5000;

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
    <div class="snacks">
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

  /** Each text has its own time: a newer one ends the time of the one that it replaces. */
  protected readonly toast = toSignal(this.toasts.messages$.pipe(switchMap(shownForItsTime)));

  constructor() {
    this.toasts.snacks$.pipe(takeUntilDestroyed()).subscribe((snack) => {
      this.snacks.update((snacks) => [...snacks, snack]);
      snack.onClosed.subscribe(() =>
        this.snacks.update((snacks) => snacks.filter((other) => other !== snack)),
      );
    });
  }
}

const shownForItsTime = (toast: ToastMessage) =>
  merge(of(toast), timer(toast.duration || USUAL_MS).pipe(map(() => undefined)));
