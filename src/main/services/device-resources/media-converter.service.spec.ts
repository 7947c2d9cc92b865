import { existsSync } from 'node:fs';
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, it } from 'vitest';

import { MediaConverterService } from './media-converter.service';

let appDataFolder: string;
beforeEach(async () => {
  appDataFolder = await mkdtemp(join(tmpdir(), 'converter-'));
});
afterEach(() => rm(appDataFolder, { recursive: true }));

/** Answers with what it was asked for. */
const converter = () =>
  new MediaConverterService(
    {
      postMedia: async (address, media) =>
        new Response(`${address.split('/').pop()} of ${await text(media)}`),
    },
    { appDataFolder },
  );

const picture = async (content: string) => {
  const file = join(appDataFolder, `${content}.png`);
  await writeFile(file, content);
  return file;
};

it('gives two uploads at the same time each its own file, and keeps none', async () => {
  const service = converter();
  const files: string[] = [];
  const convert = async (content: string) =>
    service.convertImageToBMP(await picture(content), async (file) => {
      files.push(file);
      await new Promise((resolve) => setTimeout(resolve, 20));
      return readFile(file, 'utf8');
    });
  await expect(Promise.all([convert('cat'), convert('dog')])).resolves.toEqual(['bmp of cat', 'bmp of dog']);
  expect(files.filter(existsSync)).toEqual([]);
  expect(await readdir(appDataFolder)).toEqual(['cat.png', 'dog.png']);
});

it('keeps no file when the device refuses it, and none of a picture that is not there', async () => {
  const refuse = async () => Promise.reject(new Error('too big'));
  await expect(converter().convertAudioToWav(await picture('cat'), refuse)).rejects.toThrow('too big');
  await expect(converter().convertImageToBMP(join(appDataFolder, 'none.png'), refuse)).rejects.toThrow(
    'ENOENT',
  );
  expect(await readdir(appDataFolder)).toEqual(['cat.png']);
});
