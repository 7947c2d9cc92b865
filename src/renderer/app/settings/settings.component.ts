/*
 * Shows the application's settings and sends each change away over IPC. Every list that arrives
 * replaces the `settings` signal, from which the sections and the preferred softphone are
 * computed. A change is sent on its channel and followed by a request for a new list, so the list
 * has the last word over what the page shows. The listeners are registered before the first
 * requests go out, so no answer can come too early to be heard.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  resource,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import {
  AppGeneralEvents,
  EventsDescriptor,
  MainEvents,
  RendererEvents,
  SoftphoneEvents,
} from '@shared/events';
import { type MorvaAppSetting, appSettingKeys } from '@shared/models';
import { appBridge } from '../window/channels/app-bridge';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { notice, QuestionsService } from '../controls/dialogs/questions.service';
import { FormSelectComponent } from '../controls/forms/form-select.component';
import { IconComponent } from '../controls/icon/icon.component';
import { managedNote } from '../controls/managed-note';
import { MainPageComponent } from '../page/main-page.component';
import { SidebarComponent } from '../page/sidebar/sidebar.component';
import { SoftphoneService } from './softphone.service';
import { TooltipDirective } from '../controls/tooltip/tooltip.directive';
import { UpdatesService } from '../updates/updates.service';
import { type BooleanSettingConfig, type SettingsByKey, getSettingsSections } from './settings-sections';

/** Some settings have more to do than to be stored. */
const channelOfKey = {
  [appSettingKeys.KEY_SET_PRESENCE]: SoftphoneEvents.SetPresence,
  [appSettingKeys.KEY_PALLEX_TRAY]: RendererEvents.SetAppSettingShowTray,
  [appSettingKeys.KEY_FIRMWARE_AUTOUPDATE]: RendererEvents.SetAppSettingAutomaticDeviceUpdate,
  [appSettingKeys.KEY_START_MORVA_PALLEX_AT_STARTUP]: EventsDescriptor.SetKvuAutoStartup,
} as const;

/**
 * The keys are the values that `MainEvents.SettingNotStored` delivers: the listener in the
 * constructor looks a notice up with what it was given.
 */
const notStoredNotices = {
  lost: notice(
    'The change could not be saved',
    'Your disk may be full. Free some space on it, then try again.',
  ),
  'until the end': notice(
    'Your settings are not being saved',
    'Morva Pallex has no right to write to its settings file. What you change is lost when the program ends.',
  ),
} as const;

/** The application's own settings. What the service process has made of a change is told by its next list. */
@Component({
  selector: 'app-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FormSelectComponent,
    IconComponent,
    MainPageComponent,
    ReactiveFormsModule,
    SidebarComponent,
    TooltipDirective,
  ],
  templateUrl: './settings.component.html',
  styleUrls: ['../page/sections.css', './settings.component.css'],
})
export class SettingsComponent {
  private readonly ipc = inject(IpcWrapperService);
  private readonly updates = inject(UpdatesService);
  private readonly questions = inject(QuestionsService);

  protected readonly managedNote = managedNote;
  /**
   * Stays false until the service reports itself ready, and until then `sections` passes the
   * softphone service on as pending.
   */
  protected readonly isSoftphoneServiceReady = signal(false);
  protected readonly softphones = toSignal(inject(SoftphoneService).getSoftphoneActiveArrayObservable(), {
    initialValue: [],
  });

  /**
   * Each change puts a new Map here instead of altering the old one, because a signal tells its
   * readers only when it gets another reference.
   */
  private readonly settings = signal<SettingsByKey>(new Map());
  /**
   * `requireSync` leaves out an initial value, so `isManagedByOndrix$` has to emit while it is
   * being subscribed to; otherwise Angular throws here.
   */
  private readonly isManagedByOndrix = toSignal(this.updates.isManagedByOndrix$, { requireSync: true });
  /**
   * On Linux the `&&` stops at false and the second question is never sent. Elsewhere the answer
   * is turned round: a start that is enabled for the local machine (true) gives false, so there is
   * nothing to choose.
   */
  private readonly canChooseStartAtLogin = resource({
    loader: async () => {
      const { isLinux } = await appBridge().platform.getInfo();
      return !isLinux && !(await this.ipc.invoke(EventsDescriptor.IsKvuAutoStartupEnabledLocalMachine));
    },
  });

  /**
   * Undefined until a list contains this key. The computed compares by reference: switching
   * another setting keeps the same object and wakes nobody, while a list with a new object counts
   * as a change even when the value is the same.
   */
  protected readonly preferredSoftphone = computed(() =>
    this.settings().get(appSettingKeys.KEY_PREFERRED_SOFTPHONE),
  );

