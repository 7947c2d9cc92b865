/*
 * Draws a labelled switch whose position comes from the dongle's record. A click is kept from
 * flipping the checkbox and instead sends the opposite of the recorded state to the dongle; the
 * switch moves when a new record arrives through the input.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { btToolTipText } from '../pairing-texts';
import { PairingService } from '../pairing.service';
import { PairingRowComponent } from './pairing-row.component';

/** Whether a dongle looks for a headset by itself. */
@Component({
  selector: 'app-auto-pairing-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PairingRowComponent, TooltipDirective],
  template: `
    <app-pairing-row
      label="Automatic search and connect to new device"
      [labelId]="labelId()"
      [info]="texts.autoConnectInfo"
    >
      <span [appTooltip]="isRestricted() ? texts.secureConnection : ''" tooltipPlacement="left">
        <input
          type="checkbox"
          role="switch"
          [attr.aria-labelledby]="labelId()"
          [checked]="isOn()"
          [disabled]="isRestricted()"
          (click)="$event.preventDefault(); change()"
        />
      </span>
    </app-pairing-row>
  `,
  styles: `
    span {
      display: flex;
    }
  `,
})
export class AutoPairingRowComponent {
  readonly dongle = input.required<SerializedDevice>();
  /** The dongle works with the device that it came with, and no other. */
  readonly isRestricted = input(false);

  protected readonly texts = btToolTipText;
  /**
   * Links the switch to the heading of its row for screen readers. The device id keeps the ids
   * apart when several dongles are on the page.
   */
  protected readonly labelId = computed(() => `auto-pairing-${this.dongle().deviceId}`);
  /**
   * A dongle without a Bluetooth record counts as off.
   */
  protected readonly isOn = computed(() => !!this.dongle().bt?.isAutoParingEnable);
  private readonly pairing = inject(PairingService);

  /** The switch follows the dongle, not the click. */
  protected change(): void {
    // With the record at off this sends true. A second click before the record has changed sends
    // true again, since the value comes from the record and not from the number of clicks.
    void this.pairing.attempt(this.pairing.setAutoPairingStatus(this.dongle().deviceId, !this.isOn()));
  }
}
