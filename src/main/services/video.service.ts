import { videoSettingsMethod } from '@shared/events';
import { enumStreamRequest } from '@shared/models';
import { type CameraOperations } from '../main-renderer-events/neighbours';

const WithoutCameras = class {
  constructor() {
    for (const name of Object.keys(videoSettingsMethod))
      Object.assign(this, { [name]: async () => undefined });
  }
} as unknown as new () => CameraOperations;

/** No cameras, no streams. */
export class VideoService extends WithoutCameras {
  requestStream = async (): Promise<enumStreamRequest> => enumStreamRequest.OCCUPIED;
  getActivePreview = (): string | undefined => undefined;
  addStream(): void {}
  endStream(): void {}
  onStreamChanged(): void {}
}
