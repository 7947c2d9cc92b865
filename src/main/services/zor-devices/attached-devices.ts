import type { DeviceType } from '@ostrel/morva-sdk';
import { enumAPIReturnCode } from '@shared/models';

import { within } from '../../helpers/time';
import type { LoggingService } from '../logging/logging.service';
import { idOf } from './device-ids';

/** Names the service in every log line. */
export const SOURCE = 'devices-zortype.service';

/** What a caller is told about an id that no attached device has; the id is put behind it. */
export const notFound = {
  short: 'Device not found with id: ',
  long: 'Device not found with device id: ',
} as const;

/** Pages wait for 30 seconds at least before they call a change failed. One that hasn't begun by then must never be made. */
const TURN_MS = 25_000;
/** No page waits longer than that. */
const CHANGE_MS = 60_000;

/** The attached Zor devices by their ids, each with the connection that speaks for it. */
export class AttachedDevices {
  private readonly devices = new Map<string, DeviceType>();
  private readonly lastWrite = new WeakMap<DeviceType, Promise<unknown>>();

  constructor(private readonly logging: Pick<LoggingService, 'error'>) {}

  get all(): DeviceType[] {
    return [...this.devices.values()];
  }

  /** From now on this connection is asked. */
  add(connection: DeviceType): void {
    this.devices.set(idOf(connection), connection);
  }

  /** One that another connection speaks for stays. */
  remove(connection: DeviceType): void {
    if (this.find(idOf(connection)) === connection) this.devices.delete(idOf(connection));
  }

  find(id: string): DeviceType | undefined {
    return this.devices.get(id);
  }

  findByEsn(esn: string): DeviceType | undefined {
    return this.all.find((device) => device.ESN === esn);
  }

  get(id: string, text: string = notFound.short): DeviceType {
    const device = this.find(id);
    if (!device) throw new Error(`${text}${id}`);
    return device;
  }

  /**
   * Runs work that changes a device's settings after the changes asked for before it. One that nobody waits for any more
   * holds up nobody.
   *
   * @param work writes nothing after its `end`: it could undo a newer change
   */
  inTurn<Result>(device: DeviceType, work: (end: AbortSignal) => Promise<Result>): Promise<Result> {
    const before = this.lastWrite.get(device) ?? Promise.resolve();
    const end = new AbortController();
    const turn = within(TURN_MS, before).then((isFree) => {
      if (!isFree) throw timeout('The device is busy with an earlier change');
      return work(end.signal);
    });
    const change = within(CHANGE_MS, turn).then((isDone) => {
      if (isDone) return turn;
      end.abort(timeout('The device did not answer'));
      throw end.signal.reason;
    });
    this.lastWrite.set(device, Promise.allSettled([before, change]));
    return change;
  }

  logError(operation: string, device: DeviceType, error: unknown): void {
    const detail = error instanceof Error && error.message ? error.message : error;
    this.logging.error(SOURCE, operation, nameOf(device), 'error occurred', detail);
  }
}

const timeout = (text: string): Error =>
  Object.assign(new Error(text), { code: enumAPIReturnCode.Return_Timeout });

export const nameOf = (device: DeviceType): string => `${device.deviceID}[${device.deviceName}]`;
