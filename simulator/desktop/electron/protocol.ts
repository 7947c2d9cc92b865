/*
 * Passes scheme handlers on to the default session; for privileged schemes it only checks that
 * they come before ready.
 */
import type * as Electron from 'electron';
import { app } from './app';
import { session } from './session';

export const protocol = {
  registerSchemesAsPrivileged() {
    if (app.isReady())
      throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready');
  },
  handle: (scheme, handler) => session.defaultSession.protocol.handle(scheme, handler),
} satisfies Partial<Electron.Protocol>;
