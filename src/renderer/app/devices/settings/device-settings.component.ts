/*
 * Drives one pass through the settings of a device: the user edits rows in a session, then saves,
 * cancels or resets, and the panel slides away and emits `closed`. Edits live in the
 * SettingsSession, which dialogs also receive as OpenSettings, while the writer service carries
 * changes to the device. The `work` signal tells which action is under way and gates both Save and
 * Reset. The signal of `gone` goes along with questions, saves and resets, and leave() aborts it
 * before the closing timer starts. A new connection or a late save has the rows read again.
 */
import { CdkTrapFocus } from '@angular/cdk/a11y';
import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import {
  DeviceSettingCustomControl,
  type MorvaDeviceSetting,
  type SerializedDevice,
  enumSettingVisibility,
  magicGUIDkeys,
} from '@shared/models';
import { filter, skip } from 'rxjs';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { FocusHistoryService } from '../../controls/focus-history.service';
import { type Question, QuestionsService } from '../../controls/dialogs/questions.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { TabItemComponent } from '../../controls/tabs/tab-item.component';
import { TabsComponent } from '../../controls/tabs/tabs.component';
import { ToastService } from '../../controls/toasts/toast.service';
import { CriticalStateService } from '../../window/critical-state.service';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { restarting } from '../device-texts';
import { useDevice } from '../device-use.service';
import { DevicesService } from '../devices.service';
import { untilGone } from '../protect-edits';
import { UnsavedEditsService } from '../../window/unsaved-edits.service';
import { ClockSettingComponent } from './controls/clock-setting.component';
import { SettingControlComponent } from './controls/setting-control.component';
import { DeviceSettingComponent } from './controls/setting-row.component';
import { UploadSettingComponent } from './controls/upload-setting.component';
import { OpenSettings } from './dialogs/setting-dialogs';
import { type SettingTab } from './model/setting-tabs';
import { deviceStreams, leaveSettings, rebootRequired, resetSettings } from './settings-questions';
import { SettingsSession, type ShownRow } from './settings-session';
import { SettingsWriterService } from './settings-writer.service';

/** So long the panel slides away. */
const LEAVING_MS = 350;
/** The idle screen of a base shows the picture that it was given. */
const IDLE_SCREEN_PICTURE = 3;

/** The panel in which users change the settings of a device. */
@Component({
  selector: 'device-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BusyComponent,
    ButtonComponent,
    CdkTrapFocus,
    ClockSettingComponent,
    DeviceSettingComponent,
    IconComponent,
    NgComponentOutlet,
    SettingControlComponent,
    TabItemComponent,
    TabsComponent,
    UploadSettingComponent,
  ],
  templateUrl: './device-settings.component.html',
  styleUrl: './device-settings.component.css',
  providers: [{ provide: OpenSettings, useFactory: () => inject(DeviceSettingsComponent).session }],
  host: { '[class.leaving]': "work() === 'leaving'" },
})
export class DeviceSettingsComponent {
  readonly device = input.required<SerializedDevice>();
  /** The rows as they were read when the settings were opened. */
  readonly settings = input.required<MorvaDeviceSetting[]>();
  readonly isPasswordCreated = input(false);
  readonly closed = output<void>();

  /**
   * Takes the input signals themselves, since required inputs have no value yet while the fields
   * are initialised.
   */
  readonly session = new SettingsSession(this.device, this.settings);
  /** None while the device restarts, for its organisation for one. */
  private readonly connection = computed(() =>
    this.device().isRestarting ? undefined : (this.device().connectionType ?? 'unknown'),
  );

  private readonly devices = inject(DevicesService);
  private readonly writer = inject(SettingsWriterService);
  private readonly desktop = inject(DesktopBridgeService);
  private readonly questions = inject(QuestionsService);
  private readonly toasts = inject(ToastService);
  private readonly critical = inject(CriticalStateService);
  /**
   * Marks the end of this view's dealings with the device. Once leave() has aborted it, late saves
   * no longer trigger a reload and a second leave() does nothing.
   */
  private readonly gone = untilGone(() => this.device().deviceId);
  /**
   * Kept so that destruction can clear the timer; `closed` must not emit once the component is
   * destroyed.
   */
  private leaving?: ReturnType<typeof setTimeout>;

