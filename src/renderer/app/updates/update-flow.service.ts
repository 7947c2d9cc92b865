import { Injectable, computed, effect, inject, resource, signal, untracked } from '@angular/core';
import { EventsDescriptor } from '@shared/events';
import {
  type FirmwareUpdateOption,
  type FirmwareUpdateStateContext,
  ShowFirmwareUpdateStep as Step,
  enumDeviceFeature,
} from '@shared/models';
import { appBridge } from '../window/channels/app-bridge';
import { DevicesService } from '../devices/devices.service';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { LoggingService } from '../window/logging.service';
import { type DeviceUpdateRow } from './device-update-row';
import { NEVER } from './postponement';
import { type DialogAction, dialogOf, failureText, unknownFailure } from './update-dialogs';
import { type QuestionStep, type UpdateFlow, type UpdateQuestion } from './update-flow';
import { hasAll, withOption } from './update-options';
import { UpdateRulesService } from './update-rules.service';
import { UpdatesService } from './updates.service';

const closed: UpdateFlow = { step: Step.None };

/** Leads the user through an update: from the question whether to begin, or to put it off, to its end. */
@Injectable({ providedIn: 'root' })
export class UpdateFlowService {
  private readonly updates = inject(UpdatesService);
  private readonly rules = inject(UpdateRulesService);
  private readonly devices = inject(DevicesService);
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);

  private readonly flow = signal<UpdateFlow>(closed);
  private readonly device = computed(() => {
    const flow = this.flow();
    return 'device' in flow ? flow.device : undefined;
  });
  /** The flow with the device as it is now: another version or language may be prescribed while the user reads. */
  private readonly current = computed((): UpdateFlow => {
    const flow = this.flow();
    if (!('device' in flow) || flow.step === Step.ShowUpdate) return flow;
    const { deviceId, updateOptions } = flow.device;
    const row = this.updates.rows().find((one) => one.deviceId === deviceId);
    if (!row) return flow;
    const device = { ...row, updateOptions };
    if (flow.step !== Step.SettingsWithoutUpdate) return { ...flow, device };
    const isReinstall = !row.isUpdateRequired && hasAll(row.updateOptions, updateOptions);
    return { ...flow, device, isReinstall };
  });
  /** A file tells its version to this window only. */
  private readonly fileVersion = signal<string | undefined>(undefined);

  // -- earbuds

  private readonly deviceId = computed(() => this.updates.updateState().deviceId ?? this.device()?.deviceId);
  private readonly isInCase = signal(false);
  private readonly earbudPictures = resource({
    params: () => this.deviceId(),
    loader: ({ params: deviceId }) => this.findEarbudPictures(deviceId),
  });

  readonly dialog = computed(() => {
    const pictures = this.earbudPictures.hasValue() ? this.earbudPictures.value() : undefined;
    const state = this.updates.updateState();
    return dialogOf({
      flow: this.current(),
      state,
      version: this.versionOf(state),
      earbuds: pictures && {
        pictures,
        hasDetached: !this.devices.devices().some(({ deviceId }) => deviceId === this.deviceId()),
        isInCase: this.isInCase(),
      },
      isOnline: this.updates.isNetworkOnline(),
    });
  });

  private readonly actions: Record<DialogAction, () => void> = {
    close: () => this.flow.set(closed),
    start: () => void this.start(),
    postpone: () => this.postpone(),
    abort: () => void this.abort(),
    'is-in-case': () => this.isInCase.set(true),
    forget: () => {
      this.flow.set(closed);
      this.updates.forgetLastUpdate();
    },
  };

  constructor() {
    this.ipc.on(EventsDescriptor.DeviceDettached, (deviceId) => this.onDetach(deviceId));
    const focusedId = computed(() => this.device()?.deviceId ?? null);
    effect(() => this.ipc.send(EventsDescriptor.SetFirmwareUpdateFocusedDeviceId, focusedId()));
    // The organisation may leave the user nothing to decide.
    effect(() => {
      const flow = this.current();
      if (flow.step !== Step.ConfirmAndOptionsUpdate && flow.step !== Step.PostponeUpdate) return;
      const isForbidden = flow.step === Step.PostponeUpdate && !this.rules.canPostpone();
      if (isForbidden || !flow.device.isUpdateRequired) this.flow.set(closed);
    });
    effect(() => {
      if (this.updates.isWorking()) untracked(() => this.onUpdateRunning());
    });
  }

  /** A second click may come before the window has drawn what the first one led to. */
  press(action: DialogAction): void {
    if (this.dialog()?.buttons.some(({ does }) => does === action)) this.actions[action]();
  }

  async ask(device: DeviceUpdateRow, step: QuestionStep): Promise<void> {
    if (await this.isUpdaterMissing()) return this.flow.set({ step: Step.CriticalFilesMissing });
    this.flow.set({ step, device });
  }

  askWhenInstead(device: DeviceUpdateRow): void {
    this.flow.set({ step: Step.PostponeUpdate, device });
  }

  chooseWhen(choice: number): void {
    this.flow.update((flow) => (flow.step === Step.PostponeUpdate ? { ...flow, choice } : flow));
  }

  /** Goes with the update instead of a former choice of the same kind. */
  chooseOption(option: FirmwareUpdateOption): void {
    this.flow.update((flow) => {
      if (!('device' in flow)) return flow;
      const updateOptions = withOption(flow.device.updateOptions, option);
      return { ...flow, device: { ...flow.device, updateOptions } };
    });
  }

  async askAboutFile(device: DeviceUpdateRow, path: string): Promise<void> {
    await this.ask(device, Step.UpdateFromFile);
    const asked = this.flow();
    if (asked.step !== Step.UpdateFromFile) return;
    const reading: UpdateQuestion = { ...asked, file: { path, isBeingRead: true } };
    this.flow.set(reading);
    // A bare image has no description.
    const info = path.endsWith('.img') ? undefined : await this.readFile(path);
    if (this.flow() === reading) this.flow.set({ ...asked, file: { path, isBeingRead: false, info } });
  }

  /** Other devices don't wait for the answer to a question that nobody sees any more. */
  leave(): void {
    if (this.device() && this.flow().step !== Step.ShowUpdate) this.flow.set(closed);
  }

  fail(text: readonly string[] = unknownFailure): void {
    this.flow.set({ step: Step.FWUProcessError, text });
  }

  private async start(): Promise<void> {
    const question = this.current() as UpdateQuestion;
    const { device, file } = question;
    const version = file?.info?.releases?.[0]?.version;
    const asked: UpdateFlow = { step: Step.ShowUpdate, device };
    this.updates.forgetLastUpdate();
    this.fileVersion.set(version);
    this.flow.set(asked);
    const answer = await this.request(question, version);
    if (this.flow() !== asked) return;
    // An update that has begun tells by its state how it has ended.
    const hasBegun = this.updates.updateState().deviceId === device.deviceId;
    if (answer && !hasBegun) this.fail(failureText(answer));
    else this.flow.set(closed);
  }

  private async request({ device, file }: UpdateQuestion, fileVersion?: string): Promise<string> {
    const { deviceId, serialNumber, updateOptions: options, requiredFirmVer } = device;
    try {
      return file
        ? await this.updates.updateFirmwareFromFile({
            deviceId,
            firmFile: file.path,
            firmVer: fileVersion,
            options,
          })
        : await this.updates.updateFirmware({
            deviceId,
            serialNumber,
            firmVer: requiredFirmVer?.self,
            options,
          });
    } catch (error) {
      this.log.error('update-flow.service', 'request', error);
      return String(error);
    }
  }

  private postpone(): void {
    const flow = this.flow();
    if (flow.step !== Step.PostponeUpdate || flow.choice === undefined) return;
    const { serialNumber, requiredFirmVer } = flow.device;
    if (flow.choice !== NEVER) this.updates.postponeUpdate({ toMinutes: flow.choice, serialNumber });
    else if (requiredFirmVer) this.updates.neverUpdateDevice({ serialNumber, firmware: requiredFirmVer });
    this.flow.set(closed);
  }

  private async abort(): Promise<void> {
    try {
      await this.updates.abortUpdateFirmware();
      this.flow.set(closed);
    } catch (error) {
      this.log.warn('update-flow.service', 'abort', error);
    }
  }

  /** An update from a file isn't told whether it is forced. */
  private versionOf({ isForcedUpdate, deviceFirmware }: FirmwareUpdateStateContext): string | undefined {
    return isForcedUpdate === undefined ? this.fileVersion() : deviceFirmware?.requiredFirmVer?.self;
  }

  private onUpdateRunning(): void {
    this.isInCase.set(false);
    // One that has started by itself leaves the user nothing to decide.
    if (this.flow().step !== Step.ShowUpdate) this.flow.set(closed);
  }

  private onDetach(deviceId: string): void {
    // Without the device nothing is left to decide; but whoever has to recover it by hand is told to unplug it.
    const isAsked = this.dialog()?.buttons.some(({ does }) => does === 'start' || does === 'postpone');
    if (deviceId === this.device()?.deviceId && isAsked) this.flow.set(closed);
  }

  /** A tool that can't be asked for is found out to be missing by the update itself. */
  private async isUpdaterMissing(): Promise<boolean> {
    return !(await this.updates.isFwuToolInstalled().catch(() => true));
  }

  private async readFile(path: string) {
    return this.updates.unpackInfoFromFirmwareFile(path).catch(() => undefined);
  }

  /** None for a device that isn't updated in a charging case. */
  private async findEarbudPictures(deviceId: string) {
    const { devices } = this;
    const feature = enumDeviceFeature.NeedsToBePutIncCradleToCompleteFwu;
    if (!(await devices.isFeatureSupported(deviceId, feature))) return undefined;
    const plug = (await appBridge().platform.getInfo()).isMac ? 'C' : 'A';
    const find = (name: string) => devices.getDeviceNamedAssetUrl(deviceId, name).catch(() => undefined);
    const [insert, closed] = await Promise.all([
      find(`INSERT_EARBUD_USB_${plug}`),
      find('CLOSED_CRADLE_FWU'),
    ]);
    return { insert, closed };
  }
}
