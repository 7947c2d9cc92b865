import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { AppGeneralEvents } from '@shared/events';
import { WindowType, enumStreamType } from '@shared/models';
import { BusyComponent } from '../controls/busy.component';
import { ButtonComponent } from '../controls/button/button.component';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { StreamsService } from './streams.service';
import { IconComponent } from '../controls/icon/icon.component';
import { LoggingService } from '../window/logging.service';
import { TooltipDirective } from '../controls/tooltip/tooltip.directive';
import { OwnWindow } from '../window/own-window';
import { cameraErrorTexts, enumCameraError } from './camera-errors';
import { CameraStream, type TakeOver } from './camera-stream';

/** What a camera sees. The area around it decides how large it is. */
@Component({
  selector: 'app-video-preview',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, ButtonComponent, IconComponent, TooltipDirective],
  templateUrl: './video-preview.component.html',
  styleUrl: './video-preview.component.css',
  host: {
    'data-tone': 'dark',
    '[class.collapsed]': 'canClose() && !isInView()',
    '(window:focus)': 'onFocus()',
  },
})
export class VideoPreviewComponent {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  readonly streamType = input(enumStreamType.Main);
  readonly takeOver = input<TakeOver>('no');
  /** The user may close the preview, which leaves a button to open it again. */
  readonly canClose = input(false, { transform: booleanAttribute });
  /** The user may watch the picture in a window of its own. */
  readonly canPopOut = input(false, { transform: booleanAttribute });
  /** Others may have the camera while no window of the program is used. */
  readonly closeOnFocus = input(false, { transform: booleanAttribute });
  /** What the picture has to be like, if the camera's own shape won't do. */
  readonly aspectRatio = input<number>();
  readonly height = input<number>();
  /** The picture has appeared, maybe again. */
  readonly videoReady = output<HTMLVideoElement>();
  /** There is no picture, and the preview says why. */
  readonly videoError = output();

  private readonly streams = inject(StreamsService);
  private readonly popout = new OwnWindow(WindowType.PreviewPopout);
  private readonly log = inject(LoggingService);

  protected readonly isKnown = computed(() => !!this.deviceId() && !!this.deviceName());
  /** `away`: until the user comes back to this window. */
  protected readonly use = linkedSignal<string, 'open' | 'closed' | 'away'>({
    source: this.deviceId,
    computation: () => 'open',
  });
  private readonly camera = signal<CameraStream | undefined>(undefined);
  protected readonly picture = computed(() => this.camera()?.picture());
  /** What is shown, if anything is. */
  readonly stream = computed(() => {
    const picture = this.picture();
    return picture?.step === 'showing' ? picture.stream : null;
  });
  protected readonly complaint = computed(() => {
    const picture = this.picture();
    if (this.use() === 'away') return cameraErrorTexts[enumCameraError.PREVIEW_PAUSED];
    return picture?.step === 'stopped' ? cameraErrorTexts[picture.reason] : undefined;
  });
  /** Otherwise the picture comes back by itself. */
  protected readonly canRetry = computed(() => {
    const picture = this.picture();
    return picture?.step === 'stopped' && !isElsewhere(picture.reason);
  });
  /** The place for the picture is kept while it comes. */
  protected readonly isInView = computed(() => this.use() === 'open' && !this.complaint());

  constructor() {
    effect((onCleanup) => {
      if (!this.isKnown() || this.use() !== 'open') return;
      const preview = {
        id: crypto.randomUUID(),
        deviceId: this.deviceId(),
        deviceName: this.deviceName(),
        streamType: this.streamType(),
        aspectRatio: this.aspectRatio(),
        height: this.height(),
      };
      const camera = untracked(() => new CameraStream(this.streams, preview, this.takeOver()));
      this.camera.set(camera);
      onCleanup(() => {
        camera.end();
        this.camera.set(undefined);
      });
    });
    effect(() => {
      if (this.complaint()) this.videoError.emit();
    });
    inject(IpcWrapperService).on(AppGeneralEvents.ApplicationLostFocus, () => this.onLostFocus());
  }

  /** Done when `use` is, for which nobody in this preview's place watches the camera. */
  async lend(use: () => Promise<void>): Promise<void> {
    await (this.camera()?.lend(use) ?? use());
  }

  protected retry(): void {
    void this.camera()?.load();
  }

  protected async triggerPreviewPopout(): Promise<void> {
    try {
      await this.popout.open({ deviceId: this.deviceId(), deviceName: this.deviceName() });
    } catch (error) {
      this.log.error('video-preview.component', 'triggerPreviewPopout', error);
    }
  }

  private onLostFocus(): void {
    const picture = this.picture();
    const isOurs = picture?.step !== 'stopped' || !isElsewhere(picture.reason);
    if (this.closeOnFocus() && this.use() === 'open' && isOurs) this.use.set('away');
  }

  protected onFocus(): void {
    if (this.use() === 'away') this.use.set('open');
  }
}

/** Another preview shows the picture. */
const isElsewhere = (reason: enumCameraError): boolean =>
  reason === enumCameraError.DEVICE_USED_IN_APP || reason === enumCameraError.PREVIEW_PAUSED;
