import {
  DestroyRef,
  type Signal,
  type Type,
  computed,
  inject,
  linkedSignal,
  resource,
  signal,
} from '@angular/core';
import {
  type MorvaDeviceSetting,
  type SerializedDevice,
  customSettingGuids,
  enumSettingVisibility,
} from '@shared/models';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { LoggingService } from '../../window/logging.service';
import { DevicesService } from '../devices.service';
import { lockedRowsOf, onPrescribed } from '../locked-rows';
import { CameraChecksService } from './dialogs/camera-checks.service';
import {
  type OpenSettings,
  type SettingDialogName,
  dialogOf,
  settingDialogs,
} from './dialogs/setting-dialogs';
import { HYBRID_GROUP, type HybridRow, hybridRowsOf } from './hybrid-rows';
import { DeviceSettings, type SettingRow } from './model/device-settings';
import { tabsOf } from './model/setting-tabs';
import { type SettingValue } from './model/setting-value';

/** A row of the device, or one that the program carries out for it. */
export type ShownRow =
  | { readonly own: SettingRow; readonly hybrid?: never }
  | { readonly hybrid: HybridRow; readonly own?: never };

type Values = readonly Pick<MorvaDeviceSetting, 'guid' | 'currValue'>[];

/**
 * The settings of one device while they are open: what the user sees, what has been edited, and what the dialogs of
 * single rows have done. Create it in a constructor.
 */
export class SettingsSession implements OpenSettings {
  private readonly log = inject(LoggingService);
  private readonly devices = inject(DevicesService);
  private readonly questions = inject(QuestionsService);
  private readonly cameraChecks = inject(CameraChecksService);
  /** A camera may answer long after its settings were closed. */
  private readonly gone = new AbortController();

  private readonly entered = linkedSignal(() => DeviceSettings.none.loaded(this.settings()));
  private readonly lockedRows = lockedRowsOf(() => this.device());
  private readonly hybridSupport = resource({ loader: () => this.readHybridSupport() });

  readonly edits = computed(() => this.entered().managedBy(this.lockedRows().own));
  readonly tabs = computed(() => tabsOf(this.shownRows(), groupOf));

  private readonly savedNames = signal<readonly string[]>([]);
  /** What dialogs have written already, by name. */
  readonly savedByDialogs = this.savedNames.asReadonly();
  readonly dialog = signal<SettingDialogName | undefined>(undefined);
  /** The dialog that is shown; until then the row of `dialog` shows that it is on its way. */
  readonly dialogComponent = signal<Type<unknown> | undefined>(undefined);

  constructor(
    readonly device: Signal<SerializedDevice>,
    private readonly settings: Signal<MorvaDeviceSetting[]>,
  ) {
    inject(DestroyRef).onDestroy(() => this.gone.abort());
    onPrescribed(this.device, () => void this.followManagement());
  }

  edit({ setting }: SettingRow, input: SettingValue): void {
    // A managed row refuses; the prescriptions may have come later than the row.
    this.entered.set(this.edits().edit(setting.guid, input));
  }

  discard(): void {
    this.entered.update((settings) => settings.discarded());
  }

  deviceHas(values: Values): void {
    this.entered.update((settings) => settings.written(values));
  }

  /** Fresh rows; edits stay. A device that restarts has none to tell, and is asked when it is back. */
  async reload(): Promise<void> {
    const { deviceId } = this.device();
    const settings = await this.devices.getDeviceSettings(deviceId);
    if (this.device().deviceId !== deviceId || this.device().isRestarting) return;
    this.entered.update((entered) => entered.loaded(settings));
  }

  dialogOf({ setting }: SettingRow): SettingDialogName | undefined {
    const networkType = customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN;
    return dialogOf(setting, this.edits().valueOf(networkType));
  }

  async openDialog(row: SettingRow): Promise<void> {
    const name = this.dialogOf(row);
    if (!name || this.dialog()) return;
    this.dialog.set(name);
    try {
      const refusal = await this.cameraChecks.refusalOf(name, this.device());
      if (!refusal) return this.dialogComponent.set(await settingDialogs[name]());
      void this.questions.ask(refusal, this.gone.signal);
    } catch (error) {
      this.log.error('settings-session', `The dialog ${name} could not be opened`, error);
    }
    this.dialog.set(undefined);
  }

  closeDialog(): void {
    this.dialogComponent.set(undefined);
    this.dialog.set(undefined);
  }

  addSaved(name: string): void {
    this.savedNames.update((names) => [...names.filter((other) => other !== name), name]);
  }

  removeSaved(name: string): void {
    this.savedNames.update((names) => names.filter((other) => other !== name));
  }

  /** What is newly prescribed has reached the device: the rows have other values, too. */
  private async followManagement(): Promise<void> {
    await this.reload().catch((error) => this.log.warn('settings-session', 'followManagement', error));
  }

  private shownRows(): ShownRow[] {
    const { isDeviceBluetoothNative } = this.device();
    const own = this.edits()
      .rows.filter(({ setting }) => setting.visibility !== enumSettingVisibility.HIDDEN)
      // Over the computer's own Bluetooth no softphone can use the headset.
      .filter(({ setting }) => !isDeviceBluetoothNative || setting.groupName.toUpperCase() !== 'SOFTPHONE')
      .map((row) => ({ own: row }));
    const support = this.hybridSupport.hasValue() ? this.hybridSupport.value() : undefined;
    const hybrid = support ? hybridRowsOf(support, this.lockedRows().hybrid) : [];
    return [...own, ...hybrid.map((row) => ({ hybrid: row }))];
  }

  private async readHybridSupport(): Promise<{ ringtone: boolean; image: boolean }> {
    const { deviceId } = this.device();
    const [ringtone, image] = await Promise.all([
      this.devices.getIsRingtoneUploadSupported(deviceId).catch(() => false),
      this.devices.getIsImageUploadSupported(deviceId).catch(() => false),
    ]);
    return { ringtone, image };
  }
}

const groupOf = ({ own }: ShownRow): string => own?.setting.groupName ?? HYBRID_GROUP;
