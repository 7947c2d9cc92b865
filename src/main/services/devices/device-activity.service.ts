import { enumDeviceBtnType } from '@shared/models';
import { filter, firstValueFrom, merge, Observable, startWith, Subject } from 'rxjs';

import { type Clock, inTime, systemClock, within } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { Calls } from './calls';
import { type Connection, connectionsSharedWith } from './connections';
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

/**
 * What a device is taken for:
 * - use: by people, who needn't ask
 * - work: what the program does by itself
 * - firmware: that is written to it, and even people have to keep off
 */
type Purpose = 'use' | 'work' | 'firmware';

interface Holder {
  readonly purpose: Purpose;
  /** The device, and whatever is used together with it. */
  readonly devices: readonly Identified[];
}

const shareAny = (some: readonly Identified[], others: readonly Identified[]): boolean =>
  some.some((one) => others.some((other) => isSameDevice(one, other)));

type Registry = Pick<DevicesService, 'deviceDetachEvent' | 'getDevice' | 'getDeviceStreamingStatus'>;

/**
 * The one place that knows who is using a device: a call, a picture that is shown, and whoever has taken it, such as an
 * open set-up, an editor or an update. Whatever acts by itself takes a device here right before it touches it. A headset
 * is used together with its dongle and all that is behind it.
 */
export class DeviceActivityService {
  /** Emits when devices may have become free: which ones, or nothing where it may be any. */
  readonly released$ = new Subject<readonly Identified[] | void>();

  private readonly connections = new Set<Connection>();
  private readonly calls: Calls;
  private readonly holders = new Map<Release, Holder>();
  /** By window and device: what pages have taken. */
  private readonly pages = new Map<string, { readonly windowId: number; readonly release: Release }>();

  constructor(
    private readonly devices: Registry,
    windows: { readonly pageLost$: Observable<{ readonly id: number }> },
    storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly clock: Clock = systemClock,
  ) {
    this.calls = new Calls(storage, clock);
    devices.deviceDetachEvent.subscribe((deviceId) => this.released$.next([{ deviceId, serialNumber: '' }]));
    windows.pageLost$.subscribe(({ id }) => this.pageLost(id));
  }

  // -- calls and pictures

  /** From its first moment on a connection can tell of a call, and nobody can ask for that later. Ends with it. */
  connect(connection: Connection): Release {
    this.connections.add(connection);
    return () => {
      this.calls.lineChanged(connection, false);
      this.connections.delete(connection);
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

  /**
   * For people, who need not ask, and for what can't wait.
   * @param others are used together with the device, too, though nobody can see that just now
   */
  take(device: Identified, purpose: Purpose = 'use', others: readonly Identified[] = []): Release {
    const devices = [...this.usedWith(device), ...others];
    const release = () => {
      if (this.holders.delete(release)) this.released$.next(devices);
    };
    this.holders.set(release, { purpose, devices });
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
    try {
      const result = work();
      if (await within(WORK_MS, result, this.clock)) return await result;
      throw new Error('The device does not answer');
    } finally {
      release();
    }
  }

  /** For whoever has taken a device without asking: the program ends what it is doing to it, and begins nothing new. */
  async whenWorkEnds(device: Identified): Promise<void> {
    const devices = this.usedWith(device);
    await firstValueFrom(
      this.released$.pipe(
        startWith(undefined),
        filter(() => !this.isTaken(devices, (holder) => holder.purpose === 'work')),
      ),
    );
  }

  /** A page has opened or closed something in which a user is busy with the device. It ends with the page, too. */
  usedByPage(windowId: number, deviceId: string, isUsed: boolean): void {
    const key = `${windowId} ${deviceId}`;
    this.pages.get(key)?.release();
    this.pages.delete(key);
    if (isUsed) this.pages.set(key, { windowId, release: this.take(this.identify(deviceId)) });
  }

  // -- asking

  async isDeviceBusy(deviceId: string): Promise<boolean> {
    const device = this.devices.getDevice(deviceId);
    if (!device) return false;
    if (device.isRestarting) return true; // what is begun now would be cut off
    // Some video bars can't tell whether they film. A page that shows their picture has taken them.
    const canTell =
      device.isVideoSupported && (!device.isAndroidVideoBar || device.isAndroidVideoBarStreaming);
    const isFilming = canTell && !this.isInUse(device) && (await this.isFilming(deviceId));
    return isFilming || this.isInUse(device); // somebody may have begun meanwhile
  }

  /**
   * The same without a question to the camera: for the moment right before a device is touched.
   * @param own what the asker itself has taken doesn't count
   */
  isInUse(device: Identified, own?: Release): boolean {
    const isOthers = (_holder: Holder, release: Release) => release !== own;
    return this.isTaken(this.usedWith(device), isOthers) || this.isInCall(device);
  }

  isInCall(device: Identified): boolean {
    return connectionsSharedWith(device, this.connections).some((one) => this.calls.isOn(one));
  }

  /** Firmware is being written to it, or through it to another one: a restart would leave that one broken. */
  isBeingUpdated(deviceId: string): boolean {
    return this.isTaken(this.usedWith(this.identify(deviceId)), ({ purpose }) => purpose === 'firmware');
  }

  /** What can't be used side by side with the device: itself, and whatever shares its dongle or base. */
  usedWith({ deviceId, serialNumber }: Identified): Identified[] {
    const device = { deviceId, serialNumber };
    return [device, ...connectionsSharedWith(device, this.connections)];
  }

  private isTaken(
    devices: readonly Identified[],
    counts: (holder: Holder, release: Release) => boolean,
  ): boolean {
    return [...this.holders].some(
      ([release, holder]) => counts(holder, release) && shareAny(holder.devices, devices),
    );
  }

  /** Nothing when the device goes before it is free. */
  private async takeWhenFree(deviceId: string): Promise<Release | undefined> {
    let device: Identified | undefined;
    while ((device = this.devices.getDevice(deviceId))) {
      const chance = this.nextChance(device); // it may be released while the camera is asked
      const isBusy = await this.isDeviceBusy(deviceId);
      const isThere = this.devices.getDevice(deviceId) === device;
      if (isThere && !isBusy && !this.isInUse(device)) return this.take(device, 'work');
      await chance;
    }
    return undefined;
  }

  /** Hundreds of devices may be waited for at once: whoever waits for another one isn't woken. */
  private async nextChance(device: Identified): Promise<void> {
    const devices = this.usedWith(device);
    const released$ = this.released$.pipe(filter((released) => !released || shareAny(released, devices)));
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

  /** One that has just gone, such as for a restart, is known by its id alone. */
  private identify(deviceId: string): Identified {
    return this.devices.getDevice(deviceId) ?? { deviceId, serialNumber: '' };
  }

  private pageLost(windowId: number): void {
    for (const [key, page] of this.pages) {
      if (page.windowId !== windowId) continue;
      this.pages.delete(key);
      page.release();
    }
  }
}
