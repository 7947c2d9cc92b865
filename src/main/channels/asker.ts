import { PAGES } from '@shared/contract/addresses';
import { BrowserWindow, type IpcMainEvent, type IpcMainInvokeEvent, type WebContents } from 'electron';

/** Who asks on a channel. */
export interface Asker {
  readonly windowId: number;
  readonly page: WebContents;
}

/** Nobody but the program's own page is listened to: not what it embeds, nor what a window was led to. */
export function askerOf({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): Asker | undefined {
  const window = BrowserWindow.fromWebContents(sender);
  const isOurs = senderFrame?.parent === null && senderFrame.origin === PAGES;
  return window && isOurs ? { windowId: window.id, page: sender } : undefined;
}
