import { SDKDeviceStoreBuilder } from '../device_providers/sdk-device-store-builder';
import { type AttachedDevices } from './attached-devices';

/** For a debugger attached to the service process: functions in its global scope. */
export function installDevelopmentHooks(
  devices: AttachedDevices,
  appConfiguration: { readonly appDataFolder: string },
): void {
  Object.assign(globalThis, {
    /** Records the attached devices, so that they can be played back without them. */
    async buildDeviceStores(): Promise<void> {
      for (const device of devices.all) {
        const builder = await SDKDeviceStoreBuilder.createStore(device);
        await builder.serialize();
        await builder.buildFile(appConfiguration.appDataFolder);
      }
    },

    /** Starts and stops the stream of a camera that is played back. */
    setVideoStream(id: string, isStreaming: boolean): void {
      const device = devices.find(id);
      if (device) Object.assign(device, { isStreaming });
    },
  });
}
