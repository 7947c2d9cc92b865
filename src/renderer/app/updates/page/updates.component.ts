import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { DevicesStoreService } from '../../devices/devices-store.service';
import { FocusHistoryService } from '../../controls/focus-history.service';
import { LoggingService } from '../../window/logging.service';
import { MainPageComponent } from '../../page/main-page.component';
import { KeyboardShortcutsService } from '../../window/keyboard-shortcuts.service';
import { SidebarComponent } from '../../page/sidebar/sidebar.component';
import { type DeviceUpdateRow, getDevicesCountMessage } from '../device-update-row';
import { FirmwareUpdateContainerComponent } from '../dialogs/firmware-update-container.component';
import { UpdateRulesService } from '../update-rules.service';
import { UpdatesService } from '../updates.service';
import { SoftwareUpdatesComponent } from './software-updates.component';
import { DeviceUpdateComponent } from './device-update.component';

/** The firmware of every device and the version of the application, and what can be done about them. */
@Component({
  selector: 'app-updates',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    SoftwareUpdatesComponent,
    BusyComponent,
    ButtonComponent,
    DeviceUpdateComponent,
    MainPageComponent,
    SidebarComponent,
    FirmwareUpdateContainerComponent,
  ],
  templateUrl: './updates.component.html',
  styleUrl: './updates.component.css',
})
export class UpdatesComponent {
  protected readonly updates = inject(UpdatesService);
  private readonly log = inject(LoggingService);
  private readonly focusHistory = inject(FocusHistoryService);

  protected readonly rules = inject(UpdateRulesService);
  private readonly isFromFileWanted = signal(false);
  protected readonly isAllowFromFile = computed(
    () => this.isFromFileWanted() && !this.rules.isUpdateFromFileForbidden(),
  );
  protected readonly isWindows10OrEarlier = signal(false);

  private readonly current = computed(() => ({
    rows: this.updates.rows(),
    isUpdateRunning: this.updates.isUpdateRunning(),
  }));
  /** An updated device is away in between. Its row stays, or the next one would move under the pointer. */
  protected readonly rows = linkedSignal<ReturnType<typeof this.current>, readonly DeviceUpdateRow[]>({
    source: this.current,
    computation: ({ rows, isUpdateRunning }, previous) => {
      const find = (list: readonly DeviceUpdateRow[], row: DeviceUpdateRow) =>
        list.find(({ deviceId }) => deviceId === row.deviceId);
      const shown = previous?.value ?? [];
      const isAway = isUpdateRunning && rows.every((row) => find(shown, row));
      return isAway ? shown.map((row) => find(rows, row) ?? row) : rows;
    },
  });

  private readonly updatesCount = toSignal(this.updates.updatesCount, { requireSync: true });
  private readonly attached = inject(DevicesStoreService).devices;
  protected readonly message = computed(() => {
    // A device also restarts while it is updated.
    const isAnyOnItsWay =
      this.updates.isUpdateRunning() || this.attached().some(({ isRestarting }) => isRestarting);
    if (this.updates.rows().length === 0 && isAnyOnItsWay) return 'Your device is restarting';
    return getDevicesCountMessage(this.updatesCount(), this.updates.rows().length);
  });

  constructor() {
    const toggle = () => this.isFromFileWanted.set(!this.isAllowFromFile());
    inject(KeyboardShortcutsService).add('ctrl+shift+u', toggle, inject(DestroyRef));
    void this.take(this.isFromFileWanted.set, this.updates.checkIsUpdateFromFileAllowed());
    void this.take(this.isWindows10OrEarlier.set, this.updates.getIsOSWindows10OrEarlier());
    // Whether an update may be refused for good; until it is known, the computer counts as managed.
    void this.take(() => undefined, this.updates.getIsManagedByOndrix());
    void this.check();
  }

  /** The button gives way to the word "Checking", and takes the focus back unless that is needed elsewhere. */
  protected async checkAgain(): Promise<void> {
    await this.check();
    this.focusHistory.goBack({ preventScroll: true });
  }

  private async check(): Promise<void> {
    await this.take(() => undefined, this.updates.checkCloudForUpdate());
  }

  /** What can't be found out stays as it is. */
  private async take<Value>(set: (value: Value) => void, answer: Promise<Value>): Promise<void> {
    try {
      set(await answer);
    } catch (error) {
      this.log.warn('updates.component', error);
    }
  }
}
