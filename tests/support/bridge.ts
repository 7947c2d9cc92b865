import { type FrameLocator } from '@playwright/test';
import { type ChannelFailure } from '../../src/shared/contract';

type Values = readonly unknown[];

/** Speaks for the page of a window, over the bridge that the page is given. */
export class Bridge {
  constructor(private readonly window: FrameLocator) {}

  invoke<Result>(channel: string, ...args: Values): Promise<Result> {
    return this.page.evaluate(
      (_page, [name, values]) => appBridge.ipc.invoke(name, ...values) as Promise<never>,
      [channel, args] as const,
    );
  }

  /** Why a request fails; nothing when it doesn't. */
  failure(channel: string, ...args: Values): Promise<ChannelFailure | undefined> {
    return this.page.evaluate(
      (_page, [name, values]) =>
        appBridge.ipc.invoke(name, ...values).then(
          () => undefined,
          (failure) => failure as ChannelFailure,
        ),
      [channel, args] as const,
    );
  }

  send(channel: string, ...args: Values): Promise<void> {
    return this.page.evaluate((_page, [name, values]) => appBridge.ipc.send(name, ...values), [
      channel,
      args,
    ] as const);
  }

  /** What the page hears next on a channel once something has been done. */
  async hears(channel: string, cause: () => Promise<unknown>): Promise<unknown[]> {
    const next = await this.page.evaluateHandle((_page, name) => {
      const message = new Promise<unknown[]>((resolve) =>
        appBridge.ipc.once(name, (_nothing, ...values) => resolve(values)),
      );
      return { message };
    }, channel);
    await cause();
    return next.evaluate(({ message }) => message);
  }

  private get page() {
    return this.window.locator('app-root');
  }
}
