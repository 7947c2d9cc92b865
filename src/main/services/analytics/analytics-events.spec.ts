/*
 * Checks which keys the record builders write and in what order, by turning each record into JSON
 * and back and comparing its keys with a string. The trip through JSON matters: it drops keys
 * whose value is undefined, which `Object.keys` on the record itself would still list. The records
 * are built while the table is set up, from one adapter without details and one with them.
 */
import { expect, it } from 'vitest';
import {
  createAttachEvent,
  createBatteryEvent,
  createDetachEvent,
  createDeviceEvent,
  createNetworkInterfaceEvent,
  createSoftphoneEvent,
  createStreamingEvent,
} from './analytics-events';
import { DeviceAdapter } from '../devices/device-adapter';
import { getSystemInfoStart } from './system-info';
import { ZorDevice, type ZorDeviceSource } from '../devices/zor-device';

const source = { deviceID: 1, deviceName: 'Altus', ESN: 'A1', productID: 3, vendorID: 4, variant: '05' };
const headset = new DeviceAdapter(new ZorDevice(source as ZorDeviceSource));
const battery = {
  levelInPercent: 0,
  isRemoteControl: false,
  isBatteryLow: true,
  isCharging: false,
  isBatterySupported: true,
};
/**
 * Wraps the same device in a second adapter, so `headset` stays without these details for the "not
 * asked yet" row. Battery level 0 and the empty interface list still have to produce their keys.
 */
const charged = Object.assign(new DeviceAdapter(headset.device), {
  isInFirmwareUpdateMode: false,
  customName: 'Mine',
  firmwareVersion: { self: '1.2.3', child: '', components: [] },
  batteryStatus: battery,
  networkInterfaces: [],
});

const head = 'deviceName esn pid vid variantType documentType';

// The collector reads the keys in this order, and takes a missing one for "not known".
it.each([
  [
    'attached',
    createAttachEvent(charged),
    `${head} event datetime isDfu firmware customName battery interfaces`,
  ],
  ['detached', createDetachEvent(charged), `${head} event datetime isDfu firmware customName`],
  ['attached, not asked yet', createAttachEvent(headset), `${head} event datetime`],
  ['battery', createBatteryEvent(source, battery), `${head} datetime battery`],
  ['no battery', createBatteryEvent(source, { ...battery, levelInPercent: -1 }), `${head} datetime`],
  ['network', createNetworkInterfaceEvent(headset, []), `${head} datetime interfaces`],
  [
    'usage',
    createDeviceEvent(headset, 1, 2, NaN, 0),
    `${head} datetime eventType eventPayload0 eventPayload1 eventPayload2`,
  ],
  ['people', createStreamingEvent(headset, true, 3), `${head} datetime isStreaming peoplecount`],
  ['streaming', createStreamingEvent(headset, true), `${head} datetime isStreaming`],
  ['softphone', createSoftphoneEvent('a', 'A'), 'softphoneId softphoneName documentType'],
  [
    'start',
    getSystemInfoStart('8.0.0', false),
    'kvuStatus kvuVersion osVersion platform username pcname documentType',
  ],
])('writes the record "%s" with its keys in order', (_name, record, keys) => {
  // NaN becomes null in JSON, so `eventPayload1` in the "usage" row keeps its key.
  expect(Object.keys(JSON.parse(JSON.stringify(record)) as object).join(' ')).toBe(keys);
});
