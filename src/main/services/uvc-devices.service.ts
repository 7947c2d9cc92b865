import { type UvcOperations } from './devices/neighbours';

/** The devices of the camera API. None attaches yet, so nothing but this is ever asked. */
export const UvcDevicesService = class implements Pick<UvcOperations, 'attachDevice' | 'detachDevice'> {
  attachDevice(): void {}
  detachDevice(): void {}
} as unknown as new () => UvcOperations;
export type UvcDevicesService = UvcOperations;
