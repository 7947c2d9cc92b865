export { idOf } from './attached-devices';
export { type FirmwareUpdateProgress } from './firmware';
export { ZorDevicesService } from './zor-devices.service';
