/*
 * Keeps the login settings as a JSON file and reads them afresh for each question, so they last
 * from one run to the next. Nothing is started at login from here.
 */
import type * as Electron from 'electron';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** Stands for the system's list of programs that start at login; it keeps this program's entry in a file. */
export class LoginItems {
  constructor(private readonly folder: () => string) {}

  get(): Electron.LoginItemSettings {
    const {
      openAtLogin = false,
      enabled = true,
      path = process.execPath,
      args = [],
      name = '',
    } = this.read();
    // An entry is listed only when opening at login is on; a disabled one is still listed but
    // won't launch.
    const launchItems = openAtLogin ? [{ name, path, args, scope: 'user' as const, enabled }] : [];
    return {
      openAtLogin,
      wasOpenedAtLogin: false,
      status: openAtLogin ? 'enabled' : 'not-registered',
      executableWillLaunchAtLogin: openAtLogin && enabled,
      launchItems,
    };
  }

  set(settings: Electron.Settings): void {
    mkdirSync(dirname(this.file), { recursive: true });
    // Replaces the whole entry: settings left out this time fall back to the defaults in `get`.
    writeFileSync(this.file, JSON.stringify(settings, undefined, 2));
  }

  private get file(): string {
    return join(this.folder(), 'Login Item.json');
  }

  private read(): Electron.Settings {
    try {
      return JSON.parse(readFileSync(this.file, 'utf8')) as Electron.Settings;
    } catch {
      // A file that can't be read or parsed ends up here too.
      return {}; // never set
    }
  }
}
