/*
 * Gathers what a program imports: the application, the device class and types, and the enums both
 * one by one and together as `morvaEnums`.
 */
import * as morvaEnums from '@shared/models/sdk-enums';

export * from '@shared/models/sdk-enums';
export { morvaEnums };
export { createMorvaApplication } from './application';
export type { ApplicationConfiguration, MorvaApplication } from './application';
export { DeviceType } from './device-type';
export type { DeviceEvents } from './events';
export type { MorvaFailure } from './refusal';
export type { DeviceSetting, DeviceSettings } from './settings';
export type { BatteryStatus, ExtendedBatteryStatus } from './calls/battery';
