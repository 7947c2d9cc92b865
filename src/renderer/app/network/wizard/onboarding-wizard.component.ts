import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  forwardRef,
  inject,
  input,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import {
  type MorvaDeviceSetting,
  type SerializedDevice,
  deviceSettingGuids,
  enumNetworkInterface,
  enumSettingCtrlType,
  enumSettingDataType,
  enumWizardMode,
} from '@shared/models';
import { DevicePasswordComponent } from '../../devices/password/device-password.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { displayName } from '../../devices/device-name';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { useDevice } from '../../devices/device-use.service';
import { DevicesService } from '../../devices/devices.service';
import { isRefusal, readInput } from '../../devices/settings/model/setting-value';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { HintComponent } from '../../controls/hint.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { lockedRowsOf } from '../../devices/locked-rows';
import { LoggingService } from '../../window/logging.service';
import { managedNote } from '../../controls/managed-note';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { webAddresses } from '../../window/web-addresses';
import { WindowService } from '../../window/window.service';
import { EthernetStepsComponent } from '../dialogs/ethernet-steps.component';
import { OndrixStepsComponent } from '../dialogs/ondrix-steps.component';
import {
  OnboardingDialogComponent,
  OnboardingHost,
  leaveQuestion,
} from '../dialogs/onboarding-dialog.component';
import { WlanStepsComponent } from '../dialogs/wlan-steps.component';
import { TextFieldComponent } from '../../controls/forms/text-field.component';
import { NetworkRequests } from '../network-requests';
import { OnboardingWizardFacade } from '../onboarding-wizard.facade';

/** Those between the first and the last carry their number. */
enum wizardStep {
  Init,
  Name,
  OndrixAsk,
  SelectNetworkType,
  NetworkConnection,
  OndrixConnection,
  Password,
  Completion,
}

const totalStepNbr = wizardStep.Completion - 1;

const noAnswer = 'The device does not answer. Please try again.';

/** For a device that doesn't describe its name. */
const anyName = {
  isValidationSupport: true,
  settingDataType: enumSettingDataType.STRING,
  validationRule: { minLength: 1, maxLength: 30, regExp: '', errorMessage: '' },
} as MorvaDeviceSetting;

/** Leads through the first set-up of a room system: its name, its network, the service that manages it, a password. */
@Component({
  selector: 'app-onboarding-wizard',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    DevicePasswordComponent,
    EthernetStepsComponent,
    FormsModule,
    HintComponent,
    IconComponent,
    OnboardingDialogComponent,
    OndrixStepsComponent,
    TextFieldComponent,
    TooltipDirective,
    WlanStepsComponent,
  ],
  templateUrl: './onboarding-wizard.component.html',
  styleUrls: ['../forms/outcome.css', './onboarding-wizard.component.css'],
  providers: [{ provide: OnboardingHost, useExisting: forwardRef(() => OnboardingWizardComponent) }],
})
export class OnboardingWizardComponent implements OnboardingHost {
  readonly device = input.required<SerializedDevice>();
  /** Takes the wizard away. */
  readonly close = input.required<() => void>();

  private readonly devices = inject(DevicesService);
  private readonly desktop = inject(DesktopBridgeService);
  private readonly requests = inject(NetworkRequests);
  private readonly questions = inject(QuestionsService);
  private readonly log = inject(LoggingService);

  readonly facade = new OnboardingWizardFacade(this.device);
  readonly isCancelling = signal(false);
  readonly stepText = computed(() =>
    this.step() > wizardStep.Init && this.step() < wizardStep.Completion
      ? `${this.step()}/${totalStepNbr}`
      : '',
  );

  protected readonly Step = wizardStep;
  protected readonly Network = enumNetworkInterface;
  protected readonly managedNote = managedNote;
  protected readonly step = signal(wizardStep.Init);
  /** The device has been given something to do, and "Next" waits for it. */
  protected readonly isBusy = signal(false);
  protected readonly failure = signal('');

  private readonly lockedRows = lockedRowsOf(this.device);
  /** By the organisation. */
  protected readonly isNameLocked = computed(() =>
    this.lockedRows().own.includes(deviceSettingGuids.DEVICE_BT_NAME),
  );
  private readonly nameSetting = resource({
    params: () => ({ isLocked: this.isNameLocked() }), // then the device has got another name
    loader: () =>
      this.devices
        .getDeviceSetting(this.facade.deviceId, deviceSettingGuids.DEVICE_BT_NAME)
        .catch(() => undefined),
  });
  private readonly savedName = signal<string | undefined>(undefined);
  protected readonly enteredName = signal<string | undefined>(undefined);
  private readonly initialName = computed(
    () =>
      this.savedName() ?? String(this.nameSetting.value()?.currValue ?? displayName(this.device())).trim(),
  );
  protected readonly deviceName = computed(
    () => (this.isNameLocked() ? undefined : this.enteredName()) ?? this.initialName(),
  );
  private readonly checkedName = computed(() =>
    readInput(this.nameSetting.value() ?? anyName, this.deviceName()),
  );
  protected readonly nameProblem = computed(() => {
    if (this.isNameLocked()) return undefined;
    const name = this.checkedName();
    if (!this.deviceName().trim()) return 'Please enter device name';
    return isRefusal(name) ? `Device name is not the correct format. ${name.reason}` : undefined;
  });

