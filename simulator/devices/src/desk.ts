import { EventEmitter } from 'node:events';
import { Clock } from '../../kit/clock';
import type { Memory } from '../../kit/memory';
import { models } from '../data';
import { liveOnBattery } from './calls/battery';
import { bringBluetoothHeadset, loseBluetoothHeadset, rejoinDongle } from './calls/bluetooth';
import { bringDectHeadset } from './calls/dect';
import { wakeNetwork } from './calls/network';
import { SimulatedDevice } from './device';
import { DeviceLink } from './device-link';
import { type DeviceIdentity, DeviceType } from './device-type';
import type { DeviceModel } from './model';
import { enumDeviceConnectionType, enumDeviceErrorStatus } from './vocabulary';

/** How long a restarting device still answers, and how long it is gone. */
const SHUTDOWN_MS = 200;
const START_MS = 2500;

export interface Attached {
  device: SimulatedDevice;
  /** What the program holds of the device. */
  handle: DeviceType;
}

/** The user's desk: the devices that exist, and which of them the computer sees. */
export class Desk {
  readonly clock: Clock;
  readonly events = new EventEmitter<{ attach: [DeviceType]; detach: [DeviceType]; change: [] }>();
  private readonly devices = new Map<string, SimulatedDevice>();
  private readonly attachments = new Map<SimulatedDevice, Attached>();
  private lastId = 0;

  constructor(
    readonly memory: Memory,
    pace: number,
  ) {
    this.clock = new Clock(pace);
  }

  get attached(): Attached[] {
    return [...this.attachments.values()];
  }

  find(id: number): SimulatedDevice {
    const found = this.attached.find(({ handle }) => handle.deviceID === id);
    if (!found) throw new Error(`No device ${id} is attached`);
    return found.device;
  }

  /** The one device of a data file; it keeps its state while it is unplugged. */
  device(name: string): SimulatedDevice {
    const device = this.devices.get(name) ?? this.make(name, modelNamed(name));
    this.devices.set(name, device);
    return device;
  }

  /** A further device, after the same data file or another description. */
  make(name: string, model: DeviceModel): SimulatedDevice {
    return new SimulatedDevice(name, model, this);
  }

  /** A headset can be attached by its cable and through a dongle at once. */
  attach(whole: SimulatedDevice, parent?: SimulatedDevice): DeviceType {
    const device = whole.connection(parent);
    this.detach(device);
    if (device.state.firmware.isInUpdateMode) device.connections.forEach((other) => this.detach(other));
    device.link = new DeviceLink(device, parent);
    const handle = new DeviceType(this.identify(device, parent), device.link);
    this.attachments.set(device, { device, handle });
    device.busyWith('battery', liveOnBattery(device));
    wakeNetwork(device);
    this.announce('attach', handle);
    bringBluetoothHeadset(device);
    bringDectHeadset(device);
    return handle;
  }

  detach(device: SimulatedDevice): void {
    const parent = device.link?.parent;
    // Headsets behind a dongle stay connected to it and come back with it.
    for (const { device: other } of this.attached) if (other.link?.parent === device) this.remove(other);
    this.remove(device);
    if (parent) loseBluetoothHeadset(parent, device);
  }

  restart(device: SimulatedDevice): void {
    const { link } = device;
    const parent = link?.parent;
    const start = () => {
      if (this.attachments.has(device)) return; // somebody was faster and has plugged it in again
      if (parent?.state.bluetooth) rejoinDongle(parent, device);
      else if (!parent || parent.hasRadio) this.attach(device, parent);
    };
    this.clock.later(SHUTDOWN_MS, () => {
      if (device.link !== link) return; // unplugged meanwhile
      this.detach(device);
      this.clock.later(START_MS, start);
    });
  }

  /** Everything is unplugged, and as it left the factory when it is plugged in again. */
  clear(): void {
    for (const { device } of this.attached) this.remove(device);
    this.clock.stop();
    this.devices.clear();
    this.memory.forgetAll();
  }

  dispose(): void {
    for (const { device } of this.attached) device.unlink();
    this.attachments.clear();
    this.clock.stop();
    this.events.removeAllListeners();
  }

  private remove(device: SimulatedDevice): void {
    const attached = this.attachments.get(device);
    if (!attached) return;
    this.attachments.delete(device);
    device.unlink();
    this.announce('detach', attached.handle);
  }

  /** After the events that the device has already raised, and in a turn of its own as those. */
  private announce(event: 'attach' | 'detach', handle: DeviceType): void {
    queueMicrotask(() => this.events.emit(event, handle));
    this.events.emit('change');
  }

  private identify({ model, state }: SimulatedDevice, parent?: SimulatedDevice): DeviceIdentity {
    const { isInUpdateMode: isInFirmwareUpdateMode = false } = state.firmware;
    const throughParent = parent?.state.dectBase ? 'DECT' : 'BT';
    return {
      deviceID: ++this.lastId,
      deviceName: model.deviceName,
      productID: model.productID,
      vendorID: model.vendorID,
      variant: model.variant,
      // The loader of a device in update mode doesn't know the number.
      ESN: isInFirmwareUpdateMode ? 'UNKNOWN' : model.ESN,
      errorStatus: enumDeviceErrorStatus[model.errorStatus ?? 'NoError'],
      isInFirmwareUpdateMode,
      isNonZorDevice: model.isNonZorDevice ?? false,
      isDongleDevice: model.isDongleDevice ?? false,
      isUSBHub: model.isUSBHub ?? false,
      isBLEDevice: model.isBLEDevice ?? false,
      connectionType: enumDeviceConnectionType[parent ? throughParent : model.connectionType],
      parentDeviceId: parent && this.attachments.get(parent)?.handle.deviceID,
    };
  }
}

export function modelNamed(name: string): DeviceModel {
  const model = models[name];
  if (!model) throw new Error(`No data file describes a device "${name}"`);
  return model;
}
