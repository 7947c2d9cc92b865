import { join } from 'node:path';
import { openCloudApart } from './cloud/apart';
import { registerUpdater } from './firmware-updater/controls';
import { startable } from './kit/startable';
import { CallPrograms, openLine } from './softphone-helper/call-programs';
import { registerCallPrograms } from './softphone-helper/controls';

/**
 * Provides what the program finds by its environment: the maker's services, the firmware updater and the call programs.
 * What the environment names already stays. Answers how the cloud is started, which costs the program less once it runs.
 */
export async function provideSurroundings(): Promise<(() => Promise<void>) | undefined> {
  process.env.MORVA_PALLEX_FIRMWARE_UPDATER ??= startable(join(__dirname, 'firmware-updater.cjs'));
  registerUpdater();
  await provideSoftphoneHelper();
  return provideCloud();
}

async function provideSoftphoneHelper(): Promise<void> {
  const callPrograms = new CallPrograms();
  const { port } = await openLine(callPrograms);
  process.env.SIMULATED_SOFTPHONES = String(port);
  process.env.MORVA_PALLEX_SOFTPHONE_HELPER ??= startable(join(__dirname, 'softphone-helper.cjs'));
  registerCallPrograms(callPrograms);
}

async function provideCloud(): Promise<(() => Promise<void>) | undefined> {
  if (process.env.SIMULATED_CLOUD === 'off') return undefined;
  const { address, start } = await openCloudApart(join(__dirname, 'cloud.cjs'));
  process.env.MORVA_PALLEX_ONDRIX_URL ??= address;
  process.env.MORVA_PALLEX_MEDIA_URL ??= `${address}/convert/`;
  return start;
}
