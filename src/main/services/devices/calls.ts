import * as v from 'valibot';
import { type Clock } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { storedList } from '../settings/stored-list';
import { type Identified } from './same-device';

const KEY = 'callsUnderWay';
const storedCall = v.tuple([v.string(), v.number()]);
/** Nobody tells a new run of the program that a call still goes on, nor that it has ended meanwhile. */
const LONGEST_MS = 3 * 3_600_000;

/** One way in which a device is connected to the computer. */
export interface Connection extends Identified {
  /** The dongle or base that the device is behind. */
  readonly parentDeviceId?: string;
  readonly connectionType?: number;
}

/** The same in the next run of the program. The other connections of a headset come and go without ending its call. */
const keyOf = ({ serialNumber, connectionType }: Connection) => `${serialNumber} ${connectionType}`;

/** Which devices are in a call. A device tells when its line becomes busy or free, and can't be asked. */
export class Calls {
  private readonly connections = new Set<Connection>();
  /** Since when, by the key of the connection that tells; for the next run of the program, too. */
  private readonly remembered: Map<string, number>;
  private readonly busyLines = new Set<Connection>();

  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly clock: Clock,
  ) {
    this.remembered = new Map(storedList<[string, number]>(storage.getItem(KEY), storedCall));
  }

  add(connection: Connection): void {
    this.connections.add(connection);
  }

  /** Its call, if there was one, ends with it. */
  remove(connection: Connection): void {
    this.lineChanged(connection, false);
    this.connections.delete(connection);
  }

  lineChanged(connection: Connection, isBusy: boolean): void {
    if (isBusy) this.busyLines.add(connection);
    else this.busyLines.delete(connection);
    if (!connection.serialNumber) return;
    if (isBusy) this.remembered.set(keyOf(connection), this.clock.now());
    else if (!this.remembered.delete(keyOf(connection))) return;
    this.storage.keepItems([[KEY, [...this.remembered]]]);
  }

  /**
   * A call belongs to the headset: any of its connections may tell of it, and so may the dongle or base behind one. It
   * keeps the dongle busy, too.
   */
  has(device: Identified): boolean {
    const all = [...this.connections];
    const own = all.filter((connection) => connection.deviceId === device.deviceId);
    const partners = all.filter((other) =>
      own.some((one) => one.parentDeviceId === other.deviceId || other.parentDeviceId === one.deviceId),
    );
    return [...own, ...partners].some((one) => this.busyLines.has(one) || this.isRemembered(one));
  }

  private isRemembered(connection: Connection): boolean {
    return this.clock.now() < (this.remembered.get(keyOf(connection)) ?? -Infinity) + LONGEST_MS;
  }
}
