import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { PairingRowComponent } from './pairing-row.component';

/** A DECT dongle: one headset, paired by the buttons of both or by cable. */
@Component({
  selector: 'app-dect-dongle',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PairingRowComponent],
  template: `
    <app-pairing-row label="Paired device" [text]="dongle().pairedWithName || 'No device is paired'" />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class DectDongleComponent {
  readonly dongle = input.required<SerializedDevice>();
}
