import { EventEmitter } from 'node:events';
import { needsReady } from './app';
import { net } from './network';
import { record, recorder } from './record';

/** The browser brings its own network and permissions: what the program asks of them is only recorded. */
class Session extends EventEmitter {
  readonly webRequest = recorder(
    'webRequest',
    'onBeforeRequest',
    'onBeforeSendHeaders',
    'onCompleted',
    'onErrorOccurred',
    'onHeadersReceived',
  );
  readonly fetch = net.fetch;
  readonly setPermissionCheckHandler = () => record('session.setPermissionCheckHandler');
  readonly setPermissionRequestHandler = () => record('session.setPermissionRequestHandler');
  readonly registerPreloadScript = (script: object) => {
    record('session.registerPreloadScript', script);
    return '';
  };
  readonly setProxy = async (config: object) => record('session.setProxy', config);
  readonly resolveProxy = async () => 'DIRECT';
  readonly clearCache = async () => record('session.clearCache');
}

const defaultSession = new Session();

export const session = {
  get defaultSession() {
    needsReady('session');
    return defaultSession;
  },
  fromPartition: () => defaultSession,
};
