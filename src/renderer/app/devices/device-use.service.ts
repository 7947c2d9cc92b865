import { DestroyRef, Injectable, computed, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EventsDescriptorDevice } from '@shared/events';
import { Subject, distinctUntilChanged, fromEvent, map, merge, startWith, switchMap, timer } from 'rxjs';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/** Whoever hasn't touched the window for so long has left it. It may be minimised for days. */
const LEFT_MS = 3_600_000;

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
  private readonly begun = new Subject<void>();
  private isLeft = false;

  constructor() {
    // A device waits for no user who has left, and is taken again for one who is back.
    merge(this.begun, fromEvent(document, 'pointerdown'), fromEvent(document, 'keydown'))
      .pipe(
        switchMap(() =>
          timer(LEFT_MS).pipe(
            map(() => true),
            startWith(false),
          ),
        ),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((isLeft) => {
        this.isLeft = isLeft;
        for (const deviceId of new Set(this.used())) this.tell(deviceId, !isLeft);
      });
  }

  begin(deviceId: string): void {
    this.begun.next();
    this.change(deviceId, [...this.used(), deviceId]);
  }

  end(deviceId: string): void {
    this.change(deviceId, this.used().toSpliced(this.used().indexOf(deviceId), 1));
  }

  private change(deviceId: string, used: readonly string[]): void {
    const wasUsed = this.used().includes(deviceId);
    this.used.set(used);
    const isUsed = used.includes(deviceId);
    if (isUsed !== wasUsed && !this.isLeft) this.tell(deviceId, isUsed);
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
