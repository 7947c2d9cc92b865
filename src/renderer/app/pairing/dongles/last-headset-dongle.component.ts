/*
 * Offers search, automatic pairing and a connect or disconnect button for a dongle, all drawn from
 * its record. The record is turned into one description of the connection, which holds both the
 * texts and the name of the request to send. A click sends that request through the pairing
 * service and stores nothing here, so progress shows only once the record reports it.
 */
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

/** How the dongle stands with its headset, and the button that changes it. */
interface Connection {
  readonly label: string;
  readonly text: string;
  readonly busyText: string;
  readonly tooltip: string;
  /**
   * These are names of methods of the pairing service, which ask() looks up directly; renaming one
   * there means changing it here.
   */
  readonly request: 'connectBTDevice' | 'disconnectBTDevice';
  /**
   * Concerns only this button's own action, unlike isBusy, which also covers a search.
   */
  readonly isChanging: boolean;
}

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
    <app-pairing-row label="Available Bluetooth devices">
      <button
        type="button"
        appButton
        [disabled]="isBusy()"
        [appTooltip]="texts.searchBtn"
        (click)="ask('searchAndConnectToNewBTDevice')"
      >
        @if (dongle().bt?.isSearchingAndConnecting) {
          <app-busy role="status">Searching</app-busy>
        } @else {
          <app-icon name="bluetooth" /> Search
        }
      </button>
    </app-pairing-row>
    <app-auto-pairing-row [dongle]="dongle()" />
    @let now = connection();
    <app-pairing-row [label]="now.label">
      <button
        type="button"
        appButton
        [disabled]="isBusy()"
        [appTooltip]="now.tooltip"
        (click)="ask(now.request)"
      >
        @if (now.isChanging) {
          <app-busy role="status">{{ now.busyText }}</app-busy>
        } @else {
          {{ now.text }}
        }
      </button>
    </app-pairing-row>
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

  /**
   * One name per line, which the row keeps by its white-space style: two headsets give 'A\nB'.
   * Without pairings the text is empty, and the template leaves out the row.
   */
  protected readonly pairings = computed(() =>
    sortedPairings(this.dongle().bt)
      .map(({ deviceName }) => deviceName)
      .join('\n'),
  );
  /**
   * The connected name alone decides between the two sides. While disconnecting, the button reads
   * 'Disconnecting' for as long as the name is still in the record; once it is gone, only the
   * connecting flag matters.
   */
  protected readonly connection = computed<Connection>(() => {
    const { bt } = this.dongle();
    return bt?.connectedBTDeviceName
      ? {
          label: `Connected to (${bt.connectedBTDeviceName})`,
          text: 'Disconnect',
          busyText: 'Disconnecting',
          tooltip: btToolTipText.disconnectBtn,
          request: 'disconnectBTDevice',
          isChanging: !!bt.isDisconnectingToLastPariedDev,
        }
      : {
          label: 'Not connected',
          text: 'Connect',
          busyText: 'Connecting',
          tooltip: btToolTipText.connectBtn,
          request: 'connectBTDevice',
          isChanging: !!bt?.isConnectingToLastPariedDev,
        };
  });
  /**
   * Disables both the search and the connection button while any of the three actions runs, so
   * that they don't overlap. During a search the connection button is disabled but keeps its plain
   * text, because its own isChanging is false.
   */
  protected readonly isBusy = computed(() => {
    const { bt } = this.dongle();
    return !!(
      bt?.isSearchingAndConnecting ||
      bt?.isConnectingToLastPariedDev ||
      bt?.isDisconnectingToLastPariedDev
    );
  });

  /**
   * The type admits just the three requests that take a device id and nothing else, which is what
   * makes the lookup by name below possible.
   */
  protected ask(request: 'searchAndConnectToNewBTDevice' | Connection['request']): void {
    void this.pairing.attempt(this.pairing[request](this.dongle().deviceId));
  }
}
