import {
  type DeviceFirmware,
  DeviceFirmwareUpdateState as State,
  type FirmwareUpdateOption,
  type FirmwareUpdateStateContext,
  ReturnCodeType,
  type UpdateFailure,
} from '@shared/models';
import { once } from 'node:events';
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, type Observable } from 'rxjs';
import { ConnectionError } from '../cloud/http.service';
import { type DeviceActivityService, type Release } from '../devices/device-activity.service';
import { type Identified } from '../devices/same-device';
import { startPowerSaveBlocker, stopPowerSaveBlocker } from '../platform/power-save-blocker';
import { type FirmwareUpdateProgress } from '../zor-devices';
import { discard } from '../../helpers/work-folder';
import { tellProgress } from './pallex-firmware-updater.service';
import { type RunningUpdaterService } from './running-updater.service';

export interface PreparedUpdate {
  /** The file with the firmware. */
  readonly image: string;
  /** The file is ours to delete. */
  readonly isTemporary: boolean;
  readonly options: FirmwareUpdateOption[];
}

/** How an update has left the device; `UpdateRests` tells what follows. One that is "not begun" hasn't reached it. */
export type UpdateEnd = 'installed' | 'waits for the user' | 'failed' | 'not begun' | 'put off';

/** One update, from the user's word to its end. */
export interface UpdateJob {
  readonly device: DeviceFirmware;
  /** It started by itself; not told for an update from a file. */
  readonly isForcedUpdate?: boolean;
  /** Finds what the updater needs. Calls `onDownload` when the firmware has to come from the cloud. */
  prepare(onDownload: () => void, signal: AbortSignal): Promise<PreparedUpdate>;
  /**
   * The last question; an update from a file leaves it out.
   * @param own how this update has taken the device
   */
  mayBeWritten?(own: Release): boolean;
  /** However it ended. */
  onEnd(end: UpdateEnd): void;
}

/**
 * - idle: nothing runs, though the state of the last update may still be shown
 * - fetching: the firmware is being found; the user can call the update off
 * - writing: the updater changes the device, and nobody may stop it
 */
type Phase =
  | { name: 'idle' }
  | { name: 'fetching'; job: UpdateJob; end: AbortController }
  | { name: 'writing'; job: WritingJob };

type WritingJob = Pick<UpdateJob, 'device' | 'isForcedUpdate'>;

interface Surroundings {
  readonly devices: {
    getDevice(deviceId: string): { readonly customName?: string } | undefined;
    fw_updateFirmware(
      deviceId: string,
      image: string,
      options: FirmwareUpdateOption[],
    ): Observable<FirmwareUpdateProgress>;
  };
  readonly deviceActivity: Pick<DeviceActivityService, 'take' | 'usedWith' | 'whenWorkEnds'>;
  /** Puts back what a page has changed in a camera for a while: the camera is away for long. */
  readonly cameras: { beforeUpdate(deviceId: string): Promise<void>; afterUpdate(): void };
  readonly windows: { SetCriticalState(isOn: boolean): void };
  readonly appState: { setStateDeviceInUpdateProgress(inProgress: boolean): void };
  readonly runningUpdater: Pick<RunningUpdaterService, 'left' | 'expect' | 'rejoin' | 'clear'>;
}

/** The one update that can run at a time. It alone publishes states, and whatever it takes it gives back at its end. */
export class FirmwareUpdate {
  private phase: Phase = { name: 'idle' };
  private hasProgramEnded = false;
  private letGoOfDevice: Release = () => undefined;
  /** What the user calls the device, which tells no name while it is written to. */
  private customName?: string;
  private readonly context = new BehaviorSubject<FirmwareUpdateStateContext>({ type: State.None });

  /** The present state, then each that differs for the user. */
  readonly state$ = this.context.pipe(distinctUntilChanged(looksTheSame));

  constructor(private readonly around: Surroundings) {
    const { left } = around.runningUpdater;
    if (left) void this.rejoin({ device: withoutId(left.device) });
  }

