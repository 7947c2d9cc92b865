import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FileService } from './file.service';

let folder: string;
const logging = { error: vi.fn() };

beforeEach(() => (folder = mkdtempSync(join(tmpdir(), 'file-'))));
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('writes once to the path that a save dialog gave to the asking page', async () => {
  const files = new FileService(logging);
  const path = join(folder, 'request.csr');
  await expect(files.writeToFile(1, path, 'early')).rejects.toThrow('was not chosen');

  files.permitWriting(1, path);
  await expect(files.writeToFile(2, path, 'of another page')).rejects.toThrow('was not chosen');
  await expect(files.writeToFile(1, join(folder, 'other'), 'elsewhere')).rejects.toThrow('was not chosen');
  await files.writeToFile(1, path, 'request');
  await expect(files.writeToFile(1, path, 'again')).rejects.toThrow('was not chosen');

  expect(readFileSync(path, 'utf8')).toBe('request');
  expect(logging.error).toHaveBeenCalledTimes(4);
});
