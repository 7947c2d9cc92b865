import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** A folder of its own, so that nobody else on the computer can put a file in the place of the firmware. */
export const makeFirmwareFolder = (
  utility: { isMacOS(): boolean },
  appConfiguration: { readonly appDataFolder: string },
): Promise<string> =>
  mkdtemp(join(utility.isMacOS() ? appConfiguration.appDataFolder : tmpdir(), 'morva-firmware-'));
