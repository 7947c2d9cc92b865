import { type CameraState } from '@shared/models';
import { type Observable } from 'rxjs';
import { type Clock, systemClock, wait, within } from '../../helpers/time';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { writeImageQuality } from './image-quality';

const SOURCE = 'camera-guard.service';

/** A camera that is busy for a moment refuses, or never answers, what it takes at the next try. */
const TRIES = 3;
const ANSWER_MS = 1_500;
/** One that was just pulled out refuses too, until this is told. */
const PAUSE_MS = 200;
/** A camera that was away for longer may have been set by somebody else. */
const AWAY_MS = 120_000;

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
  isPanoramaInSingleStream: async (devices, id, isOn) => {
    await devices.setPanoForSingleStreamMode(id, isOn); // doesn't tell whether the camera refused
    if ((await devices.getPanoForSingleStreamModeEnabled(id)) !== isOn) throw new Error('It stays as it was');
  },
  isEthernetOn: (devices, id, isOn) => devices.enableEthernetAsync(id, isOn),
  isWlanOn: (devices, id, isOn) => devices.enableWLANAsync(id, isOn),
};

/** Stands for the program itself where it changes a camera. */
const NO_WINDOW = 0;

/** A page that changes a camera for a while. */
interface Visit {
  readonly windowId: number;
  readonly deviceId: string;
  readonly serialNumber?: string;
  /** How the camera shall stand afterwards. */
  readonly state: CameraState;
  /** Under way: whoever else wants the camera back waits for it, and hears whether the camera took everything. */
  end?: Promise<boolean>;
}

/**
 * Puts cameras back as they were before a page changed them. A page sees neither its own crash or reload nor the end
 * of the program, so what it has read is kept here.
 */
export class CameraGuardService {
  private visits: Visit[] = [];
  /** Of cameras that were pulled out meanwhile. */
  private readonly owed = new Set<Visit>();

  constructor(
    private readonly devices: DevicesService,
    private readonly logging: Pick<LoggingService, 'warn'>,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
    private readonly clock: Clock = systemClock,
  ) {
    windows.pageLost$.subscribe(({ id }) => void this.putBack({ windowId: id }));
    devices.deviceDetachEvent.subscribe((deviceId) => this.remember(deviceId));
    devices.deviceAttachEvent.subscribe((device) => this.meetAgain(device));
  }

  get hasToPutBack(): boolean {
    return this.visits.length > 0;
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
   * for another window. False when one of them has refused something.
   */
  async putBack(which: Partial<Visit> = {}): Promise<boolean> {
    for (const visit of this.find(which)) visit.end ??= this.end(visit);
    const ends = await Promise.all(this.find({ deviceId: which.deviceId }).map(({ end }) => end));
    return !ends.includes(false);
  }

  /** Changes a camera for the time of some work, which fails if it takes longer than the limit. */
  async during(
    deviceId: string,
    state: CameraState,
    limit: number,
    work: () => Promise<unknown>,
  ): Promise<void> {
    this.keep({ windowId: NO_WINDOW, deviceId, state });
    try {
      if (!(await within(limit, work(), this.clock))) throw new Error('The camera does not answer');
    } finally {
      await this.putBack({ windowId: NO_WINDOW, deviceId });
    }
  }

  private find({ windowId, deviceId }: Partial<Visit>): Visit[] {
    return this.visits.filter(
      (visit) =>
        (windowId === undefined || visit.windowId === windowId) &&
        (deviceId === undefined || visit.deviceId === deviceId),
    );
  }

  /** All of it is sent at once, in the page's order: one item that isn't answered must not keep back the others. */
  private async end(visit: Visit): Promise<boolean> {
    const { deviceId, state } = visit;
    await this.devices.ordersDone(deviceId);
    const items = this.devices.getDevice(deviceId) ? (Object.keys(state) as (keyof Values)[]) : [];
    const taken = await Promise.all(items.map((item) => this.write(deviceId, item, (state as Values)[item])));
    this.visits = this.visits.filter((other) => other !== visit);
    return !taken.includes(false) || !this.devices.getDevice(deviceId);
  }

  /** A camera keeps what it was told last while it has no power, and may be back before its page has closed. */
  private remember(deviceId: string): void {
    for (const visit of this.find({ deviceId })) {
      this.visits = this.visits.filter((other) => other !== visit);
      if (!visit.serialNumber) continue;
      this.owed.add(visit);
      // What the program itself has switched off, such as a network, nobody else switches on again.
      if (visit.windowId !== NO_WINDOW) this.clock.after(AWAY_MS, () => this.owed.delete(visit));
    }
  }

  /** It may have another id by now. */
  private meetAgain({ deviceId, serialNumber }: DeviceAdapter): void {
    for (const owed of [...this.owed].filter((visit) => visit.serialNumber === serialNumber)) {
      this.owed.delete(owed);
      const visit: Visit = { ...owed, deviceId };
      this.visits.push(visit);
      visit.end = this.end(visit);
    }
  }

  private async write<Item extends keyof Values>(
    deviceId: string,
    item: Item,
    value: Values[Item],
  ): Promise<boolean> {
    for (let tries = TRIES; tries > 0; tries--) {
      try {
        if (await within(ANSWER_MS, writers[item](this.devices, deviceId, value))) return true;
      } catch (error) {
        this.logging.warn(SOURCE, deviceId, `${item} could not be put back`, error);
        await wait(PAUSE_MS);
      }
    }
    return false;
  }
}
