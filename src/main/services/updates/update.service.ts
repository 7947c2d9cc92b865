import {
  appSettingKeys,
  type DeviceFirmware,
  type FirmwareUpdateOption,
  type FirmwareUpdateStateContext,
  type MorvaAppUpdateStatus,
  PostponeReason,
  timing,
  WindowType,
} from '@shared/models';
import { statSync } from 'node:fs';
import { type Observable, Subject, throttleTime } from 'rxjs';
import { type Clock, everMoreRarely, every, inTime, systemClock, wait, within } from '../../helpers/time';
import { carriesFirmware, type DeviceAdapter } from '../devices/device-adapter';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type AppStateManagerService } from './app-state-manager.service';
import { type CameraGuardService } from '../cameras/camera-guard.service';
import { type DeviceActivityService, type Release } from '../devices/device-activity.service';
import { type DevicesService } from '../devices/devices.service';
import { type FirmwareSchedulerService } from './firmware-scheduler.service';
import { ConnectionError, type HttpService } from '../cloud/http.service';
import { type LoggingService } from '../logging/logging.service';
import { type ManagedDevices } from '../managed-devices/managed-devices.service';
import { type NotifierService } from '../windows/notifier.service';
import { type PackageConfigurationService } from '../cloud/package-configuration.service';
import { type RunningUpdaterService } from './running-updater.service';
import { type PowerMonitorService } from '../platform/power-monitor.service';
import { type StorageService } from '../settings/storage.service';
import { type WindowService } from '../windows/window.service';
import { ApplicationUpdates } from './application-updates';
import { AutomaticUpdates, type ReasonToWait } from './automatic-updates';
import { FirmwareRecords } from './firmware-records';
import { discard } from '../../helpers/work-folder';
import { FirmwareUpdate, type UpdateEnd } from './firmware-update';
import { findReasonToWait } from './reasons-to-wait';
import { completeOptions, withPrescribed } from './update-options';

const SOURCE = 'UpdateService';

/** The first change is told at once, those that follow it so soon after that nobody misses them. */
const SEND_INTERVAL_MS = 500;

/** A device that doesn't tell its language in time is updated all the same. */
const SETTINGS_MS = 3_000;

/** An organisation's own service can't be reached from everywhere. What it tells later counts all the same. */
const MANAGEMENT_MS = 5_000;

/** While one service answers and another one doesn't, the network seems to be back with each answer. */
const MAKE_UP_PAUSES_MS = { shortest: 3 * 60_000, longest: timing.UPDATE_INTERVAL };

/** Until then a device may be on its way out of update mode, or into it. */
const RESTART_MS = 15_000;

/** Whoever hasn't answered a question about an update by then may have left it for days. */
const QUESTION_MS = 20 * 60_000;

/** Nobody hears of the end of the application's installer. */
const INSTALLATION_MS = 600_000;

