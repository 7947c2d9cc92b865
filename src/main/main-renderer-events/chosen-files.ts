import { resolve } from 'node:path';

/**
 * The files that the user picked in the program's own dialogs. Pages name them again when something is to be done with
 * them, and could name any other file as well.
 */
export class ChosenFiles {
  private readonly paths = new Set<string>();

  /** Returns the path; a cancelled dialog gives an empty one. */
  add(path: string): string {
    if (path) this.paths.add(resolve(path));
    return path;
  }

  check(path: string): string {
    if (!this.paths.has(resolve(path))) throw new Error(`"${path}" was not chosen in a dialog.`);
    return path;
  }
}
