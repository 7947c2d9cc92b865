/*
 * Shows file and message dialogs as data for the desktop and settles each one when an answer comes
 * back. A request becomes a view in `open` under a fresh id, and its promise stays pending until
 * `answerDialog` is called with that id. For file dialogs the typed path is checked first, and a
 * bad one keeps the dialog open with a reason. The functions of `dialog` then turn the plain
 * answer into the shape that Electron's callers expect.
 */
import type * as Electron from 'electron';
import { existsSync, statSync } from 'node:fs';
import { dirname, isAbsolute, join, resolve } from 'node:path';
import type { DialogView } from '../scene';
import { app } from './app';
import { record } from './record';
import { redraw } from './redraw';

export interface DialogAnswer {
  /** The number of the pressed button; none when the dialog was cancelled. */
  readonly button?: number;
  readonly path?: string;
  readonly checked?: boolean;
}

/**
 * A dialog still waiting for its answer; `resolve` settles the promise that `ask` gave out.
 */
interface OpenDialog {
  view: DialogView;
  /** Why the answer won't do; none when it will. */
  problem?(answer: DialogAnswer): string | undefined;
  resolve(answer: DialogAnswer): void;
}

const open = new Map<number, OpenDialog>();
let lastId = 0;

type Asked = Omit<DialogView, 'id'>;

/**
 * Ids count up from 1 and are not used again, so a late answer can't hit a newer dialog.
 */
function ask(view: Asked, problem?: OpenDialog['problem'], signal?: AbortSignal): Promise<DialogAnswer> {
  const id = ++lastId;
  record('dialog', view);
  redraw();
  return new Promise((answer) => {
    open.set(id, { view: { ...view, id }, problem, resolve: answer });
    // An abort counts as a cancel: an answer without a button skips the check and closes the
    // dialog.
    signal?.addEventListener('abort', () => answerDialog(id, {}));
  });
}

export const dialogViews = (): DialogView[] => [...open.values()].map(({ view }) => view);

/** Closes the dialog unless the answer won't do; then the dialog says why and stays. */
export function answerDialog(id: number, answer: DialogAnswer): void {
  const dialog = open.get(id);
  // An answered dialog is gone from the map, so a second answer or a late abort does nothing.
  if (!dialog) return;
  // Compared with undefined because button 0 is a real answer. Cancelling must work whatever the
  // path is, so it isn't checked.
  const problem = answer.button === undefined ? undefined : dialog.problem?.(answer);
  if (problem) {
    // The typed path is kept in the view, so that the user can correct it rather than start over.
    dialog.view = { ...dialog.view, problem, path: answer.path };
  } else {
    open.delete(id);
    dialog.resolve(answer);
  }
  redraw();
}

interface FileDialogOptions extends Omit<Electron.OpenDialogOptions, 'properties'> {
  readonly properties?: readonly string[];
}

/** A typed path starts where the dialog started. */
function absolute(path: string, { defaultPath }: FileDialogOptions): string {
  const home = app.getPath('home');
  if (path.startsWith('~/')) return join(home, path.slice(2));
  // With the default path `/data/a.txt`, a file, typing `b.txt` gives `/data/b.txt`; a relative
  // default path or none makes it start at home. An absolute typed path ignores the folder.
  const folder = defaultPath && isAbsolute(defaultPath) ? folderOf(defaultPath) : home;
  return resolve(folder, path);
}

const folderOf = (path: string): string => (isFolder(path) ? path : dirname(path));
/**
 * A missing path yields undefined instead of an exception, and so counts as no folder.
 */
const isFolder = (path: string): boolean => statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;

function fileDialog(kind: 'open' | 'save', options: FileDialogOptions): Promise<DialogAnswer> {
  const wantsFolder = options.properties?.includes('openDirectory') ?? false;
  const view: Asked = {
    kind,
    title: options.title ?? (kind === 'open' ? 'Open File' : 'Save File'),
    message: options.message,
    buttons: [options.buttonLabel ?? (kind === 'open' ? 'Open' : 'Save')],
    path: options.defaultPath ?? '',
    filters: options.filters?.map(({ name }) => name),
  };
  // The check runs on each press of a button, against the disk as it is then.
  return ask(view, ({ path }) => {
    if (!path) return 'Enter a path';
    const full = absolute(path, options);
    if (kind === 'save') {
      if (isFolder(full)) return 'This is a folder';
      // The file itself need not exist yet, but the folder that will hold it must.
      return existsSync(dirname(full)) ? undefined : 'There is no such folder';
    }
    if (!existsSync(full)) return 'There is no such file';
    return isFolder(full) === wantsFolder ? undefined : wantsFolder ? 'This is a file' : 'This is a folder';
  });
}

/** Most operations may be given the window that they belong to first. */
const lastOf = <Options>(args: unknown[]): Options => (args.at(-1) ?? {}) as Options;

export const dialog = {
  async showOpenDialog(...args: unknown[]): Promise<Electron.OpenDialogReturnValue> {
    const options = lastOf<Electron.OpenDialogOptions>(args);
    const { button, path } = await fileDialog('open', options);
    const canceled = button === undefined;
    // The path is there whenever a button was pressed, since the check refuses an empty one. It is
    // resolved with the same options as in the check.
    return { canceled, filePaths: canceled ? [] : [absolute(path!, options)] };
  },

  async showSaveDialog(...args: unknown[]): Promise<Electron.SaveDialogReturnValue> {
    const options = lastOf<Electron.SaveDialogOptions>(args);
    const { button, path } = await fileDialog('save', options);
    const canceled = button === undefined;
    return { canceled, filePath: canceled ? '' : absolute(path!, options) };
  },

  async showMessageBox(...args: unknown[]): Promise<Electron.MessageBoxReturnValue> {
    const options = lastOf<Electron.MessageBoxOptions>(args);
    const {
      title = app.name,
      message,
      detail,
      checkboxLabel,
      checkboxChecked = false,
      cancelId = 0,
    } = options;
    // An empty list counts as none, for a dialog without buttons could not be answered by pressing
    // one.
    const buttons = options.buttons?.length ? options.buttons : ['OK'];
    const view: Asked = { kind: 'message', title, message, detail, buttons, checkbox: checkboxLabel };
    // A cancelled box answers with `cancelId`, 0 unless given, and leaves the checkbox as it
    // started.
    const { button = cancelId, checked = checkboxChecked } = await ask(view, undefined, options.signal);
    return { response: button, checkboxChecked: checked };
  },

  /** Electron's waits for the user; here the program goes on meanwhile. */
  showErrorBox(title: string, message: string): void {
    console.error(`${title}: ${message}`);
    void ask({ kind: 'message', title, message, buttons: ['OK'] });
  },
} satisfies Partial<Electron.Dialog>;
