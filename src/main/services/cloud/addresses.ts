/** An address as people write it, ready for a path to follow. */
export const baseOf = (address: string): string => address.trim().replace(/\/+$/, '');

/** An address as a log may hold it: without login, and without the query, in which signatures travel. */
export function nameOf(address: string): string {
  const { protocol, origin, pathname } = URL.canParse(address) ? new URL(address) : {};
  return protocol === 'https:' || protocol === 'http:'
    ? `${origin}${pathname}`
    : 'something that is no address';
}