export interface UpdateNeeds {
  packageConfiguration: Pick<
    PackageConfigurationService,
    'updateMorvaConfiguration' | 'managementUrl' | 'configurationApplied$'
  >;
  devices: Pick<
    DevicesService,
    | 'deviceAttachEvent'
    | 'deviceDetachEvent'
    | 'getDevice'
    | 'getAllDevices'
    | 'getDeviceType'
    | 'getBatteryStatus'
    | 'getExtendedBatteryStatus'
    | 'getFilteredDeviceSettings'
    | 'fw_getFirmwareVersion'
    | 'fw_getLatestFirmwareInformation'
    | 'fw_downloadFirmware'
    | 'fw_updateFirmware'
  >;
  logging: Pick<LoggingService, 'debug' | 'info' | 'warn' | 'error'>;
  windowEvents: {
    SetCriticalState(isOn: boolean): void;
    SendUpdateManagedAppSettings(): void;
    UpdateFirmwareInfoRefresh(
      devices: DeviceFirmware[],
      appUpdateStatus: MorvaAppUpdateStatus,
      updatesCount: number,
    ): void;
  };
  http: Pick<HttpService, 'get' | 'download' | 'onlineStatus'>;
  notifier: Pick<
    NotifierService,
    | 'showAppUpdateNotification'
    | 'showFirmwareUpdateNotification'
    | 'showForcedFirmwareUpdateNotification'
    | 'showPostponeForcedFirmwareUpdateNotification'
    | 'showFDUDeviceDetectedNotification'
  >;
  managedDevices: Pick<ManagedDevices, 'findManagedDevice' | 'checkAllDevicesForManagedSettings'>;
  appSettings: Pick<
    AppSettingsService,
    'getSetting' | 'updateShowFeedback' | 'updateShowTray' | 'onApplicationSettingsUpdated'
  >;
  softphones: { updateSoftphoneIntegration(): Promise<unknown> };
  scheduler: FirmwareSchedulerService;
  storage: Pick<StorageService, 'getItem' | 'keepItems' | 'deleteIfExists'>;
  platform: { readonly isWindows10OrEarlier: boolean };
  power: Pick<PowerMonitorService, 'computerSleep$' | 'computerWakeUp$' | 'isComputerOnBatteryPower'>;
  deviceActivity: Pick<
    DeviceActivityService,
    'take' | 'usedWith' | 'whenWorkEnds' | 'isDeviceBusy' | 'isInUse' | 'isInCall' | 'released$'
  >;
  cameraGuard: Pick<CameraGuardService, 'beforeUpdate' | 'afterUpdate'>;
  windows: Pick<WindowService, 'updateTitle' | 'pageLost$' | 'isInCriticalStateBesides'>;
  appState: Pick<AppStateManagerService, 'setStateDeviceInUpdateProgress'>;
  runningUpdater: RunningUpdaterService;
}

/** Finds updates for the devices and for the application, and sees to it that a device gets its own safely. */
export class UpdateService {
  private readonly records: FirmwareRecords;
  private readonly application: ApplicationUpdates;
  private readonly automatic: AutomaticUpdates;
  private readonly update: FirmwareUpdate;
  /** The device that a page is about to update: others don't start by themselves until then. */
  private focused?: { readonly deviceId: string; readonly until: number };
  /** The automatic update whose firmware is being fetched. */
  private ahead?: { readonly serialNumber: string };
  /** Until then the application's installer may be at work. */
  private installsUntil = 0;
  private hasCheckedCloud = false;
  private isOnline = true;
  private readonly changes = new Subject<void>();

  constructor(
    private readonly around: UpdateNeeds,
    private readonly clock: Clock = systemClock,
  ) {
    const { devices, managedDevices, logging, http, packageConfiguration } = around;
    const { windowEvents: windows, cameraGuard: cameras, appState, runningUpdater, deviceActivity } = around;
    this.records = new FirmwareRecords(devices, managedDevices, logging, clock);
    this.application = new ApplicationUpdates(http, packageConfiguration);
    this.update = new FirmwareUpdate({
      devices,
      deviceActivity,
      cameras,
      windows,
      appState,
      runningUpdater,
    });
    const begin = (deviceId: string, due: AbortSignal) => this.updateByItself(deviceId, due);
    this.automatic = new AutomaticUpdates(around, begin, clock);
    this.listen();
    if (runningUpdater.left) void this.update.whenFree().then(() => this.tellOfUpdateMode());
    every(clock, timing.UPDATE_INTERVAL, () => void this.checkRegularly());
  }

  get updateState(): FirmwareUpdateStateContext {
    return this.update.state;
  }

  get updateState$(): Observable<FirmwareUpdateStateContext> {
    return this.update.state$;
  }

  get deviceUpdatesList(): DeviceFirmware[] {
    return this.records.all;
  }

  // -- looking for updates

  /** Never fails: whatever the cloud doesn't tell stays as it was. */
  async checkCloudForUpdate(noticeOfApplication = true, noticeOfFirmware = false): Promise<void> {
    await within(
      MANAGEMENT_MS,
      this.quietly('refreshConfiguration', this.refreshConfiguration()),
      this.clock,
    );
    if (noticeOfFirmware) this.records.forgetTold(); // the notice itself comes with the next attach
    const devices = this.around.devices.getAllDevices();
    const application = this.checkAppForUpdate(noticeOfApplication).then(() => this.sendUpdates());
    await Promise.all([
      within(MANAGEMENT_MS, this.quietly('checkAppForUpdate', application), this.clock),
      ...devices.map((device) => this.quietly('checkFirmware', this.checkFirmware(device))),
    ]);
    this.sendUpdates();
  }

