import { signal } from '@angular/core';
import { type Preview, type PreviewListener, type StreamsService } from './streams.service';
import { CameraError, enumCameraError } from './camera-errors';

export type Picture =
  | { readonly step: 'loading' }
  | { readonly step: 'showing'; readonly stream: MediaStream }
  | { readonly step: 'stopped'; readonly reason: enumCameraError };

/** A preview may take its stream over from the others. They tell their users when it went to a window of its own. */
export type TakeOver = 'no' | 'here' | 'as-window';

/** A camera that has shown its picture before is waited for. */
const PATIENCE_MS = 5000;
/** A camera that passes from one preview to the next reports an idle moment. */
const IDLE_MOMENT_MS = 300;
/** A camera notices that nobody watches it any more. */
const NOTICING_MS = 3000;
/** How long others may take to let go of a camera that has been taken over from them. */
const LETTING_GO_MS = 1000;

/** The picture of one preview: opens it, gives it away when it is another's turn, and brings it back. */
export class CameraStream implements PreviewListener {
  private readonly state = signal<Picture>({ step: 'loading' });
  readonly picture = this.state.asReadonly();

  private attempt = new AbortController();
  private isTrying = false;
  /** The camera has become free since the attempt began. */
  private isFreed = false;
  private isOurTurn = true;
  private patienceMs = 0;
  /** Somebody else needs the camera unused, and is told when it is. */
  private onIdle?: () => void;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly streams: Pick<
      StreamsService,
      'follow' | 'addStream' | 'endStream' | 'getStreamByDeviceId'
    >,
    private readonly preview: Preview,
    private readonly takeOver: TakeOver = 'no',
  ) {
    streams.follow(preview, this);
    void this.load();
  }

  onReady(): void {
    this.isOurTurn = true;
    if (this.picture().step !== 'showing') void this.load();
  }

  onPaused(isInNewWindow: boolean): void {
    const { DEVICE_USED_IN_APP, PREVIEW_PAUSED } = enumCameraError;
    this.isOurTurn = false;
    this.letGo();
    this.state.set({ step: 'stopped', reason: isInNewWindow ? DEVICE_USED_IN_APP : PREVIEW_PAUSED });
  }

  onStreaming(isStreaming: boolean): void {
    if (!this.isOurTurn) return;
    if (this.onIdle) return isStreaming ? undefined : this.onIdle();
    this.isFreed = !isStreaming;
    if (this.isTrying) return;
    if (this.picture().step !== 'showing') {
      if (!isStreaming) void this.load();
      return;
    }
    clearTimeout(this.timer);
    if (!isStreaming) this.timer = setTimeout(() => void this.load(), IDLE_MOMENT_MS);
  }

  async load(): Promise<void> {
    this.letGo();
    this.state.set({ step: 'loading' });
    const { signal: givenUp } = this.attempt;
    const isFirst = this.patienceMs === 0;
    this.isTrying = true;
    this.isFreed = false;
    try {
      if (isFirst && this.takeOver !== 'no')
        await this.streams.addStream(this.preview, this.takeOver === 'as-window');
      // Whoever asks for the picture stands in line for it, and a preview that has ended would never leave.
      givenUp.throwIfAborted();
      const stream = await this.streams.getStreamByDeviceId(this.preview, this.patienceMs, givenUp);
      if (givenUp.aborted) return stop(stream);
      this.show(stream, givenUp);
    } catch (error) {
      if (!givenUp.aborted) this.fail(error, isFirst);
    }
  }

  /** Lets go of the camera while it is used otherwise. Another preview may take it over meanwhile. */
  async lend(use: () => Promise<void>): Promise<void> {
    const isShowing = this.picture().step === 'showing';
    this.letGo();
    this.state.set({ step: 'stopped', reason: enumCameraError.PREVIEW_PAUSED });
    const { signal: givenUp } = this.attempt;
    const isIdle = new Promise<void>((resolve) => (this.onIdle = resolve));
    this.timer = setTimeout(() => this.onIdle?.(), isShowing ? NOTICING_MS : 0);
    await isIdle;
    try {
      await use();
    } finally {
      if (!givenUp.aborted) void this.load();
    }
  }

  end(): void {
    this.letGo();
    this.streams.endStream(this.preview);
  }

  private show(stream: MediaStream, givenUp: AbortSignal): void {
    this.settle();
    // The camera was unplugged or has restarted.
    for (const track of stream.getVideoTracks())
      track.addEventListener('ended', () => void this.load(), { signal: givenUp });
    givenUp.addEventListener('abort', () => stop(stream));
    this.state.set({ step: 'showing', stream });
  }

  private fail(error: unknown, isFirst: boolean): void {
    const { isFreed } = this;
    this.settle();
    if (isFreed) return void this.load();
    const reason = error instanceof CameraError ? error.code : enumCameraError.DEVICE_ERROR;
    const complain = () => this.state.set({ step: 'stopped', reason });
    const isBeingLetGo = isFirst && this.takeOver !== 'no' && reason === enumCameraError.DEVICE_OCCUPIED;
    if (isBeingLetGo) this.timer = setTimeout(complain, LETTING_GO_MS);
    else complain();
  }

  private settle(): void {
    this.isTrying = false;
    this.patienceMs = PATIENCE_MS;
  }

  private letGo(): void {
    clearTimeout(this.timer);
    this.attempt.abort();
    this.attempt = new AbortController();
    this.isTrying = false;
    this.onIdle?.();
    this.onIdle = undefined;
  }
}

const stop = (stream: MediaStream): void => stream.getTracks().forEach((track) => track.stop());