  protected readonly Kind = DeviceSettingCustomControl;
  protected readonly restarting = restarting;
  /**
   * 'leaving' is final: rest() brings 'saving' and 'resetting' back to 'none', but not that one.
   */
  protected readonly work = signal<'none' | 'saving' | 'resetting' | 'leaving'>('none');
  protected readonly isUploading = signal(false);
  /**
   * A device without a connection type counts as 'unknown', which is truthy, so a missing type
   * does not block Save or Reset.
   */
  protected readonly isAtRest = computed(() => this.work() === 'none' && !!this.connection());
  /**
   * Values that dialogs have already written enable Save too, though there may be nothing left to
   * write. One refused entry blocks the whole save, however many good edits stand beside it.
   */
  protected readonly canSave = computed(() => {
    const edits = this.session.edits();
    const hasChanges = edits.isEdited || this.session.savedByDialogs().length > 0;
    return hasChanges && !edits.hasRefusals && this.isAtRest();
  });
  protected readonly canReset = computed(
    () => !!this.device().isResetSupported && !this.device().isSettingProtectionEnabled && this.isAtRest(),
  );

  /**
   * Has to run in an injection context, which inject(), effect(), toObservable() and
   * takeUntilDestroyed() need here. toObservable() first delivers the current connection, and
   * skip(1) drops it because the rows have only just been read; filter(Boolean) drops the
   * undefined of a restart. A connection that goes from 'unknown' to undefined and back to
   * 'unknown' thus reloads once, on its return.
   */
  constructor() {
    const unprotect = inject(UnsavedEditsService).protect(() => this.mayBeLeft());
    const focusHistory = inject(FocusHistoryService);
    inject(DestroyRef).onDestroy(() => {
      unprotect();
      focusHistory.goBack();
      clearTimeout(this.leaving);
    });
    // What the user was at can't be used meanwhile, and Escape has to find the panel all the same.
    effect((onCleanup) => {
      // When a save starts, goBack() runs once below; when the panel is at rest again, the cleanup
      // runs it a second time and then this line returns early.
      if (this.isAtRest() && !this.session.dialog()) return;
      focusHistory.goBack();
      onCleanup(() => focusHistory.goBack());
    });
    // Rows that are only looked at keep nobody from the device.
    const isUsed = computed(
      () =>
        !!this.session.dialog() ||
        this.session.edits().isEdited ||
        this.work() !== 'none' ||
        this.isUploading(),
    );
    useDevice(() => (isUsed() ? this.device().deviceId : undefined));
    // It is back from a restart, or connected in another way. Edits stay.
    toObservable(this.connection)
      .pipe(skip(1), filter(Boolean), takeUntilDestroyed())
      .subscribe(() => void this.reload());
    // An earlier view was closed while it was saving.
    this.writer.savedLate
      .pipe(
        filter((deviceId) => deviceId === this.device().deviceId && !this.gone.signal.aborted),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.reload());
  }

  protected async save(): Promise<void> {
    // Taken once, so that the list behind the restart question is also the list that gets written.
    const changed = this.session.edits().changed;
    const restarts = changed.some(({ isDeviceRestart }) => isDeviceRestart);
    // Anything but a truthy answer stops here, with the edits untouched.
    if (restarts && !(await this.ask(rebootRequired(this.device())))) return;
    this.work.set('saving');
    const isDone = await this.critical.during(() => this.write(changed));
    this.rest();
    if (isDone) this.leave();
  }

  private async write(changed: MorvaDeviceSetting[]): Promise<boolean> {
    // Happens when only dialogs have saved something: nothing is left to send, and true lets
    // save() close the panel.
    if (changed.length === 0) return true;
    const outcome = await this.writer.setSettings(this.device(), changed, this.gone.signal);
    if (outcome === 'refused') {
      // Some of the changes may have been applied all the same.
      await this.reload();
      return false;
    }
    // Any outcome but 'refused' counts as taken, so these rows stop being edits.
    this.session.deviceHas(changed);
    return true;
  }

  protected async cancel(): Promise<void> {
    const savedByDialogs = this.session.savedByDialogs();
    // Asks even without open edits if dialogs have saved something, because leaving does not take
    // that back.
    const hasNews = this.hasUnsavedEdits() || savedByDialogs.length > 0;
    if (!hasNews || (await this.ask(leaveSettings(this.hasUnsavedEdits(), savedByDialogs)))) this.leave();
  }

