/*
 * Builds the address of an SDK picture from the application data path, which is requested once
 * from the bridge. The address is a linked signal, so the image's error handler can overwrite it
 * with the fallback until a new name or path derives it again.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, resource } from '@angular/core';
import { appBridge } from '../../window/channels/app-bridge';
import { pictureAddress } from '../../window/picture-address';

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

  private readonly paths = resource({ loader: () => appBridge().platform.getPaths() });
  protected readonly address = linkedSignal(() => {
    // No address while the paths are loading; if they can't be had, the fallback is used straight
    // away.
    if (!this.paths.hasValue()) return this.paths.error() ? this.fallback() : undefined;
    // The path below already ends in a slash, so '/4711_1/left.png' becomes '4711_1/left.png'.
    const name = this.resourceImageName().replace(/^\//, '');
    return pictureAddress(`${this.paths.value().appData}/MorvaSDK/Resources/${name}`);
  });
  protected readonly fallback = computed(() => {
    const name = this.fallbackImageName();
    return name ? `assets/images/${name}` : '';
  });
}
