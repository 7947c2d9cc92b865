/*
 * Makes firmware files for simulated cameras and reads the version back out of them. Writer and
 * reader share `MARK` and the line break after the version, so a change to the first line must
 * reach both.
 */
import { readFile } from 'node:fs/promises';
import { enumAPIReturnCode } from '@shared/models/sdk-enums';
import { Refusal } from './refusal';

const MARK = 'Vidora firmware ';

/** Firmware for simulated cameras: a line that tells the version, and noise. */
export const firmwareImage = (version: string): Buffer =>
  Buffer.concat([Buffer.from(`${MARK}${version}\n`), Buffer.alloc(200_000, version)]);

export async function versionOfImage(file: string): Promise<string> {
  // Latin-1 gives one character per byte, so the noise after the first line decodes without loss.
  const image = await readFile(file, 'latin1').catch(() => {
    throw new Refusal(`The file ${file} can't be read`, enumAPIReturnCode.File_Not_Accessible);
  });
  if (!image.startsWith(MARK)) throw new Refusal('The file is no firmware for this camera');
  return image.slice(MARK.length, image.indexOf('\n'));
}
