import { type SoftphoneIntegration, type SoftphoneStatus } from '@shared/models';

/** Knows no call programs, as the helper that finds them isn't started. */
export class SoftphoneService {
  start(): void {}
  async stop(): Promise<void> {}
  async updateSoftphoneIntegration(): Promise<void> {}
  getReadyState = (): boolean => false;
  getSoftphoneUpdateList = (): SoftphoneStatus[] => [];
  getSoftphoneActiveList = (): SoftphoneIntegration[] => [];
  async setDeviceHid(_deviceId: string): Promise<void> {}
}
