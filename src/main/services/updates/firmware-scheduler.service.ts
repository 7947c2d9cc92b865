import {
  appSettingKeys,
  type DeviceFirmware,
  type FirmwareSchedule,
  type FirmwareVersionBundle,
  type MorvaAppSetting,
} from '@shared/models';
import { BehaviorSubject, Subject } from 'rxjs';
import { type Clock, systemClock } from '../../helpers/time';
import { type LoggingService } from '../logging/logging.service';
import { isWithin } from '../settings/allowed-hours';
import { type StorageService } from '../settings/storage.service';

const SOURCE = 'FirmwareSchedulerService';

const MINUTE = 60_000;

/** By then the windows know of the schedule that the reminder is about. */
const REMINDER_MS = 1_000;

/** Stored schedules and refusals, each below the serial number of its device. */
const SCHEDULES = 'automaticfirmware';
const REFUSALS = 'denyfirmwareupdate';

/** What is to be updated. */
export type UpdateTarget = Pick<
  DeviceFirmware,
  'deviceId' | 'serialNumber' | 'deviceName' | 'updateOptions' | 'requiredFirmVer'
>;

export interface PlannedUpdate {
  /** Its time has come. It stays planned until it is put off or forgotten, which aborts `due`. */
  start(deviceId: string, due: AbortSignal): void;
  /** Tells the user, in words, how long it will be. */
  remind?(deviceName: string, timeLeft: string): void;
}

interface Plan {
  schedule: FirmwareSchedule;
  /** The user asked for it: no setting holds it back, and it ends with the program. */
  readonly isRequested: boolean;
  /** It was put off because its device is in use. */
  waitsForDevice: boolean;
  readonly update: PlannedUpdate;
  /** Ends what is under way: its timers, or its start. */
  end(): void;
}

type StoredSchedule = Omit<FirmwareSchedule, 'updateAt' | 'firstScheduleUpdate'> & {
  updateAt: string;
  firstScheduleUpdate: string;
};

/**
 * Knows which devices will be updated by themselves, and when. What is planned survives the device's absence and the end
 * of the program: the update is taken up when the device attaches again.
 */
export class FirmwareSchedulerService {
  /** The whole list after each change. */
  readonly scheduled$ = new Subject<FirmwareSchedule[]>();
  /** Devices that need an update and can't get it the way they are connected. */
  readonly unableToUpdateDevices$ = new BehaviorSubject<DeviceFirmware[]>([]);

  private readonly plans = new Map<string, Plan>();
  /** What the user has asked for, by the serial number of a device that is away. Automatic updates are stored. */
  private readonly away = new Map<string, Plan>();

  constructor(
    private readonly storage: Pick<
      StorageService,
      'getItem' | 'keepItems' | 'contains' | 'deleteIfExists' | 'entriesBelow'
    >,
    private readonly logging: Pick<LoggingService, 'info'>,
    private readonly appSettings: {
      getSetting(key: string): Pick<MorvaAppSetting, 'value' | 'locked'> | undefined;
    },
    private readonly clock: Clock = systemClock,
  ) {}

  get currentSchedules(): FirmwareSchedule[] {
    return [...this.plans.values()].map(({ schedule }) => schedule);
  }

  /** What was put off because its device is in use. */
  get waitingForDevice(): FirmwareSchedule[] {
    return [...this.plans.values()]
      .filter(({ waitsForDevice }) => waitsForDevice)
      .map(({ schedule }) => schedule);
  }

