/*
 * Shows the device's own picture and changes to a general one when there is none or it fails to
 * load. The address flows from the device through `ownPicture` into the writable `picture`, which
 * the image's error event clears; the address and the legacy styling both follow from `picture`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { pictureAddress } from '../../window/picture-address';
import { ImagesServiceService } from './images.service';

/** The picture of a device, or of one of its kind. */
@Component({
  selector: 'app-device-picture',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<img alt="" draggable="false" [src]="address()" (error)="onDeviceImageError()" />`,
  styles: `
    :host {
      display: block;
      min-height: 0;
    }

    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: contain;
    }

    /* These were photographed on white. */
    :host(.legacy) img {
      padding: var(--space-2);
      border-radius: var(--radius-md);
      background: var(--white);
    }

    /* The page may be as dark as the device. */
    @media (forced-colors: active) {
      img {
        filter: drop-shadow(0 0 2px var(--text));
      }
    }
  `,
  host: { '[class.legacy]': 'isLegacyImage()' },
})
export class DevicePictureComponent {
  readonly device = input.required<SerializedDevice>();

  private readonly images = inject(ImagesServiceService);
  // A device reports often, its picture hardly ever changes.
  private readonly ownPicture = computed(() => this.device().deviceImageUrl || undefined);
  /**
   * Starts over only when the address differs. If 'a.png' has failed, another report with 'a.png'
   * keeps the replacement, while 'b.png' is tried afresh.
   */
  private readonly picture = linkedSignal<string | undefined>(() => this.ownPicture());

  protected readonly address = computed(() => {
    const picture = this.picture();
    return picture
      ? pictureAddress(picture)
      : this.images.getUnknownImageThumnail(this.device().isVideoSupported);
  });
  /**
   * The replacement never counts as legacy, even when the device says its own image is not
   * optimized.
   */
  protected readonly isLegacyImage = computed(() => !!this.picture() && !this.device().isImageOptimized);

  protected onDeviceImageError(): void {
    // If the replacement fails as well, the value is already undefined, so nothing changes and no
    // loop starts.
    this.picture.set(undefined);
  }
}
