/*
 * Joins the scene from the simulator's parts and keeps the one connected desktop page up to date
 * with it. A redraw sends the scene if it has changed, and messages from the page come back as
 * commands.
 */
import type { WebSocket } from 'ws';
import { command, onChanged, parts } from '../../controls';
import { BrowserWindow } from '../electron/browser-window';
import { dialogViews } from '../electron/dialog';
import { openMenu } from '../electron/menu';
import { Notification } from '../electron/notification';
import { onRedraw, redraw } from '../electron/redraw';
import { Tray } from '../electron/tray';
import type { Gesture, Scene, ToDesktop } from '../scene';

let shown: WebSocket | undefined;

export const scene = (): Scene => ({
  windows: BrowserWindow.views(),
  trays: Tray.views(),
  menu: openMenu(),
  dialogs: dialogViews(),
  notices: Notification.views(),
  controls: parts()
    .flatMap(({ name, panel }) => (panel ? [{ part: name, rows: panel() }] : []))
    .reverse(), // the computer itself was there first and matters least
});

onChanged(redraw);

/** The page that shows the desktop. There is one at a time, since each window has one page. */
export function attachDesktop(socket: WebSocket): void {
  shown?.close(4001, 'The desktop is shown elsewhere');
  // Set before the old socket reports its close, so that its handler finds another socket here and
  // leaves the new one in place.
  shown = socket;
  let last = '';
  const tell = (message: ToDesktop = { scene: scene() }) => {
    const text = JSON.stringify(message);
    if (text === last) return;
    // Only scenes are remembered: opening the same address twice must reach the page twice, while
    // an unchanged scene needn't.
    if ('scene' in message) last = text;
    socket.send(text);
  };
  const stop = onRedraw(tell);
  socket.on('message', (data: Buffer) => {
    const [part, name, ...args] = JSON.parse(data.toString()) as Gesture;
    // A failed command is logged and the connection goes on.
    command(part, name, args).catch((error: unknown) => console.error(error));
  });
  socket.on('close', () => {
    stop();
    if (shown === socket) shown = undefined;
  });
  tell();
}
