/*
 * Supplies the asset paths of the placeholder pictures, written relative so that they resolve
 * against the base address of the window's document; the thumbnail path picks between the two
 * others.
 */
import { Injectable } from '@angular/core';

/** Pictures for devices that have none of their own. */
@Injectable({ providedIn: 'root' })
export class ImagesServiceService {
  getNoImageForDeviceUrl(): string {
    return './assets/icons/GhostDevice.png';
  }

  getUnknownImageUrl(): string {
    return './assets/icons/UnknownDevice_640x640.png';
  }

  getUnknownVideoImageUrl(): string {
    return './assets/icons/UnknownDeviceVideo_640x640.png';
  }

  getUnknownImageThumnail(isVideoDevice: boolean): string {
    return isVideoDevice ? this.getUnknownVideoImageUrl() : this.getUnknownImageUrl();
  }
}
