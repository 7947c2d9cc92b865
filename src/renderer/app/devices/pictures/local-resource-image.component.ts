import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { pictureAddress } from '../../window/picture-address';
import { ResourceImageService } from './resource-image.service';

/** A picture of the device SDK, or the program's own when that one can't be shown. */
@Component({
  selector: 'app-local-resource-image',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<img alt="" [src]="address()" (error)="address.set(fallback())" />`,
  styles: `
    :host {
      display: block;
    }

    img {
      max-width: 100%;
    }
  `,
})
export class LocalResourceImageComponent {
  readonly resourceImageName = input('');
  readonly fallbackImageName = input<string>();

  private readonly folder = inject(ResourceImageService).localResourcePath;
  protected readonly address = linkedSignal(() =>
    pictureAddress(`${this.folder}/${this.resourceImageName().replace(/^\//, '')}`),
  );
  protected readonly fallback = computed(() => {
    const name = this.fallbackImageName();
    return name ? `assets/images/${name}` : '';
  });
}
