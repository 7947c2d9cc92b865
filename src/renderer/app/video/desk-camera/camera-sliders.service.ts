import { Injectable, computed, inject, signal } from '@angular/core';
import { EventsDescriptorControls, HybridSettingsEvents } from '@shared/events';
import { type CameraControl, CameraPresetType, type SliderData } from '@shared/models';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { LoggingService } from '../../window/logging.service';
import { latestOnly } from '../../window/channels/latest-only';
import { cameraOfWindow } from '../camera-of-window';
import { CameraPart } from '../camera-part.component';

/**
 * The controls of the camera that this window serves. A change shows at once; if the camera doesn't take it, the
 * controls are read again.
 */
@Injectable({ providedIn: 'root' })
export class CameraSlidersService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly controls = signal<readonly SliderData[]>([]);
  private readonly senders = new Map<CameraControl, (value: number) => Promise<void>>();
  /** Each ends when the camera has the last position of a slider. */
  private readonly moves = new Map<CameraControl, Promise<void>>();

  readonly part = signal<CameraPart | undefined>(undefined);
  readonly device = cameraOfWindow(() =>
    this.part.set(
      new CameraPart(
        () => this.read(),
        (error) => this.logFailure(error),
      ),
    ),
  );
  readonly cameraControls = computed(() => this.inGroup(CameraPresetType.IMAGE_QUALITY));
  readonly ptzControls = computed(() => this.inGroup(CameraPresetType.PTZ));

  /** While a slider is dragged the camera gets as many of its positions as it can follow, and always the last. */
  setSliderValue(control: CameraControl, value: number): void {
    this.change(control, { currentValue: value });
    if (!this.senders.has(control))
      this.senders.set(
        control,
        latestOnly((latest) => this.sendValue(control, latest)),
      );
    this.moves.set(control, this.senders.get(control)!(value));
  }

  async setSliderAutoValue({ control, currentValue }: SliderData, autoEnabled: boolean): Promise<void> {
    this.change(control, { autoEnabled });
    const channel = HybridSettingsEvents.SetSliderAuto;
    await this.trying(this.ipc.ask(channel, this.deviceID, control, currentValue, autoEnabled));
    // The camera may have moved the control meanwhile.
    await this.trying(this.read());
  }

  saveCameraControls(): Promise<boolean> {
    return this.save(EventsDescriptorControls.CONTORLS_CAMERA_SAVE);
  }

  savePTZControls(): Promise<boolean> {
    return this.save(EventsDescriptorControls.CONTORLS_PTZ_SAVE);
  }

  restoreCameraControls(): Promise<boolean> {
    return this.restore(EventsDescriptorControls.CONTORLS_CAMERA_RESTORE);
  }

  restorePTZControls(): Promise<boolean> {
    return this.restore(EventsDescriptorControls.CONTORLS_PTZ_RESTORE);
  }

  private get deviceID(): string {
    return this.device()!.deviceId;
  }

  private async read(): Promise<void> {
    const lists = await this.ipc.ask(HybridSettingsEvents.InitSliderData, this.deviceID);
    const controls = lists.flat();
    if (controls.length === 0) throw new Error('A camera without any control is one that gave no answer');
    this.controls.set(controls);
  }

  private inGroup(group: CameraPresetType): readonly SliderData[] {
    return this.controls().filter((control) => control.group === group);
  }

  private change(control: CameraControl, fields: Partial<SliderData>): void {
    this.controls.update((controls) =>
      controls.map((one) => (one.control === control ? { ...one, ...fields } : one)),
    );
  }

  private async sendValue(control: CameraControl, value: number): Promise<void> {
    const channel = HybridSettingsEvents.SetSliderValue;
    const answer = await this.trying(this.ipc.ask(channel, this.deviceID, control, value));
    if (!answer?.[0]) await this.trying(this.read());
  }

  private async save(
    channel: EventsDescriptorControls.CONTORLS_CAMERA_SAVE | EventsDescriptorControls.CONTORLS_PTZ_SAVE,
  ): Promise<boolean> {
    await this.followed();
    const answer = await this.trying(this.ipc.ask(channel, this.deviceID));
    return !!answer?.[0];
  }

  private async restore(
    channel: EventsDescriptorControls.CONTORLS_CAMERA_RESTORE | EventsDescriptorControls.CONTORLS_PTZ_RESTORE,
  ): Promise<boolean> {
    await this.followed();
    const answer = await this.trying(this.ipc.ask(channel, this.deviceID));
    const restored = answer?.[0] ?? [];
    for (const control of restored) this.change(control.control, control);
    return restored.length > 0;
  }

  /** The camera saves the positions that it has, and one that came late would undo what it restores. */
  private async followed(): Promise<void> {
    await Promise.all(this.moves.values());
  }

  private async trying<Answer>(answer: Promise<Answer>): Promise<Answer | undefined> {
    try {
      return await answer;
    } catch (error) {
      this.logFailure(error);
      return undefined;
    }
  }

  private logFailure(error: unknown): void {
    this.log.error('camera-sliders.service', 'the camera', error);
  }
}
