/*
 * Holds the sliders of the window's camera and carries changes to it over IPC. A change goes into
 * the shared DraggedSliders first, where the panes see it, and is then written; a refusal leads to
 * a new read. Saving and restoring wait until pending positions have been followed. Failures of
 * these requests are logged and turned into an answer of false or nothing, so that callers needn't
 * catch them.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { EventsDescriptorControls, HybridSettingsEvents } from '@shared/events';
import { type CameraControl, CameraPresetType, type SliderData } from '@shared/models';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { LoggingService } from '../../window/logging.service';
import { cameraOfWindow } from '../camera-of-window';
import { CameraPart } from '../camera-part.component';
import { DraggedSliders } from '../dragged-sliders';

/**
 * The controls of the camera that this window serves. A change shows at once; if the camera doesn't take it, the
 * controls are read again.
 */
@Injectable({ providedIn: 'root' })
export class CameraSlidersService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  /**
   * The three callbacks are its link to the camera; a write reports refusal by throwing, which is
   * what onRefused receives.
   */
  private readonly dragged = new DraggedSliders<SliderData>({
    read: () => this.read(),
    write: ([slider]) => this.write(slider),
    onRefused: (error) => this.refused(error),
  });

  readonly part = signal<CameraPart | undefined>(undefined);
  /**
   * The callback puts a new CameraPart in place, whose loading fills the sliders through the same
   * DraggedSliders.
   */
  readonly device = cameraOfWindow(() =>
    this.part.set(
      new CameraPart(
        () => this.dragged.load(),
        (error) => this.logFailure(error),
      ),
    ),
  );
  readonly cameraControls = computed(() => this.inGroup(CameraPresetType.IMAGE_QUALITY));
  readonly ptzControls = computed(() => this.inGroup(CameraPresetType.PTZ));

  /**
   * The order matters: change puts the new value on show, and send then deals with the control by
   * its key alone.
   */
  setSliderValue(control: CameraControl, currentValue: number): void {
    this.dragged.change(control, { currentValue });
    this.dragged.send(control);
  }

  async setSliderAutoValue({ control, currentValue }: SliderData, autoEnabled: boolean): Promise<void> {
    this.dragged.change(control, { autoEnabled });
    const channel = HybridSettingsEvents.SetSliderAuto;
    // A failed request is logged and doesn't stop the method, so the read below also corrects the
    // switch shown too early.
    await this.trying(this.ipc.ask(channel, this.deviceID, control, currentValue, autoEnabled));
    // The camera may have moved the control meanwhile.
    await this.trying(this.dragged.load());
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
    // Needs a known device, so nothing here may ask the camera before the window has one.
    return this.device()!.deviceId;
  }

  private async read(): Promise<SliderData[]> {
    const lists = await this.ipc.ask(HybridSettingsEvents.InitSliderData, this.deviceID);
    // Both groups become one list; inGroup separates them again by each record's own group. Two
    // empty lists give length 0 and throw, which keeps an unanswered read from passing as a camera
    // without sliders.
    const controls = lists.flat();
    if (controls.length === 0) throw new Error('A camera without any control is one that gave no answer');
    return controls;
  }

  private async write({ control, currentValue }: SliderData): Promise<void> {
    const channel = HybridSettingsEvents.SetSliderValue;
    const [isSet] = await this.ipc.ask(channel, this.deviceID, control, currentValue);
    if (!isSet) throw new Error(`The camera refused ${control}`);
  }

  private async refused(error: unknown): Promise<void> {
    this.logFailure(error);
    // A read that fails as well is only logged, and the sliders stay as they are.
    await this.trying(this.dragged.load());
  }

  private inGroup(group: CameraPresetType): readonly SliderData[] {
    return this.dragged.all().filter((control) => control.group === group);
  }

  private async save(
    channel: EventsDescriptorControls.CONTORLS_CAMERA_SAVE | EventsDescriptorControls.CONTORLS_PTZ_SAVE,
  ): Promise<boolean> {
    // With pan at 1 under way and 2 waiting, the save request goes out after 2 has been dealt
    // with; otherwise the camera could store a position in between.
    await this.dragged.followed();
    const answer = await this.trying(this.ipc.ask(channel, this.deviceID));
    // A failed request gives undefined, which counts as not saved, like a false from the camera.
    return !!answer?.[0];
  }

  private async restore(
    channel: EventsDescriptorControls.CONTORLS_CAMERA_RESTORE | EventsDescriptorControls.CONTORLS_PTZ_RESTORE,
  ): Promise<boolean> {
    await this.dragged.followed();
    const answer = await this.trying(this.ipc.ask(channel, this.deviceID));
    // No answer and an answer without a list both become an empty list, so the result is false and
    // no slider moves.
    const restored = answer?.[0] ?? [];
    // The whole record is passed, so that more than the value can change, such as the automatic
    // setting.
    for (const control of restored) this.dragged.change(control.control, control);
    return restored.length > 0;
  }

  /**
   * Takes a request already started and answers undefined if it fails, which callers must tell
   * apart from a real answer.
   */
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
