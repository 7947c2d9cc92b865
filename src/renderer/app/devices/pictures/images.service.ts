import { Injectable, inject } from '@angular/core';
import { TrayDashboardEvents } from '@shared/events';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';

const ICONS = './assets/icons';

/** Pictures for devices that have none of their own, and the picture of the tray icon. */
@Injectable({ providedIn: 'root' })
export class ImagesServiceService {
  private readonly ipc = inject(IpcWrapperService);

  getNoImageForDeviceUrl(): string {
    return `${ICONS}/GhostDevice.png`;
  }

  getUnknownImageUrl(): string {
    return `${ICONS}/UnknownDevice_640x640.png`;
  }

  getUnknownVideoImageUrl(): string {
    return `${ICONS}/UnknownDeviceVideo_640x640.png`;
  }

  getUnknownImageThumnail(isVideoDevice: boolean): string {
    return isVideoDevice ? this.getUnknownVideoImageUrl() : this.getUnknownImageUrl();
  }

  /** Lays the number over the icon; there are labels up to 9. */
  async showNumberOfUpdatesOnTray(numberOfUpdates: number): Promise<void> {
    // 12 updates use label 9, 3 use label 3, and 0 leaves the icon without a label.
    const label = Math.min(numberOfUpdates, 9);
    const layers = [`${ICONS}/app-icon.png`, ...(label > 0 ? [`${ICONS}/fu_label_${label}.png`] : [])];
    this.ipc.send(TrayDashboardEvents.ChangeTrayIcon, await drawLayers(layers));
  }
}

async function drawLayers(addresses: string[]): Promise<string> {
  // `Promise.all` keeps the order of the addresses, so the icon stays first and the label ends up
  // on top.
  const pictures = await Promise.all(addresses.map(loadPicture));
  const canvas = document.createElement('canvas');
  // The first picture sets the size. This comes before drawing because resizing a canvas clears
  // it.
  [canvas.width, canvas.height] = [pictures[0].naturalWidth, pictures[0].naturalHeight];
  const context = canvas.getContext('2d')!;
  for (const picture of pictures) context.drawImage(picture, 0, 0);
  return canvas.toDataURL();
}

async function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.src = address;
  // Natural sizes are known only once the picture has loaded. A picture that can't be decoded
  // rejects here, and then no tray icon is sent.
  await picture.decode();
  return picture;
}
