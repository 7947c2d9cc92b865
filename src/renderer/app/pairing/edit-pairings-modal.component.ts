/*
 * Feeds the unpairing dialog with a list that is fetched again every three seconds, and carries
 * out the unpairing that it requests. Chosen devices are cleared side by side, and then the
 * settings dialog is closed. Whatever worked is noted as saved, and a question follows if
 * something failed.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type BluetoothPairedDevice } from '@shared/models';
import { EMPTY, catchError, defer, exhaustMap, timer } from 'rxjs';
import { USUAL_LIMIT_MS } from '../channels/time-limits';
import { within } from '../channels/within';
import { DevicesService } from '../devices/devices.service';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { somethingWentWrong } from '../devices/settings/settings-questions';
import { QuestionsService } from '../dialogs/questions.service';
import { UnpairModalComponent } from './dialogs/unpair-modal.component';

const POLL_MS = 3000;

/** The pairings of a device in its settings. Nobody tells when they change, so the device is asked again and again. */
@Component({
  selector: 'app-edit-pairings-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [UnpairModalComponent],
  template: `
    <app-unpair-modal
      title="List of paired devices"
      advice="To unpair a device, ensure it is not currently connected to the Morva headset or speakerphone."
      [pairings]="pairings()"
      [isUnpairing]="isUnpairing()"
      (unpair)="unpair($event)"
      (closed)="settings.closeDialog()"
    />
  `,
})
export class EditPairingsModalComponent {
  protected readonly settings = inject(OpenSettings);
  private readonly devices = inject(DevicesService);
  private readonly questions = inject(QuestionsService);

  /**
   * Starts with the pairings already in the device's record, so there is something to show before
   * the first answer.
   */
  protected readonly pairings = signal<readonly BluetoothPairedDevice[]>(
    this.settings.device().bt?.pairedBTDevices ?? [],
  );
  protected readonly isUnpairing = signal(false);

  constructor() {
    const { deviceId } = this.settings.device();
    const ask = () => within(USUAL_LIMIT_MS, 'pairing list', this.devices.getPairingListAsync(deviceId));
    // Asks at once and then every 3 seconds, but skips ticks while an answer is pending: if one
    // takes 7 seconds, the ticks at 3 and 6 are dropped and the next question goes out at 9. The
    // error is caught inside the inner stream, because one that reached the timer would end the
    // polling. Destroying the component also drops a pending answer.
    timer(0, POLL_MS)
      .pipe(
        // A slow answer is waited for, and a missing one leaves the list as it is.
        exhaustMap(() => defer(ask).pipe(catchError(() => EMPTY))),
        takeUntilDestroyed(),
      )
      .subscribe((pairings) => this.pairings.set(pairings));
  }

  protected async unpair(chosen: readonly BluetoothPairedDevice[]): Promise<void> {
    const device = this.settings.device();
    this.isUnpairing.set(true);
    // Each refusal is turned into its message, so Promise.all waits for every device instead of
    // stopping at the first failure.
    const failures = await Promise.all(
      chosen.map((paired) =>
        this.devices.clearPairedDeviceAsync(device.deviceId, paired).catch(({ message }: Error) => message),
      ),
    );
    // Both outcomes can occur together: if one of two devices is cleared and the other refused,
    // the change is noted as saved and the question is asked as well.
    if (failures.some((failure) => !failure)) this.settings.addSaved('Paired devices');
    this.settings.closeDialog();
    if (failures.some(Boolean)) void this.questions.ask(somethingWentWrong(device));
  }
}
