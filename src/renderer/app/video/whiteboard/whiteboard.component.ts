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
import { deviceSettingGuids, enumStreamType } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { DevicesService } from '../../devices/devices.service';
import { LoggingService } from '../../window/logging.service';
import { ToastService } from '../../controls/toasts/toast.service';
import { CameraGuard } from '../camera-guard';
import { CameraPart } from '../camera-part.component';
import { showWholeRoom } from '../whole-room';
import { VideoPreviewComponent } from '../video-preview.component';
import { BoardSelection } from './board-selection';
import { WhiteboardInstructionsComponent } from './whiteboard-instructions.component';
import { WhiteboardRequests } from './whiteboard-requests';
import { WhiteboardSelectorComponent } from './whiteboard-selector.component';

/** What the sharing mode says when the whiteboard has a stream of its own. */
const AS_CONTENT_CAMERA = 1;

export interface WhiteboardSetupEnd {
  readonly isSaved: boolean;
  /** What the user has to know of a camera that doesn't stand as before. */
  readonly complaint?: string;
}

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
  /** The setup can go. */
  readonly closed = output<WhiteboardSetupEnd>();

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
  /** Whether leaving would lose something that the user has marked. */
  readonly hasEdits = computed(() => this.work() !== 'close' && !!this.selection()?.hasChanged());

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
      // The area is in the camera by now, and can be saved though it isn't shown.
      if (!this.isOnContentStream())
        await this.showOnMainStream(true).catch((error: unknown) => this.complain('preview', error));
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
      await this.close(true);
    });
  }

  async close(isSaved = false): Promise<void> {
    if (this.work() === 'close') return;
    this.work.set('close');
    const complaint = (await this.camera.putBack()) ? undefined : texts.close;
    if (!this.destroyRef.destroyed) this.closed.emit({ isSaved, complaint });
  }

  private async prepare(): Promise<void> {
    const { camera, devices, whiteboards } = this;
    const id = this.deviceId();
    await camera.whenFree();
    const [whiteboardPosition, sharing, regions] = await Promise.all([
      whiteboards.getWhiteboardPosition(id),
      devices.getDeviceSetting(id, deviceSettingGuids.WHITEBOARD_SHARING_MODE),
      whiteboards.getSensorRegionsAsync(id).catch(() => undefined), // not every camera can tell them
    ]);
    await camera.keep({ whiteboardPosition });
    await showWholeRoom(camera, devices, whiteboards);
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
      this.complain(work, error);
    }
    if (this.work() === work) this.work.set('none');
  }

  private complain(work: 'preview' | 'edit' | 'save', error: unknown): void {
    this.log.error('whiteboard.component', work, error);
    if (this.work() === work && !this.destroyRef.destroyed) this.toasts.alert(texts[work]);
  }
}

const texts = {
  preview: 'Error showing preview. Could not apply new position to device.',
  edit: 'An error accured white processing the operation.',
  save: 'Error saving whiteboard position',
  close: 'An error occured while canceling whiteboard setup',
};
