import { type ChannelFailure, type Outcome } from '@shared/contract';
import { type IpcMainEvent, ipcMain } from 'electron';
import { type Asker, askerOf } from './asker';

export type RequestHandler = (asker: Asker, ...args: unknown[]) => unknown;

/** A failure reaches the page with its text and code. */
export function answerRequests(channel: string, handler: RequestHandler): void {
  ipcMain.handle(channel, async (event, ...args): Promise<Outcome> => {
    try {
      const asker = askerOf(event);
      if (!asker) throw new Error('Only the pages of the program are answered');
      return { value: await handler(asker, ...args) };
    } catch (error) {
      return { failure: failureOf(error) };
    }
  });
}

export function hearMessages(channel: string, listener: RequestHandler): void {
  const hear = async (event: IpcMainEvent, ...args: unknown[]) => {
    const asker = askerOf(event);
    if (asker) await listener(asker, ...args);
  };
  // A listener that fails has nobody to tell; the process reports what nobody handles.
  ipcMain.on(channel, (...message) => void hear(...message));
}

/** Services fail with errors, with the records of the device SDK, and with bare texts. */
function failureOf(error: unknown): ChannelFailure {
  if (typeof error !== 'object' || error === null) return { name: 'Error', message: String(error) };
  const { name = 'Error', message = '', code } = error as Partial<ChannelFailure>;
  return { name, message, ...(code !== undefined && { code }) };
}
