/*
 * Plays a camera's picture and marks the heads in it as inside or outside the boundary. `ngOnInit`
 * first settles the camera's mode and panorama and only then sets `playVideo`; `onVideoReady` then
 * loads the model and runs the detection. Both wait for the same `panorama` promise: its failure
 * still allows a picture, but prevents marks. `faceLocations` combines the detected heads with the
 * size inputs while `step` is 'marking'.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { enumGalleryVideoMode } from '@shared/models';
import { BusyComponent } from '../../controls/busy.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { DevicesService } from '../../devices/devices.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { SvgIconComponent } from '../../controls/icon/svg-icon.component';
import { CameraGuard } from '../../video/camera-guard';
import { VideoPreviewComponent } from '../../video/video-preview.component';
import { WhiteboardRequests } from '../../video/whiteboard/whiteboard-requests';
import { showWholeRoom } from '../../video/whole-room';
import { limits } from '../lengths';
import { noPreviewText } from '../refusal-notice';
import { RoomBoundaryRequests } from '../room-boundary-requests';
import { DetectionService } from './detection.service';
import { FaceLocation, picture } from './face-location';

const MODEL_PATH = 'assets/head_agnostic_nms_quant_uint8/model.json';
/** Nobody waits longer for a camera or a model. */
const PATIENCE_MS = 5000;

/**
 * What a camera sees of the whole room. Each head has a mark that tells whether it is inside the boundary; `unmarked`
 * when that isn't possible, or not yet.
 */
@Component({
  selector: 'app-detection-zone-preview',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, IconComponent, SvgIconComponent, VideoPreviewComponent],
  providers: [DetectionService],
  templateUrl: './detection-zone-preview.component.html',
  styleUrl: './detection-zone-preview.component.css',
  host: { 'data-tone': 'dark' },
})
export class DetectionZonePreviewComponent implements OnInit {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  /** In metres. Nobody is marked while one of them is `null`; without any the largest room counts. */
  readonly width = input<number | null>();
  readonly depth = input<number | null>();

  protected readonly noPreviewText = noPreviewText;
  /**
   * 'unmarked' needn't be final: when the model is ready after the timer has run out, the step
   * still becomes 'marking'.
   */
  readonly step = signal<'loading' | 'marking' | 'unmarked' | 'unsupported' | 'critical'>('loading');

  private readonly requests = inject(RoomBoundaryRequests);
  private readonly devices = inject(DevicesService);
  private readonly whiteboards = inject(WhiteboardRequests);
  private readonly detection = inject(DetectionService);
  private readonly log = inject(LoggingService);
  private readonly ipc = inject(IpcWrapperService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Set in `ngOnInit`, because a required input can't be read during construction.
   */
  private camera!: CameraGuard;
  /**
   * Already fulfilled, so that waiting for it costs nothing when the camera needs no change.
   */
  private panorama = Promise.resolve();

  protected readonly picture = picture;
  protected readonly playVideo = signal(false);
  protected readonly faceLocations = computed(() => {
    const [width, depth] = [this.width(), this.depth()];
    // Only `null` stops the marks; `undefined` passes and is replaced by the largest length below.
    if (this.step() !== 'marking' || width === null || depth === null) return [];
    const boundary = { width: orLargest(limits.width, width), depth: orLargest(limits.depth, depth) };
    const faces = this.detection.detectedFaces().map((face) => new FaceLocation(face, boundary));
    // The model names them in any order, and marks would change places.
    return faces.sort((one, other) => one.center - other.center);
  });

  async ngOnInit(): Promise<void> {
    const deviceId = this.deviceId();
    this.camera = new CameraGuard(this.ipc, deviceId, this.destroyRef);
    // Affects a step that is still 'loading' and nothing else, so a late timer can't overwrite
    // 'marking' or 'unsupported'.
    const timer = setTimeout(() => {
      if (this.step() === 'loading') this.step.set('unmarked');
    }, PATIENCE_MS);
    this.destroyRef.onDestroy(() => clearTimeout(timer));

    await this.camera.whenFree();
    // When the mode can't be read, it counts as off: the video still plays, and the panorama isn't
    // touched.
    const mode = await this.requests.getScenaraMode(deviceId).catch(() => enumGalleryVideoMode.Off);
    // Returns before `playVideo` is set, so an unsupported mode gets no picture.
    if (!(mode in enumGalleryVideoMode)) return this.step.set('unsupported');
    // The promise is stored rather than awaited here, so that `onVideoReady` meets the same
    // failure that is swallowed below.
    if (mode === enumGalleryVideoMode.SingleStream) this.panorama = this.showPanorama();
    // Without it there is a picture too, but no marks.
    await this.panorama.catch(() => undefined);
    this.playVideo.set(true);
  }

  protected async onVideoReady(video: HTMLVideoElement): Promise<void> {
    try {
      // The three run side by side, and the first failure is enough to give up the marks.
      await Promise.all([
        this.panorama,
        showWholeRoom(this.camera, this.devices, this.whiteboards),
        this.detection.initModel(MODEL_PATH),
      ]);
      // Must come before `detectVideo`, which settles only when the detection ends; after it, no
      // head would be marked while the video plays.
      this.step.set('marking');
      // Single failures are handled inside; the third in a row arrives in the `catch` and takes
      // the marks away.
      await this.detection.detectVideo(video);
    } catch (error) {
      this.log.error('detection-zone-preview.component', 'Nobody can be marked', error);
      this.step.set('unmarked');
    }
  }

  private async showPanorama(): Promise<void> {
    const deviceId = this.deviceId();
    // Read before the change, since afterwards the former value could no longer be learnt from the
    // camera.
    const isPanoramaInSingleStream = await this.requests.getPanoForSingleStreamModeEnabled(deviceId);
    await this.camera.keep({ isPanoramaInSingleStream });
    await this.camera.change(() => this.requests.setPanoForSingleStreamMode(deviceId, true));
    // A refusal isn't told, and people would be marked in a wrong picture.
    if (!(await this.requests.getPanoForSingleStreamModeEnabled(deviceId)))
      throw new Error('The camera shows no panorama');
  }
}

/**
 * A length below the minimum, or none, becomes the maximum. With limits of 2 and 10, 1.5 gives 10
 * and 2 stays 2; 12 stays 12 as well, since nothing is cut off at the top.
 */
const orLargest = ({ min, max }: { min: number; max: number }, metres = 0): number =>
  metres >= min ? metres : max;
