import {
  type AnsweredChannel,
  type ArgsOf,
  type InvokeChannel,
  type ReplyOf,
  type ResultOf,
  type SendChannel,
} from '@shared/contract';
import { type WindowQuery } from '@shared/models';
import { type Asker } from '../channels/asker';
import { messageOf } from '../helpers/failures';

export type Work<Args extends unknown[], Result> = (...args: Args) => Result | Promise<Result>;

/** How the log tells of a failure. One whose answer says what went wrong needs no line. */
export type Report = 'told' | { error: string } | { warn: string };

/** Work whose failure has an answer too. */
export interface Safe<Args extends unknown[], Answer> {
  readonly work: Work<Args, Answer>;
  readonly otherwise: (error: unknown) => Answer;
  readonly report?: Report;
  /** Windows that hear the answer besides the one that asked. */
  readonly audience?: WindowQuery;
}

/** Work that depends on which page asks. */
export interface ByAsker<Args extends unknown[], Result> {
  readonly byAsker: (asker: Asker, ...args: Args) => Result | Promise<Result>;
}

/** What answers the channels. A row gets what the page sends, and the contract says what that is. */
export type Handlers = {
  [C in InvokeChannel]?:
    Work<ArgsOf<C>, ResultOf<C>> | Safe<ArgsOf<C>, ResultOf<C>> | ByAsker<ArgsOf<C>, ResultOf<C>>;
} & {
  [C in AnsweredChannel]?: Safe<ArgsOf<C>, ReplyOf<C>>;
} & {
  [C in Exclude<SendChannel, AnsweredChannel>]?: Work<ArgsOf<C>, unknown> | ByAsker<ArgsOf<C>, unknown>;
};

/** What went wrong, where an empty text would say that nothing did. */
export const reasonOf = (error: unknown): string => messageOf(error) || 'error';

/** A request whose failure looks like a result. */
export const orElse = <Args extends unknown[], Result>(
  otherwise: Result,
  work: Work<Args, Result>,
  report?: Report,
): Safe<Args, Result> => ({ work, otherwise: () => otherwise, report });

/** A request that answers what went wrong, or an empty text. */
export const errorText = <Args extends unknown[]>(work: Work<Args, unknown>): Safe<Args, string> => ({
  work: async (...args) => {
    await work(...args);
    return '';
  },
  otherwise: reasonOf,
});

/** One value. */
export const reply = <Args extends unknown[], Value>(
  otherwise: Value,
  work: Work<Args, Value>,
  report?: Report,
): Safe<Args, [Value]> => ({
  work: async (...args) => [await work(...args)],
  otherwise: () => [otherwise],
  report,
});

/** Whether it went well. */
export const replyDone = <Args extends unknown[]>(
  work: Work<Args, unknown>,
  report?: Report,
): Safe<Args, [boolean]> => ({
  work: async (...args) => {
    await work(...args);
    return [true];
  },
  otherwise: () => [false],
  report,
});

/** Nothing, or what went wrong. */
export const replyError = <Args extends unknown[]>(
  work: Work<Args, unknown>,
): Safe<Args, [error?: string]> => ({
  work: async (...args) => {
    await work(...args);
    return [];
  },
  otherwise: (error) => [reasonOf(error)],
  report: 'told',
});

/** One value, or what went wrong in the second place. */
export const replyOrError = <Args extends unknown[], Value>(
  work: Work<Args, Value>,
): Safe<Args, [value?: Value, error?: string]> => ({
  work: async (...args) => [await work(...args)],
  otherwise: (error) => [undefined, reasonOf(error)],
  report: 'told',
});
