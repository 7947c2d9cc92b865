import { DestroyRef, Injectable, inject } from '@angular/core';
import {
  type AnsweredChannel,
  type ArgsOf,
  type ChannelFailure,
  type ChannelListener,
  type InvokeChannel,
  type PushChannel,
  type PushedOf,
  type ReplyOf,
  type ResultOf,
  type SendChannel,
} from '@shared/contract';
import { appBridge } from './app-bridge';
import { failAfter } from './fail-after';
import { limitOf } from './time-limits';

/**
 * The one way from a page to the service process. `@shared/contract` tells what each channel carries. Whoever asks
 * gets an answer or an error within the channel's time limit.
 */
@Injectable({ providedIn: 'root' })
export class IpcWrapperService {
  /** A request; settles with the handler's result or fails with its error. */
  invoke<Channel extends InvokeChannel>(
    channel: Channel,
    ...args: ArgsOf<Channel>
  ): Promise<ResultOf<Channel>> {
    return request(channel, args);
  }

  /**
   * A question whose answer has a channel of its own. What comes back is the answer to this very question, as the
   * list of its arguments.
   */
  ask<Channel extends AnsweredChannel>(
    channel: Channel,
    ...args: ArgsOf<Channel>
  ): Promise<ReplyOf<Channel>> {
    return request(channel, args);
  }

  send<Channel extends SendChannel>(channel: Channel, ...args: ArgsOf<Channel>): void {
    appBridge().ipc.send(channel, ...args);
  }

  /**
   * Hears every message on the channel until the returned function is called. In a constructor it also ends with
   * the component or service that is being created; elsewhere pass its `DestroyRef`.
   */
  on<Channel extends PushChannel>(
    channel: Channel,
    listener: (...args: PushedOf<Channel>) => void,
    owner: DestroyRef | null = currentOwner(),
  ): () => void {
    const wrapped: ChannelListener = (_nothing, ...args) =>
      listener(...(args as unknown[] as PushedOf<Channel>));
    appBridge().ipc.on(channel, wrapped);
    const stop = () => appBridge().ipc.off(channel, wrapped);
    const forget = owner?.onDestroy(stop);
    return () => {
      stop();
      forget?.();
    };
  }
}

function request<Result>(channel: AnsweredChannel | InvokeChannel, args: unknown[]): Promise<Result> {
  const answer = appBridge().ipc.invoke(channel, ...args) as Promise<Result>;
  return failAfter(
    limitOf(channel),
    channel,
    answer.catch((failure: ChannelFailure) => {
      // The bridge can pass on plain records only; callers expect to catch errors.
      throw Object.assign(new Error(failure.message), failure);
    }),
  );
}

function currentOwner(): DestroyRef | null {
  try {
    return inject(DestroyRef);
  } catch {
    return null; // called later than the constructor
  }
}
