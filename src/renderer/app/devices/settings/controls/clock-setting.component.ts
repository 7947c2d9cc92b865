/*
 * Shows whether time synchronisation is stored for the device's product and variant, and lets the
 * user switch it. A click does not move the switch by itself: the wish is written, the stored
 * value is read back, and the switch follows that value. `isBusy` disables the control for as long
 * as this takes.
 */
import { ChangeDetectionStrategy, Component, inject, input, resource, signal } from '@angular/core';
import { DeviceManagementEvents } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { IpcWrapperService } from '../../../window/channels/ipc-wrapper.service';
import { QuestionsService } from '../../../controls/dialogs/questions.service';
import { ToastService } from '../../../controls/toasts/toast.service';
import { onPrescribed } from '../../locked-rows';
import { automaticallySaved } from '../settings-questions';

/** Keeps the clock of a base in step with the computer's. */
@Component({
  selector: 'app-clock-setting',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <input
      type="checkbox"
      role="switch"
      id="syncDateTimeSwitch"
      name="syncDateTimeSwitch01"
      [checked]="isSyncDateTime()"
      [disabled]="isLocked() || isBusy()"
      [attr.aria-labelledby]="nameId()"
      (click)="$event.preventDefault(); toggleSyncTime()"
    />
  `,
})
export class ClockSettingComponent {
  readonly device = input.required<SerializedDevice>();
  readonly nameId = input.required<string>();
  readonly isLocked = input(false);

  private readonly ipc = inject(IpcWrapperService);
  private readonly questions = inject(QuestionsService);
  private readonly toasts = inject(ToastService);
  private readonly stored = resource({
    // Only a different id loads again; a new device object with the same id does not.
    params: () => this.device().deviceId,
    loader: () => this.readStored(),
  });
  protected readonly isBusy = signal(false);

  constructor() {
    // The signal itself is passed on, since a required input can't be read yet in the constructor.
    onPrescribed(this.device, () => void this.stored.reload());
  }

  protected isSyncDateTime(): boolean {
    // Reading the value of a failed resource throws, so `hasValue` comes first; loading and
    // failure both show as off.
    return this.stored.hasValue() && this.stored.value();
  }

  protected async toggleSyncTime(): Promise<void> {
    const wished = !this.isSyncDateTime();
    this.isBusy.set(true);
    try {
      await this.write(wished);
      // The write alone proves nothing about what is stored. If on was wished and off is read
      // back, the switch stays off and the user gets an error.
      const isStored = await this.readStored();
      this.stored.set(isStored);
      if (isStored === wished) void this.questions.ask(automaticallySaved);
      else this.toasts.alertBottom('Error applying setting');
    } catch {
      // A write or read that throws ends here, with `stored` still holding its earlier value.
      this.toasts.alertBottom('Error syncing device clock with system clock');
    } finally {
      this.isBusy.set(false);
    }
  }

  /** Switched on, the device gets the time at once. */
  private async write(isOn: boolean): Promise<void> {
    const { deviceId, productId, variant } = this.device();
    if (!isOn) {
      // Switching off changes only the stored setting and leaves the device's clock alone.
      await this.ipc.ask(DeviceManagementEvents.StoreTimeSyncForDevice, productId, variant, false);
      return;
    }
    // Switching on sends just this request; whether the setting is then stored as on shows in the
    // read that follows in `toggleSyncTime`.
    const [isWritten] = await this.ipc.ask(DeviceManagementEvents.DeviceSetDatetime, deviceId);
    if (!isWritten) throw new Error('The device refused the time');
  }

  private async readStored(): Promise<boolean> {
    const { productId, variant } = this.device();
    const [isStored] = await this.ipc.ask(DeviceManagementEvents.GetTimeSyncForDevice, productId, variant);
    return isStored;
  }
}
