import { type CameraState } from '@shared/models';
import { type Observable } from 'rxjs';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { writeImageQuality } from './image-quality';

const SOURCE = 'camera-guard.service';

/** A camera that is busy for a moment refuses what it takes at the next try. */
const TRIES = 3;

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
  /** How the camera shall stand afterwards. */
  readonly state: CameraState;
}

/**
 * Puts cameras back as they were before a page changed them. A page sees neither its own crash or reload nor the end
 * of the program, so what it has read is kept here.
 */
export class CameraGuardService {
  private visits: Visit[] = [];

  constructor(
    private readonly devices: DevicesService,
    private readonly logging: Pick<LoggingService, 'warn'>,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
  ) {
    windows.pageLost$.subscribe(({ id }) => void this.putBack({ windowId: id }));
  }

  /** Takes the place of what the window has told before about the camera. */
  keep(visit: Visit): void {
    this.visits = [...this.without(visit), visit];
  }

  /** Done when the cameras have answered. Without a window or camera, it goes for all of them. */
  async putBack(which: Partial<Pick<Visit, 'windowId' | 'deviceId'>> = {}): Promise<void> {
    const staying = this.without(which);
    const ending = this.visits.filter((visit) => !staying.includes(visit));
    this.visits = staying;
    await Promise.all(ending.map((visit) => this.end(visit)));
  }

  private without({ windowId, deviceId }: Partial<Visit>): Visit[] {
    return this.visits.filter(
      (visit) =>
        visit.windowId !== (windowId ?? visit.windowId) || visit.deviceId !== (deviceId ?? visit.deviceId),
    );
  }

  /** All of it is sent at once, in the page's order: one item that isn't answered must not keep back the others. */
  private async end({ deviceId, state }: Visit): Promise<void> {
    await this.devices.ordersDone(deviceId);
    if (!this.devices.getDevice(deviceId)) return;
    const items = Object.keys(state) as (keyof Values)[];
    await Promise.all(items.map((item) => this.write(deviceId, item, (state as Values)[item])));
  }

  private async write<Item extends keyof Values>(
    deviceId: string,
    item: Item,
    value: Values[Item],
  ): Promise<void> {
    for (let tries = TRIES; tries > 0; tries--) {
      try {
        await writers[item](this.devices, deviceId, value);
        return;
      } catch (error) {
        this.logging.warn(SOURCE, deviceId, `${item} could not be put back`, error);
      }
    }
  }
}
