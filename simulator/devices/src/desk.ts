import { enumDeviceConnectionType, enumDeviceErrorStatus } from '@shared/models/sdk-enums';
import { EventEmitter } from 'node:events';
import { liveOnBattery } from './calls/battery';
import { Clock } from './clock';
import { SimulatedDevice } from './device';
import { DeviceType } from './device-type';
import { Link } from './link';
import type { DeviceMemory } from './memory';
import type { DeviceModel } from './model';

/** How long a restarting device still answers, and how long it is gone. */
const SHUTDOWN_MS = 200;
const START_MS = 2500;

interface Attached {
  device: SimulatedDevice;
  handle: DeviceType;
  end(): void;
}

/** The user's desk: the devices that are there, and which of them the computer sees. */
export class Desk {
  readonly clock: Clock;
  readonly events = new EventEmitter<{ attach: [DeviceType]; detach: [DeviceType]; change: [] }>();
  private readonly devices = new Map<string, SimulatedDevice>();
  private readonly attachments = new Map<number, Attached>();
  private lastId = 0;

  constructor(
    readonly memory: DeviceMemory,
    pace: number,
  ) {
    this.clock = new Clock(pace);
  }

  get attached(): Attached[] {
    return [...this.attachments.values()];
  }

  find(id: number): Attached {
    const found = this.attachments.get(id);
    if (!found) throw new Error(`No device ${id} is attached`);
    return found;
  }

  /** The device with this serial number, which keeps its state while it is unplugged. */
  device(model: DeviceModel): SimulatedDevice {
    const device = this.devices.get(model.ESN) ?? new SimulatedDevice(model, this);
    this.devices.set(model.ESN, device);
    return device;
  }

  attach(device: SimulatedDevice, parent?: SimulatedDevice): DeviceType {
    this.detach(device);
    const link = new Link(device);
    const handle = new DeviceType(this.identify(device, parent), link);
    const stopBattery = liveOnBattery(device);
    const end = () => {
      stopBattery();
      link.end();
    };
    device.link = link;
    this.attachments.set(handle.deviceID, { device, handle, end });
    this.announce('attach', handle);
    return handle;
  }

  detach(device: SimulatedDevice): void {
    const attached = this.attached.find((one) => one.device === device);
    if (!attached) return;
    this.attachments.delete(attached.handle.deviceID);
    device.link = undefined;
    attached.end();
    this.announce('detach', attached.handle);
  }

  restart(device: SimulatedDevice): void {
    this.clock.later(SHUTDOWN_MS, () => {
      this.detach(device);
      this.clock.later(START_MS, () => this.attach(device));
    });
  }

  /** All devices are as they left the factory when they are plugged in next. */
  forget(): void {
    this.devices.clear();
    this.memory.forgetAll();
  }

  dispose(): void {
    this.clock.stop();
    for (const { end } of this.attached) end();
    this.attachments.clear();
    this.events.removeAllListeners();
  }

  /** After the events that the device has already raised, and in a turn of its own as those. */
  private announce(event: 'attach' | 'detach', handle: DeviceType): void {
    queueMicrotask(() => this.events.emit(event, handle));
    this.events.emit('change');
  }

  private identify({ model, state }: SimulatedDevice, parent?: SimulatedDevice) {
    const { errorStatus = 'NoError', isDongleDevice = false, isNonZorDevice = false } = model;
    return {
      deviceID: ++this.lastId,
      deviceName: model.deviceName,
      productID: model.productID,
      vendorID: model.vendorID,
      variant: model.variant,
      ESN: model.ESN,
      errorStatus: enumDeviceErrorStatus[errorStatus],
      isInFirmwareUpdateMode: state.firmware.isInUpdateMode ?? false,
      isNonZorDevice,
      isDongleDevice,
      isUSBHub: model.isUSBHub ?? false,
      isBLEDevice: model.isBLEDevice ?? false,
      connectionType: enumDeviceConnectionType[model.connectionType],
      parentDeviceId: this.attached.find(({ device }) => device === parent)?.handle.deviceID,
    };
  }
}
