export { idOf } from './attached-devices';
export { type FirmwareReturnCode, type FirmwareUpdateProgress } from './firmware';
export { ZorDevicesService } from './zor-devices.service';
