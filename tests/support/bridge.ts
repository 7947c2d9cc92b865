import { type FrameLocator } from '@playwright/test';
import {
  type AnsweredChannel,
  type ArgsOf,
  type ChannelFailure,
  type InvokeChannel,
  type PushChannel,
  type PushedOf,
  type ReplyOf,
  type ResultOf,
  type SendChannel,
} from '@shared/contract';

/** What is answered, also on a channel of its own. */
type AskedChannel = InvokeChannel | AnsweredChannel;
type AnswerOf<Channel extends AskedChannel> = Channel extends InvokeChannel
  ? ResultOf<Channel>
  : Channel extends AnsweredChannel
    ? ReplyOf<Channel>
    : never;

/** Speaks for the page of a window, over the bridge that the page is given. */
export class Bridge {
  constructor(private readonly window: FrameLocator) {}

  invoke<Channel extends AskedChannel>(
    channel: Channel,
    ...args: ArgsOf<Channel>
  ): Promise<AnswerOf<Channel>> {
    return this.page.evaluate(
      (_page, [name, values]) => appBridge.ipc.invoke(name, ...values) as Promise<never>,
      [channel, args] as const,
    );
  }

  /** Why a request fails; nothing when it doesn't. */
  failure<Channel extends AskedChannel>(
    channel: Channel,
    ...args: ArgsOf<Channel>
  ): Promise<ChannelFailure | undefined> {
    return this.page.evaluate(
      (_page, [name, values]) =>
        appBridge.ipc.invoke(name, ...values).then(
          () => undefined,
          (failure) => failure as ChannelFailure,
        ),
      [channel, args] as const,
    );
  }

  send<Channel extends SendChannel>(channel: Channel, ...args: ArgsOf<Channel>): Promise<void> {
    return this.page.evaluate((_page, [name, values]) => appBridge.ipc.send(name, ...values), [
      channel,
      args,
    ] as const);
  }

  /** What the page hears next on a channel once something has been done. */
  async hears<Channel extends PushChannel>(
    channel: Channel,
    cause: () => Promise<unknown>,
  ): Promise<PushedOf<Channel>> {
    const next = await this.page.evaluateHandle((_page, name) => {
      const message = new Promise<unknown[]>((resolve) =>
        appBridge.ipc.once(name, (_nothing, ...values) => resolve(values)),
      );
      return { message };
    }, channel);
    await cause();
    return (await next.evaluate(({ message }) => message)) as PushedOf<Channel>;
  }

  /** Writes down what the page hears on a channel from now on. */
  async listen<Channel extends PushChannel>(channel: Channel): Promise<() => Promise<PushedOf<Channel>[]>> {
    const heard = await this.page.evaluateHandle((_page, name) => {
      const messages: unknown[][] = [];
      appBridge.ipc.on(name, (_nothing, ...values) => messages.push(values));
      return messages;
    }, channel);
    return () => heard.jsonValue() as Promise<PushedOf<Channel>[]>;
  }

  /** The user picks a file; answers where it lies for the program. */
  pick(name: string, content: Buffer): Promise<string> {
    return this.page.evaluate(
      (_page, [fileName, bytes]) => {
        const file = new File([Uint8Array.from(atob(bytes), (byte) => byte.charCodeAt(0))], fileName);
        return appBridge.webUtils.getPathForFile(file);
      },
      [name, content.toString('base64')] as const,
    );
  }

  private get page() {
    return this.window.locator('app-root');
  }
}
