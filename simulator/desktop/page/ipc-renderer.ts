/*
 * Carries messages between a page and the service over one WebSocket, with the listener methods of
 * Electron's `ipcRenderer` on top. Outgoing messages pass through `tell`, incoming ones through
 * `hear`, which emits pushes to listeners, replays keys, and settles the promises of `invoke`.
 * Calls and answers are matched by a number that counts up within the page.
 */
import type * as Electron from 'electron';
import { read, write } from '../wire/copy';
import type { FromPage, PageEvent, ToPage } from '../wire/messages';
import { withKey } from './key';

type Listener = (event: unknown, ...args: unknown[]) => void;
interface Waiting {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

type Simulated =
  | 'addListener'
  | 'emit'
  | 'invoke'
  | 'off'
  | 'on'
  | 'once'
  | 'removeAllListeners'
  | 'removeListener'
  | 'send';

/** The page's end of the channels. */
export class IpcRenderer implements Record<Simulated & keyof Electron.IpcRenderer, unknown> {
  private readonly listeners = new Map<string, Listener[]>();
  private readonly waiting = new Map<number, Waiting>();
  /**
   * Messages from before the line is open, in the order they were sent; a preload script may send
   * at once.
   */
  private readonly early: string[] = [];
  private readonly line: WebSocket;
  private lastId = 0;

  constructor(page: number) {
    this.line = new WebSocket(withKey(`ws://${location.host}/page/${page}`));
    this.line.onopen = () => {
      for (const text of this.early.splice(0)) this.line.send(text);
    };
    this.line.onmessage = ({ data }: MessageEvent<string>) => this.hear(read(data) as ToPage);
  }

  send(channel: string, ...args: unknown[]): void {
    this.tell(['send', channel, args]);
  }

  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    const id = ++this.lastId;
    return new Promise((resolve, reject) => {
      this.tell(['invoke', id, channel, args]);
      // Gives the error Electron's wording: 'disk full' from channel 'save' becomes "Error
      // invoking remote method 'save': disk full".
      const fail = ({ message }: Error) =>
        reject(new Error(`Error invoking remote method '${channel}': ${message}`));
      this.waiting.set(id, { resolve, reject: fail });
    });
  }

  report(event: PageEvent, detail?: string): void {
    this.tell(['page', event, detail]);
  }

  private tell(message: FromPage): void {
    // Written out even when it has to wait, so later changes to the arguments don't reach the
    // message.
    const text = write(message);
    if (this.line.readyState === WebSocket.CONNECTING) this.early.push(text);
    else if (this.line.readyState === WebSocket.OPEN) this.line.send(text); // else the window has gone
  }

  private hear(message: ToPage): void {
    if (message[0] === 'push') {
      this.emit(message[1], { sender: this, ports: [] }, ...message[2]);
      return;
    }
    if (message[0] === 'keys') {
      const [, key, modifiers] = message;
      // A dispatched event runs the page's listeners, but the browser types no text for it.
      const press = new KeyboardEvent('keydown', { ...modifiers, key, bubbles: true, cancelable: true });
      (document.activeElement ?? document.body).dispatchEvent(press);
      return;
    }
    const [kind, id, result] = message;
    const answer = this.waiting.get(id);
    // An id is answered once; an answer to an unknown id is ignored.
    this.waiting.delete(id);
    if (kind === 'answer') answer?.resolve(result);
    else answer?.reject(new Error(result as string));
  }

  on(channel: string, listener: Listener): this {
    // Builds a new array instead of changing the old one, as `off` does too. An `emit` under way
    // thus goes through its list undisturbed when a listener adds or removes others.
    this.listeners.set(channel, [...(this.listeners.get(channel) ?? []), listener]);
    return this;
  }

  once(channel: string, listener: Listener): this {
    const first: Listener & { listener?: Listener } = (...args) => {
      // Taken off before the call, so that an `emit` from within the listener doesn't run it
      // again.
      this.off(channel, first);
      listener(...args);
    };
    // Lets `off` find the wrapper by the function that the caller knows.
    first.listener = listener;
    return this.on(channel, first);
  }

  off(channel: string, listener: Listener): this {
    const listeners = this.listeners.get(channel) ?? [];
    // A listener added twice is removed one at a time, the latest first.
    const found = listeners.findLastIndex(
      (one: Listener & { listener?: Listener }) => one === listener || one.listener === listener,
    );
    if (found >= 0) this.listeners.set(channel, listeners.toSpliced(found, 1));
    return this;
  }

  addListener = this.on;
  removeListener = this.off;

  removeAllListeners(channel?: string): this {
    if (channel === undefined) this.listeners.clear();
    else this.listeners.delete(channel);
    return this;
  }

  emit(channel: string, ...args: unknown[]): boolean {
    const listeners = this.listeners.get(channel) ?? [];
    for (const listener of listeners) (listener as (...args: unknown[]) => void)(...args);
    return listeners.length > 0;
  }
}
