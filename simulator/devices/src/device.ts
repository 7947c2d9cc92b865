import type { Clock } from '../../kit/clock';
import type { Desk } from './desk';
import type { DeviceEvents } from './events';
import type { DeviceLink } from './device-link';
import type { DeviceModel, DeviceParts, DeviceState } from './model';
import { Refusal } from './refusal';
import { describeSetting, type DeviceSetting, initialValue, type SettingValue } from './settings';
import { enumAPIReturnCode, type enumDeviceFeature } from './vocabulary';

/** What all connections of a device have in common. */
interface Body {
  state: DeviceState;
  readonly connections: SimulatedDevice[];
}

/**
 * A device in the simulated world, attached or not. A headset can hang on its cable and be behind a dongle at once: then
 * there are two of these with one body.
 */
export class SimulatedDevice {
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
    private readonly body: Body = {
      state: desk.memory.recall(model.ESN, factoryState(model)),
      connections: [],
    },
  ) {
    body.connections.push(this);
  }

  get state(): DeviceState {
    return this.body.state;
  }

  set state(state: DeviceState) {
    this.body.state = state;
  }

  /** Those by which the program reaches it now. */
  get connections(): SimulatedDevice[] {
    return this.body.connections.filter(({ link }) => link);
  }

  get isBehindDongle(): boolean {
    return this.connections.some(({ link }) => link?.parent);
  }

  /** Whether headsets can reach the computer through it. The loader of its firmware knows no radio. */
  get hasRadio(): boolean {
    return Boolean(this.link) && !this.state.firmware.isInUpdateMode;
  }

  /** The loader of its firmware speaks over a single connection. */
  get isFreeToJoin(): boolean {
    return !this.isBehindDongle && !(this.state.firmware.isInUpdateMode && this.connections.length);
  }

  /** The device as it is reached through the dongle, or by its own cable. */
  connection(parent?: SimulatedDevice): SimulatedDevice {
    const { connections } = this.body;
    return (
      connections.find(({ link }) => link && !link.parent === !parent) ??
      connections.find(({ link }) => !link) ??
      new SimulatedDevice(this.name, this.model, this.desk, this.body)
    );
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

  /**
   * Over each connection, and in a turn of its own: what a listener does wrong must not end what the device is doing.
   */
  raise<Name extends keyof DeviceEvents>(event: Name, ...args: DeviceEvents[Name]): void {
    for (const { link } of this.connections) queueMicrotask(() => link?.events.emit(event, ...args));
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

  /** All its connections go with it. Its loader comes back by the cable, if there is one. */
  restart(): void {
    const { connections, desk } = this;
    const cable = this.state.firmware.isInUpdateMode && connections.find(({ link }) => !link?.parent);
    for (const connection of connections)
      if (cable && connection !== cable) desk.detach(connection);
      else desk.restart(connection);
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
