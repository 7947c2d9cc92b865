import { Injectable, inject } from '@angular/core';
import { DeviceManagementEvents, EventsDescriptorDevice } from '@shared/events';
import { type MorvaDeviceSetting, type SerializedDevice, enumAPIReturnCode } from '@shared/models';
import { Subject } from 'rxjs';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { type Question, QuestionsService } from '../../controls/dialogs/questions.service';
import { DevicesService } from '../devices.service';
import { LoggingService } from '../../window/logging.service';
import { ToastService } from '../../controls/toasts/toast.service';
import { CriticalStateService } from '../../window/critical-state.service';
import {
  deviceStreams,
  noAnswer,
  noFactoryReset,
  notBack,
  rebooting,
  rebootingByHand,
  somethingWentWrong,
} from './settings-questions';

/** How a write ended. A device that restarts has taken it. */
export type WriteOutcome = 'done' | 'restarts' | 'refused';

/** Writes settings to devices, and tells the user what there is to tell. */
@Injectable({ providedIn: 'root' })
export class SettingsWriterService {
  private readonly devices = inject(DevicesService);
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly questions = inject(QuestionsService);
  private readonly toasts = inject(ToastService);
  private readonly critical = inject(CriticalStateService);

  /** The id of a device that has taken its settings only after the view was closed. */
  readonly savedLate = new Subject<string>();

  /**
   * Once the view that writes is `gone`, a toast tells of a success, and a failure, as of a device that was unplugged, is
   * not explained.
   */
  async setSettings(
    device: SerializedDevice,
    settings: readonly MorvaDeviceSetting[],
    gone?: AbortSignal,
  ): Promise<WriteOutcome> {
    const answer = this.ipc.ask(EventsDescriptorDevice.SetDeviceSettings, device.deviceId, [...settings]);
    const code = await this.codeOf(answer.then(([code]) => code));
    const restarts = code === enumAPIReturnCode.Return_Ok && settings.some((row) => row.isDeviceRestart);
    const outcome = this.tell(device, restarts ? enumAPIReturnCode.Device_Rebooted : code, gone);
    if (outcome === 'done' && gone?.aborted) {
      this.toasts.confirmBottom('Your changes have been saved');
      this.savedLate.next(device.deviceId);
    }
    return outcome;
  }

  async restoreDefaultSettings(device: SerializedDevice, gone?: AbortSignal): Promise<WriteOutcome> {
    const channel = DeviceManagementEvents.RestoreDeviceSettings;
    const code = await this.codeOf(this.ipc.invoke(channel, device.deviceId));
    if (code !== enumAPIReturnCode.Device_WriteFail) return this.tell(device, code, gone);
    // A camera refuses while somebody watches.
    void this.questions.ask(deviceStreams);
    return 'refused';
  }

  private async codeOf(answer: Promise<enumAPIReturnCode>): Promise<enumAPIReturnCode> {
    try {
      return await answer;
    } catch (error) {
      this.log.error('settings-writer.service', error);
      return enumAPIReturnCode.Return_Timeout;
    }
  }

  private tell(device: SerializedDevice, code: enumAPIReturnCode, gone?: AbortSignal): WriteOutcome {
    switch (code) {
      case enumAPIReturnCode.Return_Ok:
        return 'done';
      case enumAPIReturnCode.Device_Rebooted:
        void this.followRestart(device, rebooting, gone);
        return 'restarts';
      case enumAPIReturnCode.Device_Rebooted_May_Need_Reconnect:
        void this.followRestart(device, rebootingByHand, gone);
        return 'restarts';
      case enumAPIReturnCode.No_FactorySupported:
        void this.questions.ask(noFactoryReset);
        return 'refused';
      default:
        this.toasts.alertBottom('Action was not successful');
        void this.questions.ask(
          code === enumAPIReturnCode.Return_Timeout ? noAnswer : somethingWentWrong(device),
          gone,
        );
        return 'refused';
    }
  }

  /** The view that has led to the restart goes; the user waits until the device is back, or has to be looked after. */
  private async followRestart(
    device: SerializedDevice,
    notice: Question<never>,
    gone?: AbortSignal,
  ): Promise<void> {
    const over = new AbortController();
    // Who has closed the view meanwhile is busy elsewhere.
    if (!gone?.aborted) void this.questions.ask(notice, over.signal);
    const isBack = await this.critical
      .during(() => this.ipc.invoke(EventsDescriptorDevice.IsBackFromRestart, device.deviceId))
      .catch((error) => {
        this.log.error('settings-writer.service', 'followRestart', error);
        return false;
      });
    over.abort();
    if (isBack) this.toasts.confirmBottom('Device rebooted');
    else await this.askToLookAfter(device);
  }

  /** The question goes when the device is there after all. */
  private async askToLookAfter(device: SerializedDevice): Promise<void> {
    const { productId, serialNumber } = device;
    const isBack = (one: SerializedDevice) =>
      one.productId === productId && one.serialNumber === serialNumber && !one.isRestarting;
    const over = new AbortController();
    const watching = this.devices.devicesListChanged.subscribe(
      (devices) => devices.some(isBack) && over.abort(),
    );
    await this.questions.ask(notBack(device), over.signal);
    watching.unsubscribe();
  }
}
