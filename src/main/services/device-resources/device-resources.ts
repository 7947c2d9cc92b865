import type { DeviceType } from '@ostrel/morva-sdk';
import { enumDeviceErrorStatus } from '@shared/models';

import { messageOf } from '../../helpers/failures';
import { inTimeOrFail, within } from '../../helpers/time';
import { type WorkFile } from '../../helpers/work-folder';
import { type LoggingService } from '../logging/logging.service';
import { type AssetService } from './asset.service';
import { type InitialFileSetupService } from './initial-file-setup.service';

const SOURCE = 'device-plugin';

/** How long an attach waits for versions and for the SDK, in milliseconds. A device works with the resources that it has. */
const VERSION_LIMIT = 2_000;
const READING_LIMIT = 10_000;

/** The SDK reads an archive a little longer than it says. */
const ARCHIVE_LIFE = 10_000;

export interface ResourceSources {
  readonly assets: Pick<AssetService, 'fetchDeviceResourceVersion' | 'downloadDeviceResourceZip'>;
  readonly initialFileSetup: Pick<
    InitialFileSetupService,
    'getManifestCopiedDevicesPids' | 'getPathToPreloadResource'
  >;
}

/** The texts, pictures and descriptions of settings that the SDK needs for a device, in their newest version. */
export class DeviceResources {
  constructor(
    private readonly sources: ResourceSources,
    private readonly logging: Pick<LoggingService, 'log' | 'info' | 'error'>,
  ) {}

  /** Resolves with whether the device can do without what couldn't be loaded. */
  async load(device: DeviceType, firmwareVersion: string): Promise<boolean> {
    const hasResources = device.errorStatus !== enumDeviceErrorStatus.FileNotAvailable;
    if (this.sources.initialFileSetup.getManifestCopiedDevicesPids().includes(device.productID)) {
      await this.loadShipped(device, firmwareVersion);
      return true;
    }
    if (hasResources && !(await this.isOutdated(device, firmwareVersion))) return true;
    return (await this.download(device, firmwareVersion)) || hasResources;
  }

  /** Devices that are newer than the SDK come with resources that were installed with the program. */
  private async loadShipped(device: DeviceType, firmwareVersion: string): Promise<void> {
    this.logging.log('onAttachEvent', `Preloading resources for ${device.deviceName}`);
    try {
      const { productID, variant } = device;
      const { initialFileSetup } = this.sources;
      const archive = await initialFileSetup.getPathToPreloadResource(productID, variant, firmwareVersion);
      await this.give(device, archive);
    } catch (error) {
      this.logging.error('Error preloading initial resources onto the device', error);
    }
  }

  private async isOutdated(device: DeviceType, firmwareVersion: string): Promise<boolean> {
    const { productID, vendorID, variant } = device;
    const newest = this.sources.assets.fetchDeviceResourceVersion(
      productID,
      vendorID,
      variant,
      firmwareVersion,
    );
    try {
      const versions = Promise.all([device.getLocalManifestVersionAsync(), newest]);
      if (!(await within(VERSION_LIMIT, versions))) return false;
      const [installed, offered] = await versions;
      return String(installed) !== String(offered);
    } catch (error) {
      if (messageOf(error) === 'No configuration URL available') return false;
      this.logging.error(SOURCE, 'attach', 'getting manifest version failed', error);
      return true;
    }
  }

  private async download(device: DeviceType, firmwareVersion: string): Promise<boolean> {
    const { productID, vendorID, variant } = device;
    const { assets } = this.sources;
    let archive: WorkFile;
    try {
      archive = await assets.downloadDeviceResourceZip(productID, vendorID, variant, firmwareVersion);
    } catch (error) {
      this.logFailure('download the file', device.deviceName, error);
      return false;
    }
    try {
      await this.give(device, archive);
      this.logging.info(
        'MorvaPluginService',
        'onAttach',
        'downloaded and preloaded device with resources',
        archive.path,
      );
      return true;
    } catch (error) {
      this.logFailure('apply the file', archive.path, error);
      return false;
    }
  }

  /** Waited for, since the SDK reads the device's description anew meanwhile. */
  private async give(device: DeviceType, { path, remove }: WorkFile): Promise<void> {
    try {
      const reading = device.preloadAttachedDeviceInfoAsync(path);
      await inTimeOrFail(READING_LIMIT, reading, 'The SDK took too long to read it');
    } finally {
      setTimeout(() => void remove(), ARCHIVE_LIFE).unref();
    }
  }

  private logFailure(what: string, ...details: unknown[]): void {
    const text = `Preloading device failed. Could not ${what}`;
    this.logging.error('MorvaPluginService', 'onAttach', text, ...details);
  }
}
