import { EventEmitter } from 'node:events';
import { enumAPIReturnCode } from '@shared/models/sdk-enums';
import { Clock } from '../../kit/clock';
import { Link } from '../../kit/link';
import type { Memory } from '../../kit/memory';
import { models } from '../data';
import { SimulatedCamera } from './camera';
import { CameraApiDevice } from './camera-api-device';
import type { CameraModel } from './model';
import { Refusal } from './refusal';

/** How long a restarting camera still answers, and how long it is gone. */
const SHUTDOWN_MS = 200;
const START_MS = 2500;

export interface PluggedIn {
  readonly camera: SimulatedCamera;
  /** What the program holds of the camera. */
  readonly handle: CameraApiDevice;
}

interface PortEvents {
  attach: [CameraApiDevice];
  detach: [CameraApiDevice];
  streaming: [CameraApiDevice, isStreaming: boolean];
  people: [CameraApiDevice, people?: number];
  change: [];
}

/** The computer's USB ports, and the cameras in them. */
export class UsbPorts {
  readonly clock: Clock;
  readonly events = new EventEmitter<PortEvents>();
  private readonly cameras = new Map<string, SimulatedCamera>();
  private readonly plugged = new Map<string, PluggedIn>();

  constructor(
    private readonly memory: Memory,
    pace: number,
  ) {
    this.clock = new Clock(pace);
  }

  get all(): PluggedIn[] {
    return [...this.plugged.values()];
  }

  find(path: string): PluggedIn {
    const found = this.plugged.get(path);
    if (!found) throw new Error(`No camera ${path} is plugged in`);
    return found;
  }

  /** The one camera of a data file; it keeps its state while it is unplugged. */
  camera(name: string): SimulatedCamera {
    const camera = this.cameras.get(name) ?? this.make(name, modelNamed(name));
    this.cameras.set(name, camera);
    return camera;
  }

  make(name: string, model: CameraModel): SimulatedCamera {
    return new SimulatedCamera(name, model, this.clock, this.memory);
  }

  attach(camera: SimulatedCamera): CameraApiDevice {
    this.remove(camera);
    const link = new Link(
      this.clock,
      () => new Refusal('The camera is gone', enumAPIReturnCode.Device_NotConnected),
    );
    camera.link = link;
    const plugged: PluggedIn = {
      camera,
      handle: new CameraApiDevice(camera, link, () => this.restart(plugged)),
    };
    const { handle } = plugged;
    this.plugged.set(camera.path, plugged);
    this.announce('attach', handle);
    return handle;
  }

  detach(camera: SimulatedCamera): void {
    this.remove(camera);
    camera.losePower();
  }

  /** Somebody begins or ends to use the camera. */
  follow({ camera, handle }: PluggedIn, change: () => void): void {
    change();
    const { isStreaming } = camera;
    if (handle.streaming !== isStreaming) {
      handle.streaming = isStreaming;
      this.announce('streaming', handle, isStreaming);
    } else this.events.emit('change');
  }

  /** Somebody takes the camera's picture until the answer is called, or the camera is unplugged. */
  film(plugged: PluggedIn): () => void {
    const { camera } = plugged;
    this.follow(plugged, () => camera.viewers++);
    return () => {
      if (this.plugged.get(camera.path) === plugged) this.follow(plugged, () => camera.viewers--);
    };
  }

  /** Everything is unplugged, and as it left the factory when it is plugged in again. */
  clear(): void {
    for (const { camera } of this.all) this.remove(camera);
    this.clock.stop();
    this.cameras.clear();
    this.memory.forgetAll();
  }

  dispose(): void {
    for (const { camera } of this.all) camera.link?.end();
    this.plugged.clear();
    this.clock.stop();
    this.events.removeAllListeners();
  }

  private restart(plugged: PluggedIn): void {
    const { camera } = plugged;
    this.clock.later(SHUTDOWN_MS, () => {
      if (this.plugged.get(camera.path) !== plugged) return; // unplugged meanwhile
      this.remove(camera);
      this.clock.later(START_MS, () => {
        if (!this.plugged.has(camera.path)) this.attach(camera); // else somebody was faster
      });
    });
  }

  private remove(camera: SimulatedCamera): void {
    const found = this.plugged.get(camera.path);
    if (!found) return;
    this.plugged.delete(camera.path);
    camera.link?.end();
    camera.link = undefined;
    camera.viewers = 0;
    this.announce('detach', found.handle);
  }

  /** In a turn of its own: what a listener does wrong must not end what the camera is doing. */
  private announce<Name extends 'attach' | 'detach' | 'streaming'>(
    event: Name,
    ...args: PortEvents[Name]
  ): void {
    queueMicrotask(() => (this.events as EventEmitter).emit(event, ...args));
    this.events.emit('change');
  }
}

export function modelNamed(name: string): CameraModel {
  const model = models[name];
  if (!model) throw new Error(`No data file describes a camera "${name}"`);
  return model;
}
