import type { enumDeviceConnectionType, enumDeviceErrorStatus } from './vocabulary';
import type { calls } from './calls';
import { calls as rows } from './calls';
import type { SimulatedDevice } from './device';
import type { DeviceEvents } from './events';
import type { DeviceLink } from './device-link';

export interface DeviceIdentity {
  deviceID: number;
  deviceName: string;
  productID: number;
  vendorID: number;
  variant: string;
  ESN: string;
  errorStatus: enumDeviceErrorStatus;
  isInFirmwareUpdateMode: boolean;
  isNonZorDevice: boolean;
  isDongleDevice: boolean;
  isUSBHub: boolean;
  isBLEDevice: boolean;
  connectionType: enumDeviceConnectionType;
  /** The dongle through which the device is reached. */
  parentDeviceId?: number;
}

type Call<Row> = Row extends (device: SimulatedDevice, ...args: infer Args) => infer Result
  ? (...args: Args) => Promise<Awaited<Result>>
  : never;

/** The device as the program holds it: from its attach to its detach. */
export type DeviceType = DeviceIdentity & { [Name in keyof typeof calls]: Call<(typeof calls)[Name]> } & {
  on<Name extends keyof DeviceEvents>(event: Name, listener: (...args: DeviceEvents[Name]) => void): void;
  off<Name extends keyof DeviceEvents>(event: Name, listener: (...args: DeviceEvents[Name]) => void): void;
};

/** Not fields, since programs list and copy the fields of a device. */
const links = new WeakMap<object, DeviceLink>();

class SdkDevice {
  constructor(identity: DeviceIdentity, link: DeviceLink) {
    Object.assign(this, identity);
    links.set(this, link);
  }

  on(event: string, listener: () => void): void {
    links.get(this)?.events.on(event, listener);
  }

  off(event: string, listener: () => void): void {
    links.get(this)?.events.off(event, listener);
  }
}

for (const [name, row] of Object.entries(rows)) {
  Object.defineProperty(SdkDevice.prototype, name, {
    configurable: true,
    writable: true,
    value(this: SdkDevice, ...args: never[]) {
      const link = links.get(this)!;
      return link.call(name, () =>
        (row as (device: SimulatedDevice, ...args: never[]) => unknown)(link.device, ...args),
      );
    },
  });
}

/** The class of the device objects; its prototype lists every call. */
export const DeviceType = SdkDevice as unknown as {
  new (identity: DeviceIdentity, link: DeviceLink): DeviceType;
  readonly prototype: DeviceType;
};
