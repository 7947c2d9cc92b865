/**
 * On a computer each window keeps where the keyboard is in it, and only the one in front hears the keys. The frames of
 * a browser's page share one such place, and any of them can take it. So a page that isn't in front remembers what
 * has the focus, and gives it back when the person returns.
 */
export function keepFocus(): void {
  let kept: HTMLElement | undefined;
  let left: HTMLElement | undefined;

  const isBehind = () => !document.hasFocus() && parent.document.hasFocus();

  const { focus } = HTMLElement.prototype;
  const give = (element: HTMLElement, options?: FocusOptions) => {
    if (!isBehind()) focus.call(element, options);
    else if (takesFocus(element)) kept = element;
  };
  HTMLElement.prototype.focus = function (options) {
    give(this, options);
  };
  const active = Object.getOwnPropertyDescriptor(Document.prototype, 'activeElement')!.get!;
  Object.defineProperty(document, 'activeElement', {
    get: () => (isBehind() && kept?.isConnected ? kept : (active.call(document) as Element | null)),
  });

  window.addEventListener('focusout', ({ target }) => {
    left = target as HTMLElement;
    setTimeout(() => (left = undefined));
  });
  // Follows at once when the focus leaves the page.
  window.addEventListener('blur', () => (kept = left));
  window.addEventListener('focus', () => {
    kept?.focus({ preventScroll: true });
    kept = undefined;
  });
}

const takesFocus = (element: HTMLElement): boolean =>
  (element.tabIndex >= 0 || element.hasAttribute('tabindex')) &&
  !element.matches(':disabled') &&
  !element.closest('[inert]') &&
  element.checkVisibility({ visibilityProperty: true });
