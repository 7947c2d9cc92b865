/*
 * Sends messages straight to the page once its first dom-ready has come, and until then queues
 * them in their order.
 */
import { type PushChannel, type PushedOf } from '@shared/contract';
import { type WebContents } from 'electron';

/** Holds the messages to a page until the page is there to hear them. */
export class WindowMessageBroker {
  private ready = false;
  private queue: [channel: string, ...args: unknown[]][] = [];

  constructor(private readonly page: WebContents) {
    page.on('dom-ready', () => this.deliver());
  }

  message<C extends PushChannel>(channel: C, ...args: PushedOf<C>): void {
    if (this.page.isDestroyed()) return;
    if (this.ready) this.page.send(channel, ...args);
    else this.queue.push([channel, ...args]);
  }

  private deliver(): void {
    this.ready = true;
    const held = this.queue;
    // Emptied before the sending, so the dom-ready of a later load finds nothing to send a second
    // time.
    this.queue = [];
    for (const [channel, ...args] of held) this.page.send(channel, ...args);
  }
}
