/*
 * Finds out how a device is connected and chooses what the dialog shows: a summary, a hint, or the
 * steps into another network. Opening reads the device's switches, chooses a step from them and
 * the network status, and then reports the switches to the settings. The field switches keeps the
 * last known state, and each report tells only the differences from it by name. The same report
 * follows every attempt to connect, because the device may change its interfaces by itself. As the
 * OnboardingHost of the dialogs inside it, the component also decides when leaving needs a
 * question.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  forwardRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import {
  CustomSettingDropdown,
  customSettingGuids,
  deviceSettingGuids,
  enumNetworkInterface,
} from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { DevicesService } from '../../devices/devices.service';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { LoggingService } from '../../window/logging.service';
import { NetworkInfoComponent, type NetworkInfoConfig } from '../forms/network-info.component';
import { NetworkNotConnectedComponent } from '../forms/network-not-connected.component';
import { UnsecureNetworkInfoComponent } from '../forms/unsecure-network-info.component';
import { NetworkRequests } from '../network-requests';
import {
  OnboardingWizardFacade,
  isOnline,
  isUnavailableIP,
  isUnavailableMac,
} from '../onboarding-wizard.facade';
import { EthernetStepsComponent } from './ethernet-steps.component';
import { OnboardingDialogComponent, OnboardingHost, leaveQuestion } from './onboarding-dialog.component';
import { OnboardingWaitComponent } from './onboarding-wait.component';
import { WlanStepsComponent } from './wlan-steps.component';

/**
 * While 'opening' the device is still being asked; 'failed' means that asking it threw an error.
 * With 'steps' the cable or Wi-Fi component takes over and keeps a step of its own.
 */
type Step = 'opening' | 'failed' | 'Reboot' | 'NotConnected' | 'Summary' | 'steps';

/** What a device switches by itself when it is connected, with the names under which users are told of it. */
const switchRows = {
  wlan: { guid: deviceSettingGuids.WLAN_CONNECTION, name: 'Network type (Wi-Fi)' },
  ethernet: { guid: deviceSettingGuids.ETHERNET_CONNECTION, name: 'Network type (Ethernet)' },
  management: { guid: deviceSettingGuids.ONDRIX_MANAGEMENT, name: undefined },
};

type Switch = keyof typeof switchRows;
type Switches = Record<Switch, boolean>;

/**
 * The order of the rows is the order in which changes are told and sent to the settings.
 */
const switchNames = Object.keys(switchRows) as Switch[];

/** How a device is connected, in its settings, and the way into another network: by cable or by Wi-Fi. */
@Component({
  selector: 'app-modal-onboarding-manage',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    EthernetStepsComponent,
    NetworkInfoComponent,
    NetworkNotConnectedComponent,
    OnboardingDialogComponent,
    OnboardingWaitComponent,
    UnsecureNetworkInfoComponent,
    WlanStepsComponent,
  ],
  templateUrl: './modal-onboarding-manage.component.html',
  providers: [{ provide: OnboardingHost, useExisting: forwardRef(() => ModalOnboardingManageComponent) }],
})
export class ModalOnboardingManageComponent implements OnboardingHost {
  private readonly settings = inject(OpenSettings);
  private readonly devices = inject(DevicesService);
  private readonly requests = inject(NetworkRequests);
  private readonly questions = inject(QuestionsService);
  private readonly log = inject(LoggingService);

  /**
   * Takes the device from settings, so it has to be declared after that field: initializers run
   * from top to bottom.
   */
  readonly facade = new OnboardingWizardFacade(this.settings.device);
  /**
   * Set once by close and not taken back, since the dialog goes away after it.
   */
  readonly isCancelling = signal(false);

