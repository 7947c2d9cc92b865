import { Injectable, inject } from '@angular/core';
import { VideoStreamingEvents } from '@shared/events';
import {
  type StreamingStatus,
  enumDeviceFeature,
  enumStreamRequest,
  enumStreamType,
  enumVideoStreamType,
} from '@shared/models';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { LoggingService } from '../window/logging.service';
import { CameraError, enumCameraError } from './camera-errors';
import { videoInputsOf } from './video-inputs';
import { DevicesService } from '../devices/devices.service';

/** One place on a page where a stream of a camera is shown. */
export interface Preview {
  readonly id: string;
  readonly deviceId: string;
  readonly deviceName: string;
  readonly streamType: enumStreamType;
  /** Without one the picture comes as the camera gives it. */
  readonly aspectRatio?: number;
  readonly height?: number;
}

/** What a preview is told. Of all the previews of a stream, in whichever window, one at a time may show it. */
export interface PreviewListener {
  onReady(): void;
  /** Another preview has taken the stream over, maybe in a window of its own. */
  onPaused(isInNewWindow: boolean): void;
  /** Somebody, or nobody any longer, takes the camera's picture. Only the preview whose turn it is hears it. */
  onStreaming(isStreaming: boolean): void;
}

/** The pictures of cameras, as this window shares them with others. */
@Injectable({ providedIn: 'root' })
export class StreamsService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly devices = inject(DevicesService);
  private readonly log = inject(LoggingService);
  private readonly listeners = new Map<string, PreviewListener>();

  constructor() {
    const { PausePreviewStream, PreviewStreamReady, PreviewStreamUpdated } = VideoStreamingEvents;
    this.ipc.on(PreviewStreamReady, (id) => this.listeners.get(id)?.onReady());
    this.ipc.on(PausePreviewStream, (id, isNewWindow) => this.listeners.get(id)?.onPaused(isNewWindow));
    this.ipc.on(PreviewStreamUpdated, (status, id) =>
      this.listeners.get(id)?.onStreaming((JSON.parse(status) as StreamingStatus).isStreaming),
    );
  }

  follow({ id }: Preview, listener: PreviewListener): void {
    this.listeners.set(id, listener);
  }

  /** The preview takes the stream over from whichever shows it. */
  async addStream({ deviceId, id, streamType }: Preview, isNewWindow: boolean): Promise<void> {
    await this.ipc.invoke(VideoStreamingEvents.AddDeviceStream, deviceId, streamType, id, isNewWindow);
  }

  /** The next preview in line gets its turn. A window that closes needn't tell. */
  endStream({ deviceId, id, streamType }: Preview): void {
    this.listeners.delete(id);
    this.ipc.send(VideoStreamingEvents.EndDeviceStream, deviceId, streamType, id);
  }

  /**
   * The camera's picture, if it is the preview's turn; fails with a `CameraError`. A camera that has just been
   * connected or let go may need some time: `patienceMs` tells for how long to try.
   */
  async getStreamByDeviceId(
    preview: Preview,
    patienceMs: number,
    givenUp: AbortSignal,
  ): Promise<MediaStream> {
    const { deviceId, id, streamType } = preview;
    const answer = await this.ipc.invoke(VideoStreamingEvents.RequestDeviceStream, deviceId, streamType, id);
    if (answer === enumStreamRequest.OCCUPIED) throw new CameraError(enumCameraError.DEVICE_OCCUPIED);
    if (answer === enumStreamRequest.ERROR) throw new CameraError(enumCameraError.DEVICE_ERROR);
    for (let pauseMs = 500; ; pauseMs = 2 * pauseMs + 500) {
      try {
        return await this.open(preview);
      } catch (error) {
        if (pauseMs > patienceMs || givenUp.aborted) throw error;
      }
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
      givenUp.throwIfAborted();
    }
  }

  /** Another program uses the camera. It streams for our own previews as well. */
  async isStreamOccupied(deviceId: string, streamTypes: readonly enumStreamType[]): Promise<boolean> {
    const previews = await this.activePreviews(deviceId, streamTypes);
    return !previews.length && this.devices.getDeviceStreamingStatus(deviceId);
  }

  /** Another window shows the camera, or, if none does, another program. */
  async streamUsedOutsideWindow(deviceId: string, streamTypes: readonly enumStreamType[]): Promise<boolean> {
    const previews = await this.activePreviews(deviceId, streamTypes);
    return previews.length
      ? previews.some((id) => !this.listeners.has(id))
      : this.devices.getDeviceStreamingStatus(deviceId).catch(() => false);
  }

  /** Of the program's windows: those whose turn it is. */
  private async activePreviews(deviceId: string, streamTypes: readonly enumStreamType[]): Promise<string[]> {
    const previews = await Promise.all(
      streamTypes.map((type) => this.ipc.invoke(VideoStreamingEvents.GetActiveStreamId, deviceId, type)),
    );
    return previews.flatMap((id) => id ?? []);
  }

  private async open(preview: Preview): Promise<MediaStream> {
    const inputs = await this.getUvcDevices(preview);
    if (inputs.length === 0) throw new CameraError(enumCameraError.NO_DEVICE);
    if (inputs.length > 1) throw new CameraError(enumCameraError.MULTIPLE_DEVICES);
    try {
      // Exactly this one: otherwise the browser may choose another camera.
      const video = { deviceId: { exact: inputs[0].deviceId }, ...shapeOf(preview) };
      return await navigator.mediaDevices.getUserMedia({ video, audio: false });
    } catch (error) {
      this.log.warn('streams.service', `"${inputs[0].label}" gives no picture`, error);
      throw new CameraError(reasonOf(error));
    }
  }

  private async getUvcDevices(preview: Preview): Promise<MediaDeviceInfo[]> {
    const { deviceId, deviceName, streamType } = preview;
    const { Content, Panoramic } = enumVideoStreamType;
    const stream = streamType === enumStreamType.Main ? Panoramic : Content;
    const [inputs, streamName, isAndroidVideoBar] = await Promise.all([
      navigator.mediaDevices.enumerateDevices(),
      this.devices.getVideoStreamName(deviceId, stream).catch(() => undefined),
      this.devices.isFeatureSupported(deviceId, enumDeviceFeature.AndroidVideo).catch(() => false),
    ]);
    const found = videoInputsOf(inputs, { deviceName, streamName, streamType, isAndroidVideoBar });
    const labelsOf = (some: readonly MediaDeviceInfo[]) =>
      some.filter(({ kind }) => kind === 'videoinput').map(({ label }) => label);
    this.log[found.length === 1 ? 'debug' : 'warn']('streams.service', 'getUvcDevices', {
      inputs: labelsOf(inputs),
      rule: streamName ? 'stream-name' : 'device-name-fallback',
      name: streamName ?? deviceName,
      matches: labelsOf(found),
    });
    return found;
  }
}

const shapeOf = ({ aspectRatio, height }: Preview): MediaTrackConstraints =>
  aspectRatio ? { aspectRatio: { exact: aspectRatio }, height: { min: 180, ideal: height } } : {};

/** The browser gives this name to a camera that another program holds; one that is forbidden has another. */
const reasonOf = (error: unknown): enumCameraError =>
  (error as Error).name === 'NotReadableError'
    ? enumCameraError.DEVICE_OCCUPIED
    : enumCameraError.DEVICE_UNAVAILABLE;
