import { BrowserWindow, type IpcMainEvent, type IpcMainInvokeEvent, type WebContents } from 'electron';
import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { START_PAGE } from '../helpers/program-files';

/** Who asks on a channel. */
export interface Asker {
  readonly windowId: number;
  readonly page: WebContents;
}

/** Nobody but the program's own page is listened to: not what it embeds, nor what a window was led to. */
export function askerOf({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): Asker | undefined {
  const window = BrowserWindow.fromWebContents(sender);
  const isOurs = senderFrame?.parent === null && isOwnPage(senderFrame.url);
  return window && isOurs ? { windowId: window.id, page: sender } : undefined;
}

function isOwnPage(url: string): boolean {
  try {
    return relative(START_PAGE, fileURLToPath(url)) === ''; // on Windows "c:" is "C:"
  } catch {
    return false; // no file of this computer
  }
}
