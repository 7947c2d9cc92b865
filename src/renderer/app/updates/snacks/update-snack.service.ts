import { Injectable, type Type, inject, signal } from '@angular/core';
import { ScheduledFirmwareEvents } from '@shared/events';
import { type DeviceFirmware, WindowType } from '@shared/models';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { LoggingService } from '../../window/logging.service';
import { type SnackRefAdapter } from '../../controls/toasts/snack-ref-adapter';
import { ToastService } from '../../controls/toasts/toast.service';
import { WindowService } from '../../window/window.service';
import { UpdatesService } from '../updates.service';

/**
 * Tells whoever uses the main window about updates that are going to start by themselves, and about devices that
 * can't be updated the way they are connected. Each notice stands for a list and closes itself when that is empty.
 */
@Injectable({ providedIn: 'root' })
export class UpdateSnackService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly toasts = inject(ToastService);
  private readonly updates = inject(UpdatesService);
  private readonly unable = signal<readonly DeviceFirmware[]>([]);
  private readonly open = new Map<Type<unknown>, SnackRefAdapter>();

  /** The devices that need an update and another connection for it. */
  readonly requiredDevicesToUpdate = this.unable.asReadonly();

  constructor() {
    const window = inject(WindowService);
    void window.getWindowsType().then((type) => type === WindowType.Main && this.follow());
  }

  private follow(): void {
    this.updates.automaticFirmwareUpdates$.subscribe((schedules) => {
      if (schedules.length > 0) void this.showPlanned();
    });
    this.ipc.on(ScheduledFirmwareEvents.UpdateUnableToUpdateDevices, (devices) => this.take(devices), null);
    this.ipc.invoke(ScheduledFirmwareEvents.GetUnableToUpdateDevices).then(
      (devices) => this.take(devices),
      (error) => this.log.warn('update-snack.service', 'follow', error),
    );
  }

  private take(devices: readonly DeviceFirmware[]): void {
    this.unable.set(devices);
    if (devices.length > 0) void this.showRequired();
  }

  private async showPlanned(): Promise<void> {
    this.show((await import('./update-countdown-snack.component')).UpdateCountdownSnackComponent);
  }

  private async showRequired(): Promise<void> {
    this.show((await import('./update-required-snack.component')).UpdateRequiredSnackComponent);
  }

  private show(notice: Type<unknown>): void {
    const shown = this.open.get(notice);
    if (!shown || shown.isClosed) this.open.set(notice, this.toasts.toastComponent(notice));
  }
}
