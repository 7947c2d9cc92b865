import { webAddress } from '../wire/addresses';

/** Pictures at addresses of the program's own scheme come from the desktop's server. */
export function showPictures(page: number): void {
  const source = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src')!;
  Object.defineProperty(HTMLImageElement.prototype, 'src', {
    ...source,
    set(this: HTMLImageElement, address: string) {
      source.set!.call(this, URL.canParse(address) ? webAddress(address, String(page)) : address);
    },
  });
}
