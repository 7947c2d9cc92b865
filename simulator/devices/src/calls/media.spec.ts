/*
 * Follows uploads to a base from the caller's side and through the progress events, which `told`
 * collects afresh for each test. The files hold just enough bytes to pass or fail the check of
 * their first letters.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeEach, expect, it } from 'vitest';
import { type DeviceType, enumAPIReturnCode, enumUploadEventStatus } from '../index';
import { startProgram, type ToldProgram } from '../testing';

const folder = mkdtempSync(join(tmpdir(), 'simulated-devices-'));
const file = (name: string, content: string) => {
  writeFileSync(join(folder, name), content);
  return join(folder, name);
};

let program: ToldProgram;
let base: DeviceType;
let told: string[];
beforeEach(async () => {
  program = await startProgram();
  base = await program.attach('corda-base');
  told = [];
  base.on('onUploadProgress', (status, percent) => told.push(`${enumUploadEventStatus[status]} ${percent}`));
});
afterEach(() => program.end());
afterAll(() => rmSync(folder, { recursive: true, force: true }));

it('takes a ringtone and tells how far it is', async () => {
  // Not awaited yet, so that the second call meets an upload under way. That call fails before its
  // file is opened, so 'other.wav' needn't exist.
  const upload = base.uploadWavRingtoneAsync(file('tune.wav', 'RIFF....WAVE'));
  await expect(base.uploadWavRingtoneAsync('other.wav')).rejects.toMatchObject({
    code: enumAPIReturnCode.Upload_AlreadyInProgress,
  });
  await upload;
  expect([told[0], told.at(-1)]).toEqual(['Upload_InProgress 0', 'Upload_Completed 100']);
});

it('refuses what is no ringtone or picture', async () => {
  await expect(base.uploadWavRingtoneAsync(file('tune.mp3', 'ID3'))).rejects.toMatchObject({ code: 4 });
  // The format is checked before the first progress step, so the error is the only event.
  expect(told).toEqual(['Upload_Error 0']);
  await expect(base.uploadImageAsync(join(folder, 'missing.bmp'))).rejects.toMatchObject({
    code: enumAPIReturnCode.File_Not_Accessible,
  });
});
