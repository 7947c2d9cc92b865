/*
 * Decides whether a settings dialog that needs the camera may open, and answers with a notice to
 * show or with undefined when nothing stands in the way. refusalOf() looks up the check by the
 * dialog's name and runs it; the checks ask the streams service or the device itself. A check that
 * fails with an error ends in the "does not answer" notice, so callers get a refusal instead of a
 * rejection.
 */
import { Injectable, inject } from '@angular/core';
import { EditButtonTypes, type SerializedDevice, deviceSettingGuids, enumStreamType } from '@shared/models';
import { type Question, notice } from '../../../controls/dialogs/questions.service';
import { LoggingService } from '../../../window/logging.service';
import { DevicesService } from '../../devices.service';
import { StreamsService } from '../../../video/streams.service';
import { type SettingDialogName } from './setting-dialogs';

type Refusal = Question<void>;
type Check = (device: SerializedDevice) => Promise<Refusal | undefined>;

const cameraInUse = notice(
  'Setup not possible right now',
  'The video stream is being used somewhere else.',
  'The video should be free and not used on a video call or similar.',
);
const noAnswer = notice(
  'Setup not possible right now',
  'The device does not answer. Disconnect it and connect it again.',
);
const fieldOfViewNeeded = notice(
  'Field of view must be 180°',
  'The field of view must be set to 180° before you can set up the whiteboard view. Go to the Field of view setting in Camera settings and set it to 180°.',
);

/** A camera that somebody else looks through can't be set up. */
@Injectable({ providedIn: 'root' })
export class CameraChecksService {
  private readonly devices = inject(DevicesService);
  private readonly streams = inject(StreamsService);
  private readonly log = inject(LoggingService);

  /**
   * Dialogs without an entry have no check and open freely. The arrow functions keep `this`, which
   * bare method references would lose.
   */
  private readonly checks: Partial<Record<SettingDialogName, Check>> = {
    [EditButtonTypes.PTZPreset1]: (device) => this.checkPicture(device),
    [EditButtonTypes.PTZPreset2]: (device) => this.checkPicture(device),
    [EditButtonTypes.ImageQuality]: (device) => this.checkPicture(device),
    [EditButtonTypes.WhiteboardSetup]: (device) => this.checkWhiteboard(device),
    [EditButtonTypes.RoomBoundarySetup]: (device) => this.checkStreaming(device, 'An Roomwise'),
  };

  /** Why the dialog can't be opened now. */
  async refusalOf(dialog: SettingDialogName, device: SerializedDevice): Promise<Refusal | undefined> {
    try {
      // The await matters: without it a rejected check would slip past the catch below.
      return await this.checks[dialog]?.(device);
    } catch (error) {
      this.log.warn('camera-checks.service', dialog, error);
      return noAnswer;
    }
  }

  private async checkPicture(device: SerializedDevice): Promise<Refusal | undefined> {
    const { deviceId, isAndroidVideoBar, isAndroidVideoBarStreaming } = device;
    const { Main, Content } = enumStreamType;
    // Some video bars can't tell whether they stream.
    if (isAndroidVideoBar && !isAndroidVideoBarStreaming) return undefined;
    // One occupied stream of the two is treated like both: the service gives a single answer for
    // the pair.
    return (await this.streams.isStreamOccupied(deviceId, [Main, Content])) ? cameraInUse : undefined;
  }

  /** A whiteboard can be marked only while the camera sees the whole room. */
  async checkFieldOfView(deviceId: string): Promise<Refusal | undefined> {
    // A failed read becomes null and so raises no objection, unlike a failed streaming query,
    // which refusalOf() turns into `noAnswer`.
    const view = await this.devices.getDeviceSetting(deviceId, deviceSettingGuids.FOV).catch(() => null);
    // The first option is taken as the widest view. If its key is 0, a current value of 1 is
    // refused and 0 passes; without options there is no refusal.
    const widest = view?.listKeyValue?.[0];
    return widest && view.currValue !== widest.key ? fieldOfViewNeeded : undefined;
  }

  private async checkWhiteboard(device: SerializedDevice): Promise<Refusal | undefined> {
    // The streaming query runs only once the field of view is fine, so the user is told of one
    // obstacle at a time.
    return (await this.checkFieldOfView(device.deviceId)) ?? this.checkStreaming(device, 'A whiteboard');
  }

  /**
   * `what` opens the sentence of the notice, so it needs its article and a capital letter.
   */
  private async checkStreaming(
    { deviceId, deviceName }: SerializedDevice,
    what: string,
  ): Promise<Refusal | undefined> {
    if (!(await this.devices.getDeviceStreamingStatus(deviceId))) return undefined;
    // The icon comes after the spread, so it wins over one that the notice may bring along.
    return {
      ...notice(`${what} cannot be set up when the ${deviceName} is in use.`),
      icon: 'exclamation',
    };
  }
}
