/**
 * How a channel's row is written. A row tells each use of the channel's wire name; a name that carries messages
 * both ways has several uses, spread into one row:
 *
 *   [EventsDescriptor.OpenWindow]: invoke<[type: WindowType, showIfExists: boolean], number>(),
 *   [DeviceManagementEvents.GetName]: send<[deviceId: string]>().answeredOn(DeviceManagementEvents.Name),
 *   [DeviceManagementEvents.Name]: push<[name: string]>(),
 *   [BrowserWindowEvents.SetCriticalState]: { ...send<[on: boolean]>(), ...push<[on: boolean]>() },
 *
 * The argument and result types live in the type of the row only; at run time a row says which uses exist.
 */
export interface InvokeUse<Args extends unknown[], Result> {
  readonly invoke: { readonly args: Args; readonly result: Result };
}

export interface SendUse<Args extends unknown[]> {
  readonly send: { readonly args: Args };
}

export interface AnsweredUse<Args extends unknown[], Reply extends string> extends SendUse<Args> {
  readonly reply: ReplyChoice<Args, Reply>;
}

/** The channel that carries the answer back, or how the arguments decide on it. */
export type ReplyChoice<Args extends unknown[], Reply extends string> =
  Reply | ((...args: Args) => Reply | undefined);

export interface PushUse<Args extends unknown[]> {
  readonly push: { readonly args: Args };
}

interface SendRow<Args extends unknown[]> extends SendUse<Args> {
  answeredOn<Reply extends string>(reply: ReplyChoice<Args, Reply>): AnsweredUse<Args, Reply>;
}

const used = {} as never;

/** A page asks and waits for the result. */
export const invoke = <Args extends unknown[] = [], Result = void>(): InvokeUse<Args, Result> => ({
  invoke: used,
});

/** A page tells; an answer, if there is one, travels on a reply channel. */
export const send = <Args extends unknown[] = []>(): SendRow<Args> =>
  Object.defineProperty({ send: used } as unknown as SendRow<Args>, 'answeredOn', {
    enumerable: false, // so that a spread row holds its uses only
    value: (reply: unknown) => ({ send: used, reply }),
  });

/** The service process tells windows: an event, a page context or the answer to a `send`. */
export const push = <Args extends unknown[] = []>(): PushUse<Args> => ({ push: used });

/** The name is kept for old peers; nobody sends on it, or nobody listens. */
export const reserved = { reserved: true } as const;
