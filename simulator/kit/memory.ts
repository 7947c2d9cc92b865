import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { type Changes, difference, merge } from './merge';

/** What programs keep for the user. With the variable, copies of the program run side by side on any system. */
export function appDataFolder(): string {
  const { APPDATA, XDG_CONFIG_HOME } = process.env;
  const ofSystem: Partial<Record<NodeJS.Platform, string>> = {
    win32: APPDATA,
    darwin: join(homedir(), 'Library', 'Application Support'),
  };
  return XDG_CONFIG_HOME || ofSystem[process.platform] || join(homedir(), '.config');
}

/** The SDK's own folder, where the real SDK keeps its things too. */
export const sdkFolder = (): string => join(appDataFolder(), 'MorvaSDK');

/**
 * What devices keep without power: a file for each, holding only what differs from the factory state, so that a
 * changed data file shows its changes.
 */
export class Memory {
  private readonly kept = new Map<string, string>();

  /** @param folder none for devices that forget everything with the program */
  constructor(private readonly folder?: string) {}

  recall<State extends object>(serial: string, factory: State): State {
    return merge(factory, this.read(serial));
  }

  keep<State extends object>(serial: string, factory: State, state: State): void {
    if (!this.folder) return;
    const text = JSON.stringify(difference(factory, state), null, 2);
    if (text === (this.kept.get(serial) ?? '{}')) return;
    // Written at once: a device that has acknowledged a setting has it, also if the program is killed now.
    const file = this.file(serial);
    mkdirSync(this.folder, { recursive: true });
    writeFileSync(`${file}.new`, text, { mode: 0o600 }); // a device's password is among it
    try {
      renameSync(`${file}.new`, file);
    } catch {
      writeFileSync(file, text, { mode: 0o600 }); // a file that somebody holds on Windows can still be written to
    }
    this.kept.set(serial, text);
  }

  forgetAll(): void {
    this.kept.clear();
    if (this.folder) rmSync(this.folder, { recursive: true, force: true });
  }

  private read<State>(serial: string): Changes<State> {
    if (!this.folder) return {} as Changes<State>;
    try {
      const text = readFileSync(this.file(serial), 'utf8');
      this.kept.set(serial, text);
      return JSON.parse(text) as Changes<State>;
    } catch {
      return {} as Changes<State>; // Nothing kept yet, or damaged: then it starts like a new device.
    }
  }

  private file(serial: string): string {
    return join(this.folder!, `${encodeURIComponent(serial)}.json`);
  }
}
