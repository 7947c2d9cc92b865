import { type UvcOperations } from './devices/neighbours';

/** No camera attaches, so the registry has none to ask for. */
export const UvcDevicesService = class {} as new () => UvcOperations;
export type UvcDevicesService = UvcOperations;
