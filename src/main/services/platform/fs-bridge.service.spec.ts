/*
 * Tests the file bridge on a real disk, with Electron's user data folder pointed at a temporary
 * one. That must happen before the service is made, because it works out its own folder once, at
 * construction.
 */
import { app } from 'electron';
import { existsSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { FSBridgeService } from './fs-bridge.service';

let userData: string;
let own: string;
let files: FSBridgeService;

beforeEach(() => {
  userData = mkdtempSync(join(tmpdir(), 'pages-'));
  app.setPath('userData', userData);
  own = join(userData, 'page-files');
  files = new FSBridgeService();
});
afterEach(() => rmSync(userData, { recursive: true, force: true }));

it('reads and writes text in its own folder', async () => {
  await files.writeFile(join(own, 'note.txt'), 'grüße');
  expect(await files.readFile(join(own, 'sub', '..', 'note.txt'))).toBe('grüße');
  // Inside the folder but absent: the check passes it, as it would a file still to be made, and
  // the read itself fails.
  await expect(files.readFile(join(own, 'other.txt'))).rejects.toThrow('ENOENT');
});

it('reaches nothing else, whatever the path looks like', async () => {
  const settings = join(userData, 'morvapallexconfig.json');
  writeFileSync(settings, '{"token":"secret"}');
  mkdirSync(own);
  // A path through this link lies in the folder by its text; only resolving it shows that it leads
  // out.
  symlinkSync(userData, join(own, 'link'));
  symlinkSync(join(userData, 'new.txt'), join(own, 'to-nothing'));

  const paths = [
    settings,
    join(own, '..', 'morvapallexconfig.json'),
    join(own, 'link', 'morvapallexconfig.json'),
    join(own, 'link', 'new.txt'),
    join(own, 'to-nothing'),
    `${own}-more/file.txt`,
    'page-files/file.txt',
  ];
  for (const path of paths) {
    expect(files.isPathAllowed(path), path).toBe(false);
    await expect(files.readFile(path)).rejects.toThrow(
      `FS access denied: "${path}" is outside permitted directories.`,
    );
    await expect(files.writeFile(path, 'x')).rejects.toThrow('FS access denied');
  }
  // Both `link/new.txt` and `to-nothing` would have created this file if the write had followed
  // the link.
  expect(existsSync(join(userData, 'new.txt'))).toBe(false);
  // Unlike reading and writing, asking whether a file exists isn't limited to the folder.
  expect(files.fileExists(settings)).toBe(true);
  expect(files.fileExists(`/${settings}`), 'a path that names a computer').toBe(false);
});
