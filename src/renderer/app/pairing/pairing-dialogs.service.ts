import { Injectable, type Type, computed, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, filter, map, switchMap, take } from 'rxjs';
import { displayName } from '../devices/device-name';
import { useDevice } from '../devices/device-use.service';
import { DevicesService } from '../devices/devices.service';
import { QuestionsService } from '../controls/dialogs/questions.service';
import { CabledPairingService } from './cabled-pairing.service';
import { headsetOf } from './headset-of';
import { unsupportedDevice } from './notices';

/** The dialog that the pairing page shows: always of one dongle, without which it has no use. */
@Injectable()
export class PairingDialogsService {
  private readonly devices = inject(DevicesService);
  private readonly questions = inject(QuestionsService);
  private readonly cabledPairing = inject(CabledPairingService);
  private readonly beingPaired = new Subject<{ dongleId: string; name: string }>();
  private readonly shown = signal<{ component: Type<unknown>; dongleId: string } | undefined>(undefined);

  readonly open = this.shown.asReadonly();
  /** As it is now. */
  readonly dongle = computed(() =>
    this.devices.devices().find(({ deviceId }) => deviceId === this.shown()?.dongleId),
  );

  constructor() {
    useDevice(() => this.shown()?.dongleId);
    effect(() => {
      // A dongle may restart while it is paired by cable.
      if (this.shown() && !this.dongle() && !this.cabledPairing.headset()) this.close();
    });
    this.cabledPairing.ended
      .pipe(
        filter((dongleId) => dongleId === this.shown()?.dongleId),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.close());
    this.beingPaired
      .pipe(
        // A second attempt takes the place of the first.
        switchMap(({ dongleId, name }) =>
          this.devices.devicesListChanged.pipe(
            map((devices) => headsetOf(dongleId, devices)),
            filter((headset) => headset?.deviceName === name || headset?.customName === name),
            take(1),
            map((headset) => ({ headset, dongle: this.devices.getDevice(dongleId) })),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(({ headset, dongle }) => {
        if (dongle && headset?.isConnectedWithBLEWithoutSupport)
          void this.questions.ask(unsupportedDevice(headset, displayName(dongle)));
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
    this.beingPaired.next({ dongleId, name });
  }
}
