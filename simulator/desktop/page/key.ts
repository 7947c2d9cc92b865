const name = 'simulated-desktop';
const given = new URLSearchParams(location.search).get('key');
if (given) localStorage.setItem(name, given);

/**
 * An address that may change something. The browser keeps the key for this very port, unlike a cookie, which it also
 * sends to every other server on this computer.
 */
export const withKey = (path: string): string => `${path}?key=${localStorage.getItem(name)}`;
