/*
 * Takes the place of the bridge that pages find in the global `appBridge`, so that they run
 * without a service process. Messages from a page are copied into one list, `invoke` is answered
 * from a table given at construction, and pushes reach the listeners kept in one set per channel.
 * Platform and file calls give fixed answers. `installBridge` has to run before any code that
 * looks up the global.
 */
import { type AppBridge, type ChannelListener, type PushChannel, type PushedOf } from '@shared/contract';

type Answer = (...args: never[]) => unknown;

/** The service process as a page sees it: answers what it was told to, keeps what it was sent, and pushes. */
export class FakeBridge implements AppBridge {
  readonly sent: [channel: string, ...args: unknown[]][] = [];
  private readonly listeners = new Map<string, Set<ChannelListener>>();

  constructor(private readonly answers: Record<string, Answer> = {}) {}

  readonly ipc: AppBridge['ipc'] = {
    // The copy keeps the record as it was at the time of sending, whatever the page does to its
    // objects later. An argument that can't be cloned, such as a function, throws here.
    send: (...message) => void this.sent.push(structuredClone(message)),
    invoke: async (...message) => {
      this.sent.push(structuredClone(message));
      const [channel, ...args] = message;
      // A channel without an answer resolves to undefined; an answer that throws rejects the
      // promise.
      return this.answers[channel]?.(...(args as never[]));
    },
    on: (channel, listener) => void this.listenersOf(channel).add(listener),
    once: () => undefined,
    off: (channel, listener) => void this.listenersOf(channel).delete(listener),
    removeListener: (channel, listener) => void this.listenersOf(channel).delete(listener),
    // The first value is dropped because `raise` puts undefined there itself: emit('x', undefined,
    // 5) calls listeners with (undefined, 5).
    emit: (channel, ...args) => this.raise(channel, args.slice(1)),
  };

  readonly platform: AppBridge['platform'] = {
    getPaths: async () => ({ userData: '/u', appData: '/a', logs: '/l', exe: '/e', temp: '/t', home: '/h' }),
    getInfo: async () => ({
      platform: 'win32',
      arch: 'x64',
      release: '10.0.22631',
      isWindows: true,
      isMac: false,
      isLinux: false,
    }),
    getPathSeparator: async () => '/',
    joinPath: async (...segments) => segments.join('/'),
    resolvePath: async (...segments) => segments.join('/'),
    getDirName: async (path) => path.slice(0, path.lastIndexOf('/')),
    getAppDirName: async () => '/app',
    getEnv: async () => undefined,
    getWindowTitle: async () => 'Morva Pallex',
  };

  readonly fs: AppBridge['fs'] = {
    exists: async () => true,
    readFile: async () => '',
    writeFile: async () => undefined,
    isPathAllowed: async () => true,
  };

  readonly webUtils: AppBridge['webUtils'] = { getPathForFile: ({ name }) => `/picked/${name}` };

  push<Channel extends PushChannel>(channel: Channel, ...args: PushedOf<Channel>): void {
    this.raise(channel, args);
  }

  sentOn(channel: string): unknown[][] {
    return this.sent.filter(([name]) => name === channel).map(([, ...args]) => args);
  }

  listenerCount(channel: string): number {
    return this.listenersOf(channel).size;
  }

  private raise(channel: string, args: unknown[]): void {
    for (const listener of this.listenersOf(channel)) listener(undefined, ...(args as never[]));
  }

  private listenersOf(channel: string): Set<ChannelListener> {
    // Being a set, it calls a listener that was added twice only once, and one `off` removes it.
    if (!this.listeners.has(channel)) this.listeners.set(channel, new Set());
    return this.listeners.get(channel)!;
  }
}

/** Puts a bridge in place of the window's own. */
export function installBridge(answers?: Record<string, Answer>): FakeBridge {
  const bridge = new FakeBridge(answers);
  Object.assign(globalThis, { appBridge: bridge });
  return bridge;
}
