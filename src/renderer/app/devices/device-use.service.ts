import { DestroyRef, Injectable, computed, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EventsDescriptorDevice } from '@shared/events';
import { fromEvent, merge, throttleTime } from 'rxjs';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/** The service process takes a page for left that is silent for an hour. */
const TELL_AGAIN_MS = 60_000;

/**
 * The devices that a user is busy with in this window, in a set-up or an editor. Nothing that acts by itself touches them
 * meanwhile, nor takes the page away.
 */
@Injectable({ providedIn: 'root' })
export class DeviceUseService {
  private readonly ipc = inject(IpcWrapperService);
  /** A set-up can lead to another one for the same device. */
  private readonly used = signal<readonly string[]>([]);
  readonly isAny = computed(() => this.used().length > 0);

  constructor() {
    merge(fromEvent(document, 'pointerdown'), fromEvent(document, 'keydown'))
      .pipe(throttleTime(TELL_AGAIN_MS), takeUntilDestroyed())
      .subscribe(() => {
        for (const deviceId of new Set(this.used())) this.tell(deviceId, true);
      });
  }

  begin(deviceId: string): void {
    this.change(deviceId, [...this.used(), deviceId]);
  }

  end(deviceId: string): void {
    this.change(deviceId, this.used().toSpliced(this.used().indexOf(deviceId), 1));
  }

  private change(deviceId: string, used: readonly string[]): void {
    const wasUsed = this.used().includes(deviceId);
    this.used.set(used);
    const isUsed = used.includes(deviceId);
    if (isUsed !== wasUsed) this.tell(deviceId, isUsed);
  }

  private tell(deviceId: string, isUsed: boolean): void {
    this.ipc.send(EventsDescriptorDevice.UseDevice, deviceId, isUsed);
  }
}

/** For a constructor: the user is busy with the device for as long as there is an id. */
export function useDevice(deviceId: () => string | undefined): void {
  const uses = inject(DeviceUseService);
  let current: string | undefined;
  const turnTo = (next: string | undefined) => {
    if (next === current) return;
    if (next) uses.begin(next);
    if (current) uses.end(current);
    current = next;
  };
  effect(() => turnTo(deviceId()));
  inject(DestroyRef).onDestroy(() => turnTo(undefined));
}
