import { Injectable, computed, signal } from '@angular/core';

/** The dialogs that are open in this window: only the one on top can be used, the page behind them cannot. */
@Injectable({ providedIn: 'root' })
export class OpenDialogsService {
  private readonly dialogs = signal<readonly object[]>([]);
  hasFreePlace = false;
  readonly any = computed(() => this.dialogs().length > 0);
  readonly top = computed(() => this.dialogs().at(-1));

  add(dialog: object): void {
    this.dialogs.update((dialogs) => [...dialogs, dialog]);
  }

  remove(dialog: object): void {
    this.dialogs.update((dialogs) => dialogs.filter((open) => open !== dialog));
  }

  /** A dialog has gone at once. The one that opens in the same turn takes its place, without a fade between them. */
  leavePlace(): void {
    this.hasFreePlace = true;
    setTimeout(() => (this.hasFreePlace = false));
  }
}
