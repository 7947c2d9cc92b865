/*
 * The dialog starts a search on opening and derives its list from the dongle's record, so results
 * appear as that record changes. Picking a device sends a connect request; once that resolves, an
 * effect watches the same record until the dongle is no longer connecting, and then judges the
 * outcome. Success closes the dialog quietly, while failure closes it and asks a follow-up
 * question. Two timers run beside this and only change the step on show.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  computed,
  effect,
  inject,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { type BluetoothPairedDevice } from '@shared/models';
import { map, merge, timer } from 'rxjs';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { HintComponent } from '../../controls/hint.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { pairingFailed } from '../notices';
import { PairingDialogsService } from '../pairing-dialogs.service';
import { PairingService } from '../pairing.service';

/**
 * Both limits count from the start of pairing: after 32 seconds the step becomes 'taking long',
 * after 122 seconds 'timed out'. Neither one cancels the request.
 */
const LONG_MS = 32_000;
const TOO_LONG_MS = 122_000;

/** Lists what a dongle finds around it, and pairs it with the one that the user picks. */
@Component({
  selector: 'app-select-device-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BootstrapModalComponent,
    BusyComponent,
    ButtonComponent,
    FormsModule,
    HintComponent,
    IconComponent,
  ],
  templateUrl: './select-device-modal.component.html',
  styleUrl: './select-device-modal.component.css',
})
export class SelectDeviceModalComponent implements OnInit {
  private readonly dialogs = inject(PairingDialogsService);
  private readonly pairing = inject(PairingService);
  private readonly questions = inject(QuestionsService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Read once while constructing, so an open dialog entry must already exist by then. Later calls
   * use this copy and don't depend on the entry still being there.
   */
  private readonly dongleId = this.dialogs.open()!.dongleId;
  private readonly bt = computed(() => this.dialogs.dongle()?.bt);
  /** Until the dongle has heard of the search, its record tells of an earlier one. */
  private readonly isAsking = signal(false);
  protected readonly isSearching = computed(() => this.isAsking() || !!this.bt()?.isSearchingNewDevices);
  /**
   * Empty while the new search is being asked for, so devices of an earlier search can't be
   * picked.
   */
  protected readonly found = computed(() => (this.isAsking() ? [] : (this.bt()?.searchedBTDevices ?? [])));

  /** The address of the device that the user picked. */
  protected readonly picked = signal<string | undefined>(undefined);
  /** With a single device there is nothing to pick. */
  protected readonly chosen = computed(() => {
    // With one device found, picked is ignored. With two or more, the result stays undefined until
    // picked matches an address in the list, and becomes undefined again if that device drops out.
    const found = this.found();
    return found.length === 1 ? found[0] : found.find(({ deviceBTAddr }) => deviceBTAddr === this.picked());
  });

  protected readonly step = signal<'choosing' | 'pairing' | 'taking long' | 'timed out'>('choosing');
  private readonly pairedWith = signal<BluetoothPairedDevice | undefined>(undefined);

  constructor() {
    // While pairedWith is undefined the condition stops there, so the record is not tracked. Once
    // it is set, each change of the record runs this again until isSearchingAndConnecting is off.
    effect(() => {
      const device = this.pairedWith();
      if (device && !this.bt()?.isSearchingAndConnecting) this.finish(device);
    });
  }

  ngOnInit(): void {
    void this.search();
  }

  protected async search(): Promise<void> {
    this.isAsking.set(true);
    await this.pairing.attempt(this.pairing.searchForNewBTDevices(this.dongleId));
    this.isAsking.set(false);
  }

  protected async pair(device: BluetoothPairedDevice): Promise<void> {
    // Starts before the request, so the time that the request itself takes counts towards both
    // limits.
    this.countTime();
    this.dialogs.warnWhenUnsupported(this.dongleId, device.deviceName);
    try {
      await this.pairing.connectToSearchedDevice(this.dongleId, device);
      this.pairedWith.set(device); // from now on the dongle's record tells how it goes
    } catch {
      // Reached when the request is refused; pairedWith was not set then, so the effect doesn't
      // report a second time.
      this.fail();
    }
  }

  /** Also ends whatever the dongle is doing; if that fails, it ends by itself. */
  protected close(): void {
    // Cleared first so that the effect, which runs again on this change, finds no device and can't
    // finish twice.
    this.pairedWith.set(undefined);
    this.pairing.stopSearchForNewBTDevices(this.dongleId).catch(() => undefined);
    this.dialogs.close();
  }

  /**
   * The end of connecting doesn't tell whether it worked, so the record is checked: either the
   * connected name matches, or the paired entry with this address is marked connected. Without a
   * record the list defaults to empty and the pairing counts as failed.
   */
  private finish({ deviceName, deviceBTAddr }: BluetoothPairedDevice): void {
    const { connectedBTDeviceName, pairedBTDevices = [] } = this.bt() ?? {};
    const isConnected =
      connectedBTDeviceName === deviceName ||
      pairedBTDevices.some((paired) => paired.deviceBTAddr === deviceBTAddr && paired.isConnected);
    if (isConnected) this.close();
    else this.fail();
  }

  private fail(): void {
    // The request may be refused long after the dialog has gone, and nothing should be closed or
    // asked then.
    if (this.destroyRef.destroyed) return; // the user has given up
    this.close();
    void this.questions.ask(pairingFailed());
  }

  private countTime(): void {
    this.step.set('pairing');
    // Both timers end with the component, so no step is set after it is destroyed.
    merge(
      timer(LONG_MS).pipe(map(() => 'taking long' as const)),
      timer(TOO_LONG_MS).pipe(map(() => 'timed out' as const)),
    )
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((step) => this.step.set(step));
  }
}
