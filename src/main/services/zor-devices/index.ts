export { identify, idOf, parentIdOf } from './device-ids';
export { type FirmwareUpdateProgress } from './firmware';
export { ZorDevicesService } from './zor-devices.service';