  async checkAppForUpdate(notify = false): Promise<void> {
    await this.application.check();
    if (notify && this.application.status.updateAvailable) this.around.notifier.showAppUpdateNotification();
  }

  /** What comes together is sent together: hundreds of devices can attach at once. */
  sendUpdates(): void {
    this.changes.next();
  }

  private tellWindows(): void {
    const devices = this.records.all;
    const { status } = this.application;
    const waiting = devices.filter(
      (device) => device.isUpdateRequired && !device.isRemoteMorvaPlusManagementEnabled,
    );
    const count = waiting.length + (status.updateAvailable ? 1 : 0);
    this.around.windowEvents.UpdateFirmwareInfoRefresh(devices, status, count);
  }

  downloadFile(url: string, filePath: string): Promise<number> {
    return this.application.download(url, filePath);
  }

  /** Starts the application's installer, which replaces the firmware updater: no device may be updated meanwhile. */
  async install(start: () => Promise<void>): Promise<void> {
    await this.update.whenFree();
    this.installsUntil = this.clock.now() + INSTALLATION_MS;
    try {
      await start();
    } catch (error) {
      this.installsUntil = 0;
      throw error;
    }
  }

  // -- updating a device

  /**
   * Updates a device with firmware from the cloud, or puts that off while another update runs. Resolves when the
   * updater has started.
   */
  async updateFirmware(
    deviceId: string,
    serialNumber: string,
    version: string | undefined,
    options: FirmwareUpdateOption[],
  ): Promise<void> {
    const device = this.recordOf(deviceId, serialNumber);
    const putOff = (reason: PostponeReason) =>
      this.automatic.putOffRequested(device, options, reason, (presentId, due) =>
        this.updateAsRequested(due, presentId, serialNumber, version, options),
      );
    if (this.isUpdaterTaken) return putOff(PostponeReason.AnotherDeviceUpdating);
    const { deviceActivity, devices } = this.around;
    const isInCall = () => deviceActivity.isInCall(device);
    const isFilming = () => devices.getDevice(deviceId)?.streamingStatus?.isStreaming;
    const mayYetBegin = [isInCall, isFilming].filter((isOn) => !isOn());
    this.automatic.begins(device);
    return this.runFromCloud(device, version, options, () => {
      // Whoever has begun a call or a meeting during the download doesn't think of the update.
      if (!mayYetBegin.some((isOn) => isOn())) return true;
      putOff(PostponeReason.DeviceBusy);
      return false;
    });
  }

