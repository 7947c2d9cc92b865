/*
 * Answers at once with nothing or a refusal, and keeps no rating that it is given.
 */
import { type ConnectedDevices } from '@shared/models';

/** Asks nobody for feedback. */
export class NpsService {
  updateTopBar(): void {}
  setNpsRating(_deviceId: string): void {}
  getStoredNpsDevicesList = (): { connectedDevices?: ConnectedDevices[] } => ({});
  isFeedbackActionEnabled = async (): Promise<boolean> => false;
}
