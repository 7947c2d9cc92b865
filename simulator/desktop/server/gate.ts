import { randomBytes, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';

/**
 * Lets in only who carries the key of the printed address, and no page of another origin. A browser loads pages and
 * pictures with a cookie. It sends that to every server on this computer, so it opens nothing that changes something.
 */
export class Gate {
  /** Whoever starts the program again and again has a lasting one. */
  private readonly key = process.env.SIMULATED_DESKTOP_KEY ?? newSecret();
  private readonly readingKey = newSecret();
  private host = '';

  open(port: number): void {
    this.host = `127.0.0.1:${port}`;
  }

  get address(): string {
    return `http://${this.host}/?key=${this.key}`;
  }

  /** Cookies are shared by all ports of an address: each running program needs one of its own name. */
  get cookie(): string {
    return `${this.cookieName}=${this.readingKey}; HttpOnly; SameSite=Strict; Path=/`;
  }

  private get cookieName(): string {
    return `desktop-${this.host.split(':')[1]}`;
  }

  admits({ headers, method, url = '/' }: IncomingMessage): boolean {
    if (headers.host !== this.host) return false;
    if (headers.origin !== undefined && headers.origin !== `http://${this.host}`) return false;
    if (isSame(new URL(url, `http://${this.host}`).searchParams.get('key'), this.key)) return true;
    return method === 'GET' && !headers.upgrade && this.hasCookie(headers);
  }

  private hasCookie({ cookie = '' }: IncomingMessage['headers']): boolean {
    const mark = `${this.cookieName}=`;
    const found = cookie.split('; ').find((text) => text.startsWith(mark));
    return isSame(found?.slice(mark.length), this.readingKey);
  }
}

const newSecret = (): string => randomBytes(18).toString('base64url');

function isSame(text: string | null | undefined, secret: string): boolean {
  const [given, wanted] = [Buffer.from(text ?? ''), Buffer.from(secret)];
  return given.length === wanted.length && timingSafeEqual(given, wanted);
}
