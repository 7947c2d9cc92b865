import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { deviceSettingGuids, enumStreamType, enumVideoMode } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { DevicesService } from '../../devices/devices.service';
import { protectEdits } from '../../devices/protect-edits';
import { LoggingService } from '../../window/logging.service';
import { ToastService } from '../../controls/toasts/toast.service';
import { CameraGuard } from '../camera-guard';
import { CameraPart } from '../camera-part.component';
import { VideoPreviewComponent } from '../video-preview.component';
import { BoardSelection } from './board-selection';
import { WhiteboardInstructionsComponent } from './whiteboard-instructions.component';
import { WhiteboardRequests } from './whiteboard-requests';
import { WhiteboardSelectorComponent } from './whiteboard-selector.component';

/** What the sharing mode says when the whiteboard has a stream of its own. */
const AS_CONTENT_CAMERA = 1;
/** Shows all that the camera sees. */
const WIDEST = 1;

/**
 * Sets up the whiteboard that a camera shares: the user marks it in the picture of the whole room, looks at what the
 * camera makes of it, and saves it. Meanwhile the camera stands still; afterwards it goes on as before.
 */
@Component({
  selector: 'app-whiteboard',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    VideoPreviewComponent,
    WhiteboardInstructionsComponent,
    WhiteboardSelectorComponent,
  ],
  templateUrl: './whiteboard.component.html',
  styleUrl: './whiteboard.component.css',
})
export class WhiteboardComponent implements OnInit {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();
  /** The camera stands as before, and the setup can go. */
  readonly closed = output<'saved' | 'cancelled'>();

  private readonly ipc = inject(IpcWrapperService);
  private readonly devices = inject(DevicesService);
  private readonly whiteboards = inject(WhiteboardRequests);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);
  private readonly destroyRef = inject(DestroyRef);
  private camera!: CameraGuard;

  protected readonly work = signal<'none' | 'preview' | 'edit' | 'save' | 'close'>('none');
  /** The camera shows the whiteboard that has been marked. */
  protected readonly isPreviewEnabled = signal(false);
  /** Begins with the first picture: without one there is nothing to mark. */
  protected readonly preparation = signal<CameraPart | undefined>(undefined);
  protected readonly selection = signal<BoardSelection | undefined>(undefined);
  private readonly isOnContentStream = signal(false);
  protected readonly streamType = computed(() =>
    this.isPreviewEnabled() && this.isOnContentStream() ? enumStreamType.Content : enumStreamType.Main,
  );
  protected readonly isReady = computed(
    () => this.preparation()?.step() === 'ready' && this.work() === 'none',
  );
  protected readonly problem = computed(() => {
    if (this.preparation()?.step() === 'failed') return 'camera';
    const selection = this.selection();
    if (selection?.isLensValid() === false) return 'lens';
    return selection?.isShapeValid() === false ? 'shape' : undefined;
  });

  constructor() {
    protectEdits(this.deviceId, () => this.work() !== 'close' && !!this.selection()?.hasChanged());
  }

  ngOnInit(): void {
    this.camera = new CameraGuard(this.ipc, this.deviceId(), this.destroyRef);
  }

  protected onPicture(): void {
    const preparation = this.preparation();
    if (preparation?.step() === 'failed') void preparation.load();
    if (preparation) return;
    const log = (error: unknown) => this.log.error('whiteboard.component', 'preparing the camera', error);
    this.preparation.set(new CameraPart(() => this.prepare(), log));
  }

  protected async showPreview(): Promise<void> {
    await this.during('preview', async () => {
      await this.writePosition();
      if (!this.isOnContentStream()) await this.showOnMainStream(true);
      this.isPreviewEnabled.set(true);
    });
  }

  protected async edit(): Promise<void> {
    await this.during('edit', async () => {
      if (!this.isOnContentStream()) await this.showOnMainStream(false);
      this.isPreviewEnabled.set(false);
    });
  }

  protected async save(): Promise<void> {
    await this.during('save', async () => {
      await this.writePosition();
      await this.camera.saved({ whiteboardPosition: this.selection()!.position() });
      await this.close('saved');
    });
  }

  async close(how: 'saved' | 'cancelled' = 'cancelled'): Promise<void> {
    if (this.work() === 'close') return;
    this.work.set('close');
    await this.camera.putBack();
    if (!this.destroyRef.destroyed) this.closed.emit(how);
  }

  /** Nothing is changed before it is known how everything was. What a first try has changed, a second one leaves. */
  private async prepare(): Promise<void> {
    const { camera, devices, whiteboards } = this;
    const id = this.deviceId();
    await camera.whenFree();
    const [whiteboardPosition, isWhiteboardOnMainStream, videoMode, zoom, sharing, regions] =
      await Promise.all([
        whiteboards.getWhiteboardPosition(id),
        whiteboards.getWhiteboardOnMainStreamAsync(id),
        devices.getVideoModeAsync(id),
        devices.getZoomAsync(id),
        devices.getDeviceSetting(id, deviceSettingGuids.WHITEBOARD_SHARING_MODE),
        whiteboards.getSensorRegionsAsync(id).catch(unlessUnsupported),
      ]);
    await camera.keep({ whiteboardPosition, isWhiteboardOnMainStream, videoMode, zoom });
    if (isWhiteboardOnMainStream) await this.showOnMainStream(false);
    if (videoMode !== enumVideoMode.FULL_SCREEN)
      await camera.change(() => devices.setVideoModeAsync(id, enumVideoMode.FULL_SCREEN));
    if (zoom !== WIDEST) await camera.change(() => devices.setZoomAsync(id, WIDEST));
    this.isOnContentStream.set(sharing?.currValue === AS_CONTENT_CAMERA);
    this.selection.set(new BoardSelection(whiteboardPosition, regions));
  }

  private writePosition(): Promise<void> {
    const position = this.selection()!.position();
    return this.camera.change(() => this.whiteboards.setWhiteboardPosition(this.deviceId(), position));
  }

  private showOnMainStream(isOn: boolean): Promise<void> {
    return this.camera.change(() => this.whiteboards.setWhiteboardOnMainStreamAsync(this.deviceId(), isOn));
  }

  /** What the camera refuses leaves the user where he was. */
  private async during(work: 'preview' | 'edit' | 'save', steps: () => Promise<void>): Promise<void> {
    this.work.set(work);
    try {
      await steps();
    } catch (error) {
      this.log.error('whiteboard.component', work, error);
      if (this.work() === work && !this.destroyRef.destroyed) this.toasts.alert(texts[work]);
    }
    if (this.work() === work) this.work.set('none');
  }
}

const texts = {
  preview: 'Error showing preview. Could not apply new position to device.',
  edit: 'An error accured white processing the operation.',
  save: 'Error saving whiteboard position',
};

/** Some cameras can't tell which lens sees what. */
function unlessUnsupported(error: Error): undefined {
  if (!error.message.includes('got Morva_SDK error 3')) throw error;
}
