import { Injectable, computed, inject, signal } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { Subject } from 'rxjs';
import { useDevice } from '../devices/device-use.service';
import { QuestionsService } from '../controls/dialogs/questions.service';
import { pairingCompleted, pairingFailed } from './notices';
import { PairingService } from './pairing.service';

/**
 * Pairs a DECT headset that hangs on a cable with a dongle. This goes on when its dialog has given way to another one or
 * the user has left the page, and its outcome is told wherever the user is by then.
 */
@Injectable({ providedIn: 'root' })
export class CabledPairingService {
  private readonly pairing = inject(PairingService);
  private readonly questions = inject(QuestionsService);
  private readonly underWay = signal<
    { readonly dongleId: string; readonly headset: SerializedDevice } | undefined
  >(undefined);

  /** The headset that is being paired. */
  readonly headset = computed(() => this.underWay()?.headset);
  /** Emits the id that the dongle had when its pairing began. */
  readonly ended = new Subject<string>();

  constructor() {
    useDevice(() => this.underWay()?.dongleId);
    useDevice(() => this.headset()?.deviceId);
  }

  async pair(dongleId: string, headset: SerializedDevice): Promise<void> {
    this.underWay.set({ dongleId, headset });
    const failure = await this.pairing
      .pairViaCable(dongleId, headset.deviceId)
      .catch(({ message }: Error) => ({ error: message }));
    this.underWay.set(undefined);
    this.ended.next(dongleId);
    void this.questions.ask(failure ? pairingFailed(failure.error) : pairingCompleted(true));
  }
}
