import { createWriteStream, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { afterEach, expect, it } from 'vitest';
import { ZipFile } from 'yazl';
import { startProgram } from '../testing';

const folder = mkdtempSync(join(tmpdir(), 'simulated-devices-'));
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('knows the version of the resources that it was given', async () => {
  const program = await startProgram();
  const headset = await program.attach('altus-75');
  const path = join(folder, 'resources.zip');

  writeFileSync(path, 'no archive');
  await expect(headset.preloadAttachedDeviceInfoAsync(path)).rejects.toMatchObject({ code: 15 });
  expect(await headset.getLocalManifestVersionAsync()).toBe('1');

  const archive = new ZipFile();
  archive.addBuffer(
    Buffer.from('<?xml version="1.0"?><manifest version="42" />'),
    '9303_20-1C_3.10.1/manifest.xml',
  );
  archive.end();
  await pipeline(archive.outputStream, createWriteStream(path));
  await headset.preloadAttachedDeviceInfoAsync(path);
  expect(await headset.getLocalManifestVersionAsync()).toBe('42');
  await program.end();
});
