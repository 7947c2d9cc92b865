import { type PlatformInfo, type PlatformPaths } from '../models';

/** Why a request failed. */
export interface ChannelFailure {
  name: string;
  message: string;
  /** The number that the device SDK gave the failure. */
  code?: number | string;
}

/** How the end of a request travels, since the shell itself would pass on no more than a decorated message. */
export type Outcome = { value: unknown } | { failure: ChannelFailure };

/** The first argument is always empty: its place was the shell's own. */
export type ChannelListener = (nothing: undefined, ...args: never[]) => void;

/** The one thing that a page is given. A channel that is not among `ALLOWED_CHANNELS` makes the call fail at once. */
export interface AppBridge {
  ipc: {
    send(channel: string, ...args: unknown[]): void;
    /** Fails with a `ChannelFailure`, a plain record: an `Error` loses its code on the way into the page. */
    invoke(channel: string, ...args: unknown[]): Promise<unknown>;
    on(channel: string, listener: ChannelListener): void;
    once(channel: string, listener: ChannelListener): void;
    off(channel: string, listener: ChannelListener): void;
    removeListener(channel: string, listener: ChannelListener): void;
    /** Calls the listeners of this page only; the first value takes the place of the empty argument. */
    emit(channel: string, ...args: unknown[]): void;
  };
  platform: {
    getPaths(): Promise<PlatformPaths>;
    getInfo(): Promise<PlatformInfo>;
    getPathSeparator(): Promise<string>;
    joinPath(...segments: string[]): Promise<string>;
    resolvePath(...segments: string[]): Promise<string>;
    getDirName(filePath: string): Promise<string>;
    getAppDirName(): Promise<string>;
    getEnv(name: string): Promise<string | undefined>;
    getWindowTitle(): Promise<string>;
  };
  fs: {
    exists(filePath: string): Promise<boolean>;
    readFile(filePath: string, encoding?: string): Promise<string>;
    writeFile(filePath: string, data: string): Promise<void>;
    isPathAllowed(filePath: string): Promise<boolean>;
  };
  webUtils: {
    /** Where a file lies that the user picked or dropped. */
    getPathForFile(file: File): string;
  };
}
