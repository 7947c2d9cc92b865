/*
 * Offers the headsets on a cable that can be paired with the dongle for which the dialog was
 * opened. The device list is first narrowed by what it already tells, then by asking each
 * remaining device whether it is DECT. Pairing itself is handed to a service that outlives the
 * dialog, and the headset under way is read back from there, so a dialog opened later shows it
 * too.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type SerializedDevice } from '@shared/models';
import { distinctUntilChanged, filter, map, switchMap } from 'rxjs';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { displayName } from '../../devices/device-name';
import { DevicesService } from '../../devices/devices.service';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { CabledPairingService } from '../cabled-pairing.service';
import { PairingDialogsService } from '../pairing-dialogs.service';
import { PairingService } from '../pairing.service';

type Devices = readonly SerializedDevice[];

/** Pairs a DECT headset that hangs on a cable with a dongle. */
@Component({
  selector: 'app-cabled-pairing-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, BusyComponent, ButtonComponent],
  templateUrl: './cabled-pairing-modal.component.html',
  styleUrls: ['./instructions.css', './cabled-pairing-modal.component.css'],
})
export class CabledPairingModalComponent {
  protected readonly dialogs = inject(PairingDialogsService);
  protected readonly displayName = displayName;
  private readonly pairing = inject(PairingService);
  private readonly cabledPairing = inject(CabledPairingService);
  /**
   * Read once, so the dialog keeps its dongle for as long as it lives. It can only be created
   * while a dialog is recorded as open.
   */
  private readonly dongleId = this.dialogs.open()!.dongleId;

  protected readonly pairingHeadset = this.cabledPairing.headset;
  /**
   * Lists that come during a pairing are dropped before the comparison, so a headset that left and
   * came back meanwhile makes no difference and isn't asked again. A newer list discards the
   * answers still awaited for an older one.
   */
  private readonly found = toSignal(
    inject(DevicesService).devicesListChanged.pipe(
      // A headset leaves the cable's list while it is paired, and is still to be seen.
      filter(() => !this.pairingHeadset()),
      map((devices) => devices.filter(mayBeHeadset)),
      distinctUntilChanged(areSame),
      switchMap((devices) => this.onlyDect(devices)),
    ),
    { initialValue: [] },
  );
  /** A pairing may have begun in an earlier dialog. */
  protected readonly headsets = computed(() => {
    // With B found and A being paired, this gives A, B. If A is still among the found ones, it
    // isn't added twice.
    const found = this.found();
    const headset = this.pairingHeadset();
    return !headset || found.some(({ deviceId }) => deviceId === headset.deviceId)
      ? found
      : [headset, ...found];
  });

  protected pair(headset: SerializedDevice): void {
    void this.cabledPairing.pair(this.dongleId, headset);
  }

  private async onlyDect(devices: Devices): Promise<Devices> {
    // The answers keep the order of the devices, so the index matches them up. A failed question
    // counts as a no; otherwise one rejection would end the whole stream.
    const answers = await Promise.all(
      devices.map(({ deviceId }) => this.pairing.isDECTHeadset(deviceId).catch(() => false)),
    );
    return devices.filter((_, index) => answers[index]);
  }
}

/**
 * A dongle hangs on USB as well, so it has to be ruled out by name.
 */
const mayBeHeadset = (device: SerializedDevice): boolean =>
  device.connectionType === 'USB' &&
  device.isMorvaDevice &&
  !device.isInFirmwareUpdateMode &&
  !device.isDongleDevice;

/** Devices report often; each question reaches the headset itself. */
const areSame = (some: Devices, others: Devices): boolean =>
  some.length === others.length && some.every(({ deviceId }, index) => deviceId === others[index].deviceId);
