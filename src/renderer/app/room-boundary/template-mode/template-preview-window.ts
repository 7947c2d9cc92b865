/*
 * Opens the preview window for a space and keeps its id, the sole record of whether it is open.
 * `show` writes the id, the stream of window data clears it, and the destruction of the owner
 * closes a window that is still recorded.
 */
import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type RoomBoundaryTemplate, type SerializedDevice, WindowType } from '@shared/models';
import { LoggingService } from '../../window/logging.service';
import { WindowService } from '../../window/window.service';
import { boundaryOf } from '../lengths';

/** The window in which a saved space is tried out. It goes with whoever has opened it. */
@Injectable()
export class TemplatePreviewWindow {
  private readonly windows = inject(WindowService);
  private readonly log = inject(LoggingService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly id = signal<number | undefined>(undefined);
  readonly isOpen = () => this.id() !== undefined;

  constructor() {
    this.windows.windowDataUpdates.pipe(takeUntilDestroyed()).subscribe(({ children }) => {
      const id = this.id();
      // An id missing from `children` belongs to a window that is gone. Forgetting it turns
      // `isOpen` false and keeps `close` from using a stale id.
      if (id !== undefined && !children.includes(id)) this.id.set(undefined);
    });
    this.destroyRef.onDestroy(() => this.close());
  }

  async show({ deviceId, deviceName }: SerializedDevice, template: RoomBoundaryTemplate): Promise<void> {
    const space = { ...boundaryOf(template), templateName: template.name };
    const type = WindowType.RoomBoundaryTemplatePreviewModal;
    try {
      const id = await this.windows.openWindow(type, true, true, { deviceId, deviceName, ...space });
      // Stored before the check below: if the owner was destroyed during the wait, `close` ran
      // without an id, and it needs one now to close the late window.
      this.id.set(id);
      if (this.destroyRef.destroyed) return this.close();
      // One that was open already shows the former space.
      await this.windows.messageWindow(id, space);
    } catch (error) {
      this.log.error('template-preview-window', 'The preview could not be opened', error);
    }
  }

  private close(): void {
    const id = this.id();
    if (id !== undefined) this.windows.closeWindow(id);
  }
}
