/*
 * Shows the paired headset's name and one row for each way of pairing. The rows come from a table
 * that ties a label to a dialog component, and a button passes that component with the dongle's id
 * to the dialogs service. The pairing itself is left to the dialogs.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { CabledPairingModalComponent } from '../dialogs/cabled-pairing-modal.component';
import { WirelessPairingModalComponent } from '../dialogs/wireless-pairing-modal.component';
import { PairingDialogsService } from '../pairing-dialogs.service';
import { btToolTipText } from '../pairing-texts';
import { PairingRowComponent } from './pairing-row.component';

/** A DECT dongle: one headset, paired by the buttons of both or by cable. */
@Component({
  selector: 'app-dect-dongle',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, PairingRowComponent, TooltipDirective],
  template: `
    <app-pairing-row label="Paired device" [text]="dongle().pairedWithName || 'No device is paired'" />
    @for (way of ways; track way.label) {
      <app-pairing-row [label]="way.label" [info]="way.info">
        <button
          type="button"
          appButton
          [attr.aria-label]="'Pair: ' + way.label"
          [appTooltip]="tooltip"
          (click)="dialogs.show(way.dialog, dongle().deviceId)"
        >
          Pair
        </button>
      </app-pairing-row>
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class DectDongleComponent {
  /**
   * An empty pairedWithName is treated like a missing one, and the row then says that no device is
   * paired.
   */
  readonly dongle = input.required<SerializedDevice>();

  protected readonly dialogs = inject(PairingDialogsService);
  protected readonly tooltip = btToolTipText.pairBtnInfo;
  /**
   * The template tracks the rows by label, so labels must differ. An empty info leaves out the
   * info icon of the row, as for wireless pairing.
   */
  protected readonly ways = [
    { label: 'Wireless pairing', info: '', dialog: WirelessPairingModalComponent },
    {
      label: 'Cabled pairing',
      info: btToolTipText.cabledPairInfo,
      dialog: CabledPairingModalComponent,
    },
  ];
}
