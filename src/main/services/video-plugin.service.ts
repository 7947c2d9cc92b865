import { EventEmitter } from 'node:events';

/** Finds no cameras. */
export class VideoPluginService {
  readonly eventEmitter = new EventEmitter();

  async startDetection(): Promise<void> {}
}
