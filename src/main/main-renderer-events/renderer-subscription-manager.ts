import { type Channel, contract, type PushChannel, type PushedOf, replyChannelOf } from '@shared/contract';
import { type LoggingService } from '../services/logging/logging.service';
import { type WindowService } from '../services/window.service';
import { type Asker } from './asker';
import { answerRequests, hearMessages } from './channels';
import { type Handlers, type Report, type Safe, type Work } from './handlers';

export const source = 'window-events.service';

type AnyWork = Work<unknown[], unknown>;
type AnySafe = Safe<unknown[], unknown>;

/**
 * Puts handlers behind their channels, in the way that the contract tells for each. A message that has an answer can
 * also be sent as a request: the answer, as the list of what the reply channel would carry, then finds the page's own
 * request.
 */
export class RendererSubscriptionManager {
  constructor(
    private readonly windows: Pick<WindowService, 'query' | 'message'>,
    private readonly logging: Pick<LoggingService, 'warn' | 'error'>,
  ) {}

  register(handlers: Handlers): this {
    const entries = Object.entries(handlers) as [Channel, AnyWork | AnySafe][];
    for (const [channel, handler] of entries) {
      if (typeof handler === 'function') this.addWork(channel, handler);
      else this.addSafe(channel, handler);
    }
    return this;
  }

  private addWork(channel: Channel, work: AnyWork): void {
    if ('invoke' in contract[channel]) answerRequests(channel, (_asker, ...args) => work(...args));
    else
      hearMessages(channel, async (_asker, ...args) => {
        try {
          await work(...args);
        } catch (error) {
          this.logging.error(source, `${channel} failed`, error);
        }
      });
  }

  private addSafe(channel: Channel, handler: AnySafe): void {
    const answer = (args: unknown[]) => this.answerOf(channel, handler, args);
    answerRequests(channel, (_asker, ...args) => answer(args));
    if ('invoke' in contract[channel]) return;
    hearMessages(channel, async (asker, ...args) => {
      const reply = replyChannelOf(channel, args);
      const values = (await answer(args)) as unknown[];
      if (reply) this.reply(asker, handler.audience, reply, values);
    });
  }

  private async answerOf(channel: Channel, { work, otherwise, report }: AnySafe, args: unknown[]) {
    try {
      return await work(...args);
    } catch (error) {
      this.write(report ?? { warn: `${channel} failed` }, error);
      return otherwise(error);
    }
  }

  private write(report: Report, error: unknown): void {
    if (report === 'told') return;
    if ('error' in report) this.logging.error(source, report.error, error);
    else this.logging.warn(source, report.warn, error);
  }

  private reply(asker: Asker, audience: AnySafe['audience'], channel: PushChannel, values: unknown[]): void {
    const others = audience ? this.windows.query(audience) : [];
    for (const id of others)
      if (id !== asker.windowId) this.windows.message(id, channel, ...(values as PushedOf<PushChannel>));
    if (!asker.page.isDestroyed()) asker.page.send(channel, ...values);
  }
}
