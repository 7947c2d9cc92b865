import type { WebSocket } from 'ws';
import { command } from '../../controls';
import { BrowserWindow } from '../electron/browser-window';
import { onRedraw } from '../electron/redraw';
import type { Gesture, Scene } from '../scene';

let shown: WebSocket | undefined;

export const scene = (): Scene => ({ windows: BrowserWindow.views() });

/** The page that shows the desktop. There is one at a time, since each window has one page. */
export function attachDesktop(socket: WebSocket): void {
  shown?.close(4001, 'The desktop is shown elsewhere');
  shown = socket;
  let last = '';
  const draw = () => {
    const text = JSON.stringify(scene());
    if (text !== last) socket.send(text);
    last = text;
  };
  const stop = onRedraw(draw);
  socket.on('message', (data: Buffer) => {
    const [name, ...args] = JSON.parse(data.toString()) as Gesture;
    command('desktop', name, args).catch((error: unknown) => console.error(error));
  });
  socket.on('close', () => {
    stop();
    if (shown === socket) shown = undefined;
  });
  draw();
}
