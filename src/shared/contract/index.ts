import { application } from './application';
import { applicationSettings } from './application-settings';
import { bluetooth } from './bluetooth';
import { cameraSettings } from './camera-settings';
import { cameras } from './cameras';
import { type AnsweredUse, type InvokeUse, type PushUse, type SendUse } from './channel';
import { devices } from './devices';
import { general } from './general';
import { network } from './network';
import { platform } from './platform';
import { roomBoundary } from './room-boundary';
import { softphones } from './softphones';
import { support } from './support';
import { updates } from './updates';
import { windows } from './windows';

export { ALLOWED_CHANNELS } from './allowed-channels';
export { type AppBridge, type ChannelFailure, type ChannelListener, type Outcome } from './app-bridge';
export { type NotStored } from './application-settings';
export { type CameraAnswer, type CameraArgument, cameraMethods } from './camera-settings';
export { type ErrorText } from './general';
export { type DiagnosticsProgress } from './support';

/** What each channel carries. */
export const contract = {
  ...general,
  ...windows,
  ...application,
  ...platform,
  ...applicationSettings,
  ...devices,
  ...network,
  ...bluetooth,
  ...updates,
  ...support,
  ...softphones,
  ...roomBoundary,
  ...cameras,
  ...cameraSettings, // last, since it uses two names that are reserved elsewhere
};

export type Contract = typeof contract;
export type Channel = keyof Contract;

type ChannelsWith<Use> = { [C in Channel]: Contract[C] extends Use ? C : never }[Channel];

/** A page asks and waits for the result. */
export type InvokeChannel = ChannelsWith<InvokeUse<unknown[], unknown>>;
/** A page tells. */
export type SendChannel = ChannelsWith<SendUse<unknown[]>>;
/** A page tells, and an answer comes on another channel. */
export type AnsweredChannel = ChannelsWith<{ reply: unknown }>;
/** The service process tells windows. */
export type PushChannel = ChannelsWith<PushUse<unknown[]>>;

/** What a page gives along with a request. */
export type ArgsOf<C extends Channel> =
  Contract[C] extends InvokeUse<infer Args, unknown>
    ? Args
    : Contract[C] extends SendUse<infer Args>
      ? Args
      : never;

export type ResultOf<C extends InvokeChannel> =
  Contract[C] extends InvokeUse<infer _, infer Result> ? Result : never;

/** What windows are told. */
export type PushedOf<C extends PushChannel> = Contract[C] extends PushUse<infer Args> ? Args : never;

type ReplyChannelOf<C extends AnsweredChannel> =
  Contract[C] extends AnsweredUse<infer _, infer Reply> ? Extract<Reply, PushChannel> : never;

/** The arguments of the answer. */
export type ReplyOf<C extends AnsweredChannel> = PushedOf<ReplyChannelOf<C>>;

/** The channel for the answer to a message; some messages decide on it by what they ask. */
export function replyChannelOf(channel: Channel, args: unknown[]): PushChannel | undefined {
  const { reply } = contract[channel] as Partial<AnsweredUse<unknown[], PushChannel>>;
  return typeof reply === 'function' ? reply(...args) : reply;
}
