/** An address as people write it, ready for a path to follow. */
export const baseOf = (address: string): string => address.trim().replace(/\/+$/, '');

export const isWebAddress = (address: string): boolean =>
  URL.canParse(address) && ['https:', 'http:'].includes(new URL(address).protocol);

/** An address as a log may hold it: without login, and without the query, in which signatures travel. */
export function nameOf(address: string): string {
  if (!isWebAddress(address)) return 'something that is no address';
  const { origin, pathname } = new URL(address);
  return `${origin}${pathname}`;
}
