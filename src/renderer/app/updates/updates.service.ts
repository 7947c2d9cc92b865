import { Injectable, Injector, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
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
  type MorvaAppUpdateStatus,
  type SerializedDevice,
  WindowType,
} from '@shared/models';
import { BehaviorSubject, ReplaySubject, debounceTime, distinctUntilChanged, skip } from 'rxjs';
import { ChannelRequests } from '../window/channels/channel-requests';
import { DeviceUseService } from '../devices/device-use.service';
import { DevicesStoreService } from '../devices/devices-store.service';
import { ImagesServiceService } from '../devices/pictures/images.service';
import { LoggingService } from '../window/logging.service';
import { WindowService } from '../window/window.service';
import { toRows } from './device-update-row';
import { updatePhases } from './update-phases';

/** At the start the number grows with each device: drawing it on the tray icon each time would hold up the page. */
const COUNTED_MS = 1000;

/** An updated device stays in update mode until it has restarted. */
const RESTART_MS = 15_000;

const offers = {
  recover: { icon: 'recover', text: 'Recover now' },
  update: { icon: 'update', text: 'Update now' },
} as const;
export type UpdateOffer = (typeof offers)[keyof typeof offers];

const none: FirmwareUpdateStateContext = { type: DeviceFirmwareUpdateState.None };

/** This window's view of updates: what is installed, offered and planned, and the one that runs. */
@Injectable({ providedIn: 'root' })
export class UpdatesService extends ChannelRequests {
  /** Updates that wait for the user. */
  readonly updatesCount = new BehaviorSubject(0);
  readonly isManagedByOndrix$ = new BehaviorSubject(true);
  /** How each attached device stands with its firmware. */
  readonly devices = new BehaviorSubject<readonly DeviceFirmware[]>([]);
  /** The updates that are going to start by themselves. */
  readonly automaticFirmwareUpdates$ = new ReplaySubject<readonly FirmwareSchedule[]>(1);

  /** Unknown until the service process has told. */
  readonly application = signal<MorvaAppUpdateStatus | undefined>(undefined);
  /** Also at the start, until anything is known. */
  readonly isCheckingForUpdate = computed(() => !this.isAnythingKnown() || this.checks() > 0);
  readonly isNetworkOnline = signal(true);

  private readonly isAnythingKnown = signal(false);
  /** How many are under way; the page begins one by itself. */
  private readonly checks = signal(0);
  private readonly log = inject(LoggingService);
  private readonly images = inject(ImagesServiceService);
  private readonly router = inject(Router);
  private readonly window = inject(WindowService);
  private readonly injector = inject(Injector);
  private readonly uses = inject(DeviceUseService);
  private readonly attached = inject(DevicesStoreService).devices;
  private readonly schedules = toSignal(this.automaticFirmwareUpdates$, { initialValue: [] });
  private readonly firmware = signal<ReadonlyMap<string, DeviceFirmware>>(new Map());
  private readonly state = signal(none);

  /** The update that runs, or the end of the last one until the user has seen it. */
  readonly updateState = this.state.asReadonly();
  /** From the user's word to the end of the updater. */
  readonly isWorking = computed(() => !!updatePhases[this.state().type]);
  private readonly isRestarting = signal(false);
  /** With the time that the device takes to come back. */
  readonly isUpdateRunning = computed(() => this.isWorking() || this.isRestarting());
  readonly rows = computed(() => toRows([...this.firmware().values()], this.schedules(), this.attached()));

  readonly getIsOSWindows10OrEarlier = this.invoking(EventsDescriptor.GetIsWindows10OrEarlier);
  readonly isFwuToolInstalled = this.invoking(EventsDescriptor.IsFwuToolInstalled);
  readonly checkIsUpdateFromFileAllowed = this.invoking(UpdatesEvents.IsUpdateFromFileAllowed);
  readonly unpackInfoFromFirmwareFile = this.invoking(UpdatesEvents.UnpackInfoFromFirmwareFile);
  /** Settles when the updater has started, with the reason if it hasn't. How the update goes is told by its state. */
  readonly updateFirmware = this.invoking(UpdatesEvents.UpdateFirmware);
  readonly updateFirmwareFromFile = this.invoking(UpdatesEvents.UpdateFirmwareFromFile);
  /** Stops an update that doesn't write to the device yet. */
  readonly abortUpdateFirmware = this.invoking(UpdatesEvents.AbortFirmwareUpdate);
  readonly postponeUpdate = this.sending(ScheduledFirmwareEvents.Postpone);
  readonly neverUpdateDevice = this.sending(ScheduledFirmwareEvents.Forget);
  readonly downloadFile = this.invokingWith(EventsDescriptor.DownloadFile, 'url', 'filePath');
  /** Runs the installer that was downloaded under this name. */
  readonly updateKVU = this.sending(UpdatesEvents.UpdateKVU);