  /** Fails at once when there is nothing to begin with; how the update goes is told by its state. */
  updateFirmwareFromFile(
    deviceId: string,
    file: string,
    _version: string | undefined,
    options: FirmwareUpdateOption[],
  ): void {
    const { value, locked } = this.around.appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_FROM_FILE);
    if (locked && !value) throw new Error('Your organization allows no update from a file');
    if (!isFilled(file)) throw new Error('Please select valid file');
    if (this.isUpdaterTaken) throw new Error('Another update is in progress');
    const device = this.recordOf(deviceId);
    const prepare = async () => ({
      image: file,
      isTemporary: false,
      options: withPrescribed(device, options),
    });
    this.automatic.begins(device);
    this.update
      .start({ device, prepare, onEnd: (end) => this.onUpdateEnd(device, end) })
      .catch((error: unknown) => this.around.logging.error(SOURCE, 'updateFirmwareFromFile', error));
  }

  /** Leaves an updater alone that already writes to the device. */
  abortUpdateFirmware(): void {
    this.update.abort();
    if (!this.update.isRunning) this.focused = undefined;
  }

  resetUpdateState(): void {
    this.update.reset();
  }

  setFocusedDeviceId(deviceId?: string | null): void {
    this.focused = deviceId ? { deviceId, until: this.clock.now() + QUESTION_MS } : undefined;
  }

  async postponeUpdate(minutes: number, serialNumber: string): Promise<void> {
    const { value } = this.around.appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_POSTPONE);
    if (!value) throw new Error('Your organization allows no update to be postponed');
    this.around.scheduler.postpone(minutes, serialNumber);
  }

  /** The program ends: whatever doesn't write to a device yet is called off, and nothing begins any more. */
  stop(): void {
    this.around.scheduler.stop();
    this.update.stop();
  }

  // -- what happens around

  private listen(): void {
    this.changes
      .pipe(throttleTime(SEND_INTERVAL_MS, undefined, { leading: true, trailing: true }))
      .subscribe(() => this.tellWindows());
    const { devices, http, scheduler, power, windows, appSettings, windowEvents, packageConfiguration } =
      this.around;
    devices.deviceAttachEvent.subscribe((device) => void this.onAttach(device));
    devices.deviceDetachEvent.subscribe((deviceId) => this.onDetach(deviceId));
    packageConfiguration.configurationApplied$.subscribe(() => {
      if (this.hasCheckedCloud) this.followSettings(); // else the first check does, once the windows are there
      for (const device of devices.getAllDevices()) void this.lookUp(device);
    });
    const makeUp = everMoreRarely(this.clock, MAKE_UP_PAUSES_MS, () => void this.makeUpForLookUps());
    http.onlineStatus.subscribe((isOnline) => {
      const isBack = isOnline && !this.isOnline;
      this.isOnline = isOnline;
      if (isBack) makeUp();
    });
    this.around.deviceActivity.released$.subscribe(() => void this.onRelease());
    power.computerSleep$.subscribe((sleeps) => sleeps && scheduler.halt());
    power.computerWakeUp$.subscribe((isAwake) => isAwake && scheduler.resume());
    appSettings.onApplicationSettingsUpdated.subscribe(() => windowEvents.SendUpdateManagedAppSettings());
    windows.pageLost$.subscribe(({ type }) => type === WindowType.Main && this.setFocusedDeviceId());
  }

  private async checkRegularly(): Promise<void> {
    await this.checkCloudForUpdate(true, true);
    await this.quietly('managed settings', this.around.managedDevices.checkAllDevicesForManagedSettings());
  }

  private async onAttach(device: DeviceAdapter): Promise<void> {
    const { deviceId } = device;
    // A headset that is connected in another way goes on with what it was doing, if that can carry firmware.
    const goesOn = carriesFirmware(device, this.around.platform) && !this.records.isOtherModel(device);
    if (goesOn) this.around.scheduler.removeUnableToUpdateDevice(deviceId);
    else if (this.records.find(deviceId)) this.onDetach(deviceId);
    this.records.expect(device);
    this.sendUpdates();
    await this.lookUp(device);
  }

  /** Whatever couldn't be looked up counts as up to date, which nobody should read for longer than need be. */
  private async makeUpForLookUps(): Promise<void> {
    for (const device of this.around.devices.getAllDevices())
      if (!this.records.isLookedUp(device.deviceId)) void this.lookUp(device);
    if (this.application.isLookedUp) return;
    await this.quietly('checkAppForUpdate', this.checkAppForUpdate());
    this.sendUpdates();
  }

  private async lookUp(device: DeviceAdapter): Promise<void> {
    const record = await this.checkFirmware(device);
    if (!record) return;
    const { isUpdateRequired, isInFirmwareUpdateMode, isRemoteMorvaPlusManagementEnabled } = record;
    const isForUser = isUpdateRequired && !isInFirmwareUpdateMode && !isRemoteMorvaPlusManagementEnabled;
    if (isForUser && this.records.tell(record))
      this.around.notifier.showFirmwareUpdateNotification(record.deviceName);
    this.sendUpdates();
  }

  private onDetach(deviceId: string): void {
    const record = this.records.find(deviceId);
    if (this.focused?.deviceId === deviceId) this.focused = undefined;
    this.update.deviceDetached(deviceId);
    if (!record) return;
    this.automatic.detached(record);
    this.records.forget(deviceId);
    this.sendUpdates();
  }

  /** What has waited for its device comes when that is free. */
  private async onRelease(): Promise<void> {
    const { scheduler, deviceActivity } = this.around;
    for (const { deviceId, serialNumber } of scheduler.waitingForDevice)
      if (!(await deviceActivity.isDeviceBusy(deviceId))) scheduler.deviceReleased(serialNumber);
  }

  private async refreshConfiguration(): Promise<void> {
    this.hasCheckedCloud = true;
    await this.around.packageConfiguration.updateMorvaConfiguration();
    this.followSettings();
  }

  private followSettings(): void {
    const { scheduler, appSettings, softphones, windows } = this.around;
    scheduler.handleAutoUpdateSettingChange();
    appSettings.updateShowFeedback();
    void this.quietly('updateSoftphoneIntegration', softphones.updateSoftphoneIntegration());
    void this.quietly('updateShowTray', appSettings.updateShowTray());
    windows.updateTitle();
  }

  private async checkFirmware(device: DeviceAdapter): Promise<DeviceFirmware | undefined> {
    const record = await this.records.check(device);
    if (record) this.automatic.consider(record, !carriesFirmware(device, this.around.platform));
    return record;
  }

  /** For what is tried again in an hour. */
  private async quietly(what: string, work: Promise<unknown>): Promise<void> {
    await work.catch((error: unknown) => this.around.logging.debug(SOURCE, what, error));
  }

  // -- the way to the updater

  /**
   * The firmware is fetched before the update begins: until then it may come to nothing, and the user isn't interrupted.
   */
  private async updateByItself(deviceId: string, due: AbortSignal): Promise<void> {
    // What was known when it was planned may be an hour old.
    const device = this.around.devices.getDevice(deviceId);
    const record = device && (await this.checkFirmware(device));
    if (!record) throw new Error(`Device ${deviceId} has changed its connection`); // it is tried again
    const reason = this.isOnline ? await this.findReasonToWait(record) : 'there is no network';
    // From here to the fetch nothing is waited for, or two begin at once.
    if (this.hasToWait(record, due, reason ?? this.otherWork(record))) return;
    const ahead = (this.ahead = record);
    try {
      const image = await this.download(record, record.requiredFirmVer?.self, due);
      await this.beginByItself(record, image, due);
    } finally {
      if (this.ahead === ahead) this.ahead = undefined;
    }
  }

  /** The download may have taken minutes, and the device may be connected in another way. */
  private async beginByItself(
    { serialNumber, requiredFirmVer }: DeviceFirmware,
    image: string,
    due: AbortSignal,
  ): Promise<void> {
    const find = () => this.records.all.find((record) => record.serialNumber === serialNumber);
    const asked = find();
    const options = asked ? await this.complete(asked, []) : [];
    const reason = asked && (await this.findReasonToWait(asked));
    // From here to its start nothing is waited for, either.
    const device = find();
    if (!device || this.hasToWait(device, due, reason ?? this.otherWork(device))) return discard(image);
    await this.update.start({
      device,
      isForcedUpdate: true,
      prepare: async () => ({ image, isTemporary: true, options }),
      mayBeWritten: (own) => this.mayBeWritten(device, due, own),
      onEnd: (end) => this.onUpdateEnd(device, end, requiredFirmVer?.self),
    });
  }

  private findReasonToWait(device: DeviceFirmware): Promise<PostponeReason | undefined> {
    return findReasonToWait(device, this.around, this.clock);
  }

  /** The user has asked for it a while ago, and may be using the device by now. */
  private async updateAsRequested(
    due: AbortSignal,
    ...update: Parameters<UpdateService['updateFirmware']>
  ): Promise<void> {
    const [deviceId] = update;
    const isBusy = await this.around.deviceActivity.isDeviceBusy(deviceId);
    const reason = isBusy ? PostponeReason.DeviceBusy : undefined;
    if (!this.hasToWait(this.recordOf(deviceId), due, reason)) await this.updateFirmware(...update);
  }

  /** Puts a planned update off if there is a reason. */
  private hasToWait(device: DeviceFirmware, due: AbortSignal, reason?: ReasonToWait): boolean {
    if (due.aborted) return true; // gone meanwhile, or the user has decided otherwise
    if (reason !== undefined) this.automatic.putOff(device, reason);
    return reason !== undefined;
  }

  /** Pages hold the critical state while they write to a device. The hours may pass during the download. */
  private get wrongMoment(): ReasonToWait | undefined {
    if (!this.around.scheduler.isAllowedHour()) return 'the allowed hours are over';
    return this.around.windows.isInCriticalStateBesides('updates') ? 'a page is at work' : undefined;
  }

  private otherWork({ deviceId, serialNumber }: DeviceFirmware): ReasonToWait | undefined {
    const { focused } = this;
    const isOtherFocused = !!focused && focused.deviceId !== deviceId && this.clock.now() < focused.until;
    const isOtherAhead = this.ahead !== undefined && this.ahead.serialNumber !== serialNumber;
    const isOtherUpdated = this.isUpdaterTaken || isOtherFocused || isOtherAhead;
    return this.wrongMoment ?? (isOtherUpdated ? PostponeReason.AnotherDeviceUpdating : undefined);
  }

  private get isUpdaterTaken(): boolean {
    return this.update.isRunning || this.clock.now() < this.installsUntil;
  }

  private recordOf(deviceId: string, serialNumber?: string): DeviceFirmware {
    const record = this.records.find(deviceId);
    if (record && (serialNumber === undefined || record.serialNumber === serialNumber)) return record;
    throw new Error(`Could not find device ${deviceId}`);
  }

  private runFromCloud(
    device: DeviceFirmware,
    version: string | undefined,
    options: FirmwareUpdateOption[],
    mayBeWritten: () => boolean,
  ): Promise<void> {
    return this.update.start({
      device,
      isForcedUpdate: false,
      prepare: async (onDownload, signal) => {
        const image = await this.download(device, version, signal, onDownload);
        return { image, isTemporary: true, options: await this.complete(device, options) };
      },
      mayBeWritten,
      onEnd: (end) => this.onUpdateEnd(device, end, version),
    });
  }

  private mayBeWritten(device: DeviceFirmware, due: AbortSignal, own: Release): boolean {
    const isInUse = this.around.deviceActivity.isInUse(device, own);
    if (this.hasToWait(device, due, isInUse ? PostponeReason.DeviceBusy : this.wrongMoment)) return false;
    this.automatic.begins(device);
    return true;
  }

  private onUpdateEnd(device: DeviceFirmware, end: UpdateEnd, version?: string): void {
    this.focused = undefined;
    this.automatic.ended(device, end, version);
    if (end === 'failed') void this.tellOfUpdateMode();
  }

  /** Maybe nobody has seen the update fail, and while it ran there were no notices. */
  private async tellOfUpdateMode(): Promise<void> {
    const { devices, notifier } = this.around;
    await wait(RESTART_MS, this.clock);
    for (const device of devices.getAllDevices())
      notifier.showFDUDeviceDetectedNotification(devices.getDeviceType(device.deviceId) ?? device);
  }

  private async download(
    { deviceId }: DeviceFirmware,
    version: string | undefined,
    signal: AbortSignal,
    onDownload?: () => void,
  ): Promise<string> {
    if (!version) throw new Error('Firmware not defined!');
    const { devices } = this.around;
    const device = devices.getDevice(deviceId);
    const release = this.records.releaseOf(deviceId, version);
    if (!device || !release) throw new Error('Firmware release not found!');
    onDownload?.();
    try {
      const image = await devices.fw_downloadFirmware(deviceId, release, device.isAndroidVideoBar, signal);
      if (image) return image;
    } catch (error) {
      if (!(error instanceof ConnectionError)) throw error;
      throw new Error('NetworkError: Please check internet connection!', { cause: error });
    }
    throw new Error('Firmware not defined!');
  }

  private async complete(
    device: DeviceFirmware,
    options: FirmwareUpdateOption[],
  ): Promise<FirmwareUpdateOption[]> {
    const settings = this.around.devices.getFilteredDeviceSettings(device.deviceId).catch(() => []);
    return completeOptions(device, options, await inTime(SETTINGS_MS, settings, []));
  }
}

function isFilled(file: string): boolean {
  try {
    const status = statSync(file);
    return status.isFile() && status.size > 0;
  } catch {
    return false;
  }
}
