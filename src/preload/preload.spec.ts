/*
 * Tests the bridge between page and shell by loading the real preload script against an imitation
 * of Electron. `cross` plays the border between the two worlds, `shell` plays `ipcRenderer`, and
 * `push` plays a message from the main process. The script is loaded afresh before each test,
 * which fills `appBridge` anew.
 */
import { type AppBridge, type ChannelListener } from '@shared/contract/app-bridge';
import { EventEmitter } from 'node:events';
import { beforeEach, expect, it, vi } from 'vitest';

/** The way between the page and the bridge: a function gets a new wrapper each time, and on its way back loses it. */
const originals = new WeakMap<object, unknown>();
/**
 * Passing `f` twice gives two wrappers, `w1` and `w2`; passing either of them back gives `f`.
 * Functions inside an object are not wrapped, which is why `exposeInMainWorld` below crosses each
 * operation by itself.
 */
function cross(value: unknown): unknown {
  if (typeof value !== 'function') return value;
  const original = originals.get(value);
  if (original) return original;
  // Arguments cross in one direction and the result in the other, so a listener is wrapped on its
  // way into the bridge.
  const wrapper = (...args: unknown[]) => cross(value(...args.map(cross)));
  originals.set(wrapper, value);
  return wrapper;
}

/**
 * A real emitter, so that listeners can be counted; sending and requests are mere mocks.
 */
const shell = Object.assign(new EventEmitter(), { send: vi.fn(), invoke: vi.fn() });
let appBridge: AppBridge;

// Vitest moves this call to the top, but the factory runs when the preload script is first
// imported, and by then `shell` exists.
vi.mock('electron', () => ({
  ipcRenderer: shell,
  webUtils: {},
  contextBridge: {
    executeInMainWorld: ({ func }: { func: () => unknown }) => cross(func()),
    exposeInMainWorld: (_name: string, groups: Record<string, Record<string, unknown>>) => {
      const crossed = Object.entries(groups).map(([name, group]) => [
        name,
        Object.fromEntries(Object.entries(group).map(([operation, run]) => [operation, cross(run)])),
      ]);
      appBridge = Object.fromEntries(crossed);
    },
  },
}));

beforeEach(async () => {
  shell.removeAllListeners();
  vi.clearAllMocks();
  // Without this the import would return the module already loaded, with the listeners of the
  // previous test.
  vi.resetModules();
  await import('./preload');
});

/**
 * The event carries the shell as its sender, so a test would notice if it reached the page.
 */
const push = (channel: string, ...args: unknown[]) => shell.emit(channel, { sender: shell }, ...args);

it('really stops calling a listener that was taken back', () => {
  const listener = vi.fn<ChannelListener>();
  for (const stop of ['off', 'removeListener'] as const) {
    appBridge.ipc.on('device-attached', listener);
    appBridge.ipc[stop]('device-attached', listener);
  }
  push('device-attached', {});
  expect(listener).not.toHaveBeenCalled();
  // Zero shows that the bridge has also let go of the channel itself, not merely skipped the
  // listener.
  expect(shell.listenerCount('device-attached')).toBe(0);
});

it('gives listeners nothing of the shell', () => {
  const listener = vi.fn<ChannelListener>();
  appBridge.ipc.on('device-attached', listener);
  push('device-attached', 'a', 'b');
  expect(listener.mock.calls).toEqual([[undefined, 'a', 'b']]);
});

it('calls a `once` listener for the next message only, and raises `emit` in this page only', () => {
  const [always, once] = [vi.fn<ChannelListener>(), vi.fn<ChannelListener>()];
  appBridge.ipc.on('show-pairing', always);
  appBridge.ipc.once('show-pairing', once);
  appBridge.ipc.emit('show-pairing');
  push('show-pairing', 'id');
  // `emit` reaches both listeners without arguments; the pushed message then reaches only
  // `always`, with undefined in place of the event.
  expect(always.mock.calls).toEqual([[], [undefined, 'id']]);
  expect(once.mock.calls).toEqual([[]]);
  expect(shell.send).not.toHaveBeenCalled();
});

// Near misses in case and spacing, channels that aren't allowed, and a value that is no string.
it.each(['Device-attached', 'device-attached ', '[Power] Start Power Save Blocker', 'close-window', 7])(
  'refuses %j at once and reports it',
  (channel) => {
    const message = `Security: Blocked attempt to use unauthorized IPC channel: "${channel}"`;
    for (const use of ['send', 'invoke', 'on', 'once', 'off', 'removeListener', 'emit'] as const) {
      // The throw is immediate even for `invoke`, which otherwise returns a promise.
      expect(() => appBridge.ipc[use](channel as string, () => undefined)).toThrow(message);
      expect(shell.send).toHaveBeenLastCalledWith('log-error', ['preload', 'validateChannel', message]);
    }
    expect(shell.invoke).not.toHaveBeenCalled();
  },
);

it('passes on the result of a request, or its failure with text and code', async () => {
  shell.invoke.mockResolvedValueOnce({ value: 'a/b' });
  await expect(appBridge.platform.joinPath('a', 'b')).resolves.toBe('a/b');
  // The path segments travel as one array argument.
  expect(shell.invoke).toHaveBeenCalledWith('[Bridge API]: Platform Join Path', ['a', 'b']);

  const failure = { name: 'Error', message: 'Not supported', code: 3 };
  shell.invoke.mockResolvedValueOnce({ failure });
  await expect(appBridge.ipc.invoke('get-device-settings', {})).rejects.toEqual(failure);
});
