/*
 * Presents the headsets that a dongle remembers as choices, with a button that connects or
 * disconnects the selected one. List, selection, button and warning are all computed from the
 * dongle's record, the warning also from the list of devices. User actions go to the pairing
 * service, or to a dialog for searching, and come back as a changed record. Only the secure
 * connection mode is asked for separately, once at the start.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type OnInit,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { type SerializedDevice, enumConnectionStatus, enumSecureConnectionMode } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { displayName } from '../../devices/device-name';
import { DevicesService } from '../../devices/devices.service';
import { type Choice, ChoiceComponent } from '../../controls/forms/choice.component';
import { BusyComponent } from '../../controls/busy.component';
import { HintComponent } from '../../controls/hint.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { EditPairingsModalComponent } from '../dialogs/edit-pairings-modal.component';
import { SelectDeviceModalComponent } from '../dialogs/select-device-modal.component';
import { unsupportedTexts } from '../../devices/device-texts';
import { sortedPairings, unsupportedHeadsetOf } from '../headset-of';
import { PairingDialogsService } from '../pairing-dialogs.service';
import { btToolTipText } from '../pairing-texts';
import { PairingService } from '../pairing.service';
import { AutoPairingRowComponent } from './auto-pairing-row.component';
import { PairingRowComponent } from './pairing-row.component';

/**
 * Taken out of the enum so that the table below can use them as keys. The table's type demands an
 * entry for every status, so a status added to the enum fails to compile until it gets a button.
 */
const { CONNECTED, CONNECTING, DISCONNECTED, DISCONNECTING } = enumConnectionStatus;

/**
 * The request names a method of the pairing service. An entry without one gives a button that only
 * tells what is going on.
 */
interface ConnectionButton {
  readonly text: string;
  readonly tooltip?: string;
  /** None while the dongle is busy with an earlier one. */
  readonly request?: 'connectToBTPairedDevice' | 'disconnectFromBTPairedDevice';
}

/** What the button beside the chosen headset does. */
const connectionButtons: Record<enumConnectionStatus, ConnectionButton> = {
  [CONNECTED]: {
    text: 'Disconnect',
    tooltip: btToolTipText.disconnectBtn,
    request: 'disconnectFromBTPairedDevice',
  },
  [DISCONNECTED]: {
    text: 'Connect',
    tooltip: btToolTipText.connectBtn,
    request: 'connectToBTPairedDevice',
  },
  [CONNECTING]: { text: 'Connecting' },
  [DISCONNECTING]: { text: 'Disconnecting' },
};

/** A Bluetooth dongle that remembers several headsets. */
@Component({
  selector: 'app-pairing-list-dongle',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutoPairingRowComponent,
    BusyComponent,
    ButtonComponent,
    ChoiceComponent,
    EditPairingsModalComponent,
    HintComponent,
    IconComponent,
    PairingRowComponent,
    TooltipDirective,
  ],
  templateUrl: './pairing-list-dongle.component.html',
  styleUrl: './pairing-list-dongle.component.css',
})
export class PairingListDongleComponent implements OnInit {
  readonly dongle = input.required<SerializedDevice>();

  protected readonly texts = btToolTipText;
  private readonly devices = inject(DevicesService);
  private readonly dialogs = inject(PairingDialogsService);
  private readonly pairing = inject(PairingService);

  /**
   * Stays false until the dongle has answered, so the automatic pairing switch is not held back by
   * a slow answer.
   */
  protected readonly isRestricted = signal(false);
  protected readonly isEditing = signal(false);
  protected readonly pairings = computed(() => sortedPairings(this.dongle().bt));
  /** Knows more than its entry of the list: that it is being connected while another one still has to leave. */
  protected readonly selected = computed(() => this.dongle().bt?.selectedBTDevice);
  /**
   * Undefined when no headset is selected, and then there is no action to offer either.
   */
  protected readonly button = computed(() => {
    const selected = this.selected();
    return selected && connectionButtons[selected.connectionStatus];
  });

  private readonly unsupported = computed(() => unsupportedHeadsetOf(this.dongle(), this.devices.devices()));
  /**
   * Undefined when there is no unsupported headset; otherwise the texts name both the headset and
   * this dongle.
   */
  protected readonly warning = computed(() => {
    const headset = this.unsupported();
    return headset && unsupportedTexts(headset, displayName(this.dongle()));
  });
  /**
   * Built one to one from pairings and in the same order, which select() relies on. The active
   * choice is found by address, so two headsets with the same name stay apart. The info icon goes
   * to a connected headset when this dongle has an unsupported one.
   */
  protected readonly choices = computed<Choice[]>(() =>
    this.pairings().map(({ deviceName, deviceBTAddr, isConnected }) => ({
      label: deviceName,
      isActive: deviceBTAddr === this.selected()?.deviceBTAddr,
      note: isConnected ? 'Connected' : undefined,
      icon: isConnected && this.unsupported() ? 'info' : undefined,
    })),
  );

  /**
   * The dongle is a required input and can't be read in the constructor, so the question waits
   * until here.
   */
  async ngOnInit(): Promise<void> {
    // A refused request becomes undefined, which differs from the restricted mode, so the dongle
    // is then treated as not restricted.
    const mode = await this.pairing.getSecureConnectionMode(this.dongle().deviceId).catch(() => undefined);
    this.isRestricted.set(mode === enumSecureConnectionMode.SC_RESTRICTED_MODE);
  }

  /**
   * The id travels with the dialog, which reads it from the service when it is constructed.
   */
  protected search(): void {
    this.dialogs.show(SelectDeviceModalComponent, this.dongle().deviceId);
  }

  /**
   * The index is a position in choices and so in pairings too: index 1 selects the address of the
   * second entry. The active mark moves only when the dongle's record names the new selection.
   */
  protected select(index: number): void {
    this.pairing.updateSelectedBTPairedDevice(this.dongle().deviceId, this.pairings()[index].deviceBTAddr);
  }

  /**
   * Does nothing while the status is connecting or disconnecting, as those entries have no
   * request. A request exists only for a selected headset, which is why selected() can be taken as
   * present in the call.
   */
  protected changeConnection(): void {
    const request = this.button()?.request;
    if (request) void this.pairing.attempt(this.pairing[request](this.dongle().deviceId, this.selected()!));
  }
}
