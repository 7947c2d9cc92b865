import { Injectable, computed, signal } from '@angular/core';

/** The dialogs that are open in this window: only the one on top can be used, the page behind them cannot. */
@Injectable({ providedIn: 'root' })
export class OpenDialogsService {
  private readonly dialogs = signal<readonly object[]>([]);
  readonly any = computed(() => this.dialogs().length > 0);
  readonly top = computed(() => this.dialogs().at(-1));

  add(dialog: object): void {
    this.dialogs.update((dialogs) => [...dialogs, dialog]);
  }

  remove(dialog: object): void {
    this.dialogs.update((dialogs) => dialogs.filter((open) => open !== dialog));
  }
}
