/*
 * Checks that a resource name becomes an encoded address below the SDK's resource folder, and that
 * a load error replaces it with the fallback.
 */
import { TestBed } from '@angular/core/testing';
import { installBridge } from '../../../testing/fake-bridge';
import { LocalResourceImageComponent } from './local-resource-image.component';

// With or without the leading slash, the name must give the same address, without a doubled
// separator.
it.each(['4711_1/left.png', '/4711_1/left.png'])(
  'shows %s from the SDK, or the replacement',
  async (name) => {
    installBridge();
    const image = TestBed.createComponent(LocalResourceImageComponent);
    image.componentRef.setInput('resourceImageName', name);
    image.componentRef.setInput('fallbackImageName', 'earbuds.png');
    await image.whenStable();
    const picture: HTMLImageElement = image.nativeElement.querySelector('img');
    expect(picture.getAttribute('src')).toBe(
      'pallex://pictures/%2Fa%2FMorvaSDK%2FResources%2F4711_1%2Fleft.png',
    );

    // Dispatched by hand, so the test does not depend on a real load failing.
    picture.dispatchEvent(new Event('error'));
    image.detectChanges();
    expect(picture.getAttribute('src')).toBe('assets/images/earbuds.png');
  },
);
