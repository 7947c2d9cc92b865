import { type Signal, inject, signal } from '@angular/core';
import { WindowType, deviceSettingGuids, enumPTZPreset, enumStreamType } from '@shared/models';
import { firstValueFrom } from 'rxjs';
import { DevicesService } from '../../devices/devices.service';
import { CameraChecksService } from '../../devices/settings/dialogs/camera-checks.service';
import { type Question, QuestionsService, notice } from '../../controls/dialogs/questions.service';
import { WindowService } from '../../window/window.service';
import { type WindowCamera } from '../camera-of-window';
import { StreamsService } from '../streams.service';
import { type VideoPreviewComponent } from '../video-preview.component';
import { WhiteboardRequests } from '../whiteboard/whiteboard-requests';
import { type CameraFraming } from './camera-framing';

const setupNeeded: Question<boolean> = {
  title: 'Whiteboard view setup',
  text: ['Set up a whiteboard view that can be shared during a video conference.'],
  answers: [
    { text: 'Cancel', value: false },
    { text: 'Setup now', value: true, look: 'primary' },
  ],
};
const cameraInUse = notice(
  'Setup not possible right now',
  'The video stream is being used somewhere else.',
  'To setup whiteboard, the video should be free and not used on a video call or similar.',
);

/**
 * The whiteboard that a camera shares: in place of its main picture, or as a camera of its own. Create it in an
 * injection context.
 */
export class CameraWhiteboard {
  private readonly devices = inject(DevicesService);
  private readonly requests = inject(WhiteboardRequests);
  private readonly checks = inject(CameraChecksService);
  private readonly streams = inject(StreamsService);
  private readonly windows = inject(WindowService);
  private readonly questions = inject(QuestionsService);

  readonly isOnMainStream = signal(false);
  readonly isOnContentStream = signal(false);
  /** A main picture that still shows the whiteboard when that has got a stream of its own must be freed of it. */
  readonly hasMainStreamSwitch = signal(true);
  readonly isOpeningSetup = signal(false);
  /** Whoever steers the camera meanwhile moves the whiteboard away from its marks. */
  readonly isBeingSetUp = signal(false);
  /** Under way: whoever presses twice gets one question, and one window. */
  private offer?: Promise<boolean | undefined>;
  private opening?: Promise<number>;

  constructor(
    private readonly camera: WindowCamera,
    private readonly framing: CameraFraming,
    private readonly preview: Signal<VideoPreviewComponent | undefined>,
  ) {}

  async load(): Promise<void> {
    const { deviceId } = this.camera;
    const [sharing, isOnMainStream] = await Promise.all([
      this.devices.getDeviceSetting(deviceId, deviceSettingGuids.WHITEBOARD_SHARING_MODE),
      this.requests.getWhiteboardOnMainStreamAsync(deviceId),
    ]);
    this.isOnContentStream.set(!!sharing?.currValue);
    this.isOnMainStream.set(isOnMainStream);
    this.hasMainStreamSwitch.set(isOnMainStream || !this.isOnContentStream());
  }

  async switchMainStream(isOn: boolean): Promise<void> {
    if (isOn && !(await this.isSetUp())) return;
    await this.requests.setWhiteboardOnMainStreamAsync(this.camera.deviceId, isOn);
    this.isOnMainStream.set(isOn);
    this.framing.activePreset.set(enumPTZPreset.DEFAULTS);
  }

  async openView(): Promise<void> {
    if (!(await this.isSetUp())) return;
    this.opening ??= this.windows
      .openWindow(WindowType.WhiteboardView, false, false, { ...this.camera })
      .finally(() => (this.opening = undefined));
    await this.opening;
  }

  /** The camera must be free for it: this window's own preview lets go meanwhile. */
  async openSetup(): Promise<void> {
    if (this.isOpeningSetup()) return;
    this.isOpeningSetup.set(true);
    try {
      const refusal = await this.refusal();
      if (refusal) void this.questions.ask(refusal);
      else await this.preview()?.lend(() => this.whileSetUp());
    } finally {
      this.isOpeningSetup.set(false);
    }
  }

  private async refusal(): Promise<Question<void> | undefined> {
    const { deviceId } = this.camera;
    const fieldOfViewNeeded = await this.checks.checkFieldOfView(deviceId);
    if (fieldOfViewNeeded) return fieldOfViewNeeded;
    const { Content, Main } = enumStreamType;
    const streams = this.isOnContentStream() ? [Main, Content] : [Main];
    return (await this.streams.streamUsedOutsideWindow(deviceId, streams)) ? cameraInUse : undefined;
  }

  /** Done when the setup's window has closed. */
  private async whileSetUp(): Promise<void> {
    const isInUse = await this.devices.getDeviceStreamingStatus(this.camera.deviceId).catch(() => false);
    if (isInUse) return void this.questions.ask(cameraInUse);
    this.isBeingSetUp.set(true);
    try {
      const id = await this.windows.openWindow(WindowType.WhiteboardSetup, true, true, { ...this.camera });
      this.isOpeningSetup.set(false);
      await firstValueFrom(this.windows.onChildWindowClosed(id));
    } finally {
      this.isBeingSetUp.set(false);
    }
  }

  /** Otherwise the user is offered to do it. */
  private async isSetUp(): Promise<boolean> {
    if (await this.requests.getIsWhiteboardConfiguredAsync(this.camera.deviceId)) return true;
    this.offer ??= this.questions.ask(setupNeeded).finally(() => (this.offer = undefined));
    if (await this.offer) await this.openSetup();
    return false;
  }
}
