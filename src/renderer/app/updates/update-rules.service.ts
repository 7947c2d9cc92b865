import { Injectable, computed, inject, signal } from '@angular/core';
import { AppGeneralEvents, RendererEvents } from '@shared/events';
import { type MorvaAppSetting, appSettingKeys } from '@shared/models';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { LoggingService } from '../window/logging.service';

/** What the organisation lets users decide about updates. It may change that while a page is open. */
@Injectable({ providedIn: 'root' })
export class UpdateRulesService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly settings = signal<ReadonlyMap<string, MorvaAppSetting>>(new Map());

  readonly canPostpone = computed(
    () => this.settings().get(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_POSTPONE)?.value !== false,
  );
  /** A version that a user doesn't want comes all the same. */
  readonly areAutomaticUpdatesPrescribed = computed(() => {
    const automatic = this.settings().get(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE);
    return automatic?.locked === true && automatic.value === true;
  });
  /** Switched off by the organisation, not just not switched on. */
  readonly isUpdateFromFileForbidden = computed(() => {
    const fromFile = this.settings().get(appSettingKeys.KEY_FIRMWARE_FROM_FILE);
    return fromFile?.locked === true && !fromFile.value;
  });

  constructor() {
    this.ipc.on(AppGeneralEvents.SendManagedAppSettingsUpdated, () => void this.load());
    void this.load();
  }

  private async load(): Promise<void> {
    try {
      const [settings] = await this.ipc.ask(RendererEvents.GetAppSettingsFromStore);
      this.settings.set(new Map(settings.map((setting) => [setting.key, setting])));
    } catch (error) {
      this.log.warn('update-rules.service', 'load', error);
    }
  }
}