  protected readonly canUseOndrix = computed(
    () => !this.lockedRows().own.includes(deviceSettingGuids.ONDRIX_URL),
  );
  protected readonly isOndrixWanted = signal(true);
  protected readonly useOndrix = computed(() => this.isOndrixWanted() && this.canUseOndrix());
  protected readonly isWlanSupported = signal(false);
  protected readonly isNetworkLocked = computed(() => this.lockedRows().networks.length > 0);
  protected readonly canUseEthernet = computed(
    () => !this.lockedRows().networks.includes(enumNetworkInterface.ETHERNET),
  );
  protected readonly canUseWlan = computed(
    () => this.isWlanSupported() && !this.lockedRows().networks.includes(enumNetworkInterface.WLAN),
  );
  protected readonly isWlanWanted = signal(false);
  protected readonly useWlan = computed(
    () => this.canUseWlan() && (this.isWlanWanted() || !this.canUseEthernet()),
  );
  protected readonly useEthernet = computed(() => this.canUseEthernet() && !this.useWlan());
  protected readonly ondrixUrl = resource({
    loader: () =>
      this.facade
        .prepareOndrixUrl()
        .then(({ proposed }) => proposed)
        .catch(() => ''),
    defaultValue: '',
  });

  protected readonly isDeviceProtected = resource({
    loader: () =>
      this.devices
        .getDevicePasswordProtection(this.facade.deviceId)
        .catch(() => this.device().isSettingProtectionEnabled),
  });
  /** By the row of the settings that leads to the password. */
  protected readonly isPasswordLocked = resource({
    params: () => this.lockedRows().own,
    loader: async ({ params: locked }) => {
      if (!locked.length) return false;
      const rows = await this.devices.getDeviceSettings(this.facade.deviceId).catch(() => []);
      return rows.some(
        ({ guid, cntrlType }) => cntrlType === enumSettingCtrlType.PWDTEXTBOX && locked.includes(guid),
      );
    },
    defaultValue: false,
  });
  protected readonly isDevicePasswordEnabled = signal(false);
  protected readonly passwordForm = viewChild(DevicePasswordComponent);
  protected readonly isSavedSuccessfully = signal(false);

  constructor() {
    useDevice(() => this.device().deviceId);
    const removeListener = inject(WindowService).addCloseListener(async () => {
      await this.cancelOnboarding();
      return true;
    });
    inject(DestroyRef).onDestroy(removeListener);
  }

  /** The close icon: what has been set stays set, but the wizard doesn't come again by itself. */
  async onCancel(): Promise<void> {
    const hasBegun = this.step() !== wizardStep.Init && this.step() !== wizardStep.Completion;
    const question = leaveQuestion('Are you sure you want to close the setup wizard?');
    if (!hasBegun || (await this.questions.ask(question, this.facade.gone))) await this.cancelOnboarding();
  }

  protected async cancelOnboarding(): Promise<void> {
    this.isCancelling.set(true);
    if (!this.isSavedSuccessfully()) await this.facade.cancelOnboarding();
    if (!this.facade.gone.aborted) this.close()();
  }

  protected goTo(step: wizardStep): void {
    this.failure.set('');
    this.step.set(step);
  }

  /** The name that the device came with is a proposal: who wants another can type over it at once. */
  protected handleDeviceNameFocus({ target }: Event): void {
    if (this.enteredName() !== undefined || !(target instanceof HTMLInputElement)) return;
    setTimeout(() => target.select()); // the field gets the focus before its text
  }

  protected async saveDeviceName(): Promise<void> {
    if (this.isNameLocked()) return this.goTo(wizardStep.OndrixAsk);
    const name = this.checkedName();
    if (isRefusal(name) || this.nameProblem()) return;
    await this.goOn(
      wizardStep.OndrixAsk,
      'Something went wrong while saving the device name. Please try again.',
      async () => {
        if (name === this.initialName()) return;
        await this.devices.setDeviceName(this.facade.deviceId, String(name));
        this.savedName.set(String(name));
      },
    );
  }

  protected async onSelectOndrix(): Promise<void> {
    if (!this.useOndrix()) return this.goTo(wizardStep.Password);
    await this.goOn(wizardStep.SelectNetworkType, noAnswer, async () => {
      const { deviceId } = this.facade;
      const wlan = await this.requests.getSupportedAuthentication(deviceId, enumNetworkInterface.WLAN);
      this.isWlanSupported.set(wlan.credentials);
    });
  }

  protected async onSelectNetworkType(): Promise<void> {
    const { ETHERNET, WLAN } = enumNetworkInterface;
    const connectionType = this.useWlan() ? WLAN : ETHERNET;
    await this.goOn(wizardStep.NetworkConnection, noAnswer, async () => {
      await this.facade.setConnectionType(connectionType);
      if (connectionType === ETHERNET) await this.facade.toggleRemoteManagementAsync();
    });
  }

  /** The wizard has done its work, and doesn't come again. */
  protected async complete(): Promise<void> {
    this.isBusy.set(true);
    try {
      await this.devices.setDeviceWizardMode(this.facade.deviceId, enumWizardMode.NO_WIZARD);
      this.isSavedSuccessfully.set(true);
    } catch (error) {
      this.log.error('onboarding-wizard.component', 'complete', error);
    }
    this.isBusy.set(false);
    this.goTo(wizardStep.Completion);
  }

  protected register(): void {
    this.desktop.openExternalLink(webAddresses.videoRegistration);
    void this.cancelOnboarding();
  }

  /** Does what belongs to this step, and shows the next one unless it fails. */
  private async goOn(next: wizardStep, failure: string, work: () => Promise<void>): Promise<void> {
    this.failure.set('');
    this.isBusy.set(true);
    try {
      await work();
      this.step.set(next);
    } catch (error) {
      this.log.error('onboarding-wizard.component', wizardStep[this.step()], error);
      this.failure.set(failure);
    }
    this.isBusy.set(false);
  }
}
