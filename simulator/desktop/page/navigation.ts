import type { PageEvent } from '../wire/messages';

/** The part of the browser's Navigation API that is used here; TypeScript doesn't know it yet. */
interface NavigateEvent extends Event {
  readonly hashChange: boolean;
  readonly downloadRequest: string | null;
  readonly destination: { readonly url: string; readonly sameDocument: boolean };
}

const { navigation } = window as unknown as { navigation?: EventTarget };

/** Wherever a page wants to go, the program decides; a browser would just go there. */
export function guardNavigation(
  frame: HTMLIFrameElement,
  report: (event: PageEvent, url: string) => void,
): void {
  window.open = (url = 'about:blank') => {
    report('open', new URL(url, document.baseURI).href);
    return null;
  };
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (event.defaultPrevented || !link?.href || link.hasAttribute('download')) return;
    const opens = link.target === '_blank';
    if (!opens && link.protocol.startsWith('http')) return; // comes as 'navigate'
    event.preventDefault();
    report(opens ? 'open' : 'will-navigate', link.href);
  });
  // The router writes the address itself.
  navigation?.addEventListener('currententrychange', () => report('did-navigate-in-page', location.href));
  navigation?.addEventListener('navigate', (event) => {
    const { hashChange, downloadRequest, destination, cancelable } = event as NavigateEvent;
    if (hashChange || downloadRequest !== null || destination.sameDocument || !cancelable) return;
    if (destination.url === frame.src) return; // the program loads the page
    event.preventDefault();
    report('will-navigate', destination.url);
  });
}