  get state(): FirmwareUpdateStateContext {
    return this.context.value;
  }

  /** Whether whatever wants to begin has to wait; for good, once the program ends. */
  get isRunning(): boolean {
    return this.hasProgramEnded || this.phase.name !== 'idle';
  }

  /** Each end is published, also one that looks the same to the user. */
  async whenFree(): Promise<void> {
    await firstValueFrom(this.context.pipe(filter(() => !this.isRunning)));
  }

  /** Resolves when the updater has started, or the update was called off or put off. The rest is told by the state. */
  async start(job: UpdateJob): Promise<void> {
    const end = new AbortController();
    const own = this.take(job.device);
    this.phase = { name: 'fetching', job, end };
    this.publish(job, { type: State.Preparing });
    let prepared: PreparedUpdate | undefined;
    try {
      prepared = await job.prepare(() => this.publish(job, { type: State.Downloading }), end.signal);
      end.signal.throwIfAborted();
      await this.readyDevice(job, end.signal);
      if (job.mayBeWritten?.(own) ?? true) return this.write(job, prepared);
      giveUp(prepared);
      this.drop(job, 'put off');
    } catch (error) {
      giveUp(prepared);
      if (!this.holds(job)) return; // the user has called it off
      const failure = end.signal.aborted ? 'unplugged' : failureAt(this.state.type, error);
      if (job.isForcedUpdate)
        this.drop(job, 'put off'); // nobody waits for it
      else this.finish(job, { type: State.Error, failure }, 'not begun');
      throw error;
    }
  }

  /** Calls off an update that hasn't reached the device yet, and takes the end of the last one off the screen. */
  abort(): void {
    if (this.phase.name !== 'fetching') return this.reset();
    this.phase.end.abort();
    this.drop(this.phase.job, 'not begun');
  }

  /** The program ends: what isn't writing yet is called off, and nothing begins any more. */
  stop(): void {
    this.hasProgramEnded = true;
    this.abort();
  }

  /** A device that is being written to goes away and comes back; any other is lost for its update. */
  deviceDetached(deviceId: string): void {
    if (this.phase.name === 'fetching' && this.phase.job.device.deviceId === deviceId)
      this.phase.end.abort(new Error(`Could not find device ${deviceId}`));
  }

  reset(): void {
    if (!this.isRunning) this.context.next({ type: State.None });
  }

  /** An updater that an earlier run of the program has left at work; nothing else begins before its end. */
  private async rejoin(job: WritingJob): Promise<void> {
    const { runningUpdater } = this.around;
    this.take(job.device); // before it is found in update mode, which looks like a failed update
    this.beginWriting(job, runningUpdater.left?.passes);
    const updater = await runningUpdater.rejoin((line) =>
      tellProgress(line, (progress) => this.publish(job, { type: State.Progress, progress })),
    );
    await updater?.ended;
    await runningUpdater.clear(runningUpdater.left ?? {}, runningUpdater.left?.output);
    this.release();
    this.reset(); // how it went is told by the device
  }

  private async readyDevice(job: UpdateJob, signal: AbortSignal): Promise<void> {
    const { deviceActivity, cameras } = this.around;
    // The work may be waiting for a device that has gone.
    await Promise.race([deviceActivity.whenWorkEnds(job.device), once(signal, 'abort')]);
    signal.throwIfAborted();
    await cameras.beforeUpdate(job.device.deviceId);
    signal.throwIfAborted();
  }

  private write(job: UpdateJob, prepared: PreparedUpdate): void {
    const { image, options } = prepared;
    this.publish(job, { type: State.Starting });
    const passes = this.around.deviceActivity.usedWith(job.device).map(withoutId);
    this.around.runningUpdater.expect({ device: this.named(job.device), passes, ...ownImage(prepared) });
    const progress$ = this.around.devices.fw_updateFirmware(job.device.deviceId, image, options);
    this.beginWriting(job);
    let last: FirmwareUpdateProgress | undefined;
    const end = (...how: [FirmwareUpdateStateContext, UpdateEnd]): void => {
      void this.around.runningUpdater.clear(ownImage(prepared));
      this.finish(job, ...how);
    };
    progress$.subscribe({
      next: (item) => {
        last = item;
        if (item.requirePostInstallAction === undefined)
          this.publish(job, { type: State.Progress, progress: item.progress });
      },
      error: () => end({ type: State.Error }, 'failed'),
      complete: () => end(stateAfter(last), endAfter(last)),
    });
  }

