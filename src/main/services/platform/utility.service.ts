import { OS } from '@shared/models';
import { shell } from 'electron';
import { readdirSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { runProgram } from '../../helpers/run-program';
import { mountInstallerPackage } from './disk-image';
import { isMissing } from '../../helpers/file-helpers';
import { assetFile } from '../../helpers/program-files';

const systems: Partial<Record<NodeJS.Platform, OS>> = { win32: OS.Windows, darwin: OS.Mac };

/** In bytes. A small archive can hold a file that fills the memory. */
const LONGEST_TEXT = 2_000_000;

/** What a page or a device may have the system open; anything else could start a program. */
const openableProtocols = ['http:', 'https:', 'mailto:'];

/** A thin layer over the operating system. */
export class UtilityService {
  get currentOS(): OS {
    return systems[process.platform] ?? OS.Unknown;
  }

  isWindowsOS(): boolean {
    return this.currentOS === OS.Windows;
  }

  isMacOS(): boolean {
    return this.currentOS === OS.Mac;
  }

  getPlatformCode(): NodeJS.Platform {
    return process.platform;
  }

  getAsset(path: string): string {
    return assetFile(path);
  }

  getExecDirectory(): string {
    return dirname(process.execPath);
  }

  getEnvVariable(name: string): string | undefined {
    return process.env[name];
  }

  async openExternalLink(url: string): Promise<void> {
    const protocol = URL.canParse(url) ? new URL(url).protocol : undefined;
    if (!protocol || !openableProtocols.includes(protocol)) throw new Error(`Not a web address: ${url}`);
    await shell.openExternal(url);
  }

  /** A file whose status can't be read counts as there: whoever opens it meets the real reason. */
  fileExists(path: string): boolean {
    try {
      return statSync(path).isFile();
    } catch (error) {
      return !isMissing(error);
    }
  }

  getDirectoryFiles(folder: string, ending: string): string[] {
    try {
      return readdirSync(folder)
        .filter((name) => name.endsWith(ending))
        .map((name) => join(folder, name));
    } catch {
      return [];
    }
  }

  /** The text of one file of a zip archive; nothing when the archive or the file can't be read, or is no mere text. */
  async getFileFromZip(archive: string, name: string): Promise<string | undefined> {
    const { openPromise } = await import('yauzl');
    try {
      const zip = await openPromise(archive);
      try {
        for await (const entry of zip.eachEntry()) {
          if (entry.fileName !== name) continue;
          if (entry.uncompressedSize > LONGEST_TEXT) return undefined;
          return await text(await zip.openReadStreamPromise(entry));
        }
      } finally {
        zip.close();
      }
    } catch {
      return undefined;
    }
    return undefined;
  }

  /** Starts a downloaded installer. It outlives this program, so nobody waits for its end. */
  async executeExternalProgram(path: string): Promise<string> {
    if (this.isMacOS()) return this.openPackageOfDiskImage(path);
    // Only the desktop knows what runs a package, and asks the user for an administrator's rights.
    const failure = await shell.openPath(path);
    if (failure) throw new Error(failure);
    return '';
  }

  private async openPackageOfDiskImage(image: string): Promise<string> {
    const { file, unmount } = await mountInstallerPackage(image);
    try {
      return (await runProgram('open', [file])).stdout; // the system's installer still reads from the image
    } catch (error) {
      await unmount();
      throw error;
    }
  }
}
