import type { DeviceType } from '@ostrel/morva-sdk';

import { isPromise, print, SDKDeviceStoreBuilder } from './sdk-device-store-builder';

const WRITE_INTERVAL = 10_000;

/** The password of a device has no place in a file. */
const unrecorded = ['getPasswordProvisioningAsync'];

/** Records a real device while the program works with it. For developers; the program itself never makes one. */
export class MimicingDeviceType {
  /** Resolves with a copy to use in place of the device. */
  static async mimicDevice(
    device: DeviceType,
    deviceFolder: string,
    appDataPath: string,
  ): Promise<DeviceType> {
    let builder = SDKDeviceStoreBuilder.fromFile(deviceFolder);
    if (builder.hasDeviceStore) builder.addDevice(device);
    else builder = await SDKDeviceStoreBuilder.createStore(device);
    setInterval(() => void builder.buildFile(appDataPath).catch(print), WRITE_INTERVAL).unref();
    return copyOf(device, builder);
  }
}

function copyOf(device: DeviceType, builder: SDKDeviceStoreBuilder): DeviceType {
  const type = Object.getPrototypeOf(device) as object;
  const copy = Object.assign(Object.create(type) as object, device);
  for (const name of Object.getOwnPropertyNames(type)) {
    if (name === 'constructor') continue;
    const call = (device[name as keyof DeviceType] as (...args: unknown[]) => unknown).bind(device);
    const value = unrecorded.includes(name) ? call : recording(name, call, builder);
    Object.defineProperty(copy, name, { value });
  }
  return copy as DeviceType;
}

const recording =
  (name: string, call: (...args: unknown[]) => unknown, builder: SDKDeviceStoreBuilder) =>
  (...args: unknown[]): unknown => {
    const result = call(...args);
    if (isPromise(result)) {
      result.then(
        (value) => builder.serializeValue(name, value ?? null),
        (error: unknown) => builder.serializeValue(name, error, true, true),
      );
    } else builder.serializeValue(name, result ?? null, false);
    return result;
  };
