/*
 * Checks DialogService with Electron's dialogs replaced by spies: the answer when the user chooses
 * or cancels, the refusal of default paths on another computer, and the filters for a kind of
 * file. One service and one empty window object serve all tests.
 */
import { app, type BrowserWindow, dialog } from 'electron';
import { afterEach, expect, it, vi } from 'vitest';
import { ChosenFiles } from '../platform/chosen-files';
import { DialogService } from './dialog.service';

const service = new DialogService(new ChosenFiles());
const window = {} as BrowserWindow;

afterEach(() => vi.restoreAllMocks());

it('answers the chosen path, and an empty text when the user cancels', async () => {
  vi.spyOn(dialog, 'showSaveDialog')
    .mockResolvedValueOnce({ canceled: false, filePath: '/home/report.zip' })
    .mockResolvedValueOnce({ canceled: true, filePath: '/home/report.zip' });
  expect(await service.showSaveDialogZip(window, 'report.zip')).toBe('/home/report.zip');
  // The cancelled result carries a path too, so the empty text has to come from the canceled flag.
  expect(await service.showSaveDialogJson(window, 'room.json')).toBe('');
});

it("opens no folder of another computer for a page, except for the user's own", async () => {
  const shown = vi.spyOn(dialog, 'showSaveDialog').mockResolvedValue({ canceled: true, filePath: '' });
  // The downloads folder itself lies on a server here, so a path below it must pass although it
  // names a computer.
  app.setPath('downloads', '//server/anna/downloads');
  for (const defaultPath of ['//evil/share/x.csr', '\\\\evil\\share\\x.csr'])
    await expect(service.askWhereToSave({ defaultPath })).rejects.toThrow('No page may propose');
  expect(shown).not.toHaveBeenCalled();
  await service.askWhereToSave({ defaultPath: '//server/anna/downloads/x.csr' });
  await service.askWhereToSave({ title: 'Save' });
  expect(shown).toHaveBeenCalledTimes(2);
});

it.each([
  ['ringtone', ['mp3', 'wav', '*']],
  ['image', ['jpg', 'png', 'bmp', '*']],
  ['json', ['json']],
  ['toString', undefined],
])('offers the files of kind "%s"', async (kind, extensions) => {
  const shown = vi
    .spyOn(dialog, 'showOpenDialog')
    .mockResolvedValue({ canceled: false, filePaths: ['/home/file'] });
  expect(await service.showOpenDialog(window, kind)).toBe(extensions ? '/home/file' : '');
  // An unknown kind opens no dialog, so there is no first call and the extensions stay undefined.
  // 'toString' is such a kind, though plain objects inherit a member of that name.
  const options = shown.mock.calls[0]?.at(-1) as Electron.OpenDialogOptions | undefined;
  expect(options?.filters?.flatMap((filter) => filter.extensions)).toEqual(extensions);
});
