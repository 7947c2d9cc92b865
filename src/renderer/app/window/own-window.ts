import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type WindowType } from '@shared/models';
import { WindowService } from './window.service';

/** A window that ends with whoever has opened it. Create it in an injection context. */
export class OwnWindow {
  private readonly windows = inject(WindowService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly id = signal<number | undefined>(undefined);
  private opening?: Promise<number>;
  readonly isOpen = () => this.id() !== undefined;

  constructor(private readonly type: WindowType) {
    this.windows.windowDataUpdates.pipe(takeUntilDestroyed()).subscribe(({ children }) => {
      const id = this.id();
      if (id !== undefined && !children.includes(id)) this.id.set(undefined);
    });
    this.destroyRef.onDestroy(() => this.close());
  }

  /** Shows the one that is open or on its way, which keeps what it was given. Answers the window's id. */
  async open(payload: Record<string, unknown>): Promise<number> {
    const former = this.id();
    if (former !== undefined) {
      this.windows.showWindow(former);
      return former;
    }
    this.opening ??= this.windows
      .openWindow(this.type, false, true, payload)
      .finally(() => (this.opening = undefined));
    const id = await this.opening;
    this.id.set(id);
    if (this.destroyRef.destroyed) this.close();
    return id;
  }

  private close(): void {
    const id = this.id();
    if (id !== undefined) this.windows.closeWindow(id);
  }
}
