/*
 * Shows fixed instructions and meanwhile follows the list of devices to notice a headset arriving
 * at this dongle. Each list is reduced to one headset id or undefined, and neighbouring values are
 * compared. A new id closes the dialog and announces the completed pairing, unless a cabled
 * pairing has a headset in hand.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, map, pairwise } from 'rxjs';
import { DevicesService } from '../../devices/devices.service';
import { headsetOf } from '../headset-of';
import { ButtonComponent } from '../../controls/button/button.component';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { pairingCompleted } from '../notices';
import { CabledPairingService } from '../cabled-pairing.service';
import { PairingDialogsService } from '../pairing-dialogs.service';

/** Tells how a DECT headset and its dongle are paired by their buttons, and waits for the headset to appear. */
@Component({
  selector: 'app-wireless-pairing-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    <bootstrap-modal [isOpen]="true">
      <h2 slot="header">Wireless pairing</h2>
      <div slot="content">
        <ol>
          <li>
            Ensure the headset is turned off. To turn off the headset, press and hold the Call button for 5
            seconds.
          </li>
          <li>
            Press and hold the Call button for 4 seconds to turn on the headset and enter pairing mode.
            Pairing mode is indicated by the flashing blue LED.
          </li>
          <li>
            Press and hold the button on the Morva DECT USB adapter for 1 second to pair with the headset. The
            LED on the USB adapter will flash to indicate pairing and will turn solid when pairing is
            complete.
          </li>
        </ol>
        <img alt="" src="assets/images/dect-pairing-instructions.svg" />
      </div>
      <button slot="footer" type="button" appButton data-closes (click)="dialogs.close()">Cancel</button>
    </bootstrap-modal>
  `,
  styleUrl: './instructions.css',
})
export class WirelessPairingModalComponent {
  protected readonly dialogs = inject(PairingDialogsService);

  constructor() {
    // Taken at construction, so the service must already hold the open dialog. The subscription
    // below keeps to this dongle for as long as it lives.
    const { dongleId } = this.dialogs.open()!;
    const questions = inject(QuestionsService);
    const cabledPairing = inject(CabledPairingService);
    // The first list serves only as a starting point, since pairwise needs two values: a headset
    // that is already there doesn't count as paired. From undefined to 'h1' passes, and so does
    // 'h1' to 'h2'; 'h1' to 'h1' and 'h1' to undefined don't. A headset that restarts gives 'h1',
    // undefined, 'h1', and its return passes. The subscription must be made in the constructor,
    // because takeUntilDestroyed without an argument needs an injection context.
    inject(DevicesService)
      .devicesListChanged.pipe(
        map((devices) => headsetOf(dongleId, devices)),
        // One that was reset is still listed while it restarts, and has to be paired anew.
        map((headset) => (headset?.isRestarting ? undefined : headset?.deviceId)),
        pairwise(),
        filter(([before, now]) => !!now && now !== before),
        // A headset that comes by cable is announced by that pairing.
        filter(() => !cabledPairing.headset()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        // Closed before the question is asked, so that the instructions don't stay open along with
        // it.
        this.dialogs.close();
        void questions.ask(pairingCompleted(false));
      });
  }
}
