/**
 * A browser knows no scheme of the program's, so the desktop's server answers `scheme://host/path` below an address that
 * also tells for which window.
 */
export function webAddress(url: string, window: string): string {
  const { protocol, host, pathname, search, hash } = new URL(url);
  if (/^(https?|data|blob):$/.test(protocol)) return url;
  return `/window/${window}/${protocol.slice(0, -1)}/${host}${pathname}${search}${hash}`;
}

/** The way back, for what the window's page asks for; other addresses stay as they are. */
export function programUrl(address: string, desktop: string): string {
  const { origin, pathname, search, hash } = new URL(address);
  const [, scheme, host, path] = /^\/window\/[^/]+\/([^/]+)\/([^/]*)(.*)$/.exec(pathname) ?? [];
  return origin === new URL(desktop).origin && scheme
    ? `${scheme}://${host}${path}${search}${hash}`
    : address;
}
