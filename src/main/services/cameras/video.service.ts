/*
 * Stands between the pages and the cameras: it offers the settings, and lines up the previews that
 * want the same stream. Requests, takeovers and endings change the lines in previews, and after
 * such a change followPreviews must run, so that the camera is held as in use exactly while a
 * preview is active. A detached device and a lost page go the same way. Streaming changes are
 * written to the device, then told to the active previews, the windows and the activity service.
 */
import { enumStreamRequest, type enumStreamType } from '@shared/models';
import { type Observable } from 'rxjs';
import { type DeviceEventsSender } from '../windows/device-events-sender';
import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { type DeviceActivityService, type Release } from '../devices/device-activity.service';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { type VideoPluginService } from './video-plugin.service';
import { cameraSettings } from './camera-settings';
import { PreviewLines } from './preview-lines';

const SOURCE = 'video.service';

/** The pages' way to the cameras: their settings, and whose turn it is to show a camera's stream. */
export class VideoService {
  readonly settings: ReturnType<typeof cameraSettings>;
  private readonly previews: PreviewLines;
  /** By camera: those that pages show. Some video bars can't tell it. */
  private readonly shown = new Map<string, Release>();

  constructor(
    private readonly logging: Pick<LoggingService, 'info'>,
    private readonly devices: DevicesService,
    private readonly deviceEvents: Pick<DeviceEventsSender, 'deviceStreamingUpdated'>,
    private readonly windowEvents: Pick<
      WindowEventsSenderService,
      'pauseStream' | 'streamReady' | 'previewStreamUpdated'
    >,
    videoPlugin: Pick<VideoPluginService, 'eventEmitter'>,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
    private readonly deviceActivity: Pick<DeviceActivityService, 'onVideoStreamStatusChanged' | 'take'>,
  ) {
    this.settings = cameraSettings(devices);
    this.previews = new PreviewLines(windowEvents);
    // The lines have to go first: followPreviews looks at what is still active, and would
    // otherwise keep hold of a camera that is gone.
    devices.deviceDetachEvent.subscribe((deviceId) => {
      this.previews.forget(deviceId);
      this.followPreviews(deviceId);
    });
    windows.pageLost$.subscribe(({ id }) => {
      this.previews.leaveWithWindow(id);
      // Entries may be removed during this loop, which a Map allows. A camera that another window
      // still shows keeps its hold.
      for (const deviceId of this.shown.keys()) this.followPreviews(deviceId);
    });
    videoPlugin.eventEmitter.on('onStreamingStatusUpdate', (devicePath, { isStreaming }) =>
      this.onStreamChanged(devicePath, isStreaming),
    );
  }

  requestStream(
    deviceId: string,
    type: enumStreamType,
    previewId: string,
    windowId: number,
  ): enumStreamRequest {
    // The preview joins the line even if the answer is OCCUPIED, so it can be called later. Asking
    // again when already first counts as first.
    const isFirst = this.previews.join(deviceId, type, { id: previewId, windowId });
    this.followPreviews(deviceId);
    const isFree = isFirst && !this.isUsedElsewhere(deviceId, type);
    return isFree ? enumStreamRequest.READY : enumStreamRequest.OCCUPIED;
  }

  /** Takes the stream over from whoever shows it. */
  addStream(
    deviceId: string,
    type: enumStreamType,
    previewId: string,
    isNewWindow: boolean,
    windowId: number,
  ): void {
    this.previews.takeOver(deviceId, type, { id: previewId, windowId }, isNewWindow);
    this.followPreviews(deviceId);
  }

  endStream(deviceId: string, type: enumStreamType, previewId: string): void {
    this.previews.leave(deviceId, type, previewId);
    this.followPreviews(deviceId);
  }

  getActivePreview(deviceId: string, type: enumStreamType): string | undefined {
    return this.previews.first(deviceId, type);
  }

  onStreamChanged(deviceId: string, isStreaming: boolean): void {
    const device = this.devices.getDevice(deviceId);
    // An update can name a device that is not in the list; there is nothing to change or tell
    // then.
    if (!device) return;
    this.logging.info(SOURCE, 'onStreamingStatusUpdate', deviceId, isStreaming ? 'STREAMING' : 'IDLE');
    // A device without a status gets one. It is kept on the device, where isUsedElsewhere looks
    // for it at the next request.
    const status = (device.streamingStatus ??= { isStreaming });
    status.isStreaming = isStreaming;
    for (const previewId of this.previews.active(deviceId))
      this.windowEvents.previewStreamUpdated(status, previewId);
    this.deviceEvents.deviceStreamingUpdated(deviceId, status);
    this.deviceActivity.onVideoStreamStatusChanged(isStreaming);
  }

  /**
   * Brings the hold on a camera in line with its previews, and can be called at any time. If a
   * ends while b waits, b is active at once, so the camera stays held without a gap. When the last
   * one ends, the hold is released and its entry removed.
   */
  private followPreviews(deviceId: string): void {
    const release = this.shown.get(deviceId);
    const isShown = this.previews.active(deviceId).length > 0;
    if (isShown === !!release) return;
    this.shown.delete(deviceId);
    release?.();
    const device = isShown && this.devices.getDevice(deviceId);
    // A device that can't be found is not entered, so a later call tries again.
    if (device) this.shown.set(deviceId, this.deviceActivity.take(device));
  }

  /**
   * Only desk cameras film for one program at a time. While this program shows another stream of the camera, that it
   * films tells nothing about this one.
   */
  private isUsedElsewhere(deviceId: string, type: enumStreamType): boolean {
    if (this.previews.hasLineBeside(deviceId, type)) return false;
    const camera = this.devices.getDevice(deviceId);
    // An unknown camera counts as free, and so does a room camera, even while it films.
    return !!camera && !camera.isZorDevice && !!camera.streamingStatus?.isStreaming;
  }
}
