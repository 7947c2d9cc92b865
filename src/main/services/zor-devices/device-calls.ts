import type { DeviceType } from '@ostrel/morva-sdk';

import { codeOf } from '../../helpers/failures';
import { type AttachedDevices } from './attached-devices';

/** A method of the device that is answered later. */
export type DeviceMethod = {
  [Name in keyof DeviceType]-?: DeviceType[Name] extends (...args: never[]) => Promise<unknown>
    ? Name
    : never;
}[keyof DeviceType];

export type ArgumentsOf<Method extends DeviceMethod> = Parameters<DeviceType[Method]>;
export type AnswerOf<Method extends DeviceMethod> = Awaited<ReturnType<DeviceType[Method]>>;

export interface Refusal {
  /** As a rule the device's {code, message}. */
  readonly reason: unknown;
  /** The call could not even be started. */
  readonly atOnce: boolean;
  log(): void;
}

/** What the caller meets when a device refuses: it gives the answer to use instead, or throws. */
type OnRefusal<Instead> = (refusal: Refusal) => Instead;

export const rethrow: OnRefusal<never> = ({ reason, log }) => {
  log();
  throw reason;
};

export const codeOnly: OnRefusal<never> = ({ reason, log }) => {
  log();
  throw codeOf(reason);
};

export const passOn: OnRefusal<never> = ({ reason }) => {
  throw reason;
};

/** A refusal is the caller's to tell; a device that doesn't know the call has no value. */
export const passOnIfStarted: OnRefusal<undefined> = ({ reason, atOnce, log }) => {
  if (!atOnce) throw reason;
  log();
};

export const answer =
  <Value>(value: Value): OnRefusal<Value> =>
  ({ log }) => {
    log();
    return value;
  };

export const failWith =
  (value: unknown): OnRefusal<never> =>
  ({ log }) => {
    log();
    throw value;
  };

/** A row: an operation of the service that is one call on the device, with the arguments unchanged. */
interface DeviceCall<Args extends unknown[], Result> {
  readonly method: DeviceMethod;
  readonly onRefusal: OnRefusal<unknown>;
  readonly isAction?: boolean;
  readonly texts?: Texts;
  /** Type only. */
  readonly carries?: (...args: Args) => Result;
}

interface Texts {
  /** Stands in the log where the operation's own name isn't used. */
  readonly logAs?: string;
  /** Comes before the id of a device that isn't attached. */
  readonly notFound?: string;
}

export const ask = <Method extends DeviceMethod, Instead>(
  method: Method,
  onRefusal: OnRefusal<Instead>,
  texts?: Texts,
): DeviceCall<ArgumentsOf<Method>, AnswerOf<Method> | Instead> => ({ method, onRefusal, texts });

/** A call whose answer, if the device gives one, means nothing to the caller. */
export const tell = <Method extends DeviceMethod>(
  method: Method,
  onRefusal: OnRefusal<unknown> = rethrow,
  texts?: Texts,
): DeviceCall<ArgumentsOf<Method>, void> => ({ method, onRefusal, texts, isAction: true });

type Rows = Readonly<Record<string, DeviceCall<never, unknown>>>;

export type Operations<Table extends Rows> = {
  readonly [Name in keyof Table]: Table[Name] extends DeviceCall<infer Args, infer Result>
    ? (id: string, ...args: Args) => Promise<Result>
    : never;
};

/** Turns rows into operations on the attached device with the given id. */
export function operationsOf<Table extends Rows>(devices: AttachedDevices, rows: Table): Operations<Table> {
  const operations = Object.entries(rows).map(([name, row]) => [
    name,
    async (id: string, ...args: unknown[]) =>
      run(devices, row.texts?.logAs ?? name, row, devices.get(id, row.texts?.notFound), args),
  ]);
  return Object.fromEntries(operations) as Operations<Table>;
}

async function run(
  devices: AttachedDevices,
  operation: string,
  row: DeviceCall<never, unknown>,
  device: DeviceType,
  args: unknown[],
): Promise<unknown> {
  let atOnce = true;
  try {
    const started = (device[row.method] as (...args: unknown[]) => Promise<unknown>)(...args);
    atOnce = false;
    const value = await started;
    return row.isAction ? undefined : value;
  } catch (reason) {
    return row.onRefusal({ reason, atOnce, log: () => devices.logError(operation, device, reason) });
  }
}