  /**
   * Read once: the kind of network stays the same for as long as the dialog is open.
   */
  protected readonly isWlan = this.settings.dialog() === 'Wlan';
  protected readonly title = this.isWlan ? 'Wi-Fi network' : 'Ethernet network';
  protected readonly step = signal<Step>('opening');
  protected readonly isPreparing = signal(false);
  /** The connection that was found when the dialog was opened. */
  protected readonly configuration = signal<NetworkInfoConfig | undefined>(undefined);
  /**
   * Follows goBack: with a configuration it returns to what was found, without one it closes the
   * dialog.
   */
  protected readonly backText = computed(() => (this.configuration() ? 'Back' : 'Cancel'));
  /**
   * Both queries give undefined while their component isn't shown, which onCancel takes to mean
   * that no steps have begun.
   */
  private readonly ethernetSteps = viewChild(EthernetStepsComponent);
  private readonly wlanSteps = viewChild(WlanStepsComponent);
  /**
   * A switch that can't be read on opening keeps the value from here, so it counts as off.
   */
  private switches: Switches = { wlan: false, ethernet: false, management: false };

  constructor() {
    // Not awaited, which is fine because open catches its own errors and turns them into a step.
    void this.open();
  }

  /** The way out, which the user has to confirm where something would be lost. */
  async onCancel(): Promise<void> {
    const inner = this.ethernetSteps()?.step() ?? this.wlanSteps()?.step();
    // Nothing is lost yet when no connection was found and the user is either in the cable dialog,
    // at whatever step, or still at the list of Wi-Fi networks. If a connection was found, leaving
    // from the list is asked about as well.
    const isAtStart = !this.configuration() && (!this.isWlan || inner === 'WlanList');
    const isAsked = inner !== undefined && inner !== 'Connected' && !isAtStart;
    const question = leaveQuestion('Are you sure you want to exit?');
    if (!isAsked || (await this.questions.ask(question, this.facade.gone))) await this.close();
  }

  async onAttempted(): Promise<void> {
    // Recorded whatever the outcome, so the argument of the host's contract isn't taken here. The
    // switches are read afterwards, as the attempt may have changed them.
    this.settings.addSaved('Network settings');
    await this.tellSettings();
  }

  protected goBack(): void {
    if (!this.configuration()) return void this.close();
    // A refused attempt may have cost the device the connection that was found.
    this.configuration.set(undefined);
    this.step.set('opening');
    void this.open();
  }

  protected async edit(): Promise<void> {
    // switchNetworkOn logs its errors and doesn't throw, so the steps open even if it fails.
    if (this.step() === 'NotConnected' && !this.isWlan) await this.switchNetworkOn();
    this.step.set('steps');
  }

  protected async close(): Promise<void> {
    // Comes before the wait, so that nothing in the dialog can be pressed while the facade ends
    // the set-up.
    this.isCancelling.set(true);
    await this.facade.cancelOnboarding();
    this.settings.closeDialog();
  }

  private async open(): Promise<void> {
    try {
      // Must come first: the choice for a cable depends on these values, and tellSettings compares
      // with them. The report comes last because choosing a step can itself change remote
      // management.
      this.switches = await this.readSwitches();
      this.step.set(await (this.isWlan ? this.chooseWlanStep() : this.chooseEthernetStep(this.switches)));
      await this.tellSettings();
    } catch (error) {
      this.log.error('modal-onboarding-manage.component', 'open', error);
      this.step.set('failed');
    }
  }

  private async chooseEthernetStep({ wlan, ethernet }: Switches): Promise<Step> {
    // The device switches from Wi-Fi to its cable only when it starts.
    if (wlan && !ethernet) return 'Reboot';
    const { deviceId } = this.facade;
    const isManaged = await this.requests.isRemoteManagementEnabled(deviceId);
    const status = await this.facade.setConnectionType(enumNetworkInterface.ETHERNET);
    // The assertion relies on isOnline being false for a missing status; the address of the
    // hardware is looked at only after that.
    const isConnected = isOnline(status) && !isUnavailableMac(status!.macAddress);
    // Online and managed gives the summary, just one of the two gives 'NotConnected'. With
    // neither, remote management is switched first and the steps follow at once.
    if (isConnected && isManaged) return this.summarize();
    if (isConnected || isManaged) return 'NotConnected';
    await this.facade.toggleRemoteManagementAsync();
    return 'steps';
  }

