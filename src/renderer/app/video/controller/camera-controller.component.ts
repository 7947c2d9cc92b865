/*
 * Steers one camera from a window of its own. Once the window's payload names the camera, a
 * `CameraPart` runs `load`, which asks for the supported features, builds the objects for framing,
 * position, image quality and whiteboard, and publishes them together in `controls`. Each group
 * then reads its own values as a separate part, so one that fails can be tried again alone. Failed
 * readings are logged, while refused actions also raise a toast.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  Injector,
  computed,
  inject,
  runInInjectionContext,
  signal,
  viewChild,
} from '@angular/core';
import { WhiteboardEvents, WindowMessagingEventType, videoSettingsMethod as Method } from '@shared/events';
import { deviceSettingGuids, enumDeviceFeature, enumVideoMode } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { DevicesService } from '../../devices/devices.service';
import { type Question, QuestionsService, notice } from '../../controls/dialogs/questions.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { lockedRowsOf } from '../../devices/locked-rows';
import { LoggingService } from '../../window/logging.service';
import { ToastService } from '../../controls/toasts/toast.service';
import { showUnfolded } from '../../controls/show-unfolded';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { type WindowCamera, cameraOfWindow } from '../camera-of-window';
import { CameraGuard } from '../camera-guard';
import { CameraPart, CameraPartComponent } from '../camera-part.component';
import { type CameraSettings } from '../camera-settings';
import { ImageQuality } from '../image-quality/image-quality';
import { ImageQualityControlsComponent } from '../image-quality/image-quality-controls.component';
import { CameraControllerPtzComponent } from '../pan-tilt-zoom/camera-controller-ptz.component';
import { PanTiltZoom } from '../pan-tilt-zoom/pan-tilt-zoom';
import { VideoPreviewComponent } from '../video-preview.component';
import { CameraFraming } from './camera-framing';
import { CameraWhiteboard } from './camera-whiteboard';
import { CameraControllerFeatureControlComponent } from './feature-control.component';
import { CameraControllerZoomModeControlComponent, type Choice } from './zoom-mode-control.component';

const explanations = {
  pip: notice(
    'Picture-in-Picture',
    'This mode will display your image in a separate view in the bottom right corner.',
    'You can then adjust the main view to focus on an area of interest using the camera controller.',
  ),
  framora: notice('Framora', 'This mode will automatically zoom in and center your image at all times.'),
};

/** What one camera can do, and how it stands. The camera may answer to some of it only. */
interface Controls {
  /**
   * Typed as the base class, but `load` puts a `CameraGuard` here, so writes through it no longer
   * reach the camera once the component is destroyed.
   */
  readonly camera: CameraSettings;
  readonly framing: CameraFraming;
  readonly position: PanTiltZoom;
  readonly quality: ImageQuality;
  readonly whiteboard: CameraWhiteboard;
  /**
   * They are read independently: when one fails, the others stay usable.
   */
  readonly parts: Readonly<Record<'framing' | 'position' | 'quality', CameraPart>>;
  /** Of the cameras that have a whiteboard in view. */
  readonly whiteboardPart?: CameraPart;
  readonly hasCueline: boolean;
  /**
   * True only when the camera has no whiteboard feature and is no Android video bar either.
   */
  readonly hasFramoraOnly: boolean;
  readonly hasPip: boolean;
  readonly isAndroidVideoBar: boolean;
}

/** The window that steers a room camera while its picture is watched. */
@Component({
  selector: 'app-camera-controller',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    CameraControllerFeatureControlComponent,
    CameraControllerPtzComponent,
    CameraControllerZoomModeControlComponent,
    CameraPartComponent,
    IconComponent,
    ImageQualityControlsComponent,
    TooltipDirective,
    VideoPreviewComponent,
  ],
  templateUrl: './camera-controller.component.html',
  styleUrl: './camera-controller.component.css',
  host: { 'data-tone': 'dark' },
})
export class CameraControllerComponent {
  private readonly ipc = inject(IpcWrapperService);
  private readonly devices = inject(DevicesService);
  private readonly questions = inject(QuestionsService);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Has no value until the view has rendered the preview. That is why the whiteboard is given the
   * signal and not its current value.
   */
  private readonly preview = viewChild(VideoPreviewComponent);

  protected readonly explanations = explanations;
  protected readonly showUnfolded = showUnfolded;
  protected readonly enumVideoMode = enumVideoMode;
  /**
   * Undefined until the window's payload has arrived.
   */
  protected readonly part = signal<CameraPart | undefined>(undefined);
  /**
   * The callback runs from a resolved promise, after construction, so it may use fields that are
   * declared further down. Making the part starts `load` at once.
   */
  protected readonly device = cameraOfWindow((device) => this.part.set(this.partOf(() => this.load(device))));
  protected readonly controls = signal<Controls | undefined>(undefined);
  protected readonly zoomModes = signal<readonly Choice[]>([]);
  protected readonly zoomSpeeds = signal<readonly Choice[]>([]);
  /**
   * Undefined as long as the camera hasn't told its speed, and also when it couldn't.
   */
  protected readonly selectedSpeed = signal<number | undefined>(undefined);
  /**
   * Reads `device` while the fields are initialised, so it has to stay below it.
   */
  private readonly lockedRows = lockedRowsOf(this.device);
  /** By the organisation. */
  protected readonly isSpeedLocked = computed(() =>
    this.lockedRows().own.includes(deviceSettingGuids.ZOOM_MODE_LATENCY),
  );

  constructor() {
    this.ipc.on(WhiteboardEvents.WhiteboardSetupWindowSave, () =>
      this.toasts.confirm('Whiteboard view saved'),
    );
    this.ipc.on(WindowMessagingEventType.MessageWindowWithData, ({ complaint }) =>
      this.toasts.alert(String(complaint)),
    );
  }

