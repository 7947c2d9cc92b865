/*
 * Exercises the layer over the operating system against real files in a temporary folder that is
 * made and removed around each test. Calls that would open something on the desktop are spied on
 * and answered by the test. For macOS, shell scripts found through PATH take the place of the
 * system's commands, so that test needs a system that can run them.
 */
import { OS } from '@shared/models';
import { shell } from 'electron';
import { createWriteStream, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ZipFile } from 'yazl';
import { UtilityService } from './utility.service';

let folder: string;
const utility = new UtilityService();

beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'utility-'))));
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true });
});

it('opens web and mail addresses only', async () => {
  const open = vi.spyOn(shell, 'openExternal').mockResolvedValue();
  await utility.openExternalLink('https://morva.example/help?a=b');
  await utility.openExternalLink('mailto:help@morva.example');
  // '/bin/sh' fails because it is no URL, while 'ms-settings:' can be parsed but has a protocol
  // outside the list.
  for (const url of ['file:///etc/passwd', 'ms-settings:', 'javascript:alert(1)', '/bin/sh', ''])
    await expect(utility.openExternalLink(url)).rejects.toThrow('Not a web address');
  expect(open).toHaveBeenCalledTimes(2);
});

it('knows files from folders and from nothing', () => {
  writeFileSync(join(folder, 'a.log'), '');
  mkdirSync(join(folder, 'b.log'));
  // A path below a file, such as 'a.log/d', counts as missing, just like a name that isn't there.
  expect(
    ['a.log', 'b.log', 'c.log', 'a.log/d'].map((name) => utility.fileExists(join(folder, name))),
  ).toEqual([true, false, false, false]);
  // 300 characters exceed the usual limit of 255 for a name, so the error is another than that of
  // a missing file and the answer is true.
  expect(utility.fileExists(join(folder, 'x'.repeat(300)))).toBe(true); // its status can't be asked for
  // Only the ending counts, so the folder b.log is listed too.
  expect(utility.getDirectoryFiles(folder, '.log').sort()).toEqual([
    join(folder, 'a.log'),
    join(folder, 'b.log'),
  ]);
  expect(utility.getDirectoryFiles(join(folder, 'none'), '.log')).toEqual([]);
});

it('reads one file of an archive', async () => {
  const zip = new ZipFile();
  zip.addBuffer(Buffer.from('<info>ü</info>'), 'info.xml');
  zip.addBuffer(Buffer.from('other'), 'folder/info.xml');
  // 3,000,000 zero bytes pack into very little, but the limit of 2,000,000 is held against the
  // unpacked size.
  zip.addBuffer(Buffer.alloc(3_000_000), 'huge.xml');
  zip.end();
  const archive = join(folder, 'firmware.zip');
  await pipeline(zip.outputStream, createWriteStream(archive));
  writeFileSync(join(folder, 'no.zip'), 'text');

  expect(await utility.getFileFromZip(archive, 'info.xml')).toBe('<info>ü</info>');
  expect(await utility.getFileFromZip(archive, 'INFO.xml')).toBeUndefined();
  expect(await utility.getFileFromZip(archive, 'huge.xml')).toBeUndefined();
  expect(await utility.getFileFromZip(join(folder, 'no.zip'), 'info.xml')).toBeUndefined();
  expect(await utility.getFileFromZip(join(folder, 'none.zip'), 'info.xml')).toBeUndefined();
});

it('has the desktop start an installer, and tells when it does not', async () => {
  // openPath doesn't reject when it fails but resolves with the error's text, which has to become
  // a thrown error.
  const open = vi.spyOn(shell, 'openPath').mockResolvedValueOnce('').mockResolvedValue('Access denied');
  await utility.executeExternalProgram('update.msi');
  expect(open).toHaveBeenCalledExactlyOnceWith('update.msi');
  await expect(utility.executeExternalProgram('update.msi')).rejects.toThrow('Access denied');
});

it('on macOS hands the package of a disk image to the system, and lets go of an image without one', async () => {
  // An own property hides the getter of the class, so this one instance acts as on macOS whatever
  // the system.
  const mac = Object.defineProperty(new UtilityService(), 'currentOS', { value: OS.Mac });
  const commands = join(folder, 'commands');
  // The script first notes its name and arguments in the commands file, then does its part.
  // Writing the same name again replaces the script.
  const command = (name: string, script: string) =>
    writeFileSync(join(folder, name), `#!/bin/sh\necho "${name} $*" >> '${commands}'\n${script}\n`, {
      mode: 0o755,
    });
  // The folder comes first, so the scripts are found before real commands of the same name.
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
  // A shell would cut this name at the semicolon; it has to arrive as one argument.
  const image = join(folder, 'update; touch x.dmg');

  // Depends on the order of the arguments: the sixth must be the folder where the package is
  // looked for.
  command('hdiutil', '[ $1 = attach ] && touch "$6/Morva Pallex.pkg"; exit 0');
  command('open', 'echo opened');
  expect(await mac.executeExternalProgram(image)).toBe('opened\n');
  // The pattern spans the whole record, so it also proves that nothing is detached after open has
  // succeeded.
  expect(readFileSync(commands, 'utf8')).toMatch(
    /^hdiutil attach .*update; touch x.dmg .*\nopen .*\/Morva Pallex.pkg\n$/,
  );

  // An attach that yields no package must be followed by a detach, or the image would stay
  // mounted.
  command('hdiutil', 'exit 0');
  await expect(mac.executeExternalProgram(image)).rejects.toThrow('no package file available');
  expect(readFileSync(commands, 'utf8')).toMatch(/hdiutil detach .*\n$/);
});