  /**
   * What speaks against giving this device this version by itself now. Where automatic updates are prescribed, the user
   * has no say.
   */
  findObjection(serialNumber: string, version: FirmwareVersionBundle): string | undefined {
    const automatic = this.appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE);
    if (automatic?.value !== true) return 'automatic updates are off';
    if (!this.isAllowedHour()) return 'the hour is not allowed';
    const isRefused = !automatic.locked && this.storage.contains(refusalKey(serialNumber, version));
    return isRefused ? 'the user has refused this version' : undefined;
  }

  isAllowedHour(at = this.minutesAhead(0)): boolean {
    const hours = this.appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL)?.value;
    return isWithin(String(hours), at.getHours());
  }

  /** Plans an automatic update, unless there is one for the device or it isn't allowed. */
  scheduleFirmwareUpdateAfter(minutes: number, target: UpdateTarget, update: PlannedUpdate): void {
    const { serialNumber, requiredFirmVer } = target;
    if (this.plans.has(serialNumber) || !requiredFirmVer) return;
    if (this.findObjection(serialNumber, requiredFirmVer)) return;
    const stored = this.storage.getItem<StoredSchedule>(scheduleKey(serialNumber));
    const storedAt = dateOf(stored?.updateAt);
    const updateAt = storedAt ? this.stillAhead(storedAt) : this.minutesAhead(minutes);
    this.plan(this.allowedFrom(updateAt), target, update, dateOf(stored?.firstScheduleUpdate));
  }

  /** Plans an update that the user has asked for and that can't start now. */
  scheduleRequestedUpdate(minutes: number, target: UpdateTarget, update: PlannedUpdate): void {
    this.remove(target.serialNumber);
    this.storage.deleteIfExists(scheduleKey(target.serialNumber));
    this.plan(this.minutesAhead(minutes), target, update, undefined, true);
  }

  /**
   * Puts off what is planned for the device, counted from now.
   * @param waitsForDevice it comes earlier if the device gets free
   */
  postpone(minutes: number, serialNumber: string, waitsForDevice = false): void {
    const plan = this.plans.get(serialNumber);
    if (plan && minutes >= 0) this.delay(plan, minutes, { waitsForDevice });
  }

  /** Nobody uses the device any more. The user is told, and given a minute: the next call may be due. */
  deviceReleased(serialNumber: string): void {
    const plan = this.plans.get(serialNumber);
    if (plan?.waitsForDevice) this.delay(plan, 1, { reminds: true });
  }

  /** The device keeps its place: it is updated once it attaches again. */
  deviceDetached(serialNumber: string): void {
    const plan = this.plans.get(serialNumber) ?? this.away.get(serialNumber); // it wasn't there for long enough
    this.cancelScheduledUpdate(serialNumber);
    if (plan?.isRequested) this.away.set(serialNumber, plan);
  }

  /** Takes up what the user has asked for before the device was away. */
  takeUpRequestedUpdate({ serialNumber, deviceId }: Pick<UpdateTarget, 'serialNumber' | 'deviceId'>): void {
    const plan = this.away.get(serialNumber);
    if (!plan) return;
    this.away.delete(serialNumber);
    const { schedule, update } = plan;
    const updateAt = this.stillAhead(schedule.updateAt);
    this.plan(updateAt, { ...schedule, deviceId }, update, schedule.firstScheduleUpdate, true);
  }

  cancelScheduledUpdate(serialNumber: string): void {
    this.remove(serialNumber);
    this.publish();
  }

  /** Nothing is left of the plan. */
  forgetScheduledUpdate(serialNumber: string): void {
    const wasStored = this.storage.deleteIfExists(scheduleKey(serialNumber));
    if (wasStored || this.plans.has(serialNumber)) this.cancelScheduledUpdate(serialNumber);
  }

  /** The device needs no new version any more; what the user has asked for stays. */
  dropAutomaticUpdate(serialNumber: string): void {
    if (!this.plans.get(serialNumber)?.isRequested) this.forgetScheduledUpdate(serialNumber);
  }

  /** The user doesn't want this version to come by itself. */
  denyAutomaticUpdate(serialNumber: string, version: FirmwareVersionBundle): void {
    this.forgetScheduledUpdate(serialNumber);
    this.storage.keepItems([[refusalKey(serialNumber, version), new Date(this.clock.now())]]);
    this.logging.info(SOURCE, 'denyAutomaticUpdate', serialNumber, version.self);
  }

  handleAutoUpdateSettingChange(): void {
    if (this.appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE)?.value !== false)
      return this.keepToHours();
    for (const [serialNumber] of this.storage.entriesBelow(SCHEDULES, isSchedule)) {
      this.storage.deleteIfExists(`${REFUSALS}.${serialNumber}`);
      this.forgetScheduledUpdate(serialNumber);
    }
  }

  /** The program ends. The next one takes up what is stored. */
  stop(): void {
    for (const serialNumber of [...this.plans.keys()]) this.remove(serialNumber);
  }

  /** The computer goes to sleep. */
  halt(): void {
    for (const plan of this.plans.values()) plan.end();
  }

  /** The computer is awake again: what fell due meanwhile gives the user a minute. */
  resume(): void {
    const soonest = this.minutesAhead(1);
    for (const plan of this.plans.values()) {
      const isDue = plan.schedule.updateAt < soonest;
      if (isDue) this.move(plan, 1);
      plan.end(); // some systems wake twice, or without having told that they sleep
      plan.end = this.startTimers(plan, isDue);
    }
    this.publish();
  }

  addUnableToUpdateDevices(device: DeviceFirmware): void {
    const devices = this.unableToUpdateDevices$.value;
    if (devices.some(({ deviceId }) => deviceId === device.deviceId)) return;
    this.unableToUpdateDevices$.next([...devices, device]);
  }

  removeUnableToUpdateDevice(deviceId: string): void {
    const devices = this.unableToUpdateDevices$.value;
    const others = devices.filter((device) => device.deviceId !== deviceId);
    if (others.length < devices.length) this.unableToUpdateDevices$.next(others);
  }

  private minutesAhead(minutes: number): Date {
    return new Date(this.clock.now() + minutes * MINUTE);
  }

  /** The time that a device was given holds, however often it goes. If it is over, the user has a minute. */
  private stillAhead(updateAt: Date): Date {
    const soonest = this.minutesAhead(1);
    return updateAt < soonest ? soonest : updateAt;
  }

  private plan(
    updateAt: Date,
    { deviceId, serialNumber, deviceName, updateOptions }: UpdateTarget,
    update: PlannedUpdate,
    firstScheduleUpdate = this.minutesAhead(0),
    isRequested = false,
  ): void {
    const schedule = { serialNumber, deviceId, deviceName, updateOptions, updateAt, firstScheduleUpdate };
    const plan: Plan = {
      schedule,
      isRequested,
      update,
      waitsForDevice: false,
      end: () => undefined,
    };
    plan.end = this.startTimers(plan, true);
    this.plans.set(serialNumber, plan);
    this.keep(plan);
    this.logging.info(SOURCE, 'plan', deviceName, serialNumber, updateAt);
    this.publish();
  }

  private delay(plan: Plan, minutes: number, { waitsForDevice = false, reminds = false }): void {
    plan.end();
    this.move(plan, minutes, waitsForDevice);
    plan.end = this.startTimers(plan, reminds);
    this.keep(plan);
    this.publish();
  }

  private move(plan: Plan, minutes: number, waitsForDevice = false): void {
    const earliest = this.minutesAhead(minutes);
    const updateAt = plan.isRequested ? earliest : this.allowedFrom(earliest);
    plan.schedule = { ...plan.schedule, updateAt };
    plan.waitsForDevice = waitsForDevice;
  }

  private startTimers(plan: Plan, reminds = false): () => void {
    const { update, schedule } = plan;
    const timeLeft = schedule.updateAt.getTime() - this.clock.now();
    const endStart = this.clock.after(Math.max(timeLeft, REMINDER_MS), () => this.start(plan));
    if (!reminds || !update.remind) return endStart;
    const endReminder = this.clock.after(REMINDER_MS, () =>
      update.remind?.(schedule.deviceName, inWords(timeLeft)),
    );
    return () => {
      endStart();
      endReminder();
    };
  }

  private keep({ isRequested, schedule }: Plan): void {
    if (!isRequested) this.storage.keepItems([[scheduleKey(schedule.serialNumber), schedule]]);
  }

  private start(plan: Plan): void {
    if (!plan.isRequested && !this.isAllowedHour()) return this.postpone(0, plan.schedule.serialNumber);
    const due = new AbortController();
    plan.end = () => due.abort();
    plan.update.start(plan.schedule.deviceId, due.signal);
  }

  /**
   * In the first of the allowed hours; a day later if there are none. The minute stays, or the computers of an
   * organisation would all fetch their firmware on the hour.
   */
  private allowedFrom(earliest: Date): Date {
    const at = new Date(earliest);
    for (let hour = 0; hour < 24 && !this.isAllowedHour(at); hour++) at.setHours(at.getHours() + 1);
    return at;
  }

  /** The user reads when each update comes, so that has to be true once the allowed hours have changed. */
  private keepToHours(): void {
    for (const { isRequested, schedule, waitsForDevice } of this.plans.values()) {
      const { serialNumber, updateAt } = schedule;
      if (isRequested || this.isAllowedHour(updateAt)) continue;
      this.postpone(
        Math.max(0, updateAt.getTime() - this.clock.now()) / MINUTE,
        serialNumber,
        waitsForDevice,
      );
    }
  }

  private remove(serialNumber: string): void {
    this.plans.get(serialNumber)?.end();
    this.plans.delete(serialNumber);
    this.away.delete(serialNumber);
  }

  private publish(): void {
    this.scheduled$.next(this.currentSchedules);
  }
}

const scheduleKey = (serialNumber: string): string => `${SCHEDULES}.${serialNumber}`;

/** A dot would lead deeper into the store. */
function refusalKey(serialNumber: string, { self, child }: FirmwareVersionBundle): string {
  const version = self.replaceAll('.', '-') + (child ? `_${child.replaceAll('.', ',')}` : '');
  return `${REFUSALS}.${serialNumber}.${version}`;
}

const isSchedule = (value: unknown): value is StoredSchedule =>
  typeof value === 'object' && value !== null && 'updateAt' in value;

/** Nothing for a text that is no time: the update would begin at once. */
function dateOf(text: string | undefined): Date | undefined {
  const date = new Date(text ?? NaN);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

function inWords(milliseconds: number): string {
  const minutes = Math.max(1, Math.round(milliseconds / MINUTE));
  const [count, unit] = minutes < 60 ? [minutes, 'minute'] : [Math.round(minutes / 60), 'hour'];
  return `${count} ${unit}${count === 1 ? '' : 's'}`;
}
