import { EventEmitter, once } from 'node:events';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { Cloud } from './cloud';
import { type Route, routes, type Subject } from './routes';

const SLOW_MS = 3000;
const ENDLESS_MS = 20;

/** Resolves when half of the answer is on its way. Returns the other half. */
async function sendHalf(response: ServerResponse, answer: Buffer): Promise<Buffer> {
  const middle = answer.length / 2;
  response.setHeader('content-length', answer.length);
  await new Promise((sent) => response.write(answer.subarray(0, middle), sent));
  return answer.subarray(middle);
}

const say =
  (status: number, text: string) =>
  (response: ServerResponse): void =>
    void response.writeHead(status).end(JSON.stringify(text));

/** Why a question isn't listened to. */
const refusals = {
  /** The server has a bad day. */
  refuse: say(503, 'Come back later'),
  /** The server knows neither token nor program. */
  reject: say(403, 'Unknown package'),
  /** The server can do nothing with what it is sent. */
  deny: say(401, 'Not for you'),
  /** The server has too much to do. */
  busy: say(429, 'Ask less'),
  /** The server repeats the tokens that it doesn't know. */
  quote: (response: ServerResponse, { headers }: IncomingMessage): void =>
    say(403, `Unknown: ${headers['package-token']}, ${headers['client-token']}`)(response),
  /** Nobody is there. */
  gone: (response: ServerResponse): void => void response.destroy(),
};

const isRefusal = (trouble: Trouble): trouble is keyof typeof refusals => trouble in refusals;

/** What can go wrong on an answer's way. What is held up comes on when the trouble is over. */
const mishaps = {
  /** The answer takes its time. */
  slow: async (response: ServerResponse, answer: Buffer) => {
    await wait(SLOW_MS);
    response.end(answer);
  },
  /** No answer comes. */
  silent: async (response: ServerResponse, answer: Buffer, isOver: () => Promise<unknown>) => {
    await isOver();
    response.end(answer);
  },
  /** Something else answers, such as a hotel's login page. */
  nonsense: (response: ServerResponse) => void response.end('<html>Welcome to our wireless network!</html>'),
  /** The values come without the form that they were agreed to have. */
  bare: (response: ServerResponse, answer: Buffer) =>
    void response.end(Object.values(JSON.parse(answer.toString()) as object).join()),
  /** Half of the answer comes, then nothing more. */
  stall: async (response: ServerResponse, answer: Buffer, isOver: () => Promise<unknown>) => {
    const rest = await sendHalf(response, answer);
    await isOver();
    response.end(rest);
  },
  /** The answer begins anew, again and again. */
  endless: async (response: ServerResponse, answer: Buffer) => {
    while (!response.destroyed) {
      response.write(answer);
      await wait(ENDLESS_MS);
    }
  },
  /** The connection breaks in the middle. */
  break: async (response: ServerResponse, answer: Buffer) => {
    await sendHalf(response, answer);
    response.destroy();
  },
};
export type Trouble = keyof typeof refusals | keyof typeof mishaps;

export const isTrouble = (name: string): name is Trouble => name in refusals || name in mishaps;

export interface HeardQuestion {
  readonly subject: Subject;
  readonly path: string;
  readonly headers: IncomingMessage['headers'];
}

/** Answers the questions to the maker's services. */
export class CloudServer {
  readonly cloud = new Cloud();
  readonly heard: HeardQuestion[] = [];
  readonly troubles = new Map<Subject, Trouble>();
  /** Emits a subject that is well again. */
  private readonly recoveries = new EventEmitter().setMaxListeners(0);

  /** @param address under which it is reached */
  constructor(private readonly address: string) {}

  async respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', this.address);
    const route = routes.find(({ method, path }) => method === request.method && path.test(url.pathname));
    if (!route) return void response.writeHead(404).end('"No such service"');
    const { subject } = route;
    this.heard.push({ subject, path: url.pathname + url.search, headers: request.headers });
    const trouble = this.troubles.get(subject);
    if (trouble && isRefusal(trouble)) return refusals[trouble](response, request);
    const answer = await this.answer(route, url, request);
    if (answer === undefined) response.writeHead(404).end('"No such thing"');
    else if (trouble) await mishaps[trouble](response, answer, () => once(this.recoveries, subject));
    else response.end(answer);
  }

  recover(subject: Subject): void {
    this.troubles.delete(subject);
    this.recoveries.emit(subject);
  }

  private async answer(
    { path, answer }: Route,
    url: URL,
    request: IncomingMessage,
  ): Promise<Buffer | undefined> {
    const said = await answer(this.cloud, {
      address: this.address,
      path: path.exec(url.pathname)!.slice(1),
      query: url.searchParams,
      headers: request.headers,
      body: await buffer(request),
    });
    return said === undefined || Buffer.isBuffer(said) ? said : Buffer.from(JSON.stringify(said));
  }
}
