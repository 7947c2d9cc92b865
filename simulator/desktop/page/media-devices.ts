/*
 * Puts the simulated computer's cameras where a page looks for those of the browser. Both replaced
 * functions fetch the list from the desktop's server at each call, so a camera that came or went
 * shows at the next one. Opening a camera starts a WebSocket: its first message makes the film
 * whose stream the page gets, and later messages change what that film shows.
 */
import type { CameraView } from '../../kit/camera-view';
import { type CameraInfo, isTaken } from '../wire/cameras';
import { Film } from './film';
import { withKey } from './key';

/** Gives the page the cameras of the simulated computer in the place of those of the browser. */
export function provideCameras(): void {
  const { mediaDevices } = navigator;
  Object.assign(mediaDevices, { enumerateDevices, getUserMedia });
}

async function enumerateDevices(): Promise<MediaDeviceInfo[]> {
  return (await listCameras()).map(({ id, label }) => {
    const info = { deviceId: id, groupId: id, kind: 'videoinput' as const, label };
    return { ...info, toJSON: () => info };
  });
}

async function listCameras(): Promise<CameraInfo[]> {
  const answer = await fetch('/cameras');
  return (await answer.json()) as CameraInfo[];
}

async function getUserMedia({ video }: MediaStreamConstraints = {}): Promise<MediaStream> {
  const wanted = typeof video === 'object' ? wantedId(video.deviceId) : undefined;
  const camera = (await listCameras()).find(({ id }) => !wanted || id === wanted);
  if (!video || !camera) throw new DOMException('Requested device not found', 'NotFoundError');
  const stream = await open(camera);
  // The constraints are applied before the page gets the stream; a bare true asks for nothing
  // special.
  await stream.getVideoTracks()[0].applyConstraints(typeof video === 'object' ? video : {});
  return stream;
}

/**
 * A string, a list and an exact wish all name the camera that must be there: 'a', ['a'] and {
 * exact: 'a' } each give 'a'. { ideal: 'a' } gives undefined, and getUserMedia then takes the
 * first camera.
 */
function wantedId(constraint: ConstrainDOMString | undefined): string | undefined {
  const wish = typeof constraint === 'object' && 'exact' in constraint ? constraint.exact : constraint;
  return [wish].flat().find((one) => typeof one === 'string');
}

/** The connection lives as long as the film: the camera learns from it that somebody is watching. */
function open({ id, label }: CameraInfo): Promise<MediaStream> {
  return new Promise((resolve, reject) => {
    const line = new WebSocket(withKey(`ws://${location.host}/camera/${encodeURIComponent(id)}`));
    let film: Film | undefined;
    line.onmessage = ({ data }: MessageEvent<string>) => {
      const view = JSON.parse(data) as CameraView;
      if (film) film.view = view;
      else resolve((film = new Film(view, label, () => line.close())).stream);
    };
    line.onclose = ({ code }) => {
      // Once a view has come the promise is settled, so the reject below does nothing and only the
      // film ends. Before that, the close code picks the error.
      film?.tear();
      reject(
        code === isTaken
          ? new DOMException('Could not start video source', 'NotReadableError')
          : new DOMException('Requested device not found', 'NotFoundError'),
      );
    };
  });
}
