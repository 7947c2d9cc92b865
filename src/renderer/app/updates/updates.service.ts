import { Injectable, computed, inject, signal } from '@angular/core';
import {
  EventsDescriptor,
  EventsDescriptorDevice,
  RendererEvents,
  ScheduledFirmwareEvents,
  UpdatesEvents,
} from '@shared/events';
import {
  type DeviceFirmware,
  DeviceFirmwareUpdateState,
  type FirmwareSchedule,
  type FirmwareUpdateStateContext,
  type SerializedDevice,
} from '@shared/models';
import { BehaviorSubject, ReplaySubject } from 'rxjs';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';
import { ImagesServiceService } from '../devices/images.service';
import { LoggingService } from '../logging.service';

const running: readonly DeviceFirmwareUpdateState[] = [
  DeviceFirmwareUpdateState.Preparing,
  DeviceFirmwareUpdateState.Downloading,
  DeviceFirmwareUpdateState.Starting,
  DeviceFirmwareUpdateState.Progress,
];

/** An updated device stays in update mode until it has restarted. */
const RESTART_MS = 15_000;

const offers = {
  recover: { icon: 'recover', text: 'Recover now' },
  update: { icon: 'update', text: 'Update now' },
} as const;
export type UpdateOffer = (typeof offers)[keyof typeof offers];

@Injectable({ providedIn: 'root' })
export class UpdatesService {
  /** Updates that wait for the user. */
  readonly updatesCount = new BehaviorSubject(0);
  readonly isManagedByOndrix$ = new BehaviorSubject(true);
  /** How each attached device stands with its firmware. */
  readonly devices = new BehaviorSubject<readonly DeviceFirmware[]>([]);
  /** The updates that are going to start by themselves. */
  readonly automaticFirmwareUpdates$ = new ReplaySubject<readonly FirmwareSchedule[]>(1);

  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly images = inject(ImagesServiceService);
  private readonly firmware = signal<ReadonlyMap<string, DeviceFirmware>>(new Map());
  private readonly state = signal<FirmwareUpdateStateContext>({ type: DeviceFirmwareUpdateState.None });
  private readonly isWorking = computed(() => running.includes(this.state().type));
  private readonly isRestarting = signal(false);
  readonly isUpdateRunning = computed(() => this.isWorking() || this.isRestarting());

  constructor() {
    this.ipc.on(EventsDescriptorDevice.UpdateDataRefresh, ({ devices, updatesCount }) => {
      this.firmware.set(new Map(devices.map((firmware) => [firmware.deviceId, firmware])));
      this.devices.next(devices);
      this.updatesCount.next(updatesCount);
      this.images
        .showNumberOfUpdatesOnTray(updatesCount)
        .catch((error) => this.log.warn('updates.service', 'showNumberOfUpdatesOnTray', error));
    });
    this.ipc.on(ScheduledFirmwareEvents.UpdatedState, (state) => this.followUpdate(state));
    this.ipc.on(ScheduledFirmwareEvents.Updated, (schedules) =>
      this.automaticFirmwareUpdates$.next(schedules),
    );
    this.ipc.send(EventsDescriptor.RequestUpdateRefresh);
    void this.load(this.ipc.invoke(ScheduledFirmwareEvents.LoadState), (state) => this.state.set(state));
    void this.load(this.ipc.invoke(ScheduledFirmwareEvents.Load), (schedules) =>
      this.automaticFirmwareUpdates$.next(schedules),
    );
  }

  firmwareOf(deviceId: string): DeviceFirmware | undefined {
    return this.firmware().get(deviceId);
  }

  /** The device was left in update mode. While an update runs nobody should touch it. */
  needsRecovery({ isInFirmwareUpdateMode }: SerializedDevice): boolean {
    return isInFirmwareUpdateMode && !this.isUpdateRunning();
  }

  /** Once in update mode the device may have another id. */
  isBeingUpdated({ deviceId, isInFirmwareUpdateMode }: SerializedDevice): boolean {
    return isInFirmwareUpdateMode
      ? this.isUpdateRunning()
      : this.isWorking() && this.state().deviceId === deviceId;
  }

  /** What the user can do about the device's firmware; a device that is managed from afar is updated from there. */
  offerFor(device: SerializedDevice): UpdateOffer | undefined {
    if (device.isRemoteMorvaPlusManagementEnabled || this.isBeingUpdated(device)) return undefined;
    if (device.isInFirmwareUpdateMode) return offers.recover;
    return this.firmwareOf(device.deviceId)?.isUpdateRequired ? offers.update : undefined;
  }

  async getIsManagedByOndrix(): Promise<boolean> {
    const isManaged = await this.ipc.invoke(EventsDescriptor.GetIsOndrixManaged);
    this.isManagedByOndrix$.next(isManaged);
    return isManaged;
  }

  async checkCloudForUpdate(isNotificationRequired = false): Promise<void> {
    await this.ipc.invoke(UpdatesEvents.CheckCloudForUpdate, isNotificationRequired);
    this.ipc.send(RendererEvents.GetAppSettingsFromStore);
  }

  private followUpdate(state: FirmwareUpdateStateContext): void {
    this.state.set(state);
    if (state.type !== DeviceFirmwareUpdateState.FinishedWithNoAction) return;
    this.isRestarting.set(true);
    setTimeout(() => this.isRestarting.set(false), RESTART_MS);
  }

  private async load<Value>(answer: Promise<Value>, take: (value: Value) => void): Promise<void> {
    try {
      take(await answer);
    } catch (error) {
      this.log.warn('updates.service', 'load', error);
    }
  }
}
