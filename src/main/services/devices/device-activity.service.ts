import { enumDeviceBtnType } from '@shared/models';
import { filter, firstValueFrom, merge, Observable, startWith, Subject } from 'rxjs';

import { type Clock, inTime, systemClock, within } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { Calls, type Connection } from './calls';
import { type DevicesService } from './devices.service';
import { type Identified, isSameDevice } from './same-device';

/** A camera that doesn't tell in time whether it films counts as filming. */
const PICTURE_MS = 15_000;
/** Nobody is told when such a camera has found its voice again. */
const ASK_AGAIN_MS = 60_000;
/** A picture takes minutes to reach a base. Whoever has had no answer by then won't get one. */
const WORK_MS = 5 * 60_000;

/** Lets go of a device. Whoever has taken it asks with this whether somebody else is using it, too. */
export type Release = () => void;

interface Partnered extends Identified {
  /** The dongle or base that the device is behind. */
  readonly parentDeviceId?: string;
}

/** Whatever is done to a headset passes its dongle, which must not restart meanwhile. */
const areUsedTogether = (one: Partnered, other: Partnered): boolean =>
  isSameDevice(one, other) || one.parentDeviceId === other.deviceId || other.parentDeviceId === one.deviceId;

type Registry = Pick<DevicesService, 'deviceDetachEvent' | 'getDevice' | 'getDeviceStreamingStatus'>;

/**
 * The one place that knows who is using a device: a call, a picture that is shown, and whoever has taken it, such as an
 * open set-up, an editor or an update. Whatever acts by itself takes a device here right before it touches it.
 */
export class DeviceActivityService {
  /** Emits when a device may have become free: which one, or nothing where it may be any. */
  readonly released$ = new Subject<Partnered | void>();

  private readonly calls: Calls;
  private readonly holders = new Map<Release, Partnered>();
  /** Those of the holders that are at work by themselves. */
  private readonly workers = new Set<Release>();
  /** By window and device: what pages have taken. */
  private readonly pages = new Map<string, { readonly windowId: number; readonly release: Release }>();

  constructor(
    private readonly devices: Registry,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
    storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly clock: Clock = systemClock,
  ) {
    this.calls = new Calls(storage, clock);
    devices.deviceDetachEvent.subscribe((deviceId) => this.released$.next({ deviceId, serialNumber: '' }));
    windows.pageLost$.subscribe(({ id }) => this.pageLost(id));
  }

  // -- calls and pictures

  /** From its first moment on a connection can tell of a call, and nobody can ask for that later. Ends with it. */
  connect(connection: Connection): Release {
    this.calls.add(connection);
    return () => {
      this.calls.remove(connection);
      this.released$.next();
    };
  }

  onDeviceBtnPress(button: enumDeviceBtnType, value: boolean, connection: Connection): void {
    if (button !== enumDeviceBtnType.LineBusy) return;
    this.calls.lineChanged(connection, value);
    if (!value) this.released$.next();
  }

  onVideoStreamStatusChanged(isStreaming: boolean): void {
    if (!isStreaming) this.released$.next();
  }

  // -- taking a device

  /** For people, who need not ask, and for what can't wait. */
  take({ deviceId, serialNumber }: Identified): Release {
    const taken = this.withParent({ deviceId, serialNumber });
    const release = () => {
      if (this.holders.delete(release)) this.released$.next(taken);
    };
    this.holders.set(release, taken);
    return release;
  }

  /**
   * For what the program does to a device by itself: waits until nobody uses the device, and does it alone. Nothing is
   * done to a device that goes before that, nor to one in update mode: both are met anew.
   */
  async whenFree<Result>(deviceId: string, work: () => Promise<Result>): Promise<Result | undefined> {
    if (this.devices.getDevice(deviceId)?.isInFirmwareUpdateMode) return undefined;
    const release = await this.takeWhenFree(deviceId);
    if (!release) return undefined;
    this.workers.add(release);
    try {
      const result = work();
      if (await within(WORK_MS, result, this.clock)) return await result;
      throw new Error('The device does not answer');
    } finally {
      this.workers.delete(release);
      release();
    }
  }

  /** For whoever has taken a device without asking: the program ends what it is doing to it, and begins nothing new. */
  async whenWorkEnds({ deviceId, serialNumber }: Identified): Promise<void> {
    const device = this.withParent({ deviceId, serialNumber });
    const isWorkedOn = () =>
      [...this.workers].some((worker) => areUsedTogether(this.holders.get(worker)!, device));
    await firstValueFrom(
      this.released$.pipe(
        startWith(undefined),
        filter(() => !isWorkedOn()),
      ),
    );
  }

  /** A page has opened or closed something in which a user is busy with the device. It ends with the page, too. */
  usedByPage(windowId: number, deviceId: string, isUsed: boolean): void {
    const key = `${windowId} ${deviceId}`;
    this.pages.get(key)?.release();
    this.pages.delete(key);
    if (!isUsed) return;
    const release = this.take(this.devices.getDevice(deviceId) ?? { deviceId, serialNumber: '' });
    this.pages.set(key, { windowId, release });
  }

  // -- asking

  async isDeviceBusy(deviceId: string): Promise<boolean> {
    const device = this.devices.getDevice(deviceId);
    if (!device) return false;
    // Some video bars can't tell whether they film.
    const canTell =
      device.isVideoSupported && (!device.isAndroidVideoBar || device.isAndroidVideoBarStreaming);
    const isFilming = canTell && !this.isInUse(device) && (await this.isFilming(deviceId));
    return isFilming || this.isInUse(device); // somebody may have begun meanwhile
  }

  /**
   * The same without a question to the camera: for the moment right before a device is touched.
   * @param own what the asker itself has taken doesn't count
   */
  isInUse({ deviceId, serialNumber }: Identified, own?: Release): boolean {
    const device = this.withParent({ deviceId, serialNumber });
    const isTaken = [...this.holders].some(
      ([holder, taken]) => holder !== own && areUsedTogether(taken, device),
    );
    return isTaken || this.isInCall(device);
  }

  isInCall(device: Identified): boolean {
    return this.calls.has(device);
  }

  /** Nothing when the device goes before it is free. */
  private async takeWhenFree(deviceId: string): Promise<Release | undefined> {
    let device: Partnered | undefined;
    while ((device = this.devices.getDevice(deviceId))) {
      const chance = this.nextChance(device); // it may be released while the camera is asked
      const isBusy = await this.isDeviceBusy(deviceId);
      const isThere = this.devices.getDevice(deviceId) === device;
      if (isThere && !isBusy && !this.isInUse(device)) return this.take(device);
      await chance;
    }
    return undefined;
  }

  /** Hundreds of devices may be waited for at once: whoever waits for another one isn't woken. */
  private async nextChance(device: Partnered): Promise<void> {
    const released$ = this.released$.pipe(filter((one) => !one || areUsedTogether(one, device)));
    const later$ = new Observable<void>((told) => this.clock.after(ASK_AGAIN_MS, () => told.next()));
    await firstValueFrom(merge(released$, later$));
  }

  private async isFilming(deviceId: string): Promise<boolean> {
    try {
      return await inTime(PICTURE_MS, this.devices.getDeviceStreamingStatus(deviceId), true, this.clock);
    } catch {
      return true;
    }
  }

  private withParent(device: Identified): Partnered {
    return { ...device, parentDeviceId: this.devices.getDevice(device.deviceId)?.parentDeviceId };
  }

  private pageLost(windowId: number): void {
    for (const [key, page] of this.pages) {
      if (page.windowId !== windowId) continue;
      this.pages.delete(key);
      page.release();
    }
  }
}
