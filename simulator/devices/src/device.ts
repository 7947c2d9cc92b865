import type { Clock } from '../../kit/clock';
import type { Desk } from './desk';
import type { DeviceEvents } from './events';
import type { DeviceLink } from './device-link';
import type { DeviceModel, DeviceParts, DeviceState } from './model';
import { Refusal } from './refusal';
import { describeSetting, type DeviceSetting, initialValue, type SettingValue } from './settings';
import { enumAPIReturnCode, type enumDeviceFeature } from './vocabulary';

/** A device in the simulated world, attached or not. */
export class SimulatedDevice {
  state: DeviceState;
  /** None while the program can't reach the device. */
  link?: DeviceLink;
  /** Pages of the simulated desktop that show its picture. */
  viewers = 0;
  private readonly activities = new Map<string, () => void>();

  /** @param name of its data file */
  constructor(
    readonly name: string,
    readonly model: DeviceModel,
    readonly desk: Desk,
  ) {
    this.state = desk.memory.recall(model.ESN, factoryState(model));
  }

  get clock(): Clock {
    return this.desk.clock;
  }

  has(feature: keyof typeof enumDeviceFeature): boolean {
    return this.model.features.includes(feature);
  }

  /** A part that the call at hand is about; a device without it refuses the call. */
  part<Name extends keyof DeviceParts>(name: Name): NonNullable<DeviceParts[Name]> {
    const part = this.state[name];
    if (part === undefined) throw new Refusal(enumAPIReturnCode.Not_Supported);
    return part as NonNullable<DeviceParts[Name]>;
  }

  setting(guid: string): SettingValue {
    const row = this.model.settings.find((one) => one.guid === guid);
    if (!row) throw new Refusal(enumAPIReturnCode.Not_Supported);
    return this.state.values[guid] ?? initialValue(row);
  }

  describeSettings(): DeviceSetting[] {
    const { settings } = this.model;
    const guidOf = (wanted: string) => settings.find(({ name }) => name === wanted)?.guid ?? wanted;
    return settings.map((row) => describeSetting(row, this.setting(row.guid), guidOf));
  }

  /** Something that takes time and ends when the device goes away or does it anew. */
  busyWith(activity: string, stop: () => void): void {
    this.stop(activity);
    this.activities.set(activity, stop);
  }

  stop(activity: string): void {
    this.activities.get(activity)?.();
    this.activities.delete(activity);
  }

  /** In a turn of its own: what a listener does wrong must not end what the device is doing. */
  raise<Name extends keyof DeviceEvents>(event: Name, ...args: DeviceEvents[Name]): void {
    const events = this.link?.events;
    queueMicrotask(() => events?.emit(event, ...args));
  }

  /** Writes down what it remembers; calls of the program do so by themselves. */
  keep(): void {
    this.desk.memory.keep(this.model.ESN, factoryState(this.model), this.state);
  }

  /** Something has happened to it without the program. */
  changed(): void {
    this.keep();
    this.desk.events.emit('change');
  }

  restart(): void {
    this.desk.restart(this);
  }

  unlink(): void {
    for (const activity of this.activities.keys()) this.stop(activity);
    this.link?.end();
    this.link = undefined;
    this.viewers = 0;
  }
}

export function factoryState(model: DeviceModel): DeviceState {
  return { values: {}, ...structuredClone(model.parts) };
}
