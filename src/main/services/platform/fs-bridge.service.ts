import { app } from 'electron';
import { existsSync, lstatSync, realpathSync } from 'node:fs';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { basename, dirname, join, normalize } from 'node:path';
import { isBelow, isMissing, namesComputer } from '../../helpers/file-helpers';

/** Text files of the pages, in a folder that holds nothing else. */
export class FSBridgeService {
  private readonly folder = join(app.getPath('userData'), 'page-files');

  fileExists(filePath: string): boolean {
    return (!namesComputer(filePath) || isBelow(this.folder, normalize(filePath))) && existsSync(filePath);
  }

  async readFile(filePath: string, encoding: BufferEncoding = 'utf8'): Promise<string> {
    return readFile(this.permitted(filePath), encoding);
  }

  async writeFile(filePath: string, data: string): Promise<void> {
    const path = this.permitted(filePath);
    await mkdir(this.folder, { recursive: true });
    await writeFile(path, data, 'utf8');
  }

  isPathAllowed(filePath: string): boolean {
    return this.realPathInside(filePath) !== undefined;
  }

  private permitted(filePath: string): string {
    const path = this.realPathInside(filePath);
    if (!path) throw new Error(`FS access denied: "${filePath}" is outside permitted directories.`);
    return path;
  }

  private realPathInside(filePath: string): string | undefined {
    if (!isBelow(this.folder, normalize(filePath))) return undefined; // nobody looks up a path elsewhere
    const folder = realPath(this.folder);
    const path = realPath(normalize(filePath));
    return folder && path && isBelow(folder, path) ? path : undefined;
  }
}

/** The path without links, also of a file that is still to be made; none for a link that leads to nothing. */
function realPath(path: string): string | undefined {
  try {
    return realpathSync(path);
  } catch (error) {
    const parent = dirname(path);
    if (!isMissing(error) || isLink(path) || parent === path) return undefined;
    const realParent = realPath(parent);
    return realParent && join(realParent, basename(path));
  }
}

const isLink = (path: string): boolean =>
  lstatSync(path, { throwIfNoEntry: false })?.isSymbolicLink() ?? false;
