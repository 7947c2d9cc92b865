import { type CameraState, enumPanDirection, enumTiltDirection, enumZoomDirection } from '@shared/models';
import { type Observable } from 'rxjs';
import * as v from 'valibot';
import { type Clock, systemClock, wait, within } from '../../helpers/time';
import { type DeviceActivityService, type Release } from '../devices/device-activity.service';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { type StorageService } from '../settings/storage.service';
import { storedList } from '../settings/stored-list';
import { writeImageQuality } from './image-quality';

const SOURCE = 'camera-guard.service';
/** What the program itself has changed, for the next run of it. */
const KEY = 'camerasToPutBack';
const storedLoan = v.object({ windowId: v.number(), serialNumber: v.string(), state: v.object({}) });

/** A camera that is busy for a moment refuses, or never answers, what it takes at the next try. */
const TRIES = 3;
const ANSWER_MS = 1_500;
/** One that was just pulled out refuses too, until this is told. */
const PAUSE_MS = 200;
/** All tries have ended by then: nothing else may be written while an update is. */
const UPDATE_MS = 7_000;
/** A camera that was away for longer may have been set by somebody else. */
const AWAY_MS = 120_000;

type Values = Required<CameraState>;
type Item = keyof Values;
type Writers = {
  [Name in Item]: (devices: DevicesService, deviceId: string, value: Values[Name]) => Promise<unknown>;
};

