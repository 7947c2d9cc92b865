import type { enumDeviceBtnType } from '@shared/models/sdk-enums';

/** What a device tells the program of its own accord, with the arguments of each event. */
export interface DeviceEvents {
  btnPress: [code: enumDeviceBtnType, value: boolean];
  onBatteryStatusUpdate: [levelInPercent: number, isCharging: boolean, isBatteryLow: boolean];
}
