/*
 * Takes a device from a list of scanned Wi-Fi networks, or from a network described by hand, to a
 * connection. The step signal decides both what is shown and whether scanning goes on, as scans
 * are requested only while the list is the current step. Scan requests and their results travel
 * apart: a request returns nothing here, and the networks arrive later through the facade's result
 * stream. Both ways of connecting meet in one private method, which turns the outcome into either
 * the closing step or a failure status.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { type WlanNetwork, enumWLANConnectionStatus } from '@shared/models';
import { EMPTY, map, startWith, switchMap, timer } from 'rxjs';
import { ButtonComponent } from '../../controls/button/button.component';
import { displayName } from '../../devices/device-name';
import { ManuallyAddWlanConnectionCredentialsComponent } from '../forms/manually-add-wlan-connection-credentials.component';
import { securityOf } from '../forms/network-texts';
import { WlanConnectionCredentialsComponent } from '../forms/wlan-connection-credentials.component';
import { WlanListComponent } from '../forms/wlan-list.component';
import { availableNetworks } from '../forms/wlan-networks';
import { NetworkRequests } from '../network-requests';
import { ConnectDialogComponent } from './connect-dialog.component';
import { ConnectedDialogComponent } from './connected-dialog.component';
import { OnboardingDialogComponent, OnboardingHost } from './onboarding-dialog.component';

type Step = 'WlanList' | 'AddWlan' | 'ConnectToWlan' | 'Connected';

/** The list stays fresh while it is looked at. */
const RESCAN_MS = 4000;
/** A scan that the device refuses brings no list, and nobody says so. */
const LOST_SCAN_MS = 15_000;

/** Brings a device into a wireless network, one that it has found or one that the user names. */
@Component({
  selector: 'app-wlan-steps',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    ConnectDialogComponent,
    ConnectedDialogComponent,
    ManuallyAddWlanConnectionCredentialsComponent,
    OnboardingDialogComponent,
    WlanConnectionCredentialsComponent,
    WlanListComponent,
  ],
  templateUrl: './wlan-steps.component.html',
})
export class WlanStepsComponent {
  /** On the list; the other steps lead back to it. */
  readonly backText = input('Back');
  readonly doneText = input('OK');
  readonly back = output<void>();
  readonly done = output<void>();

  private readonly host = inject(OnboardingHost);
  protected readonly facade = this.host.facade;
  private readonly requests = inject(NetworkRequests);
  protected readonly deviceName = computed(() => displayName(this.facade.device()));
  private readonly scannedForm = viewChild(WlanConnectionCredentialsComponent);
  private readonly ownForm = viewChild(ManuallyAddWlanConnectionCredentialsComponent);

  readonly step = signal<Step>('WlanList');
  /** Unknown until the first scan has ended. */
  protected readonly wlanNetworkList = signal<readonly WlanNetwork[] | undefined>(undefined);
  protected readonly selectedWlanNetwork = signal<WlanNetwork | undefined>(undefined);
  /**
   * The first protocol of the network's first entry stands for the whole network; undefined while
   * nothing is selected or the network lists none.
   */
  protected readonly protocol = computed(() => this.selectedWlanNetwork()?.protocols?.[0]?.[0]);
  protected readonly wifiTitle = computed(() =>
    securityOf(this.protocol()).isEnterprise ? 'Configure the Wi-Fi connection' : 'Enter the Wi-Fi password',
  );
  protected readonly isConnecting = signal(false);
  protected readonly wlanConnectionStatus = signal<enumWLANConnectionStatus | undefined>(undefined);
  /**
   * Only outcomes other than CONNECTED are ever stored in the status, so having one at all means
   * that the last attempt failed.
   */
  protected readonly hasFailed = computed(() => this.wlanConnectionStatus() !== undefined);
  /**
   * With no form on the screen the comparison is undefined === false, so connecting stays
   * impossible until a form exists and reports itself complete.
   */
  protected readonly canConnect = computed(
    () => (this.ownForm() ?? this.scannedForm())?.isDisabled() === false,
  );

  constructor() {
    const { wlanScanResults$ } = this.facade;
    wlanScanResults$.pipe(takeUntilDestroyed()).subscribe((found) => {
      // What the user has picked stays where it is.
      if (!this.selectedWlanNetwork()) this.wlanNetworkList.set(availableNetworks(found));
    });
    // Each result restarts the timer. At the start it fires at once with 0; after a result it
    // fires with 0 once 4 s have passed. If no result follows, it fires again every 15 s with 1, 2
    // and so on, so a number above 0 means that the previous request went unanswered.
    const scans = wlanScanResults$.pipe(
      map(() => RESCAN_MS),
      startWith(0),
      switchMap((pause) => timer(pause, LOST_SCAN_MS)),
    );
    // Leaving the list switches to EMPTY, which drops the running timer; coming back subscribes
    // anew and therefore scans at once.
    toObservable(this.step)
      .pipe(
        switchMap((step) => (step === 'WlanList' ? scans : EMPTY)),
        takeUntilDestroyed(),
      )
      .subscribe((lostScans) => {
        // An unanswered scan ends the unknown state with an empty list, but networks that are
        // already known stay.
        if (lostScans > 0) this.wlanNetworkList.update((known) => known ?? []);
        this.scan();
      });
  }

  protected onWlanElementSelected(network: WlanNetwork | undefined): void {
    this.selectedWlanNetwork.set(network);
    // Results were ignored while a network was selected, so the list may be old; this asks for a
    // new one without waiting for the timer.
    if (!network) this.scan();
  }

  protected show(step: Step): void {
    // Cleared before the step changes, so that the failure of one form doesn't show up in the
    // next.
    this.wlanConnectionStatus.set(undefined);
    this.step.set(step);
  }

  protected connectWLANToNetworkFromScanAsync(): Promise<void> {
    // Only valid while the form for a scanned network is on the screen and a network is selected;
    // both assertions rely on that.
    const form = this.scannedForm()!;
    return this.connect(
      this.facade.connectWLANToNetworkFromScan(
        this.selectedWlanNetwork()!,
        form.getCertificates(),
        form.credentials,
      ),
    );
  }

  protected connectManuallyAddedWlanConnection(): Promise<void> {
    const form = this.ownForm()!;
    return this.connect(this.facade.connectWLANInterface(form.getCertificates(), form.credentials));
  }

  /**
   * The attempt has already been started by the caller; this only follows it.
   */
  private async connect(attempt: Promise<enumWLANConnectionStatus>): Promise<void> {
    this.wlanConnectionStatus.set(undefined);
    this.isConnecting.set(true);
    const outcome = await attempt;
    const isConnected = outcome === enumWLANConnectionStatus.CONNECTED;
    // The host finishes its own work before the busy state ends, so the form stays locked and no
    // outcome shows until then.
    await this.host.onAttempted?.(isConnected);
    this.isConnecting.set(false);
    if (isConnected) this.step.set('Connected');
    else this.wlanConnectionStatus.set(outcome);
  }

  private scan(): void {
    this.requests.startWLANScan(this.facade.deviceId);
  }
}
