import { type CameraState } from '@shared/models';
import { type Observable } from 'rxjs';
import { within } from '../../helpers/time';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { writeImageQuality } from './image-quality';

const SOURCE = 'camera-guard.service';

/** A camera that is busy for a moment refuses, or never answers, what it takes at the next try. */
const TRIES = 3;
const ANSWER_MS = 1_500;

type Values = Required<CameraState>;
type Writers = {
  [Item in keyof Values]: (
    devices: DevicesService,
    deviceId: string,
    value: Values[Item],
  ) => Promise<unknown>;
};

/** What can be put back, and how. */
const writers: Writers = {
  panTilt: (devices, id, position) => devices.setPanTiltAsync(id, position),
  zoom: (devices, id, zoom) => devices.setZoomAsync(id, zoom),
  videoMode: (devices, id, mode) => devices.setVideoModeAsync(id, mode),
  isHdrEnabled: (devices, id, isOn) => devices.videoHDREnableAsync(id, isOn),
  imageQuality: writeImageQuality,
  whiteboardPosition: (devices, id, position) => devices.setWhiteboardPosition(id, position),
  isWhiteboardOnMainStream: (devices, id, isOn) => devices.setWhiteboardOnMainStreamAsync(id, isOn),
  isPanoramaInSingleStream: (devices, id, isOn) => devices.setPanoForSingleStreamMode(id, isOn),
};

/** A page that changes a camera for a while. */
interface Visit {
  readonly windowId: number;
  readonly deviceId: string;
  readonly serialNumber?: string;
  /** How the camera shall stand afterwards. */
  readonly state: CameraState;
  /** Under way: whoever else wants the camera back waits for it. */
  end?: Promise<void>;
}

/**
 * Puts cameras back as they were before a page changed them. A page sees neither its own crash or reload nor the end
 * of the program, so what it has read is kept here.
 */
export class CameraGuardService {
  private visits: Visit[] = [];
  /** What cameras didn't get back because they were pulled out, by their serial number. */
  private readonly owed = new Map<string, Visit>();

  constructor(
    private readonly devices: DevicesService,
    private readonly logging: Pick<LoggingService, 'warn'>,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
  ) {
    windows.pageLost$.subscribe(({ id }) => void this.putBack({ windowId: id }));
    devices.deviceAttachEvent.subscribe((device) => void this.meetAgain(device));
  }

  /** Takes the place of what the window has told before about the camera. */
  keep(visit: Visit): void {
    const { windowId, deviceId } = visit;
    const former = this.find({ windowId, deviceId }).filter(({ end }) => !end);
    const { serialNumber } = this.devices.getDevice(deviceId) ?? {};
    this.visits = [...this.visits.filter((other) => !former.includes(other)), { ...visit, serialNumber }];
  }

  /**
   * Without a window or camera, it goes for all of them. Done when the cameras have answered, also to what was put back
   * for another window.
   */
  async putBack(which: Partial<Visit> = {}): Promise<void> {
    for (const visit of this.find(which)) visit.end ??= this.end(visit);
    await Promise.all(this.find({ deviceId: which.deviceId }).map(({ end }) => end));
  }

  private find({ windowId, deviceId }: Partial<Visit>): Visit[] {
    return this.visits.filter(
      (visit) =>
        (windowId === undefined || visit.windowId === windowId) &&
        (deviceId === undefined || visit.deviceId === deviceId),
    );
  }

  /** All of it is sent at once, in the page's order: one item that isn't answered must not keep back the others. */
  private async end(visit: Visit): Promise<void> {
    const { deviceId, state } = visit;
    await this.devices.ordersDone(deviceId);
    const items = this.devices.getDevice(deviceId) ? (Object.keys(state) as (keyof Values)[]) : [];
    await Promise.all(items.map((item) => this.write(deviceId, item, (state as Values)[item])));
    this.visits = this.visits.filter((other) => other !== visit);
    if (visit.serialNumber && !this.devices.getDevice(deviceId)) this.owed.set(visit.serialNumber, visit);
  }

  /** A camera keeps what it was told last while it has no power; it may come back under another id. */
  private async meetAgain({ deviceId, serialNumber }: DeviceAdapter): Promise<void> {
    const visit = this.owed.get(serialNumber);
    if (!visit) return;
    this.owed.delete(serialNumber);
    this.keep({ ...visit, deviceId, end: undefined });
    await this.putBack({ windowId: visit.windowId, deviceId });
  }

  private async write<Item extends keyof Values>(
    deviceId: string,
    item: Item,
    value: Values[Item],
  ): Promise<void> {
    for (let tries = TRIES; tries > 0; tries--) {
      try {
        if (await within(ANSWER_MS, writers[item](this.devices, deviceId, value))) return;
      } catch (error) {
        this.logging.warn(SOURCE, deviceId, `${item} could not be put back`, error);
      }
    }
  }
}
