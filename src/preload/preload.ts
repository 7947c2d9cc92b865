/*
 * Gives the page its one object for talking to the main process, without handing out `ipcRenderer`
 * itself. Calls in `ipc` take a channel from the page and check it first; those in `platform` and
 * `fs` use fixed channels and go straight to `request`. Listeners are kept in `PageListeners`,
 * which follows a channel while someone listens to it.
 */
import { ALLOWED_CHANNELS } from '@shared/contract/allowed-channels';
import { type AppBridge, type ChannelListener, type Outcome } from '@shared/contract/app-bridge';
import { BridgeApiEvents, BridgeReports, LoggingEvents } from '@shared/events';
import { contextBridge, ipcRenderer, type IpcRendererEvent, webUtils } from 'electron';
import { PageListeners } from './page-listeners';

function validateChannel(channel: string): void {
  if (ALLOWED_CHANNELS.has(channel)) return;
  const message = `Security: Blocked attempt to use unauthorized IPC channel: "${channel}"`;
  // Sent before the throw, so the main process hears of it even if the page catches the error.
  ipcRenderer.send(LoggingEvents.LogError, ['preload', 'validateChannel', message]);
  throw new Error(message);
}

async function request<Result>(channel: string, ...args: unknown[]): Promise<Result> {
  const outcome: Outcome = await ipcRenderer.invoke(channel, ...args);
  // The main process answers with a value or a failure. The failure is thrown as it came, so the
  // page still gets its code.
  if ('failure' in outcome) throw outcome.failure;
  return outcome.value as Result;
}

/**
 * A function of the page arrives here in a new wrapper each time, so that `off` would never find what `on` was given.
 * The page's own world can tell.
 */
const identify = contextBridge.executeInMainWorld({
  // Electron runs this function in the page's world, so it can't use anything declared outside
  // itself.
  func: () => {
    const ids = new WeakMap<ChannelListener, number>();
    let last = 0;
    return (listener: ChannelListener) => {
      // The first function gets 1, the next 2, and the first one again 1. The weak map doesn't
      // keep a listener alive.
      const id = ids.get(listener) ?? ++last;
      ids.set(listener, id);
      return id;
    };
  },
}) as (listener: ChannelListener) => number;

const listeners = new PageListeners(identify, (channel, raise) => {
  // Drops Electron's event, which would give the page a way to the sender.
  const passOn = (_event: IpcRendererEvent, ...args: unknown[]) => raise(...args);
  ipcRenderer.on(channel, passOn);
  // Needs the very function given to `on`, hence the constant.
  return () => ipcRenderer.off(channel, passOn);
});

function stopListening(channel: string, listener: ChannelListener): void {
  validateChannel(channel);
  listeners.remove(channel, listener);
}

const appBridge: AppBridge = {
  ipc: {
    send(channel, ...args) {
      validateChannel(channel);
      ipcRenderer.send(channel, ...args);
    },
    invoke(channel, ...args) {
      validateChannel(channel);
      // Not an async method: a refused channel throws at once, a failed request rejects later.
      return request(channel, ...args);
    },
    on(channel, listener) {
      validateChannel(channel);
      listeners.add(channel, listener);
    },
    once(channel, listener) {
      validateChannel(channel);
      listeners.add(channel, listener, true);
    },
    off: stopListening,
    removeListener: stopListening,
    emit(channel, ...args) {
      validateChannel(channel);
      // Stays within this page; nothing is sent to the main process, and the arguments arrive
      // without a placeholder for the event.
      listeners.raise(channel, args);
    },
  },
  platform: {
    getPaths: () => request(BridgeApiEvents.PlatformGetPaths),
    getInfo: () => request(BridgeApiEvents.PlatformGetInfo),
    getPathSeparator: () => request(BridgeApiEvents.PlatformGetPathSeparator),
    joinPath: (...segments) => request(BridgeApiEvents.PlatformJoinPath, segments),
    resolvePath: (...segments) => request(BridgeApiEvents.PlatformResolvePath, segments),
    getDirName: (filePath) => request(BridgeApiEvents.PlatformGetDirName, filePath),
    getAppDirName: () => request(BridgeApiEvents.PlatformGetAppDirName),
    getEnv: (name) => request(BridgeApiEvents.PlatformGetEnv, name),
    getWindowTitle: () => request(BridgeApiEvents.PlatformGetWindowTitle),
  },
  fs: {
    exists: (filePath) => request(BridgeApiEvents.FsExists, filePath),
    readFile: (filePath, encoding) => request(BridgeApiEvents.FsReadFile, filePath, encoding),
    writeFile: (filePath, data) => request(BridgeApiEvents.FsWriteFile, filePath, data),
    isPathAllowed: (filePath) => request(BridgeApiEvents.FsIsPathAllowed, filePath),
  },
  webUtils: {
    getPathForFile(file) {
      const path = webUtils.getPathForFile(file); // empty for a file that the page has made up
      // Goes out before the page has the path, hence ahead of any request that the page makes with
      // it.
      ipcRenderer.send(BridgeReports.FilePicked, path);
      return path;
    },
  },
};

// No page calls other browsers: `keepToItself` says why.
contextBridge.executeInMainWorld({
  // Has to run in the page's world, since the preload script has a global object of its own.
  // Deleting a name that doesn't exist does no harm.
  func: () => {
    for (const call of ['RTCPeerConnection', 'webkitRTCPeerConnection'])
      Reflect.deleteProperty(globalThis, call);
  },
});

contextBridge.exposeInMainWorld('appBridge', appBridge);
