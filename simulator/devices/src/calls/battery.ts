/*
 * Answers the battery calls from a device's battery state and moves the level as the device's
 * clock runs. The calls and the update event both get their low flag from batteryStatus, so they
 * agree on when a battery is low. Changes go through setBattery, which merges them into the state,
 * holds the level between 0 and 100 and raises the event. The timer in liveOnBattery feeds
 * setBattery one percent at a time.
 */
import { enumBatteryComponent } from '../vocabulary';
import type { SimulatedDevice } from '../device';

const LOW_PERCENT = 15;

/** Minutes of real time for one percent. */
const DRAIN_MINUTES = 6;
const CHARGE_MINUTES = 1;

export interface Battery {
  levelInPercent: number;
  isCharging: boolean;
  /** Levels of further parts, such as earbuds and their cradle. */
  components?: Partial<Record<keyof typeof enumBatteryComponent, number>>;
}

export interface BatteryStatus {
  levelInPercent: number;
  isCharging: boolean;
  isBatteryLow: boolean;
}

export interface BatteryReading extends BatteryStatus {
  component: enumBatteryComponent;
}

export interface ExtendedBatteryStatus extends BatteryReading {
  extraUnits: BatteryReading[];
}

/**
 * The low flag is derived and not stored: 15 percent is low, 16 is not, and 15 on the charger is
 * not.
 */
export const batteryStatus = ({ levelInPercent, isCharging }: Battery): BatteryStatus => ({
  levelInPercent,
  isCharging,
  isBatteryLow: levelInPercent <= LOW_PERCENT && !isCharging,
});

export const batteryCalls = {
  isBatterySupportedAsync: (device: SimulatedDevice) => device.state.battery !== undefined,

  getBatteryStatusAsync: (device: SimulatedDevice) => batteryStatus(device.part('battery')),

  getExtendedBatteryStatusAsync: (device: SimulatedDevice): ExtendedBatteryStatus => {
    const battery = device.part('battery');
    const components = Object.entries(battery.components ?? {}) as [
      keyof typeof enumBatteryComponent,
      number,
    ][];
    // Further parts have only a level of their own. They share the main battery's charging state,
    // so an earbud at 10 percent isn't low while the main battery charges.
    return {
      component: enumBatteryComponent.main,
      ...batteryStatus(battery),
      extraUnits: components.map(([name, levelInPercent]) => ({
        component: enumBatteryComponent[name],
        ...batteryStatus({ levelInPercent, isCharging: battery.isCharging }),
      })),
    };
  },
};

/** Lets the battery run down or fill up by a percent when its time has come, and tells the program. */
export function liveOnBattery(device: SimulatedDevice): () => void {
  let minutes = 0;
  return device.clock.every(60_000, () => {
    const { battery } = device.state;
    if (device !== device.connections[0]) return; // it has one battery, however often it is connected
    // The remainder by 1 is 0 in each minute, so charging adds a percent per tick, while draining
    // waits for every sixth count. Minutes without a battery aren't counted.
    if (!battery || ++minutes % (battery.isCharging ? CHARGE_MINUTES : DRAIN_MINUTES) !== 0) return;
    setBattery(device, { levelInPercent: battery.levelInPercent + (battery.isCharging ? 1 : -1) });
    device.changed();
  });
}

export function setBattery(device: SimulatedDevice, change: Partial<Battery>): void {
  const battery = device.part('battery');
  const before = batteryStatus(battery);
  Object.assign(battery, change);
  // Clamping comes before the comparison, so a full battery that gains one more percent is back at
  // 100 and raises no event.
  battery.levelInPercent = Math.min(100, Math.max(0, battery.levelInPercent));
  const now = batteryStatus(battery);
  if (now.levelInPercent === before.levelInPercent && now.isCharging === before.isCharging) return;
  device.raise('onBatteryStatusUpdate', now.levelInPercent, now.isCharging, now.isBatteryLow);
}
