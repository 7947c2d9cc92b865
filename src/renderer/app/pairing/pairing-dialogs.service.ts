import { DestroyRef, Injectable, type Type, computed, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, map, take } from 'rxjs';
import { displayName } from '../devices/device-name';
import { DevicesService } from '../devices/devices.service';
import { QuestionsService } from '../dialogs/questions.service';
import { headsetOf } from './headset-of';
import { unsupportedDevice } from './notices';

/** The dialog that the pairing page shows: always of one dongle, without which it has no use. */
@Injectable()
export class PairingDialogsService {
  private readonly devices = inject(DevicesService);
  private readonly questions = inject(QuestionsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly shown = signal<{ component: Type<unknown>; dongleId: string } | undefined>(undefined);

  readonly open = this.shown.asReadonly();
  /** As it is now. */
  readonly dongle = computed(() =>
    this.devices.devices().find(({ deviceId }) => deviceId === this.shown()?.dongleId),
  );
  /** The dongle may restart meanwhile. */
  readonly isPairingByCable = signal(false);

  constructor() {
    effect(() => {
      if (this.shown() && !this.dongle() && !this.isPairingByCable()) this.close();
    });
  }

  show(component: Type<unknown>, dongleId: string): void {
    this.shown.set({ component, dongleId });
  }

  close(): void {
    this.shown.set(undefined);
  }

  /** The headset comes a while after it was paired, when the dialog is closed already. */
  warnWhenUnsupported(dongleId: string, name: string): void {
    this.devices.devicesListChanged
      .pipe(
        map((devices) => headsetOf(dongleId, devices)),
        filter((headset) => headset?.deviceName === name || headset?.customName === name),
        take(1),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((headset) => {
        const dongle = this.devices.getDevice(dongleId);
        if (dongle && headset?.isConnectedWithBLEWithoutSupport)
          void this.questions.ask(unsupportedDevice(headset, displayName(dongle)));
      });
  }
}