/** What can be put back, and how, in the order in which cameras are told. */
const writers: Writers = {
  isTurning: (devices, id) =>
    Promise.all([
      devices.setPanTiltRelativeActionAsync(id, {
        panDirection: enumPanDirection.stop,
        panSpeed: 1,
        tiltDirection: enumTiltDirection.stop,
        tiltSpeed: 1,
      }),
      devices.setZoomRelativeActionAsync(id, { direction: enumZoomDirection.stop, speed: 1 }),
    ]),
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

/** Pages can send anything. */
const itemsOf = (state: CameraState): Item[] =>
  (Object.keys(writers) as Item[]).filter((item) => state[item] !== undefined);

const pick = (state: CameraState, items: Item[]): CameraState =>
  Object.fromEntries(items.map((item) => [item, state[item]]));

/** Stands for the program itself where it changes a camera. */
const NO_WINDOW = 0;

/** What somebody changes in a camera for a while. */
interface Loan {
  readonly windowId: number;
  readonly serialNumber: string;
  /** How the camera shall stand afterwards. */
  readonly state: CameraState;
}

interface Visit extends Loan {
  readonly deviceId: string;
  /** Until then nothing that acts by itself gets the camera. */
  readonly release: Release;
  /** Under way: whoever else wants the camera back waits for it, and hears whether the camera took everything. */
  end?: Promise<boolean>;
}

/**
 * Puts cameras back as they were before a page changed them. A page sees neither its own crash or reload nor the end
 * of the program, so what it has read is kept here.
 */
export class CameraGuardService {
  private visits: Visit[] = [];
  /** Of cameras that aren't there. */
  private readonly owed: Set<Loan>;
  /** An update keeps a camera away for long, but nobody else sets it meanwhile. */
  private updatedId?: string;

  constructor(
    private readonly devices: DevicesService,
    private readonly logging: Pick<LoggingService, 'warn'>,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
    private readonly deviceActivity: Pick<DeviceActivityService, 'take'>,
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly clock: Clock = systemClock,
  ) {
    this.owed = new Set(storedList<Loan>(storage.getItem(KEY), storedLoan));
    windows.pageLost$.subscribe(({ id }) => void this.putBack({ windowId: id }));
    devices.deviceDetachEvent.subscribe((deviceId) => void this.remember(deviceId));
    devices.deviceAttachEvent.subscribe((device) => this.meetAgain(device));
  }

  get hasToPutBack(): boolean {
    return this.visits.length > 0;
  }

  /** A page is about to change something, and tells how it is. What was told first counts. */
  keep({ windowId, deviceId, state }: Pick<Visit, 'windowId' | 'deviceId' | 'state'>): void {
    const device = this.cameraOf(deviceId);
    if (!device || itemsOf(state).length === 0) return;
    const visit = this.find({ windowId, deviceId }).find(({ end }) => !end);
    if (visit) this.borrow(visit, state);
    else this.begin(windowId, device, state);
  }

  /** What a user has saved is how the camera shall stand afterwards, whoever else changes it just now. */
  saved(deviceId: string, state: CameraState): void {
    for (const visit of this.find({ deviceId })) {
      const items = itemsOf(state).filter((item) => item in visit.state);
      Object.assign(visit.state, pick(state, items));
    }
  }

  /**
   * Without a window or camera, it goes for all of them. Done when the cameras have answered, also to what was put back
   * for another window. False when one of them has refused something.
   */
  async putBack(which: Partial<Visit> = {}): Promise<boolean> {
    const device = this.devices.getDevice(which.deviceId ?? '');
    if (device) this.meetAgain(device); // a page may be quicker than the news that the camera is back
    for (const visit of this.find(which)) void this.end(visit);
    const ends = await Promise.all(this.find({ deviceId: which.deviceId }).map(({ end }) => end));
    return !ends.includes(false);
  }

  /**
   * The camera is away for long while its firmware is written, and nobody is to find it as a page has left it. What the
   * page changes until then is put back after the update.
   */
  async beforeUpdate(deviceId: string): Promise<void> {
    this.updatedId = deviceId;
    const putBack = async () => {
      await this.devices.ordersDone(deviceId);
      await this.write(deviceId, this.stateBefore(deviceId));
    };
    await within(UPDATE_MS, putBack(), this.clock);
  }

  /** However it ended, or if it never began. */
  afterUpdate(): void {
    this.updatedId = undefined;
  }

  /** Changes a camera for the time of some work, which fails if it takes longer than the limit. */
  async during(
    deviceId: string,
    state: CameraState,
    limit: number,
    work: () => Promise<unknown>,
  ): Promise<void> {
    const device = this.cameraOf(deviceId);
    if (!device) throw new Error(`There is no camera ${deviceId} that could be changed`);
    const visit = this.begin(NO_WINDOW, device, state);
    try {
      if (!(await within(limit, work(), this.clock))) throw new Error('The camera does not answer');
    } finally {
      await this.end(visit);
    }
  }

  /** In update mode it has no settings, nor the serial number by which it would be known again. */
  private cameraOf(deviceId: string): DeviceAdapter | undefined {
    const device = this.devices.getDevice(deviceId);
    return device?.isInFirmwareUpdateMode ? undefined : device;
  }

  private find({ windowId, deviceId }: Partial<Visit>): Visit[] {
    return this.visits.filter(
      (visit) =>
        (windowId === undefined || visit.windowId === windowId) &&
        (deviceId === undefined || visit.deviceId === deviceId),
    );
  }

  private begin(windowId: number, device: DeviceAdapter, state: CameraState): Visit {
    const { deviceId, serialNumber } = device;
    const release = this.deviceActivity.take(device);
    const visit = { windowId, deviceId, serialNumber, state: {}, release };
    this.visits.push(visit);
    this.borrow(visit, state);
    return visit;
  }

  /** What somebody else changes just now isn't how the camera was. */
  private borrow(visit: Visit, state: CameraState): void {
    Object.assign(visit.state, pick({ ...state, ...this.stateBefore(visit.deviceId) }, itemsOf(state)));
    this.store();
  }

  /** How the camera was before the first of those who change it just now. */
  private stateBefore(deviceId: string): CameraState {
    return Object.assign({}, ...this.find({ deviceId }).map(({ state }) => state)) as CameraState;
  }

  private end(visit: Visit): Promise<boolean> {
    visit.end ??= this.takeLeave(visit);
    return visit.end;
  }

  private async takeLeave(visit: Visit): Promise<boolean> {
    const { deviceId, state, windowId } = visit;
    await this.devices.ordersDone(deviceId);
    const others = this.find({ deviceId }).filter(({ end }) => !end);
    // What somebody else still changes, the last one puts back.
    const items = itemsOf(state).filter((item) => !others.some((other) => item in other.state));
    const isBack = await this.write(deviceId, pick(state, items));
    // What the program itself has switched off, such as a network, nobody else switches on again.
    this.close(visit, !this.isThere(deviceId) || (!isBack && windowId === NO_WINDOW));
    return isBack;
  }

  /** Its page may leave a camera while that goes: whoever notices first closes the visit. */
  private close(visit: Visit, isOwed: boolean): void {
    if (!this.visits.includes(visit)) return;
    this.visits = this.visits.filter((other) => other !== visit);
    if (isOwed && visit.serialNumber) this.owe(visit);
    this.store();
    visit.release();
  }

  /** A camera keeps what it was told last while it has no power. */
  private owe(visit: Visit): void {
    this.owed.add(visit);
    if (visit.windowId !== NO_WINDOW && visit.deviceId !== this.updatedId)
      this.clock.after(AWAY_MS, () => this.owed.delete(visit));
  }

  /** One that restarts is still the same to its page, which goes on changing it. Any other is a new one when it is back. */
  private async remember(deviceId: string): Promise<void> {
    await this.devices.isBackFromRestart(deviceId);
    if (!this.isThere(deviceId)) for (const visit of this.find({ deviceId })) this.close(visit, true);
  }

  private isThere(deviceId: string): boolean {
    return !!this.devices.getDevice(deviceId);
  }

  /** It may have another id by now. */
  private meetAgain(device: DeviceAdapter): void {
    if (device.isInFirmwareUpdateMode) return;
    for (const loan of this.owed) {
      if (loan.serialNumber !== device.serialNumber) continue;
      this.owed.delete(loan);
      void this.end(this.begin(loan.windowId, device, loan.state));
    }
  }

  /** The program may have ended, in whatever way, before the camera is back. */
  private store(): void {
    const own = [...this.visits, ...this.owed].filter(({ windowId }) => windowId === NO_WINDOW);
    const loans = own.map(({ windowId, serialNumber, state }) => ({ windowId, serialNumber, state }));
    this.storage.keepItems([[KEY, loans]]);
  }

  /**
   * All of it is sent at once: one item that isn't answered must not keep back the others. False when the camera has
   * refused something.
   */
  private async write(deviceId: string, state: CameraState): Promise<boolean> {
    if (!this.isThere(deviceId)) return true;
    const items = itemsOf(state).map((item) => this.writeItem(deviceId, item, (state as Values)[item]));
    const taken = await Promise.all(items);
    return !taken.includes(false) || !this.isThere(deviceId);
  }

  private async writeItem<Name extends Item>(
    deviceId: string,
    item: Name,
    value: Values[Name],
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
