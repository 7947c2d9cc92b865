import type { SimulatedDevice } from '../device';
import { type Battery, batteryStatus } from './battery';

/** A remote control that belongs to a camera or speaker. */
export interface RemoteControl {
  firmware: string;
  battery: Battery;
}

export const remoteControlCalls = {
  getRemoteControlBatteryStatusAsync: (device: SimulatedDevice) =>
    batteryStatus(device.part('remoteControl').battery),
  getRemoteControlFirmwareVersionAsync: (device: SimulatedDevice) => device.part('remoteControl').firmware,
};
