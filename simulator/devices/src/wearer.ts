import { writeDevLog } from './calls/logs';
import type { SimulatedDevice } from './device';
import { enumDeviceBtnType } from './vocabulary';

/** What the wearer of a headset is doing, as far as the headset tells. */
const inCall = new WeakSet<SimulatedDevice>();
const armMisplaced = new WeakSet<SimulatedDevice>();

export const isInCall = (device: SimulatedDevice) => inCall.has(device);
export const isArmMisplaced = (device: SimulatedDevice) => armMisplaced.has(device);

export function setLineBusy(device: SimulatedDevice, isBusy: boolean): void {
  inCall[isBusy ? 'add' : 'delete'](device);
  device.raise('btnPress', enumDeviceBtnType.LineBusy, isBusy);
}

/** Only a device whose log is enabled tells. */
export function setBoomArm(device: SimulatedDevice, isGood: boolean): void {
  armMisplaced[isGood ? 'delete' : 'add'](device);
  writeDevLog(device, isGood ? '01 01 01' : '01 01 00');
}
