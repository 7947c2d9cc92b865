import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { sortedPairings } from '../headset-of';
import { btToolTipText } from '../pairing-texts';
import { PairingService } from '../pairing.service';
import { AutoPairingRowComponent } from './auto-pairing-row.component';
import { PairingRowComponent } from './pairing-row.component';

/** A Bluetooth dongle that works with the headset that it was paired with last. */
@Component({
  selector: 'app-last-headset-dongle',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutoPairingRowComponent,
    BusyComponent,
    ButtonComponent,
    IconComponent,
    PairingRowComponent,
    TooltipDirective,
  ],
  template: `
    @let bt = dongle().bt;
    <app-pairing-row label="Available Bluetooth devices">
      @if (bt?.isSearchingAndConnecting) {
        <app-busy role="status">Searching</app-busy>
      } @else {
        <button
          type="button"
          appButton
          [disabled]="isBusy()"
          [appTooltip]="texts.searchBtn"
          (click)="ask('searchAndConnectToNewBTDevice')"
        >
          <app-icon name="bluetooth" /> Search
        </button>
      }
    </app-pairing-row>
    <app-auto-pairing-row [dongle]="dongle()" />
    @if (bt?.connectedBTDeviceName) {
      <app-pairing-row [label]="'Connected to (' + bt?.connectedBTDeviceName + ')'">
        @if (bt?.isDisconnectingToLastPariedDev) {
          <app-busy role="status">Disconnecting</app-busy>
        } @else {
          <button
            type="button"
            appButton
            [disabled]="isBusy()"
            [appTooltip]="texts.disconnectBtn"
            (click)="ask('disconnectBTDevice')"
          >
            Disconnect
          </button>
        }
      </app-pairing-row>
    } @else {
      <app-pairing-row label="Not connected">
        @if (bt?.isConnectingToLastPariedDev) {
          <app-busy role="status">Connecting</app-busy>
        } @else {
          <button
            type="button"
            appButton
            [disabled]="isBusy()"
            [appTooltip]="texts.connectBtn"
            (click)="ask('connectBTDevice')"
          >
            Connect
          </button>
        }
      </app-pairing-row>
    }
    @if (pairings(); as names) {
      <app-pairing-row label="Paired Devices" [text]="names" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class LastHeadsetDongleComponent {
  readonly dongle = input.required<SerializedDevice>();

  protected readonly texts = btToolTipText;
  private readonly pairing = inject(PairingService);

  protected readonly pairings = computed(() =>
    sortedPairings(this.dongle().bt)
      .map(({ deviceName }) => deviceName)
      .join('\n'),
  );
  protected readonly isBusy = computed(() => {
    const { bt } = this.dongle();
    return !!(
      bt?.isSearchingAndConnecting ||
      bt?.isConnectingToLastPariedDev ||
      bt?.isDisconnectingToLastPariedDev
    );
  });

  protected ask(request: 'searchAndConnectToNewBTDevice' | 'connectBTDevice' | 'disconnectBTDevice'): void {
    void this.pairing.attempt(this.pairing[request](this.dongle().deviceId));
  }
}
