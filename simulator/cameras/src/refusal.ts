/** What a failed call of the camera API rejects with. */
export interface CameraFailure {
  message: string;
  code?: number;
}

/** Thrown by a simulated camera that won't or can't do what it was asked. */
export class Refusal extends Error implements CameraFailure {
  constructor(
    message: string,
    readonly code?: number,
  ) {
    super(message);
  }
}
