/*
 * Tries the installer on real files in a temporary userData folder, with fakes for the download,
 * the signature check and the start of programs. The fake download writes the address into the
 * file, and the fake check reads it back: an address with "forged" is refused, one with "unknown"
 * makes the check itself fail. So a test chooses the outcome by the address that it downloads.
 */
import { app, dialog } from 'electron';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApplicationInstaller } from './application-installer';

let userData: string;
const run = vi.fn(async (_file: string) => '');
const download = async (url: string, file: string) => (writeFileSync(file, url), 200);
const install = (begin: () => Promise<void>) => begin();
const isTrusted = async (file: string) => {
  if (readFileSync(file, 'utf8').includes('unknown')) throw new Error('PowerShell is locked');
  return !readFileSync(file, 'utf8').includes('forged');
};
const start = () =>
  new ApplicationInstaller({ downloadFile: download, install }, { executeExternalProgram: run }, isTrusted);

beforeEach(() => {
  userData = mkdtempSync(join(tmpdir(), 'installer-'));
  // The folder has to be set before start(), since the installer works out its path from userData
  // when it is constructed.
  app.setPath('userData', userData);
  vi.clearAllMocks();
});
afterEach(() => rmSync(userData, { recursive: true, force: true }));

it('runs exactly the checked download of that name, wherever the page wanted it', async () => {
  const installer = start();
  await installer.download('https://a.example/8.4.exe', join(userData, '../Setup.exe'));
  // A second download, so that run has to find the right file by its name and can't just take the
  // latest.
  await installer.download('https://a.example/other.exe', 'Other.exe');
  expect(existsSync(join(userData, '../Setup.exe'))).toBe(false);

  await installer.run(join(userData, '../Setup.exe'));
  const [[file]] = run.mock.calls;
  expect(file.startsWith(join(userData, 'installers'))).toBe(true);
  expect(file.endsWith('.exe')).toBe(true);
  expect(readFileSync(file, 'utf8')).toBe('https://a.example/8.4.exe');
});

it('tells the user of an installer that is forged, can not be checked or does not start, and runs no file that it did not download', async () => {
  const told = vi.spyOn(dialog, 'showMessageBox');
  const installer = start();
  await installer.download('https://a.example/forged.exe', 'Setup.exe');
  await expect(installer.run('Setup.exe')).rejects.toThrow('not signed by the publisher');
  await expect(installer.run('/usr/bin/env')).rejects.toThrow('was not downloaded');
  expect(run).not.toHaveBeenCalled();
  // One message, for the forged file: a name that was not downloaded is refused before anything is
  // told.
  expect(told).toHaveBeenCalledTimes(1);

  // The same name again replaces the forged file in the installer's list.
  await installer.download('https://a.example/unknown.exe', 'Setup.exe');
  await expect(installer.run('Setup.exe')).rejects.toThrow('PowerShell is locked');
  expect(run).not.toHaveBeenCalled();
  expect(told).toHaveBeenLastCalledWith(
    expect.objectContaining({
      detail: expect.stringContaining('could not be checked: PowerShell is locked'),
    }),
  );

  run.mockRejectedValueOnce(new Error('Access denied'));
  await installer.download('https://a.example/8.4.exe', 'Setup.exe');
  await expect(installer.run('Setup.exe')).rejects.toThrow('Access denied');
  expect(told).toHaveBeenLastCalledWith(
    expect.objectContaining({ detail: 'The installer could not be started: Access denied' }),
  );
});

it('clears what an earlier run has left behind', async () => {
  await start().download('https://a.example/1.exe', '1.exe');
  const installers = join(userData, 'installers');
  expect(readdirSync(installers)).toHaveLength(1);
  start();
  // The constructor starts the clearing without waiting for it, so the folder goes a moment later.
  await vi.waitFor(() => expect(existsSync(installers)).toBe(false));
});
