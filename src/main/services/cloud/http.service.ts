import { app, net } from 'electron';
import { createHash, randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { type Readable } from 'node:stream';
import { buffer, text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { ReplaySubject } from 'rxjs';

import { cleanUp, move } from '../../helpers/file-helpers';
import { isWebAddress, nameOf } from './addresses';

/** How long an answer may take. A download that gets on takes as long as it likes: there it counts the silence. */
const PATIENCE_MS = 30_000;

/** In bytes. Downloads go to a file; whatever else is asked for has to fit into the memory. */
const LARGEST_ANSWER = 16_000_000;

/** In characters, of each text in an answer: a window that shows one would stand still for longer. */
const LONGEST_TEXT = 100_000;

/** In bytes. No firmware is as large, not even that of a video bar. */
const LARGEST_DOWNLOAD = 8_000_000_000;

/** The server answered, but not with what was asked for. */
export class NetworkError extends Error {
  override readonly name = 'NetworkError';

  constructor(
    readonly statusCode: number,
    readonly statusText: string,
    message: string,
  ) {
    super(statusCode >= 500 ? `Got an invalid response: ${message}` : message);
  }
}

/** No answer came, or it broke off. */
export class ConnectionError extends Error {
  override readonly name = 'ConnectionError';

  constructor(
    url: string,
    cause: unknown,
    /** Some of the answer came. */
    readonly hasBegun: boolean,
  ) {
    super(`No answer from ${nameOf(url)} (${reasonOf(cause)})`);
  }
}

export interface PackageToken {
  readonly packageTokenValue: string;
}

export interface ClientToken {
  readonly clientTokenValue: string;
}

export interface DownloadOptions {
  /** Stops the download. */
  signal?: AbortSignal;
  /** The SHA-256 that the file must have, in hexadecimal. */
  sha256?: string;
  /** In bytes. Whatever is larger would only fill the disk. */
  largest?: number;
}

interface Reply extends Pick<Response, 'status' | 'headers'> {
  /** Fails when the connection does. */
  readonly body: AsyncIterable<Uint8Array>;
}

interface Request extends RequestInit {
  headers?: Record<string, string>;
  /** Goes to a file, which has no more bytes. */
  largestFile?: number;
}

/** Whatever the program asks of a server. Its failures are logged, so they hold no token, login or signature. */
export class HttpService {
  /** Whether the last request was answered, whatever the answer. Nothing before the first one has ended. */
  readonly onlineStatus = new ReplaySubject<boolean>(1);

  constructor(
    private readonly patienceMs = PATIENCE_MS,
    private readonly largestAnswer = LARGEST_ANSWER,
  ) {}

  /** The answer's JSON; nothing when the server had nothing to say. */
  get<Answer>(url: string): Promise<Answer | undefined> {
    return this.request(url, { headers: { 'Cache-Control': 'no-cache' } }, readJson<Answer>);
  }

  /** Asks the remote-management service, which wants to know whose package it is about. */
  getOndrix<Answer>(url: string, { packageTokenValue }: PackageToken): Promise<Answer | undefined> {
    const headers = { 'Cache-Control': 'no-cache', 'Package-Token': packageTokenValue };
    return this.request(url, { headers }, readJson<Answer>);
  }

  /** Resolves the number of bytes. The file is there once it is whole. */
  download(
    url: string,
    file: string,
    { signal, sha256, largest = LARGEST_DOWNLOAD }: DownloadOptions = {},
  ): Promise<number> {
    return this.request(url, { signal, largestFile: largest }, async (reply) => {
      const part = `${file}.${randomUUID()}.part`;
      try {
        const saved = await save(reply, part);
        if (!isWhole(reply, saved.length)) throw new Error(`The download of ${nameOf(url)} is incomplete`);
        if (sha256 && sha256.toLowerCase() !== saved.sha256)
          throw new Error(`The download of ${nameOf(url)} is damaged`);
        await move(part, file);
        return saved.length;
      } finally {
        await cleanUp(part);
      }
    });
  }

  async postMedia(url: string, media: Readable): Promise<Response> {
    const body = new FormData();
    body.append('name', 'temp.wav');
    body.append('file', new Blob([await buffer(media)], { type: 'application/octet-stream' }), 'temp.wav');
    return this.request(
      url,
      { method: 'POST', body },
      async ({ status, headers, body }) => new Response(await buffer(body), { status, headers }),
    );
  }

  /** Done when the collector has taken the records; it needn't answer anything. */
  postAnalytics(
    url: string,
    { packageTokenValue }: PackageToken,
    { clientTokenValue }: ClientToken,
    data: unknown,
  ): Promise<void> {
    const headers = {
      'Content-Type': 'application/json',
      'Package-Token': packageTokenValue,
      'Client-Token': clientTokenValue,
      'Client-Version': app.getVersion(),
    };
    return this.request(url, { method: 'POST', headers, body: JSON.stringify(data) }, async () => undefined);
  }

  private async request<Result>(
    url: string,
    { largestFile, signal: callersSignal, ...init }: Request,
    read: (reply: Reply) => Promise<Result>,
  ): Promise<Result> {
    const patience = new Patience(this.patienceMs);
    const signal = callersSignal ? AbortSignal.any([patience.signal, callersSignal]) : patience.signal;
    try {
      const answer = await connected(url, ask(url, { ...init, signal }));
      const limit = (answer.ok && largestFile) || this.largestAnswer;
      const body = chunksOf(answer, url, limit, () => largestFile && patience.renew());
      if (!answer.ok) {
        const withoutTokens = strikerOf(init.headers);
        const message = messageIn(await text(body));
        throw new NetworkError(answer.status, withoutTokens(answer.statusText), withoutTokens(message));
      }
      const result = await read({ status: answer.status, headers: answer.headers, body });
      this.onlineStatus.next(true);
      return result;
    } catch (error) {
      if (callersSignal?.aborted) throw callersSignal.reason;
      this.onlineStatus.next(!(error instanceof ConnectionError));
      throw error;
    } finally {
      patience.end();
    }
  }
}

const LOOKS = 10;

/** Ends a request that takes too long. A computer that wakes finds its timers overdue: only time awake counts. */
class Patience {
  private readonly controller = new AbortController();
  private readonly timer: NodeJS.Timeout;
  readonly signal = this.controller.signal;
  private lastLook = Date.now();
  private looksInVain = 0;

  constructor(private readonly milliseconds: number) {
    this.timer = setInterval(() => this.look(), milliseconds / LOOKS);
  }

  renew(): void {
    this.looksInVain = 0;
  }

  end(): void {
    clearInterval(this.timer);
  }

  private look(): void {
    const now = Date.now();
    const hasSlept = now - this.lastLook > this.milliseconds / 2;
    this.lastLook = now;
    if (hasSlept || ++this.looksInVain < LOOKS) return;
    this.controller.abort(new Error(`silent for ${this.milliseconds / 1000} s`));
  }
}

/**
 * The shell would also read files of this computer, and on Windows log in to any other that an address names. `main.ts`
 * shuts the way that a redirect could take there.
 */
async function ask(url: string, init: RequestInit): Promise<Response> {
  if (!isWebAddress(url)) throw new Error('only web addresses are asked');
  return net.fetch(url, init);
}

async function connected<Result>(url: string, step: Promise<Result>, hasBegun = false): Promise<Result> {
  try {
    return await step;
  } catch (error) {
    throw new ConnectionError(url, error, hasBegun);
  }
}

async function* chunksOf(
  { body }: Response,
  url: string,
  limit: number,
  onChunk: () => void,
): AsyncGenerator<Uint8Array> {
  const reader = body?.getReader();
  if (!reader) return;
  let length = 0;
  try {
    for (;;) {
      const { done, value } = await connected(url, reader.read(), true);
      if (done) return;
      onChunk();
      length += value.length;
      if (length > limit) throw new Error(`The answer of ${nameOf(url)} is too large`);
      yield value;
    }
  } finally {
    void reader.cancel().catch(() => undefined); // nobody wants the rest
  }
}

async function readJson<Answer>({ status, body }: Reply): Promise<Answer | undefined> {
  const json = await text(body);
  if (status !== 200) return undefined;
  try {
    return JSON.parse(json, (_name, value: unknown) =>
      typeof value === 'string' ? value.slice(0, LONGEST_TEXT) : value,
    ) as Answer;
  } catch {
    throw new Error('The answer is not JSON'); // the parser's own words quote the answer, and it may be a token
  }
}

async function save({ body }: Reply, file: string): Promise<{ length: number; sha256: string }> {
  const hash = createHash('sha256');
  let length = 0;
  async function* measured() {
    for await (const chunk of body) {
      hash.update(chunk);
      length += chunk.length;
      yield chunk;
    }
  }
  await pipeline(measured, createWriteStream(file));
  return { length, sha256: hash.digest('hex') };
}

/** A length counts the bytes on their way, so it says nothing of a file that was packed for it. */
function isWhole({ headers }: Reply, length: number): boolean {
  const announced = headers.get('content-length');
  return announced === null || headers.has('content-encoding') || Number(announced) === length;
}

/** A server may quote the tokens that it refuses. */
function strikerOf(headers: Request['headers'] = {}): (text: string) => string {
  const tokens = ['Package-Token', 'Client-Token'].flatMap((name) => headers[name] || []);
  return (text) => tokens.reduce((rest, token) => rest.replaceAll(token, '***'), text);
}

/** Services answer errors with a plain text, a quoted one, or a record with a message. */
function messageIn(body: string): string {
  try {
    const answer = JSON.parse(body) as string | { message?: unknown };
    const message = typeof answer === 'object' ? answer?.message : answer;
    return typeof message === 'string' ? message : body;
  } catch {
    return body;
  }
}

/** A request that can't even be made is refused with its address or its token in quotes. */
function reasonOf(error: unknown): string {
  const { message, cause } = error as Error & { cause?: NodeJS.ErrnoException };
  return cause?.code ?? message.replace(/\S+:\/\/\S+/g, nameOf).replace(/".*"/gs, '"…"');
}
