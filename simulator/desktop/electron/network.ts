import type * as Electron from 'electron';
import { changed } from '../../controls';
import { needsReady } from './app';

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
    if (!online) throw new Error('net::ERR_INTERNET_DISCONNECTED');
    return fetch(input, init);
  },
} satisfies Partial<Electron.Net>;
