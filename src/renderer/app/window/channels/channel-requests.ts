import { inject } from '@angular/core';
import {
  type AnsweredChannel,
  type ArgsOf,
  type InvokeChannel,
  type ReplyOf,
  type ResultOf,
  type SendChannel,
} from '@shared/contract';
import { IpcWrapperService } from './ipc-wrapper.service';

/** The record that a channel carries in place of separate arguments. */
type RecordOf<Channel extends InvokeChannel> = ArgsOf<Channel> extends [infer Fields] ? Fields : never;

type AnsweredWith<Reply extends unknown[]> = {
  [Channel in AnsweredChannel]: Required<ReplyOf<Channel>> extends Reply ? Channel : never;
}[AnsweredChannel];
/** The answer says whether it was done. */
type OrderedChannel = AnsweredWith<[boolean]>;
/** The answer is empty, or the reason why nothing was done. */
type ToldChannel = {
  [Channel in AnsweredWith<[string]>]: [] extends ReplyOf<Channel> ? Channel : never;
}[AnsweredWith<[string]>];

/**
 * For services whose methods are channels by another name: each is a row.
 *
 *   readonly getZoom = this.asking(VideoModeEvents.GetZoom);
 */
export abstract class ChannelRequests {
  protected readonly ipc = inject(IpcWrapperService);

  /** The result of the handler. */
  protected invoking<Channel extends InvokeChannel>(channel: Channel) {
    return (...args: ArgsOf<Channel>): Promise<ResultOf<Channel>> => this.ipc.invoke(channel, ...args);
  }

  /** The same where the channel takes one record: callers give its fields one after another. */
  protected invokingWith<Channel extends InvokeChannel, const Keys extends (keyof RecordOf<Channel>)[]>(
    channel: Channel,
    ...keys: Keys
  ) {
    return (
      ...values: { [Index in keyof Keys]: RecordOf<Channel>[Keys[Index]] }
    ): Promise<ResultOf<Channel>> => {
      const fields = Object.fromEntries(keys.map((key, index) => [key, values[index]]));
      return this.ipc.invoke(channel, ...([fields] as unknown[] as ArgsOf<Channel>));
    };
  }

  /** The first argument of the answer; a second one is the reason why there is none. */
  protected asking<Channel extends Exclude<AnsweredChannel, ToldChannel>>(channel: Channel) {
    return async (...args: ArgsOf<Channel>): Promise<NonNullable<ReplyOf<Channel>[0]>> => {
      const [value, failure] = await this.ipc.ask(channel, ...args);
      if (failure) throw errorOf(failure);
      return value as NonNullable<ReplyOf<Channel>[0]>;
    };
  }

  /** Done, unless the answer holds a reason why not. */
  protected telling<Channel extends ToldChannel>(channel: Channel) {
    return async (...args: ArgsOf<Channel>): Promise<void> => {
      const [failure] = await this.ipc.ask(channel, ...args);
      if (failure) throw errorOf(failure);
    };
  }

  /** Done, if the answer says so. */
  protected ordering<Channel extends OrderedChannel>(channel: Channel) {
    return async (...args: ArgsOf<Channel>): Promise<void> => {
      const [isDone] = await this.ipc.ask(channel, ...args);
      if (!isDone) throw new Error(`"${channel}" was refused`);
    };
  }

  protected sending<Channel extends SendChannel>(channel: Channel) {
    return (...args: ArgsOf<Channel>): void => this.ipc.send(channel, ...args);
  }
}

const errorOf = (failure: unknown): Error =>
  failure instanceof Error
    ? failure
    : new Error(typeof failure === 'string' ? failure : ((failure as Error).message ?? String(failure)));