  private take(device: DeviceFirmware): Release {
    this.around.windows.SetCriticalState(true);
    this.customName = this.around.devices.getDevice(device.deviceId)?.customName ?? device.customName;
    return (this.letGoOfDevice = this.around.deviceActivity.take(device));
  }

  private holds(job: UpdateJob): boolean {
    return this.phase.name !== 'idle' && this.phase.job === job;
  }

  private beginWriting(job: WritingJob, passes?: readonly Identified[]): void {
    this.phase = { name: 'writing', job };
    const letGo = this.letGoOfDevice;
    this.letGoOfDevice = this.around.deviceActivity.take(job.device, 'firmware', passes);
    letGo();
    this.around.appState.setStateDeviceInUpdateProgress(true);
    startPowerSaveBlocker(); // a computer that falls asleep turns off the device
  }

  private finish(job: UpdateJob, state: FirmwareUpdateStateContext, end: UpdateEnd): void {
    this.release();
    this.publish(job, state);
    job.onEnd(end);
  }

  /** Ends an update that hasn't reached the device, without a word. */
  private drop(job: UpdateJob, end: UpdateEnd): void {
    this.release();
    job.onEnd(end);
    this.reset();
  }

  private release(): void {
    const { phase, around } = this;
    this.phase = { name: 'idle' };
    if (phase.name === 'writing') {
      around.appState.setStateDeviceInUpdateProgress(false);
      stopPowerSaveBlocker();
    }
    around.windows.SetCriticalState(false);
    around.cameras.afterUpdate();
    this.letGoOfDevice();
  }

  private publish(job: WritingJob, state: FirmwareUpdateStateContext): void {
    const { device, isForcedUpdate } = job;
    const deviceFirmware = this.named(device);
    this.context.next({ ...state, deviceId: device.deviceId, deviceFirmware, isForcedUpdate });
  }

  private named(device: DeviceFirmware): DeviceFirmware {
    return { ...device, customName: this.customName };
  }
}

/** For the next run of the program, in which the id may be another device's. */
const withoutId = <Device extends Identified>(device: Device): Device => ({ ...device, deviceId: '' });

/** The next update may have begun: what is remembered of its updater stays. */
const giveUp = (prepared?: PreparedUpdate) => void discard(prepared && ownImage(prepared).image);

const ownImage = ({ image, isTemporary }: PreparedUpdate) => (isTemporary ? { image } : {});

function failureAt(step: State, error: unknown): UpdateFailure | undefined {
  const { code, cause } = error as NodeJS.ErrnoException;
  if (code === 'ENOSPC') return 'disk full';
  if (cause instanceof ConnectionError) return 'no network';
  return step === State.Downloading ? 'not downloaded' : undefined;
}

function endAfter(last: FirmwareUpdateProgress | undefined): UpdateEnd {
  if (last?.requirePostInstallAction === false) return 'installed';
  return last?.code?.type === ReturnCodeType.Info ? 'waits for the user' : 'failed';
}

function stateAfter(last: FirmwareUpdateProgress | undefined): FirmwareUpdateStateContext {
  if (last?.requirePostInstallAction === false) return { type: State.FinishedWithNoAction };
  return last?.code ? { type: State.RequirePostInstallAction, action: last.code } : { type: State.Error };
}

const looksTheSame = (a: FirmwareUpdateStateContext, b: FirmwareUpdateStateContext): boolean =>
  a.type === b.type && a.progress === b.progress && a.deviceId === b.deviceId;
