import { type BrowserWindow, dialog } from 'electron';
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
  expect(await service.showSaveDialogJson(window, 'room.json')).toBe('');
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
  const options = shown.mock.calls[0]?.at(-1) as Electron.OpenDialogOptions | undefined;
  expect(options?.filters?.flatMap((filter) => filter.extensions)).toEqual(extensions);
});
