import { needsReady } from './app';
import { record } from './record';

/** The browser brings its own permissions: what the program asks of them is only recorded. */
const defaultSession = {
  setPermissionCheckHandler: () => record('session.setPermissionCheckHandler'),
  setPermissionRequestHandler: () => record('session.setPermissionRequestHandler'),
  registerPreloadScript(script: object): string {
    record('session.registerPreloadScript', script);
    return '';
  },
};

export const session = {
  get defaultSession() {
    needsReady('session');
    return defaultSession;
  },
};
