/*
 * Runs the file service on a real temporary folder, made anew for each test, together with a real
 * list of chosen files. Only the logger is faked, so its calls can be counted.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ChosenFiles } from './chosen-files';
import { FileService } from './file.service';

let folder: string;
const logging = { error: vi.fn() };

beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'file-'))));
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('writes once to the path that a save dialog gave', async () => {
  const chosen = new ChosenFiles();
  const files = new FileService(logging, chosen);
  const path = join(folder, 'request.csr');
  await expect(files.writeToFile(path, 'early')).rejects.toThrow('was not chosen');

  // Added for reading, the default use, which gives no right to write.
  chosen.add(join(folder, 'picture'));
  await expect(files.writeToFile(join(folder, 'picture'), 'over it')).rejects.toThrow('was not chosen');
  chosen.add(path, 'write');
  await expect(files.writeToFile(join(folder, 'other'), 'elsewhere')).rejects.toThrow('was not chosen');
  await files.writeToFile(path, 'request');
  // The first write used up the choice.
  await expect(files.writeToFile(path, 'again')).rejects.toThrow('was not chosen');

  expect(readFileSync(path, 'utf8')).toBe('request');
  // One for each refusal: too early, the picture, the other path and the second write.
  expect(logging.error).toHaveBeenCalledTimes(4);
});
