/*
 * Routes messages from pages to the program's listeners and handlers, and carries results back. A
 * `send` is raised as an event and gets no reply of its own; the other kind carries an id, runs
 * one handler and is answered with that id. Both a page's own `ipc` and the shared `ipcMain` take
 * part, the page's first.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import type { FromPage, ToPage } from '../wire/messages';
import type { WebContents } from './web-contents';

type Handler = Parameters<Electron.IpcMain['handle']>[1];

export class IpcMain extends EventEmitter implements Pick<Electron.IpcMain, 'handle'> {
  private readonly handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    // One channel has one handler, because an invocation has a single answer.
    if (this.handlers.has(channel)) {
      throw new Error(`Attempted to register a second handler for '${channel}'`);
    }
    this.handlers.set(channel, handler);
  }

  handlerOf = (channel: string): Handler | undefined => this.handlers.get(channel);
}

/**
 * Zero lifts Node's warning about many listeners on one event.
 */
export const ipcMain = new IpcMain().setMaxListeners(0);

/**
 * Being async, it turns a missing handler or one that throws at once into a rejection, which
 * `deliver` reports as a failure.
 */
async function answer(
  event: Electron.IpcMainInvokeEvent,
  channel: string,
  args: unknown[],
): Promise<unknown> {
  const { ipc } = event.sender as unknown as WebContents;
  // The page's own handler hides the shared one; for `send`, by contrast, both sets of listeners
  // hear the message.
  const handler = ipc.handlerOf(channel) ?? ipcMain.handlerOf(channel);
  if (!handler) throw new Error(`No handler registered for '${channel}'`);
  return handler(event, ...args);
}

type ChannelMessage = Exclude<FromPage, readonly ['page', ...unknown[]]>;

/** Hands a page's message to the program: to the page's own listeners and handlers first, as Electron does. */
export function deliver(sender: WebContents, message: ChannelMessage): void {
  const event = messageEvent(sender);
  if (message[0] === 'send') {
    const [, channel, args] = message;
    sender.ipc.emit(channel, event, ...args);
    ipcMain.emit(channel, event, ...args);
    return;
  }
  const [, id, channel, args] = message;
  // The id lets the page match the reply to its call, as handlers may finish in another order than
  // they were called.
  const reply = (message: ToPage) => sender.tell(message);
  answer(event, channel, args)
    .then(
      (value) => reply(['answer', id, value]),
      (error: unknown) => reply(['failure', id, String(error)]),
    )
    .catch((error: unknown) => reply(['failure', id, String(error)])); // the answer itself could not be copied
}

function messageEvent(sender: WebContents): Electron.IpcMainEvent & Electron.IpcMainInvokeEvent {
  return {
    type: 'frame',
    sender: sender as unknown as Electron.WebContents,
    senderFrame: sender.mainFrame as unknown as Electron.WebFrameMain,
    frameId: sender.mainFrame.routingId,
    processId: sender.mainFrame.processId,
    ports: [],
    returnValue: undefined,
    // Goes to the page that sent the message, on whatever channel the listener names.
    reply: (channel: string, ...args: unknown[]) => sender.send(channel, ...args),
    preventDefault: () => undefined,
    defaultPrevented: false,
  };
}
