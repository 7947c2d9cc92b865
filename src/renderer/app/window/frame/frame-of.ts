export interface Frame {
  readonly isVisible: boolean;
  /** It lies over the page; otherwise it has a strip of its own above the page. */
  readonly isTransparent: boolean;
}

const overlaid = new Set([
  '/devices',
  '/devices/device',
  '/pairing',
  '/updates',
  '/settings',
  '/feedback',
  '/help',
  '/help/term-conditions',
]);

/** Before the first address is known the frame already lies over the page, as in the main window. */
export function frameOf(address = '/devices'): Frame {
  const path = address.split('?', 1)[0];
  return { isVisible: path !== '/dashboard', isTransparent: overlaid.has(path) };
}
