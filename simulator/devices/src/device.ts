import { enumAPIReturnCode, type enumDeviceFeature } from '@shared/models/sdk-enums';
import type { Clock } from './clock';
import type { Desk } from './desk';
import type { DeviceEvents } from './events';
import type { Link } from './link';
import type { DeviceModel, DeviceParts, DeviceState } from './model';
import { Refusal } from './refusal';

/** A device in the simulated world, attached or not. */
export class SimulatedDevice {
  state: DeviceState;
  /** None while the program can't reach the device. */
  link?: Link;

  constructor(
    readonly model: DeviceModel,
    readonly desk: Desk,
  ) {
    this.state = desk.memory.recall(model);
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

  /** In a turn of its own: what a listener does wrong must not end what the device is doing. */
  raise<Name extends keyof DeviceEvents>(event: Name, ...args: DeviceEvents[Name]): void {
    const events = this.link?.events;
    queueMicrotask(() => events?.emit(event, ...args));
  }

  keep(): void {
    this.desk.memory.keep(this.model, this.state);
  }

  restart(): void {
    this.desk.restart(this);
  }
}
