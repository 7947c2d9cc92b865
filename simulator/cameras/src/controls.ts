import { changed, registerPart } from '../../controls';
import type { Trouble } from '../../kit/link';
import { type Changes, merge } from '../../kit/merge';
import type { SimulatedCamera } from './camera';
import type { CameraModel } from './model';
import { panelOf } from './panel';
import { Refusal } from './refusal';
import { thePorts } from './the-ports';
import { modelNamed } from './usb-ports';
import { videoInputOf } from './video-input';

const find = (path: string) => thePorts().find(path);

/** What a test, or a person at the simulated desktop, may do. `path` is that of a camera that is plugged in. */
export const commands = {
  /** Plugs in the camera of a data file and answers its path. With changes it is another camera of that kind. */
  attach(name: string, changes?: Changes<CameraModel>): string {
    const ports = thePorts();
    const camera = changes ? ports.make(name, merge(modelNamed(name), changes)) : ports.camera(name);
    return ports.attach(camera).devicePath;
  },
  detach: (path: string): void => thePorts().detach(find(path).camera),
  list: () =>
    thePorts().all.map(({ camera, handle }) => ({ path: camera.path, dataFile: camera.name, ...handle })),
  /** Unplugs everything and makes all cameras forget what they were told. */
  reset: (): void => thePorts().clear(),

  failNext: (path: string, call: string, message = 'The camera refuses', code?: number) =>
    trouble(path, call, { fail: new Refusal(message, code) }),
  /** The call gets no answer until the camera is gone. */
  stallNext: (path: string, call: string) => trouble(path, call, { stall: true }),
  delayNext: (path: string, call: string, ms: number) => trouble(path, call, { delay: ms }),

  /** Another program opens or closes the camera. */
  setStreaming: (path: string, isStreaming: boolean) =>
    use(path, (camera) => (camera.isUsedElsewhere = isStreaming)),
  /** So many people sit in front of the camera; without a number it can't tell. */
  setPeople(path: string, people?: number): void {
    const { camera, handle } = find(path);
    camera.people = people;
    thePorts().events.emit('people', handle, people);
    changed();
  },
};

function use(path: string, change: (camera: SimulatedCamera) => void): void {
  const plugged = find(path);
  thePorts().follow(plugged, () => change(plugged.camera));
}

function trouble(path: string, call: string, what: Trouble): void {
  find(path).camera.link?.trouble(call, what);
}

export function offerControls(): void {
  const ports = thePorts();
  registerPart({
    name: 'cameras',
    commands,
    panel: () => panelOf(ports),
    videoInputs: () => ports.all.map((plugged) => videoInputOf(ports, plugged)),
  });
  ports.events.on('change', changed);
}