  protected readonly softphone = new FormControl<MorvaAppSetting['value']>('', { nonNullable: true });

  protected readonly sections = computed(() => {
    // No sections at all until the start-up question is settled. If it fails, the resource has no
    // value and the choice is offered, as `!hasValue()` is then true.
    if (this.canChooseStartAtLogin.isLoading()) return undefined;
    const { general, notifications, softPhone } = getSettingsSections({
      settings: this.settings(),
      isManagedByOndrix: this.isManagedByOndrix(),
      canChooseStartAtLogin: !this.canChooseStartAtLogin.hasValue() || this.canChooseStartAtLogin.value(),
      isSoftphoneServicePending: !this.isSoftphoneServiceReady(),
    });
    return [
      { id: 'general', title: 'General', rows: this.withSettings(general) },
      { id: 'notifications', title: 'Notifications', rows: this.withSettings(notifications) },
      { id: 'softphone', title: 'Softphone app', rows: this.withSettings(softPhone) },
    ];
  });

  /**
   * Everything is wired here because `effect` and `takeUntilDestroyed` without an argument need an
   * injection context. `emitEvent: false` keeps the value written by the effect out of
   * `valueChanges`; with it, every list would send the preference back and ask for the next list,
   * without end.
   */
  constructor() {
    // After every list, since the service process may have taken another softphone than the chosen one.
    effect(() => this.softphone.setValue(this.preferredSoftphone()?.value ?? '', { emitEvent: false }));
    this.softphone.valueChanges.pipe(takeUntilDestroyed()).subscribe((id) => this.sendPreferredSoftphone(id));
    this.ipc.on(SoftphoneEvents.GetServiceReadyComplete, (isReady) => {
      this.isSoftphoneServiceReady.set(isReady);
      this.askForSettings();
    });
    this.ipc.on(MainEvents.GetAppSettingsFromStoreComplete, (settings) => {
      // Takes the place of the whole map, including values that `changeToggleState` put there
      // ahead of the answer. A key that occurs twice keeps its last setting.
      this.settings.set(new Map(settings.map((setting) => [setting.key, setting])));
      // Until it is known, the computer counts as managed.
      this.updates.getIsManagedByOndrix().catch(() => undefined);
    });
    this.ipc.on(MainEvents.SettingNotStored, (how) => void this.questions.ask(notStoredNotices[how]));
    this.ipc.on(AppGeneralEvents.SendManagedAppSettingsUpdated, () => this.askForSettings());
    this.ipc.send(SoftphoneEvents.GetServiceReady);
    this.askForSettings();
  }

  /**
   * The key must be in the current map, as it is for every row that `withSettings` lets through;
   * for an unknown key, reading `value` throws. The flipped copy is stored at once, so two quick
   * clicks on a true setting send false and then true, instead of false twice.
   */
  protected changeToggleState(key: string): void {
    const setting = this.settings().get(key)!;
    const changed = { ...setting, value: !setting.value };
    // The next click may come before the next list.
    this.settings.update((settings) => new Map(settings).set(key, changed));
    // The cast lets any key be looked up. One without a channel of its own yields undefined and
    // goes to the general `SetItemStoreData`.
    const channel = channelOfKey[key as keyof typeof channelOfKey] ?? RendererEvents.SetItemStoreData;
    this.ipc.send(channel, changed);
    // Asked after the change has been sent. If the change was not taken over, the list that
    // follows turns the toggle back.
    this.askForSettings();
  }

  /**
   * Sends nothing for an empty id or before the setting has arrived. Unlike a toggle, the choice
   * is not written into `settings` here; that waits for the next list.
   */
  private sendPreferredSoftphone(id: MorvaAppSetting['value']): void {
    const setting = this.preferredSoftphone();
    if (!id || !setting) return;
    this.ipc.send(SoftphoneEvents.SetPreference, { ...setting, value: id });
    this.askForSettings();
  }

  /**
   * Returns nothing: the answer comes through the `GetAppSettingsFromStoreComplete` listener.
   */
  private askForSettings(): void {
    this.ipc.send(RendererEvents.GetAppSettingsFromStore);
  }

  /**
   * Joins each row to its stored setting and drops rows without one: three rows of which two have
   * settings give two. It reads `settings()` while `sections` is being computed, which makes
   * `sections` follow every new list.
   */
  private withSettings(rows: readonly BooleanSettingConfig[]) {
    return rows.flatMap((row) => {
      const setting = this.settings().get(row.key);
      return setting ? [{ ...row, setting }] : [];
    });
  }
}