  private async chooseWlanStep(): Promise<Step> {
    const status = await this.facade.setConnectionType(enumNetworkInterface.WLAN);
    if (!status || isUnavailableMac(status.macAddress)) return 'NotConnected';
    if (isOnline(status) && status.interfaceEnabled) return this.summarize();
    // Only an interface that is off in all three respects leads straight to the steps. One that is
    // enabled but has no address, for example, ends in 'NotConnected'.
    const isOff = isUnavailableIP(status.ipAddress) && !status.connectionStatus && !status.interfaceEnabled;
    return isOff ? 'steps' : 'NotConnected';
  }

  /**
   * Needs the network status that setConnectionType has left in the facade, so it may be called
   * only after that. It fills configuration and returns the step for open to set; a Wi-Fi
   * connection whose configuration can't be had falls back to 'NotConnected' and leaves
   * configuration empty.
   */
  private async summarize(): Promise<Step> {
    const { deviceId } = this.facade;
    const { ipAddress, macAddress } = this.facade.networkStatus()!;
    const wlanConfig = this.isWlan ? await this.requests.getConnectedWlanConfig(deviceId) : undefined;
    if (this.isWlan && !wlanConfig) return 'NotConnected';
    const authMode = await this.requests.getNetworkAuthenticationModeAsync(
      deviceId,
      this.facade.connectionType(),
    );
    this.configuration.set({ wlanConfig, ipAddress, macAddress, authMode });
    return 'Summary';
  }

  private async switchNetworkOn(): Promise<void> {
    this.isPreparing.set(true);
    try {
      await this.facade.toggleRemoteManagementAsync();
      await this.tellSettings();
    } catch (error) {
      this.log.error('modal-onboarding-manage.component', 'switchNetworkOn', error);
    }
    // Reached after a failure too, since the error is caught above; otherwise the dialog would
    // stay in its preparing state.
    this.isPreparing.set(false);
  }

  /** What the device has switched by itself is no edit of the user any more, and "Save" must not ask for a restart. */
  private async tellSettings(): Promise<void> {
    const before = this.switches;
    // If reading fails altogether, the old values stand and no change is told by name.
    const now = await this.readSwitches().catch(() => before);
    this.switches = now;
    for (const which of switchNames) {
      const on = switchRows[which].name;
      // Skips remote management, which has no name for users, and whatever has stayed the same.
      if (!on || now[which] === before[which]) continue;
      const off = `${on} - Disabled`;
      // The opposite entry is removed first, so a switch leaves one line at most. If Wi-Fi goes
      // from off to on, 'Network type (Wi-Fi) - Disabled' goes and 'Network type (Wi-Fi)' comes.
      this.settings.removeSaved(now[which] ? off : on);
      this.settings.addSaved(now[which] ? on : off);
    }
    const { OFF, ETHERNET, WLAN } = CustomSettingDropdown;
    // A cable takes precedence if both interfaces are on.
    const networkType = now.ethernet ? ETHERNET : now.wlan ? WLAN : OFF;
    // Sent even if nothing has changed, with switches as 1 or 0, so the settings always get the
    // full state.
    this.settings.deviceHas([
      ...switchNames.map((which) => ({ guid: switchRows[which].guid, currValue: Number(now[which]) })),
      {
        guid: customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN,
        currValue: networkType.key,
      },
    ]);
  }

  private async readSwitches(): Promise<Switches> {
    // All switches are asked for at the same time. An empty answer keeps the last known value,
    // while a rejected request rejects the whole reading and is left to the caller.
    const read = switchNames.map(async (which) => {
      const row = await this.devices.getDeviceSetting(this.facade.deviceId, switchRows[which].guid);
      // One that can't be read has not changed.
      return [which, row ? Boolean(row.currValue) : this.switches[which]];
    });
    return Object.fromEntries(await Promise.all(read)) as Switches;
  }
}
