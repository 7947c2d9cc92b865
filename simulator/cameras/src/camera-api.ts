import { EventEmitter } from 'node:events';
import type { CameraApiDevice } from './camera-api-device';
import { offerControls } from './controls';
import { thePorts } from './the-ports';

/** How often cameras count the people in front of them. */
const COUNT_EVERY_MS = 10_000;

export interface CameraApiEvents {
  attach: [camera: CameraApiDevice];
  detach: [camera: CameraApiDevice];
  onStreamingStatusUpdate: [camera: CameraApiDevice, isStreaming: boolean];
  onPeopleCountUpdate: [camera: CameraApiDevice, count?: { rawCount: number }];
}

export interface CameraApi {
  on<Name extends keyof CameraApiEvents>(
    event: Name,
    handler: (...args: CameraApiEvents[Name]) => void,
  ): void;
  enablePeopleCount(isOn: boolean): void;
}

/** Simulated cameras are found at once, whatever the interval. */
export async function createCameraApi(_options: { discoverIntervalMs: number }): Promise<CameraApi> {
  const ports = thePorts();
  offerControls();
  await misfortune();

  const events = new EventEmitter<CameraApiEvents>();
  const attached = (camera: CameraApiDevice) => void events.emit('attach', camera);
  const count = () => {
    for (const { camera, handle } of ports.all)
      if (camera.isStreaming) events.emit('onPeopleCountUpdate', handle, countOf(camera.people));
  };
  let stopCounting: (() => void) | undefined;

  // Whoever asked for the API listens to it first.
  setImmediate(() => {
    for (const { handle } of ports.all) attached(handle);
    ports.events
      .on('attach', attached)
      .on('detach', (camera) => events.emit('detach', camera))
      .on('streaming', (...change) => events.emit('onStreamingStatusUpdate', ...change))
      .on('people', (camera, people) => {
        if (stopCounting) events.emit('onPeopleCountUpdate', camera, countOf(people));
      });
  });

  return {
    on: (event, handler) => void (events as EventEmitter).on(event, handler),
    enablePeopleCount(isOn) {
      stopCounting?.();
      stopCounting = isOn ? ports.clock.every(COUNT_EVERY_MS, count) : undefined;
    },
  };
}

const countOf = (people: number | undefined) => (people === undefined ? undefined : { rawCount: people });

async function misfortune(): Promise<void> {
  const { SIMULATED_CAMERA_API } = process.env;
  if (SIMULATED_CAMERA_API === 'broken') throw new Error('The driver of the cameras is missing');
  if (SIMULATED_CAMERA_API === 'silent') await new Promise(() => {});
}
