/*
 * Turns a table of handlers into listeners on the channels between the pages and the main process.
 * register sorts each handler by its form: a plain function or one by asker goes to addWork, one
 * with an answer for failure goes to addSafe. There the contract decides between request and
 * message. answerOf runs the safe work and turns a failure into an answer, which tellOthers can
 * spread to further windows.
 */
import { type Channel, contract, type PushChannel, type PushedOf, replyChannelOf } from '@shared/contract';
import { type WindowQuery } from '@shared/models';
import { type LoggingService } from '../services/logging/logging.service';
import { type WindowService } from '../services/windows/window.service';
import { type Asker } from '../channels/asker';
import { answerRequests, hearMessages, type RequestHandler } from '../channels/channels';
import { type ByAsker, type Handlers, type Report, type Safe, type Work } from './handlers';

export const source = 'window-events.service';

type AnyWork = Work<unknown[], unknown>;
type AnySafe = Safe<unknown[], unknown>;
type AnyByAsker = ByAsker<unknown[], unknown>;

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
    const entries = Object.entries(handlers) as [Channel, AnyWork | AnySafe | AnyByAsker][];
    for (const [channel, handler] of entries) {
      if (typeof handler === 'function') this.addWork(channel, (_asker, ...args) => handler(...args));
      else if ('byAsker' in handler) this.addWork(channel, handler.byAsker);
      else this.addSafe(channel, handler);
    }
    return this;
  }

  private addWork(channel: Channel, work: RequestHandler): void {
    // The failure of a request is left to answerRequests, since a page waits for it. Nobody waits
    // for a message, so its failure is caught here and ends in the log.
    if ('invoke' in contract[channel]) answerRequests(channel, work);
    else
      hearMessages(channel, async (asker, ...args) => {
        try {
          await work(asker, ...args);
        } catch (error) {
          this.logging.error(source, `${channel} failed`, error);
        }
      });
  }

  private addSafe(channel: Channel, handler: AnySafe): void {
    if ('invoke' in contract[channel]) {
      answerRequests(channel, (_asker, ...args) => this.answerOf(channel, handler, args));
      return;
    }
    // Shared by both ways of asking, so the audience hears the answer however the page asked. The
    // asker itself gets it once, as a result or as a message.
    const answer = async (asker: Asker, args: unknown[]) => {
      const reply = replyChannelOf(channel, args);
      const values = (await this.answerOf(channel, handler, args)) as PushedOf<PushChannel>;
      if (reply && handler.audience) this.tellOthers(asker, handler.audience, reply, values);
      return { reply, values };
    };
    answerRequests(channel, async (asker, ...args) => (await answer(asker, args)).values);
    hearMessages(channel, async (asker, ...args) => {
      const { reply, values } = await answer(asker, args);
      // The page may have been closed while the work ran, and sending to a destroyed one would
      // throw.
      if (reply && !asker.page.isDestroyed()) asker.page.send(reply, ...values);
    });
  }

  private async answerOf(channel: Channel, { work, otherwise, report }: AnySafe, args: unknown[]) {
    try {
      // The await keeps a rejected promise inside this try; returned as it is, it would slip past
      // the catch.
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

  private tellOthers(
    { windowId }: Asker,
    audience: WindowQuery,
    channel: PushChannel,
    values: PushedOf<PushChannel>,
  ): void {
    // The asker is left out because it gets the answer on its own way.
    for (const id of this.windows.query(audience))
      if (id !== windowId) this.windows.message(id, channel, ...values);
  }
}
