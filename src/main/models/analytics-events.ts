/*
 * Builds plain records about attaching, detaching, network interfaces and batteries. `head` fills
 * the fields common to the records made from a `DeviceAdapter`; those builders spread it first and
 * add their own fields after it. The battery record is built from the SDK's device instead, whose
 * fields have other names. Nothing is stored or sent here: the functions read the device at the
 * moment of the call and stamp the record with the current time.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import { type BatteryStatus, type DeviceNetworkInterface, type IPv4Address } from '@shared/models';

import { type DeviceAdapter } from './device-adapter';

/**
 * The records that tell the maker how devices are used. Their keys are written in the order in which they stand here;
 * a key without a value is left out.
 */
interface BaseEvent {
  deviceName: string;
  esn: string;
  pid: number;
  vid: number;
  variantType: string;
  documentType: string;
  event?: 'attach' | 'detach';
  /** ISO 8601, in universal time. */
  datetime: string;
}

export interface BatteryRecord {
  level: number;
  isRemoteControl?: boolean;
  isBatteryLow: boolean;
  isCharging: boolean;
}

export interface DetectionEvent extends BaseEvent {
  isDfu: boolean;
  firmware?: string;
  customName?: string;
  battery?: BatteryRecord;
  interfaces?: DeviceNetworkInterface[];
}

export interface NetworkInterfaceEvent extends BaseEvent {
  interfaces: DeviceNetworkInterface[];
}

export interface BatteryEvent extends BaseEvent {
  battery?: BatteryRecord;
}

/**
 * Without an `event` the key still holds its place with the value undefined, and JSON.stringify
 * then leaves it out. The spread keeps this order, so a field added here comes before the
 * builders' own fields.
 */
const head = (device: DeviceAdapter, documentType: string, event?: BaseEvent['event']): BaseEvent => ({
  deviceName: device.deviceName,
  esn: device.serialNumber,
  pid: device.productId,
  vid: device.vendorId,
  variantType: device.variant,
  documentType,
  event,
  datetime: new Date().toISOString(),
});

export const createAttachEvent = (device: DeviceAdapter): DetectionEvent => ({
  ...head(device, 'devicedetection', 'attach'),
  isDfu: device.isInFirmwareUpdateMode,
  firmware: device.firmwareVersion?.self,
  customName: device.customName,
  battery: batteryStatusToBattery(device.batteryStatus),
  interfaces: device.networkInterfaces,
});

export const createDetachEvent = (device: DeviceAdapter): DetectionEvent => ({
  ...head(device, 'devicedetection', 'detach'),
  isDfu: device.isInFirmwareUpdateMode,
  firmware: device.firmwareVersion?.self,
  customName: device.customName,
});

export const createNetworkInterfaceEvent = (
  device: DeviceAdapter,
  interfaces: DeviceNetworkInterface[],
): NetworkInterfaceEvent => ({ ...head(device, 'devicenetworkinterfacesupdate'), interfaces });

type SdkIdentity = Pick<DeviceType, 'deviceName' | 'ESN' | 'productID' | 'vendorID' | 'variant'>;

export const createBatteryEvent = (device: SdkIdentity, status: BatteryStatus): BatteryEvent => ({
  deviceName: device.deviceName,
  esn: device.ESN,
  pid: device.productID,
  vid: device.vendorID,
  variantType: device.variant,
  documentType: 'devicebatteryupdate',
  datetime: new Date().toISOString(),
  battery: batteryStatusToBattery(status),
});

/** Nothing while the device has told no level. */
export function batteryStatusToBattery(status: BatteryStatus | null | undefined): BatteryRecord | undefined {
  // The negated comparison also catches an undefined level and NaN, which a plain `< 0` would let
  // through. A level of 0 is a real one and gives a record; -1 gives undefined.
  if (!status || !(status.levelInPercent >= 0)) return undefined;
  return {
    level: status.levelInPercent,
    isRemoteControl: status.isRemoteControl,
    isBatteryLow: status.isBatteryLow ?? false,
    isCharging: status.isCharging ?? false,
  };
}

export const IPv4ToString = (address: IPv4Address | null | undefined): string =>
  address ? [address.octet1, address.octet2, address.octet3, address.octet4].join('.') : '0.0.0.0';
