/*
 * Checks two ways in which a device's firmware data change: a manifest version read from a
 * resource archive, and news handed to `takeFirmwareNews`. The news go straight to the desk rather
 * than through the program's calls, so the tests let the program settle before they count or
 * compare devices. Each test starts and ends a program of its own.
 */
import { createWriteStream, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { ZipFile } from 'yazl';
import { commands } from '../controls';
import { startProgram } from '../testing';
import { theDesk } from '../the-desk';
import { takeFirmwareNews } from './firmware';

const folder = mkdtempSync(join(tmpdir(), 'simulated-devices-'));
// The folder goes after the first test already, and `force` lets the later rounds pass over its
// absence. A further test that writes files needs its own folder.
afterEach(() => rmSync(folder, { recursive: true, force: true }));

it('knows the version of the resources that it was given', async () => {
  const program = await startProgram();
  const headset = await program.attach('altus-75');
  const path = join(folder, 'resources.zip');

  // A file that can't be read as an archive is refused, and the manifest version keeps its
  // default.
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

it('recovers the device in update mode, not a healthy one of the same kind', async () => {
  const program = await startProgram();
  const [, broken] = commands.attachMany(2);
  await program.quiet();
  const { model, state } = theDesk().find(broken);
  const { productID } = model;
  const healthy = program.devices.find(({ deviceID }) => deviceID !== broken)!;

  // Both devices are healthy here, so only the serial number can single out the second one.
  expect(takeFirmwareNews(theDesk(), { productID, serial: model.ESN, isInUpdateMode: true })).toBe(true);
  const recovered = { productID, isInUpdateMode: false, version: '9.9.9' };
  // Taking news restarts the device, and the answer is false as long as no match is attached,
  // hence the retries.
  await vi.waitFor(() => expect(takeFirmwareNews(theDesk(), recovered)).toBe(true));

  expect(state.firmware).toMatchObject({ isInUpdateMode: false, version: '9.9.9' });
  expect(theDesk().find(healthy.deviceID).state.firmware.version).not.toBe('9.9.9');
  await program.end();
});

it.each([
  ['nexo-400', {}],
  ['nexo-dect', { parts: { dectBase: { headset: 'corda-75' } } }],
])('keeps the headset of a %s away while its firmware is written', async (name, changes) => {
  const program = await startProgram();
  const { productID, ESN: serial } = await program.attach(name, changes);
  const countAfter = async (isInUpdateMode: boolean) => {
    takeFirmwareNews(theDesk(), { productID, serial, isInUpdateMode });
    await program.quiet();
    return program.devices.length;
  };
  // The array is evaluated in order: one device during the update, then two once the headset is
  // back.
  expect([await countAfter(true), await countAfter(false)]).toEqual([1, 2]);
  await program.end();
});
