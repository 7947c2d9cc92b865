/*
 * Holds one switch for being online and lets requests through to Node's own fetch only while it is
 * on. File addresses are answered before that check, so they work offline too.
 */
import type * as Electron from 'electron';
import { fileURLToPath } from 'node:url';
import { changed } from '../../controls';
import { localFile } from '../local-file';
import { needsReady } from './app';
import { session } from './session';

/** Without it the simulated cloud can't be reached either, though it runs on this computer. */
let online = true;

export function setOnline(now: boolean): void {
  online = now;
  changed();
}

export const net = {
  isOnline: () => online,
  get online() {
    return online;
  },
  async fetch(input, init) {
    needsReady('net');
    const url = input instanceof Request ? input.url : String(input);
    if (url.startsWith('file:')) {
      // A handler of the default session answers first; without one, or when the caller bypasses
      // handlers, the request falls through to localFile().
      const handled = !init?.bypassCustomProtocolHandlers && (await session.defaultSession.protocol.ask(url));
      return handled || localFile(fileURLToPath(url));
    }
    if (!online) throw new Error('net::ERR_INTERNET_DISCONNECTED');
    return fetch(input, init);
  },
} satisfies Partial<Electron.Net>;
