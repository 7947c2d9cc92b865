/*
 * Connects the general unpairing dialog with the dongle that the pairing page has open. The list
 * is derived from the dongle's current record and follows it while the dialog stands. What the
 * user picks comes back as an event, on which the dialog closes at once and the removals run on
 * behind it.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { type BluetoothPairedDevice } from '@shared/models';
import { sortedPairings } from '../headset-of';
import { PairingDialogsService } from '../pairing-dialogs.service';
import { PairingService } from '../pairing.service';
import { UnpairModalComponent } from './unpair-modal.component';

/** The pairings of a dongle on the pairing page. */
@Component({
  selector: 'app-edit-pairing-list-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [UnpairModalComponent],
  template: `
    <app-unpair-modal
      title="Edit pairing list"
      advice="Select the device or devices to unpair from the Morva Bluetooth adapter. To unpair a device, ensure it is not connected."
      [pairings]="pairings()"
      (unpair)="unpair($event)"
      (closed)="dialogs.close()"
    />
  `,
})
export class EditPairingListModalComponent {
  protected readonly dialogs = inject(PairingDialogsService);
  private readonly pairing = inject(PairingService);
  /**
   * Without a dongle or a record of its pairings, undefined is passed on to the sorting.
   */
  protected readonly pairings = computed(() => sortedPairings(this.dialogs.dongle()?.bt));

  protected async unpair(devices: readonly BluetoothPairedDevice[]): Promise<void> {
    // Taken before the dialog closes, as the loop needs the id after that.
    const { dongleId } = this.dialogs.open()!;
    this.dialogs.close();
    // One after another: after each the service process reads the whole list again.
    for (const device of devices)
      await this.pairing.attempt(this.pairing.unpairSelectedDevice(dongleId, device));
  }
}