  /** What the camera refuses leaves everything as it was. */
  protected async run(work: Promise<void>): Promise<void> {
    // The work has already begun when it is passed in. A rejection ends here, so the returned
    // promise resolves either way and doesn't tell the caller about a refusal.
    try {
      await work;
    } catch (error) {
      this.complain(error);
    }
  }

  /**
   * The selection follows only after the camera has accepted the speed. A refusal rejects and
   * keeps the previous one.
   */
  protected async setSpeed(camera: CameraSettings, speed: number): Promise<void> {
    await camera.write(Method.setFramoraLatencyAsync, speed);
    this.selectedSpeed.set(speed);
  }

  /** A camera may wake up with other values. */
  protected onVideoReady(): void {
    // Before `load` has finished there are no controls, and nothing happens.
    const { parts, quality } = this.controls() ?? {};
    // Only values that were already read need refreshing: in the step `asked` they are on their
    // way, and in `failed` the user can retry. This calls `quality.load` and not the part's own,
    // so the step stays `ready` and the controls aren't replaced by the waiting note.
    if (parts?.quality.step() === 'ready') quality?.load().catch((error: unknown) => this.logFailure(error));
  }

  protected explain(explanation: Question<void>): void {
    void this.questions.ask(explanation);
  }

  /**
   * Logs without a toast, because `CameraPartComponent` already shows the failure in place.
   */
  private partOf(read: () => Promise<unknown>): CameraPart {
    return new CameraPart(read, (error) => this.logFailure(error));
  }

  /**
   * Also runs on a retry. A feature query that fails rejects before anything is built, so the
   * retry starts from nothing.
   */
  private async load(device: WindowCamera): Promise<void> {
    const { deviceId } = device;
    const { AndroidVideo, Cueline, PictureInPicture, UserConfigurableHDR, Whiteboard } = enumDeviceFeature;
    // The results come in the order of the array below, so the names here must keep to it: the
    // fourth feature, `UserConfigurableHDR`, ends up in `isHdrFree`.
    const [isAndroidVideoBar, hasCueline, hasPip, isHdrFree, hasWhiteboard] = await Promise.all(
      [AndroidVideo, Cueline, PictureInPicture, UserConfigurableHDR, Whiteboard].map((feature) =>
        this.devices.isFeatureSupported(deviceId, feature),
      ),
    );
    const onRefused = (error: unknown) => this.complain(error);
    // Position and quality share this guard, so whatever they send through it stops when the
    // component is destroyed. Framing talks to the devices service instead.
    const camera = new CameraGuard(this.ipc, deviceId, this.destroyRef);
    const framing = new CameraFraming(this.devices, deviceId);
    const position = new PanTiltZoom(camera, onRefused);
    // Without the feature `UserConfigurableHDR`, `isHdrFree` is false and HDR is passed on as
    // being in charge. An Android video bar is treated as having no HDR at all.
    const quality = new ImageQuality(camera, {
      hasHdr: !isAndroidVideoBar,
      isHdrInCharge: !isHdrFree,
      onRefused,
    });
    // The injection context is gone after the await above, so it is restored for this constructor.
    const whiteboard = runInInjectionContext(
      this.injector,
      () => new CameraWhiteboard(device, framing, this.preview),
    );
    // Each part starts reading as it is created, so the objects it reads must exist by now. None
    // of them is awaited: the controls appear while their parts are still waiting.
    const parts = {
      framing: this.partOf(() => Promise.all([framing.load(hasPip), this.loadChoices(camera)])),
      position: this.partOf(() => position.load()),
      quality: this.partOf(() => quality.load()),
    };
    const hasFramoraOnly = !hasWhiteboard && !isAndroidVideoBar;
    this.controls.set({
      camera,
      framing,
      position,
      quality,
      whiteboard,
      parts,
      ...(hasWhiteboard && { whiteboardPart: this.partOf(() => whiteboard.load()) }),
      hasCueline,
      hasPip,
      hasFramoraOnly,
      isAndroidVideoBar,
    });
  }

  /**
   * Each of the three requests has its own fallback, so one that fails leaves an empty list or no
   * selected speed and doesn't fail the framing part.
   */
  private async loadChoices(camera: CameraSettings): Promise<void> {
    const [modes, speeds, speed] = await Promise.all([
      this.choicesOf(camera.deviceId, deviceSettingGuids.ZOOM_MODES),
      this.choicesOf(camera.deviceId, deviceSettingGuids.ZOOM_MODE_LATENCY),
      camera.read(Method.getFramoraLatencyAsync).catch(() => undefined),
    ]);
    // FULL_SCREEN is what `CameraFraming` uses for manual control and enters by itself in `hold`,
    // so it isn't offered as a choice.
    this.zoomModes.set(modes.filter(({ key }) => key !== enumVideoMode.FULL_SCREEN));
    this.zoomSpeeds.set(speeds);
    this.selectedSpeed.set(speed);
  }

  /**
   * A setting that fails to load, or has no list, gives no choices. Keys are turned into numbers,
   * "2" into 2, so they can be compared with the modes and the speed.
   */
  private async choicesOf(deviceId: string, setting: string): Promise<Choice[]> {
    const row = await this.devices.getDeviceSetting(deviceId, setting).catch(() => undefined);
    return (row?.listKeyValue ?? []).map(({ key, value }) => ({ key: Number(key), value }));
  }

  /**
   * For what the user has asked for: the details go to the log, and the toast stays general.
   */
  private complain(error: unknown): void {
    this.logFailure(error);
    this.toasts.alert('An error occured');
  }

  private logFailure(error: unknown): void {
    this.log.error('camera-controller.component', 'the camera', error);
  }
}
