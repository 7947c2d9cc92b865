import type { DeviceType } from '@ostrel/morva-sdk';

import { messageOf } from '../../helpers/failures';
import { inTime } from '../../helpers/time';
import { askDevice } from './ask-device';
import { type DeviceAdapter } from './device-adapter';
import { type DevicesService } from './devices.service';
import { type Log } from './neighbours';

/** A picture that takes longer follows the device. */
const PICTURE_MS = 500;

/** What a device brings: the device SDK's object, or what a camera has in its place. */
type Source = Pick<DeviceType, 'getImagePathAsync' | 'getImageThumbnailPathAsync'>;

/** Finds the picture of a device: the large one from the cloud, else the one that the device brings. */
export class DevicePictures {
  constructor(
    private readonly registry: DevicesService,
    private readonly log: Log,
    /** Called each time when a large picture has come. */
    private readonly onLarge: (device: DeviceAdapter) => void,
  ) {}

  /** Done when there is a picture to show, or none is to be had soon. */
  async load(device: DeviceAdapter, source: Source, firmwareVersion?: string): Promise<void> {
    if ((await inTime(PICTURE_MS, this.loadLarge(device, firmwareVersion), false)) || device.isNonZorDevice) {
      return;
    }
    const own = await askDevice(undefined, () => source.getImagePathAsync());
    if (!device.isImageOptimized) device.deviceImageUrl = own;
  }

  /** Answers whether there is one. */
  async loadLarge(device: DeviceAdapter, firmwareVersion?: string): Promise<boolean> {
    const { productId, vendorId, variant } = device;
    try {
      device.deviceImageUrl = await this.registry.getImageHiResPath(
        productId,
        vendorId,
        variant,
        firmwareVersion,
      );
    } catch (error) {
      // Others show the picture that they bring.
      if (device.isNonZorDevice)
        this.log.warn('devices.service', 'Failed to load non-ZOR device image', messageOf(error));
      return false;
    }
    device.isImageOptimized = true;
    this.onLarge(device);
    return true;
  }

  async loadThumbnail(device: DeviceAdapter, source: Source): Promise<void> {
    device.deviceImageThumbnailUrl = await askDevice(undefined, () => source.getImageThumbnailPathAsync());
  }
}
