import {
  type DeviceFirmware,
  DeviceFirmwareUpdateState as State,
  type FirmwareUpdateOption,
  type FirmwareUpdateStateContext,
  ReturnCodeType,
} from '@shared/models';
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, type Observable } from 'rxjs';
import { startPowerSaveBlocker, stopPowerSaveBlocker } from '../platform/power-save-blocker';
import { type FirmwareUpdateProgress } from '../zor-devices';
import { discard } from './firmware-folder';
import { tellProgress } from './pallex-firmware-updater.service';
import { type RunningUpdaterService } from './running-updater.service';

export interface PreparedUpdate {
  /** The file with the firmware. */
  readonly image: string;
  /** The file is ours to delete. */
  readonly isTemporary: boolean;
  readonly options: FirmwareUpdateOption[];
}

/** How an update has left the device. */
export type UpdateEnd = 'installed' | 'waits for the user' | 'not installed';

/** One update, from the user's word to its end. */
export interface UpdateJob {
  readonly device: DeviceFirmware;
  /** It started by itself; not told for an update from a file. */
  readonly isForcedUpdate?: boolean;
  /** Finds what the updater needs; calls `onDownload` when the firmware has to come from the cloud. */
  prepare(onDownload: () => void, signal: AbortSignal): Promise<PreparedUpdate>;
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
    fw_updateFirmware(
      deviceId: string,
      image: string,
      options: FirmwareUpdateOption[],
    ): Observable<FirmwareUpdateProgress>;
  };
  /** Puts back what a page has changed in a camera for a while: the camera is away for long. */
  readonly cameras: { beforeUpdate(deviceId: string): Promise<void> };
  readonly windows: { SetCriticalState(isOn: boolean): void };
  readonly appState: { setStateDeviceInUpdateProgress(inProgress: boolean): void };
  readonly runningUpdater: Pick<RunningUpdaterService, 'left' | 'expect' | 'rejoin' | 'clear'>;
}

/** The one update that can run at a time. It alone publishes states, and whatever it takes it gives back at its end. */
export class FirmwareUpdate {
  private phase: Phase = { name: 'idle' };
  private readonly context = new BehaviorSubject<FirmwareUpdateStateContext>({ type: State.None });

  /** The present state, then each that differs for the user. */
  readonly state$ = this.context.pipe(distinctUntilChanged(looksTheSame));

  constructor(private readonly around: Surroundings) {
    const { left } = around.runningUpdater;
    // The old id may be another device's by now.
    if (left) void this.rejoin({ device: { ...left.device, deviceId: '' } });
  }

  get state(): FirmwareUpdateStateContext {
    return this.context.value;
  }

  get isRunning(): boolean {
    return this.phase.name !== 'idle';
  }

  /** Each end is published, also one that looks the same to the user. */
  async whenFree(): Promise<void> {
    await firstValueFrom(this.context.pipe(filter(() => !this.isRunning)));
  }

  /** Resolves when the updater has started, or the user called the update off. The rest is told by the state. */
  async start(job: UpdateJob): Promise<void> {
    const end = new AbortController();
    this.phase = { name: 'fetching', job, end };
    this.around.windows.SetCriticalState(true);
    this.publish(job, { type: State.Preparing });
    let prepared: PreparedUpdate | undefined;
    try {
      prepared = await job.prepare(() => this.publish(job, { type: State.Downloading }), end.signal);
      await this.around.cameras.beforeUpdate(job.device.deviceId);
      end.signal.throwIfAborted();
      this.write(job, prepared);
    } catch (error) {
      // The next update may have begun: what is remembered of its updater stays.
      if (prepared) void discard(ownImage(prepared).image);
      if (!this.holds(job)) return; // the user has called it off
      this.finish(job, { type: State.Error }, 'not installed');
      throw error;
    }
  }

  /** Calls off an update that hasn't reached the device yet, and takes the end of the last one off the screen. */
  abort(): void {
    if (this.phase.name === 'fetching') {
      const { job, end } = this.phase;
      end.abort();
      this.release();
      job.onEnd('not installed');
    }
    this.reset();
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
    const { runningUpdater, windows } = this.around;
    windows.SetCriticalState(true); // before its device is found in update mode, which looks like a failed update
    this.beginWriting(job);
    const updater = await runningUpdater.rejoin((line) =>
      tellProgress(line, (progress) => this.publish(job, { type: State.Progress, progress })),
    );
    await updater?.ended;
    await runningUpdater.clear(runningUpdater.left ?? {}, runningUpdater.left?.output);
    this.release();
    this.reset(); // how it went is told by the device
  }

  private write(job: UpdateJob, prepared: PreparedUpdate): void {
    const { image, options } = prepared;
    this.publish(job, { type: State.Starting });
    this.around.runningUpdater.expect({ device: job.device, ...ownImage(prepared) });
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
      error: () => end({ type: State.Error }, 'not installed'),
      complete: () => end(stateAfter(last), endAfter(last)),
    });
  }

  private holds(job: UpdateJob): boolean {
    return this.phase.name !== 'idle' && this.phase.job === job;
  }

  private beginWriting(job: WritingJob): void {
    this.phase = { name: 'writing', job };
    this.around.appState.setStateDeviceInUpdateProgress(true);
    startPowerSaveBlocker(); // a computer that falls asleep turns off the device
  }

  private finish(job: UpdateJob, state: FirmwareUpdateStateContext, end: UpdateEnd): void {
    this.release();
    this.publish(job, state);
    job.onEnd(end);
  }

  private release(): void {
    const { phase, around } = this;
    this.phase = { name: 'idle' };
    if (phase.name === 'writing') {
      around.appState.setStateDeviceInUpdateProgress(false);
      stopPowerSaveBlocker();
    }
    around.windows.SetCriticalState(false);
  }

  private publish(job: WritingJob, state: FirmwareUpdateStateContext): void {
    const { device: deviceFirmware, isForcedUpdate } = job;
    this.context.next({ ...state, deviceId: deviceFirmware.deviceId, deviceFirmware, isForcedUpdate });
  }
}

const ownImage = ({ image, isTemporary }: PreparedUpdate) => (isTemporary ? { image } : {});

function endAfter(last: FirmwareUpdateProgress | undefined): UpdateEnd {
  if (last?.requirePostInstallAction === false) return 'installed';
  return last?.code?.type === ReturnCodeType.Info ? 'waits for the user' : 'not installed';
}

function stateAfter(last: FirmwareUpdateProgress | undefined): FirmwareUpdateStateContext {
  if (last?.requirePostInstallAction === false) return { type: State.FinishedWithNoAction };
  return last?.code ? { type: State.RequirePostInstallAction, action: last.code } : { type: State.Error };
}

const looksTheSame = (a: FirmwareUpdateStateContext, b: FirmwareUpdateStateContext): boolean =>
  a.type === b.type && a.progress === b.progress && a.deviceId === b.deviceId;
