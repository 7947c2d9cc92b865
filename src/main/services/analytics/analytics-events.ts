/*
 * Builds the plain records that the analytics service queues and posts. Builders that take a
 * `DeviceAdapter` spread `head` first and then add their own fields, which fixes the order of the
 * keys. Battery records start from the SDK's device, and softphone records have no device at all,
 * so both list their fields themselves. The functions keep no state; apart from the current time,
 * a record depends only on what is passed in.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import { type BatteryStatus, type DeviceNetworkInterface, type IPv4Address } from '@shared/models';

import { type DeviceAdapter } from '../devices/device-adapter';

/**
 * The records that tell the maker how devices are used. Their keys are written in the order in which they stand here;
 * a key without a value is left out.
 */
interface MorvaBaseEvent {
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

export interface MorvaDeviceInfoEvent extends MorvaBaseEvent {
  isDfu: boolean;
  firmware?: string;
  customName?: string;
  battery?: BatteryRecord;
  interfaces?: DeviceNetworkInterface[];
}

export interface MorvaNetworkInterfaceEvent extends MorvaBaseEvent {
  interfaces: DeviceNetworkInterface[];
}

export interface MorvaBatteryEvent extends MorvaBaseEvent {
  battery?: BatteryRecord;
}

/** A line of a device's own log. What can't be read there is no number. */
export interface MorvaDeviceEvent extends MorvaBaseEvent {
  eventType: number;
  eventPayload0: number;
  eventPayload1: number;
  eventPayload2: number;
}

export interface MorvaStreamingEvent extends MorvaBaseEvent {
  isStreaming: boolean;
  peoplecount?: number;
}

export interface MorvaSoftphoneEvent {
  softphoneId: string;
  softphoneName: string;
  documentType: 'softphones';
}

/**
 * `event` sits between `documentType` and `datetime` even when it isn't given; as undefined it
 * vanishes from the JSON without moving the other keys.
 */
const head = (
  device: DeviceAdapter,
  documentType: string,
  event?: MorvaBaseEvent['event'],
): MorvaBaseEvent => ({
  deviceName: device.deviceName,
  esn: device.serialNumber,
  pid: device.productId,
  vid: device.vendorId,
  variantType: device.variant,
  documentType,
  event,
  datetime: new Date().toISOString(),
});

/**
 * What the adapter doesn't know yet is passed on as undefined and so isn't written. An empty
 * interface list does have a value and is written as [].
 */
export const createAttachEvent = (device: DeviceAdapter): MorvaDeviceInfoEvent => ({
  ...head(device, 'devicedetection', 'attach'),
  isDfu: device.isInFirmwareUpdateMode,
  firmware: device.firmwareVersion?.self,
  customName: device.customName,
  battery: batteryStatusToBattery(device.batteryStatus),
  interfaces: device.networkInterfaces,
});

export const createDetachEvent = (device: DeviceAdapter): MorvaDeviceInfoEvent => ({
  ...head(device, 'devicedetection', 'detach'),
  isDfu: device.isInFirmwareUpdateMode,
  firmware: device.firmwareVersion?.self,
  customName: device.customName,
});

export const createNetworkInterfaceEvent = (
  device: DeviceAdapter,
  interfaces: DeviceNetworkInterface[],
): MorvaNetworkInterfaceEvent => ({ ...head(device, 'devicenetworkinterfacesupdate'), interfaces });

/**
 * The numbers are passed on unchecked. JSON has no NaN, so a payload that couldn't be read is
 * written as null and its key stays.
 */
export const createDeviceEvent = (
  device: DeviceAdapter,
  eventType: number,
  eventPayload0: number,
  eventPayload1: number,
  eventPayload2: number,
): MorvaDeviceEvent => ({
  ...head(device, 'devicetelemetry'),
  eventType,
  eventPayload0,
  eventPayload1,
  eventPayload2,
});

/**
 * Without a count `peoplecount` is undefined and isn't written, whereas a count of 0 is.
 */
export const createStreamingEvent = (
  device: DeviceAdapter,
  isStreaming: boolean,
  peoplecount?: number,
): MorvaStreamingEvent => ({ ...head(device, 'devicestreaming'), isStreaming, peoplecount });

export const createSoftphoneEvent = (softphoneId: string, softphoneName: string): MorvaSoftphoneEvent => ({
  softphoneId,
  softphoneName,
  documentType: 'softphones',
});

type SdkIdentity = Pick<DeviceType, 'deviceName' | 'ESN' | 'productID' | 'vendorID' | 'variant'>;

/**
 * The SDK's names differ from the adapter's, as in `ESN` and `serialNumber`, so `head` can't be
 * used. A change to the shared fields there has to be repeated here to keep the records alike.
 */
export const createBatteryEvent = (device: SdkIdentity, status: BatteryStatus): MorvaBatteryEvent => ({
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
  // Written as a negation so that undefined and NaN end here too, since every comparison with them
  // is false. For example, 0 passes and gives a record, while -1 gives undefined.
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