  constructor() {
    super();
    this.ipc.on(EventsDescriptorDevice.UpdateDataRefresh, ({ devices, appUpdateStatus, updatesCount }) => {
      this.application.set(appUpdateStatus);
      this.isAnythingKnown.set(true);
      this.firmware.set(new Map(devices.map((firmware) => [firmware.deviceId, firmware])));
      this.devices.next(devices);
      this.updatesCount.next(updatesCount);
    });
    this.updatesCount
      .pipe(skip(1), debounceTime(COUNTED_MS), distinctUntilChanged(), takeUntilDestroyed())
      .subscribe((count) => {
        this.images
          .showNumberOfUpdatesOnTray(count)
          .catch((error) => this.log.warn('updates.service', 'showNumberOfUpdatesOnTray', error));
      });
    this.ipc.on(ScheduledFirmwareEvents.UpdatedState, (state) => this.followUpdate(state));
    this.ipc.on(ScheduledFirmwareEvents.Updated, (schedules) =>
      this.automaticFirmwareUpdates$.next(schedules),
    );
    this.ipc.on(EventsDescriptor.OnlineStatus, (_isValidPackage, isOnline) =>
      this.isNetworkOnline.set(isOnline),
    );
    this.ipc.send(EventsDescriptor.RequestUpdateRefresh);
    void this.load(this.ipc.invoke(ScheduledFirmwareEvents.LoadState), (state) => this.state.set(state));
    void this.load(this.ipc.invoke(ScheduledFirmwareEvents.Load), (schedules) =>
      this.automaticFirmwareUpdates$.next(schedules),
    );
    void this.followInMainWindow();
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
    if (device.isRemoteMorvaPlusManagementEnabled || device.isRestarting) return undefined;
    if (this.isBeingUpdated(device)) return undefined;
    if (device.isInFirmwareUpdateMode) return offers.recover;
    return this.firmwareOf(device.deviceId)?.isUpdateRequired ? offers.update : undefined;
  }

  async getIsManagedByOndrix(): Promise<boolean> {
    const isManaged = await this.ipc.invoke(EventsDescriptor.GetIsOndrixManaged);
    this.isManagedByOndrix$.next(isManaged);
    return isManaged;
  }

  async checkCloudForUpdate(isNotificationRequired = false): Promise<void> {
    this.checks.update((checks) => checks + 1);
    try {
      await this.ipc.invoke(UpdatesEvents.CheckCloudForUpdate, isNotificationRequired);
    } finally {
      this.checks.update((checks) => checks - 1);
      this.isAnythingKnown.set(true);
    }
    this.ipc.send(RendererEvents.GetAppSettingsFromStore);
  }

  /** The user has seen how the last update ended. */
  forgetLastUpdate(): void {
    if (this.isWorking()) return;
    this.state.set(none);
    this.ipc.send(UpdatesEvents.ResetUpdateState);
  }

  private followUpdate(state: FirmwareUpdateStateContext): void {
    this.state.set(state);
    if (state.type !== DeviceFirmwareUpdateState.FinishedWithNoAction) return;
    this.isRestarting.set(true);
    setTimeout(() => this.isRestarting.set(false), RESTART_MS);
  }

  /**
   * Each step of an update brings its page to the front. Whoever is busy with another device sees it right afterwards: the
   * next click could reach the one that is being written to, or its dongle.
   */
  private async followInMainWindow(): Promise<void> {
    if ((await this.window.getWindowsType()) !== WindowType.Main) return;
    const step = computed(() => this.state().type);
    effect(
      () => {
        if (step() === DeviceFirmwareUpdateState.None || this.uses.isAny()) return;
        void untracked(() => this.router.navigateByUrl('/updates'));
      },
      { injector: this.injector },
    );
  }

  private async load<Value>(answer: Promise<Value>, take: (value: Value) => void): Promise<void> {
    try {
      take(await answer);
    } catch (error) {
      this.log.warn('updates.service', 'load', error);
    }
  }
}
