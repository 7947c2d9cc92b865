import { type ZorDevicesService } from '../zor-devices';

/** A device object of the device SDK. */
export type { DeviceType as SdkDevice } from '@ostrel/morva-sdk';

/** What the registry passes calls on to. */
export type ZorOperations = Omit<ZorDevicesService, never>;
