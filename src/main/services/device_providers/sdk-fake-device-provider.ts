/*
 * Finds recorded devices on disk and offers them to the program as if they had been plugged in.
 * Recordings lie two levels deep, a folder for the device and one for its firmware version, and
 * `initialize` walks them one after the other, turning each store into a fake device.
 * `getFakeDevicePath` goes the opposite way, from a device to its folder, and so depends on the
 * same naming.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import { existsSync } from 'node:fs';
import { readdir } from 'node:fs/promises';
import { resolve } from 'node:path';

import { plainName } from '../../helpers/file-helpers';
import { wait } from '../../helpers/time';
import { type IDeviceProvider } from './device-provider';
import { deviceFolderName, print, SDKDeviceStoreBuilder } from './sdk-device-store-builder';

interface AppConfiguration {
  readonly appDataFolder: string;
}

/** Plays back the devices that were recorded below the user's data, for developing without them. */
export class SDKFakeDeviceProvider implements IDeviceProvider {
  readonly attachedDevices: DeviceType[] = [];
  private readonly fakeDeviceRootFolder: string;

  /** The folder of a device's recording, if there is one. */
  static async getFakeDevicePath(
    device: DeviceType,
    appConfig: AppConfiguration,
  ): Promise<string | undefined> {
    // This path ends in a slash; the code here and in `playBackAll` appends folder names to it
    // directly.
    const root = SDKDeviceStoreBuilder.getFakeDevicesFolderPath(appConfig.appDataFolder);
    if (!existsSync(root)) return undefined;
    const deviceFolder = deviceFolderName(device);
    if (!(await foldersIn(root)).includes(deviceFolder)) return undefined;
    // The device is asked for its version only once its folder is known to exist. The answer must
    // pass through `plainName` to match the name on disk.
    const version = plainName(await device.getFirmwareVersionAsync());
    if (!(await foldersIn(`${root}${deviceFolder}`)).includes(version)) return undefined;
    // `resolve` drops a trailing slash, but callers append a file name, so it is put back.
    return `${resolve(root, deviceFolder, version)}/`;
  }

  constructor(appConfig: AppConfiguration) {
    this.fakeDeviceRootFolder = SDKDeviceStoreBuilder.getFakeDevicesFolderPath(appConfig.appDataFolder);
  }

  async initialize(...[onFirstScanDone, onAttach]: Parameters<IDeviceProvider['initialize']>): Promise<void> {
    // `readdir` rejects when the folder is missing, and then the end of the first scan would never
    // be reported.
    if (existsSync(this.fakeDeviceRootFolder)) await this.playBackAll(onAttach);
    onFirstScanDone();
  }

  async getVersion(): Promise<string> {
    return '0.0.0';
  }

  async getProviderReady(): Promise<void> {}

  async dispose(): Promise<void> {
    await wait(100);
  }

  private async playBackAll(onAttach: (device: DeviceType) => Promise<void>): Promise<void> {
    for (const deviceFolder of await foldersIn(this.fakeDeviceRootFolder)) {
      const kind = `${this.fakeDeviceRootFolder}${deviceFolder}/`;
      for (const version of await foldersIn(kind)) await this.playBack(`${kind}${version}/`, onAttach);
    }
  }

  private async playBack(
    storeFolder: string,
    onAttach: (device: DeviceType) => Promise<void>,
  ): Promise<void> {
    // Covers one recording, so a store that can't be read or a callback that fails doesn't keep
    // the remaining ones from being played.
    try {
      const { FakeSDKDeviceType } = await import('./fake-sdk-device-type'); // it stands on the SDK
      const device = FakeSDKDeviceType.create(SDKDeviceStoreBuilder.fromFile(storeFolder).buildStore());
      // Listed before `onAttach` runs, so the device stays in the list even if that rejects.
      this.attachedDevices.push(device);
      await onAttach(device);
    } catch (error) {
      print(error);
    }
  }
}

async function foldersIn(folder: string): Promise<string[]> {
  const entries = await readdir(folder, { withFileTypes: true });
  // Stray files beside the recordings are skipped, and so are symbolic links, for which
  // `isDirectory` is false.
  return entries.filter((entry) => entry.isDirectory()).map(({ name }) => name);
}
