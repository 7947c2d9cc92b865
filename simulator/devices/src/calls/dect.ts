import { randomInt } from 'node:crypto';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { enumAPIReturnCode } from '../vocabulary';

const PAIRING_MS = 4000;

/** A DECT dongle or base. */
export interface DectBase {
  /** Data file of the headset that is paired with it. */
  headset?: string;
  /**
   * How pairing by cable ends: the headset attaches through the base; or only a battery event of the base tells that
   * it is connected; or such an event with an empty battery tells that it failed; or nothing is heard of it.
   */
  cabledPairing: 'attach' | 'battery event' | 'failure event' | 'silence';
}

/** Keys of pairings that are under way. */
const keys = new WeakMap<SimulatedDevice, number>();

export const dectCalls = {
  triggerDECTPairingSecureAsync: (device: SimulatedDevice): void => {
    if (device.state.dectBase) keys.set(device, randomInt(1, 2 ** 32));
    else pairByCable(device);
  },

  getDECTPairingKeyAsync: (base: SimulatedDevice): number => {
    base.part('dectBase');
    const key = keys.get(base);
    if (key === undefined) throw new Refusal(enumAPIReturnCode.Device_BadState);
    return key;
  },

  /** The key 0 changes nothing; headsets accept it, which tells them from other devices. */
  setDECTPairingKeyAsync: (headset: SimulatedDevice, key: number): void => {
    expectDectHeadset(headset);
    if (key !== 0) keys.set(headset, key);
  },

  getConnectedHeadsetNamesAsync: (base: SimulatedDevice, _all: boolean, _which: { primary: boolean }) => {
    const name = base.part('dectBase').headset;
    return { primary: name ? base.desk.device(name).model.deviceName : '' };
  },
};

function expectDectHeadset({ model }: SimulatedDevice): void {
  if (!model.isDectHeadset) throw new Refusal(enumAPIReturnCode.Not_Supported);
}

function pairByCable(headset: SimulatedDevice): void {
  expectDectHeadset(headset);
  const key = keys.get(headset);
  const base = headset.desk.attached
    .map(({ device }) => device)
    .find((device) => device.state.dectBase && key !== undefined && keys.get(device) === key);
  if (!base) throw new Refusal(enumAPIReturnCode.Device_BadState);
  keys.delete(headset);
  keys.delete(base);
  headset.clock.later(PAIRING_MS, () => endPairing(base, headset));
}

function endPairing(base: SimulatedDevice, headset: SimulatedDevice): void {
  const dect = base.part('dectBase');
  const tellBattery = (percent: number) => base.raise('onBatteryStatusUpdate', percent, false, percent === 0);
  const endings: Record<DectBase['cabledPairing'], () => unknown> = {
    attach: () => base.hasRadio && headset.desk.attach(headset, base),
    'battery event': () => tellBattery(headset.state.battery?.levelInPercent ?? 100),
    'failure event': () => tellBattery(0),
    silence: () => {},
  };
  const succeeds = dect.cabledPairing === 'attach' || dect.cabledPairing === 'battery event';
  dect.headset = succeeds ? headset.name : undefined;
  base.keep();
  endings[dect.cabledPairing]();
}

export function bringDectHeadset(base: SimulatedDevice): void {
  const name = base.state.dectBase?.headset;
  const headset = name && base.desk.device(name);
  if (headset && base.hasRadio && headset.isFreeToJoin) base.desk.attach(headset, base);
}
