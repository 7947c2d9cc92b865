import type { WebSocket } from 'ws';
import { type VideoInput, videoInputs } from '../../controls';
import { type CameraInfo, isGone, isTaken } from '../wire/cameras';

/** How soon a page sees that a camera has turned. */
const LOOK_EVERY_MS = 80;

export const listCameras = (): CameraInfo[] => videoInputs().map(({ id, label }) => ({ id, label }));

const find = (id: string): VideoInput | undefined => videoInputs().find((input) => input.id === id);

/** Lets a page film with a camera for as long as the page's connection, or the camera, is there. */
export function showCamera(socket: WebSocket, id: string): void {
  const input = find(id);
  if (!input) return socket.close(isGone);
  if (input.isTaken) return socket.close(isTaken);

  let shown = '';
  const look = () => {
    const now = find(id);
    if (!now) return socket.close(isGone);
    const view = JSON.stringify(now.view);
    if (view !== shown) socket.send((shown = view));
  };
  const release = input.open();
  const timer = setInterval(look, LOOK_EVERY_MS);
  socket.on('close', () => {
    clearInterval(timer);
    release();
  });
  look();
}
