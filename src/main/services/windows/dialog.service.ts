/*
 * Opens the system's save and open dialogs, with filters picked by the kind of file, and gives
 * back what the user chose. Paths from the open dialog and from askWhereToSave are also entered in
 * the shared ChosenFiles, while the zip and json save dialogs only return theirs. askWhereToSave
 * takes its options from a page, so it checks the default path before any dialog opens.
 */
import { type SaveDialogOptions, type SaveDialogResult } from '@shared/models';
import { app, BrowserWindow, dialog, type FileFilter } from 'electron';
import { isBelow, namesComputer } from '../../helpers/file-helpers';
import { pictureTypes } from '../device-resources/media-converter.service';
import { type ChosenFiles } from '../platform/chosen-files';

const ALL_FILES: FileFilter = { name: 'All files', extensions: ['*'] };

const openFilters: Partial<Record<string, FileFilter[]>> = {
  ringtone: [{ name: 'Audio files (mp3, wav)', extensions: ['mp3', 'wav'] }, ALL_FILES],
  image: [{ name: `Image files (${pictureTypes.join(', ')})`, extensions: pictureTypes }, ALL_FILES],
  json: [{ name: 'JSON files (json)', extensions: ['json'] }],
};

/** The system's file dialogs. Each answers the chosen path, or an empty text when the user cancels. */
export class DialogService {
  constructor(private readonly chosenFiles: Pick<ChosenFiles, 'add'>) {}

  showSaveDialogZip(window: BrowserWindow, defaultName: string): Promise<string> {
    return this.showSaveDialog(window, defaultName, { name: 'Zip Files', extensions: ['zip'] });
  }

  showSaveDialogJson(window: BrowserWindow, defaultName: string): Promise<string> {
    return this.showSaveDialog(window, defaultName, { name: 'Json Files', extensions: ['json'] });
  }

  async showOpenDialog(window: BrowserWindow, fileType: string): Promise<string> {
    // Looks at own keys only, since 'toString' would otherwise find an inherited function. An
    // unknown kind answers without opening a dialog.
    const filters = Object.hasOwn(openFilters, fileType) && openFilters[fileType];
    if (!filters) return '';
    const { filePaths } = await dialog.showOpenDialog(window, { properties: ['openFile'], filters });
    return this.chosenFiles.add(filePaths[0] ?? '');
  }

  /** For a page that writes the file itself. */
  async askWhereToSave(options: SaveDialogOptions): Promise<SaveDialogResult> {
    const { defaultPath = '' } = options;
    // The dialog opens the folder at once. The user's own may well lie on a server.
    if (namesComputer(defaultPath) && !isBelow(app.getPath('downloads'), defaultPath))
      throw new Error(`No page may propose "${defaultPath}".`);
    // With no focused window the dialog opens without a parent.
    const window = BrowserWindow.getFocusedWindow();
    const chosen = await (window ? dialog.showSaveDialog(window, options) : dialog.showSaveDialog(options));
    // A cancelled dialog enters nothing. A chosen path is entered for writing before the caller
    // learns of it, so the entry is there when the page starts to write.
    if (!chosen.canceled) this.chosenFiles.add(chosen.filePath, 'write');
    return chosen;
  }

  private async showSaveDialog(
    window: BrowserWindow,
    defaultPath: string,
    filter: FileFilter,
  ): Promise<string> {
    const { canceled, filePath } = await dialog.showSaveDialog(window, { defaultPath, filters: [filter] });
    // The flag decides first, because a cancelled result may still carry a path.
    return canceled ? '' : (filePath ?? '');
  }
}
