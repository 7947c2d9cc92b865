import * as v from 'valibot';
import { type Clock } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { storedList } from '../settings/stored-list';
import { type Connection } from './connections';

const KEY = 'callsUnderWay';
const storedCall = v.tuple([v.string(), v.number()]);
/** Nobody tells a new run of the program that a call still goes on, nor that it has ended meanwhile. */
const LONGEST_MS = 3 * 3_600_000;

/** The same in the next run of the program. The other connections of a headset come and go without ending its call. */
const keyOf = ({ serialNumber, connectionType }: Connection) => `${serialNumber} ${connectionType}`;

/** Which connections tell of a call. They do so when the line becomes busy or free, and can't be asked. */
export class Calls {
  /** Since when, by the key of the connection; for the next run of the program, too. */
  private readonly remembered: Map<string, number>;
  private readonly busyLines = new Set<Connection>();

  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems'>,
    private readonly clock: Clock,
  ) {
    this.remembered = new Map(storedList<[string, number]>(storage.getItem(KEY), storedCall));
  }

  lineChanged(connection: Connection, isBusy: boolean): void {
    if (isBusy) this.busyLines.add(connection);
    else this.busyLines.delete(connection);
    if (!connection.serialNumber) return;
    if (isBusy) this.remembered.set(keyOf(connection), this.clock.now());
    else if (!this.remembered.delete(keyOf(connection))) return;
    this.storage.keepItems([[KEY, [...this.remembered]]]);
  }

  isOn(connection: Connection): boolean {
    const since = this.remembered.get(keyOf(connection)) ?? -Infinity;
    return this.busyLines.has(connection) || this.clock.now() < since + LONGEST_MS;
  }
}
