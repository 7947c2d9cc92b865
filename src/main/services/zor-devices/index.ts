export { idOf, textOf } from './attached-devices';
export { codeOf } from './device-calls';
export { type FirmwareReturnCode, type FirmwareUpdateProgress } from './firmware';
export { ZorDevicesService } from './zor-devices.service';
