/*
 * Plays the page's side of a window in unit tests: it connects to the simulated web contents and
 * exchanges messages with the program. What comes in is kept in one list, where invoke looks for
 * its answer and pushed for the messages of a channel. What goes out passes through say.
 */
import { BrowserWindow } from 'electron';
import { vi } from 'vitest';
import { type WebContents } from '../../simulator/desktop/electron/web-contents';
import { read, write } from '../../simulator/desktop/wire/copy';
import { type FromPage, type ToPage } from '../../simulator/desktop/wire/messages';
import { PAGES } from '../../src/shared/contract/addresses';

/** A window's page, at the other end of the wire. */
export class Page {
  private readonly heard: ToPage[] = [];
  private readonly contents: WebContents;
  private requests = 0;

  constructor(url = `${PAGES}/#/devices`, window = new BrowserWindow()) {
    window.loadURL(url).catch(() => undefined); // nothing of the page itself is needed
    this.contents = window.webContents as unknown as WebContents;
    const send = (text: string) => void this.heard.push(read(text) as ToPage);
    this.contents.connect({ send, close: () => undefined });
  }

  hasLoaded(): void {
    this.say(['page', 'dom-ready']);
    this.say(['page', 'did-finish-load']);
  }

  async invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    const id = ++this.requests;
    this.say(['invoke', id, channel, args]);
    // Answers are matched by number, so several calls may be under way at once. Pushes are left
    // out because their second place holds a channel; any other kind counts as the answer.
    const answer = await vi.waitUntil(() => this.heard.find(([kind, to]) => kind !== 'push' && to === id));
    return answer[2];
  }

  send(channel: string, ...args: unknown[]): void {
    this.say(['send', channel, args]);
  }

  pushed(channel: string): unknown[] {
    return this.heard.flatMap((message) =>
      message[0] === 'push' && message[1] === channel ? [message[2]] : [],
    );
  }

  /**
   * Written and read again as on a real wire, so the program never gets the test's own objects.
   */
  private say(message: FromPage): void {
    this.contents.hear(read(write(message)) as FromPage);
  }
}
