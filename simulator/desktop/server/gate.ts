import { randomBytes, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';

/** Lets in only who carries the key of the printed address, and no page of another origin. */
export class Gate {
  private readonly key = randomBytes(18).toString('base64url');
  private host = '';

  open(port: number): void {
    this.host = `127.0.0.1:${port}`;
  }

  get address(): string {
    return `http://${this.host}/?key=${this.key}`;
  }

  /** Cookies are shared by all ports of an address: each running program needs one of its own name. */
  get cookie(): string {
    return `${this.cookieName}=${this.key}; HttpOnly; SameSite=Strict; Path=/`;
  }

  private get cookieName(): string {
    return `desktop-${this.host.split(':')[1]}`;
  }

  admits({ headers, url = '/' }: IncomingMessage): boolean {
    if (headers.host !== this.host) return false;
    if (headers.origin !== undefined && headers.origin !== `http://${this.host}`) return false;
    return this.isKey(new URL(url, `http://${this.host}`).searchParams.get('key')) || this.hasCookie(headers);
  }

  private hasCookie({ cookie = '' }: IncomingMessage['headers']): boolean {
    const mark = `${this.cookieName}=`;
    const found = cookie.split('; ').find((text) => text.startsWith(mark));
    return this.isKey(found?.slice(mark.length));
  }

  private isKey(text: string | null | undefined): boolean {
    const [given, wanted] = [Buffer.from(text ?? ''), Buffer.from(this.key)];
    return given.length === wanted.length && timingSafeEqual(given, wanted);
  }
}
