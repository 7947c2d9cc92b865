import { app, BrowserWindow, clipboard, type WebContents } from 'electron';
import { release } from 'node:os';
import { dirname, join, resolve, sep } from 'node:path';
import { programFolder } from '../../helpers/program-files';
import { type LoggingService } from '../logging/logging.service';

const folders = ['userData', 'appData', 'logs', 'exe', 'temp', 'home'] as const;

/** What pages may learn of the system's environment; the rest may hold secrets. */
const ALLOWED_ENV_VARS: ReadonlySet<string> = new Set([
  'ALLUSERSPROFILE',
  'APPDATA',
  'LOCALAPPDATA',
  'TEMP',
  'TMP',
  'HOME',
  'XDG_DATA_HOME',
  'TMPDIR',
]);

/** Answers what pages ask about the platform that they run on. */
export class PlatformBridgeService {
  constructor(private readonly logging: Pick<LoggingService, 'warn'>) {}

  getPaths(): Record<(typeof folders)[number], string> {
    const paths = folders.map((name) => [name, app.getPath(name)]);
    return Object.fromEntries(paths) as Record<(typeof folders)[number], string>;
  }

  getInfo() {
    const { platform, arch } = process;
    return {
      platform,
      arch,
      release: release(),
      isWindows: platform === 'win32',
      isMac: platform === 'darwin',
      isLinux: platform === 'linux',
    };
  }

  /** A page could do so only while its window has the focus. */
  copyText(text: string): Promise<void> {
    return clipboard.writeText(text);
  }

  getPathSeparator(): string {
    return sep;
  }

  joinPath(...segments: string[]): string {
    return join(...segments);
  }

  resolvePath(...segments: string[]): string {
    return resolve(...segments);
  }

  getDirName(filePath: string): string {
    return dirname(filePath);
  }

  getEnvironmentVariable(name: string): string | undefined {
    if (ALLOWED_ENV_VARS.has(name)) return process.env[name];
    const message = `Access to environment variable "${name}" is not permitted.`;
    this.logging.warn('platform-bridge.service', 'getEnvironmentVariable', message);
    throw new Error(message);
  }

  /** The pages' files lie in its folder `renderer`. */
  getAppDirName(): string {
    return programFolder;
  }

  getWindowTitle(page: WebContents): string {
    return BrowserWindow.fromWebContents(page)?.getTitle() ?? '';
  }
}
