import {
  type ChannelListener,
  type InvokeChannel,
  type PushChannel,
  type PushedOf,
  type ResultOf,
} from '@shared/contract';
import { Observable, type Subscriber } from 'rxjs';
import { appBridge } from './app-bridge';

/** The argument list of every message on the channel, while subscribed. */
export const fromOnIpcEvent = <Channel extends PushChannel>(
  channel: Channel,
): Observable<PushedOf<Channel>> => new Observable((subscriber) => listen(channel, subscriber));

/** The answer to `loadChannel`, as a list of one, and then the argument list of every message on `updateChannel`. */
export const fromIpcEvent = <Load extends InvokeChannel, Update extends PushChannel = never>(
  loadChannel: Load,
  updateChannel?: Update,
): Observable<[ResultOf<Load>] | PushedOf<Update>> =>
  new Observable((subscriber) => {
    const stop = updateChannel && listen(updateChannel, subscriber);
    appBridge()
      .ipc.invoke(loadChannel)
      .then(
        (value) => {
          subscriber.next([value as ResultOf<Load>]);
          if (!updateChannel) subscriber.complete();
        },
        (failure) => subscriber.error(failure),
      );
    return stop;
  });

function listen<Channel extends PushChannel>(
  channel: Channel,
  subscriber: Subscriber<PushedOf<Channel>>,
): () => void {
  const listener: ChannelListener = (_nothing, ...args) =>
    subscriber.next(args as unknown[] as PushedOf<Channel>);
  appBridge().ipc.on(channel, listener);
  return () => appBridge().ipc.off(channel, listener);
}
