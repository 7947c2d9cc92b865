import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime } from 'rxjs';
import { type SnackRefAdapter } from '../controls/toasts/snack-ref-adapter';
import { ToastService } from '../controls/toasts/toast.service';
import { ConnectionService } from './connection.service';

/** A short break is no reason for a notice. */
const SETTLED_MS = 1000;

/** Keeps one offline notice open while something is wrong. The notice closes itself when all is well again. */
@Injectable({ providedIn: 'root' })
export class NetworkEffectsService {
  private readonly toasts = inject(ToastService);
  private notice?: SnackRefAdapter;

  constructor() {
    inject(ConnectionService)
      .onlineStatus.pipe(debounceTime(SETTLED_MS), takeUntilDestroyed())
      .subscribe((status) => {
        if (status !== 'online') void this.showNotice();
      });
  }

  private async showNotice(): Promise<void> {
    const { OfflineSnackComponent } = await import('./offline-snack.component');
    if (!this.notice || this.notice.isClosed) this.notice = this.toasts.toastComponent(OfflineSnackComponent);
  }
}
