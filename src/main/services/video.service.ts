import { enumStreamRequest } from '@shared/models';

/** No cameras, no streams. */
export class VideoService {
  requestStream = async (): Promise<enumStreamRequest> => enumStreamRequest.OCCUPIED;
  getActivePreview = (): string | undefined => undefined;
  addStream(): void {}
  endStream(): void {}
  onStreamChanged(): void {}
}