  protected async reset(): Promise<void> {
    const device = this.device();
    // Set before the first await, so that Save and Reset are already off while the device is asked
    // whether it streams.
    this.work.set('resetting');
    // A failed query counts as not streaming, so the user is still asked about the reset.
    const isStreaming = await this.devices.getDeviceStreamingStatus(device.deviceId).catch(() => false);
    // The notice is not awaited: `work` goes back to 'none' while it is still open.
    if (isStreaming) void this.questions.ask(deviceStreams);
    else if (await this.ask(resetSettings)) await this.critical.during(() => this.restoreDefaults());
    this.rest();
  }

  private async restoreDefaults(): Promise<void> {
    const outcome = await this.writer.restoreDefaultSettings(this.device(), this.gone.signal);
    if (outcome === 'refused') return;
    // Edits have to go before the rows are read again, because a reload keeps them and they would
    // cover the restored defaults.
    this.session.discard();
    if (outcome === 'restarts') this.leave();
    else await this.reload();
  }

  /** What has been uploaded can change the options of other rows. */
  protected async onUploaded(isPicture: boolean): Promise<void> {
    // Written before the reload, so that the fresh rows can already show the new choice.
    if (isPicture) await this.showPictureWhenIdle();
    await this.reload();
  }

  private async showPictureWhenIdle(): Promise<void> {
    const { rows } = this.session.edits();
    const row = rows.find(({ setting }) => setting.guid === magicGUIDkeys.SETTING_IDLE_SCREEN_ID);
    // Nothing to do if the device lacks this row, the row is locked, or it already stands at 3.
    if (!row || row.isLocked || row.setting.currValue === IDLE_SCREEN_PICTURE) return;
    // Goes straight to the writer with a copy of the setting. It never becomes an edit of the
    // session, so it does not wait for Save.
    await this.writer.setSettings(this.device(), [{ ...row.setting, currValue: IDLE_SCREEN_PICTURE }]);
  }

  protected openLink(address: string): void {
    this.desktop.openExternalLink(address);
  }

  protected hasAnyLocked({ rows }: SettingTab<ShownRow>): boolean {
    return rows.some(({ own }) => own?.isLocked);
  }

  /**
   * A hybrid row has neither dependencies nor a visibility, so its lock alone decides.
   */
  protected isDimmed({ own, hybrid }: ShownRow): boolean {
    return hybrid
      ? hybrid.isLocked
      : own.isDisabled || own.setting.visibility === enumSettingVisibility.DISABLED;
  }

  private async reload(): Promise<void> {
    // The failure ends here, which is why callers may drop the promise. A device that is no longer
    // known gets no message, as there is nothing to reopen.
    await this.session.reload().catch(() => {
      if (this.devices.getDevice(this.device().deviceId))
        this.toasts.alertBottom('The settings could not be read again. Close and reopen them.');
    });
  }

  /** Something else is about to take the window. A device that has gone asks nothing. */
  private mayBeLeft(): boolean | Promise<boolean> {
    if (!this.devices.getDevice(this.device().deviceId)) return true;
    // Its progress is shown over everything else.
    if (this.isUploading()) return false;
    // Answers true at once when nothing is unsaved; otherwise the caller gets a promise that waits
    // for the user.
    return !this.hasUnsavedEdits() || this.askToLeave();
  }

  private async askToLeave(): Promise<boolean> {
    const mayLeave = await this.ask(leaveSettings(true, this.session.savedByDialogs()));
    if (mayLeave) this.session.discard();
    // Undefined means that the question ended without an answer. Here that lets the window go,
    // whereas cancel() takes it as staying.
    return mayLeave ?? true;
  }

  /** What is on its way to the device gets there without the view. */
  private hasUnsavedEdits(): boolean {
    return this.session.edits().isEdited && this.work() !== 'saving';
  }

  private leave(): void {
    if (this.gone.signal.aborted) return;
    this.gone.abort();
    this.session.discard();
    this.work.set('leaving');
    // The host carries the class 'leaving' during these 350 ms, and the parent hears of the
    // closing only afterwards.
    this.leaving = setTimeout(() => this.closed.emit(), LEAVING_MS);
  }

  private rest(): void {
    if (this.work() !== 'leaving') this.work.set('none');
  }

  private ask<Value>(question: Question<Value>): Promise<Value | undefined> {
    return this.questions.ask(question, this.gone.signal);
  }
}
