import { type DeviceEvents, type DeviceSettings, DeviceType } from '@ostrel/morva-sdk';
import { enumAPIReturnCode } from '@shared/models';

import { type DeviceStore } from './sdk-device-store-builder';

/** How long a played back device needs for its way to the management service, in milliseconds. */
const MANAGEMENT_DELAY = 2_000;

const calls = Object.getOwnPropertyNames(DeviceType.prototype).filter((name) => name !== 'constructor');

/** A device that answers as a recording says. Nothing that it is told changes it. */
export class FakeSDKDeviceType {
  isNonZorDevice = false;
  /** Switched by `setVideoStream`, a function for debuggers. */
  isStreaming = false;

  static create(store?: DeviceStore): DeviceType {
    const fake = new FakeSDKDeviceType() as unknown as DeviceType & Record<string, unknown>;
    for (const [name, value] of Object.entries(store ?? {})) {
      if (Object.hasOwn(FakeSDKDeviceType.prototype, name) && !stubs.has(name)) continue;
      fake[name] = calls.includes(name) ? playBack(store as Required<DeviceStore>, name) : value;
    }
    return fake;
  }

  /** Nothing ever happens on a recording. To set things going, a listener is called once. */
  on(event: keyof DeviceEvents, listener: (...args: unknown[]) => void): void {
    if (event === 'onondrixConnectionStatusEvent') setTimeout(() => listener(true), MANAGEMENT_DELAY);
    else listener();
  }

  off(_event: keyof DeviceEvents, listener: () => void): void {
    listener();
  }

  /** A recording holds one answer for each call, so a single setting is looked up in the answer for all. */
  async getSettingAsync(this: DeviceType, guid: string): Promise<DeviceSettings> {
    const { settingInfo } = await this.getSettingsAsync();
    const row = settingInfo.find((setting) => setting.guid === guid);
    return row
      ? { errStatus: enumAPIReturnCode.Return_Ok, settingInfo: [row] }
      : { errStatus: enumAPIReturnCode.Not_Supported, settingInfo: [] };
  }

  async isVideoDeviceStreamingAsync() {
    return { videoStreamingStatus: this.isStreaming, audioStreamingStatus: this.isStreaming };
  }
}

function playBack(store: Required<DeviceStore>, name: string): () => unknown {
  const value = store[name];
  if (store.__promises.includes(name)) return async () => value;
  if (store.__promises_rejected.includes(name)) return () => Promise.reject(value);
  return () => value;
}

/** What the recording lacks fails at once. */
const stubs = new Set(calls.filter((name) => !Object.hasOwn(FakeSDKDeviceType.prototype, name)));
for (const name of stubs) {
  const text =
    name === 'getFirmwareVersionBundleAsync' ? 'Method not implemented' : 'Method not implemented.';
  Object.defineProperty(FakeSDKDeviceType.prototype, name, {
    configurable: true,
    writable: true,
    value: () => {
      throw new Error(text);
    },
  });
}
