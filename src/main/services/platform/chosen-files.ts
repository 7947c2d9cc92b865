import { resolve } from 'node:path';

type Use = 'read' | 'write';

/**
 * The files that the user picked in a dialog, or dropped on a page. Pages name them again when something is to be done with
 * them, and could name any other file as well.
 */
export class ChosenFiles {
  private readonly paths = { read: new Set<string>(), write: new Set<string>() };

  /** Returns the path; a cancelled dialog gives an empty one. */
  add(path: string, use: Use = 'read'): string {
    if (path) this.paths[use].add(resolve(path));
    return path;
  }

  check(path: string, use: Use = 'read'): string {
    if (!this.paths[use].has(resolve(path))) throw new Error(`"${path}" was not chosen in a dialog.`);
    return path;
  }

  /** Each choice of a place to save to is for one file. */
  forget(path: string, use: Use): void {
    this.paths[use].delete(resolve(path));
  }
}
