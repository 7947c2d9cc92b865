import { join } from 'node:path';
import { Desk } from './desk';
import { DeviceMemory, sdkFolder } from './memory';
import { models, story } from '../data';

/** Read anew for each desk, so that a test can set them. */
function conditions() {
  const { SIMULATED_DEVICES, SIMULATED_DEVICES_MEMORY, SIMULATED_DEVICES_PACE } = process.env;
  return {
    plugged: SIMULATED_DEVICES?.split(',').filter(Boolean) ?? story,
    folder: SIMULATED_DEVICES_MEMORY === 'off' ? undefined : join(sdkFolder(), 'Devices'),
    pace: Number(SIMULATED_DEVICES_PACE ?? 1),
  };
}

let desk: Desk | undefined;

/** One for the process, as there is one computer. */
export function theDesk(): Desk {
  if (desk) return desk;
  const { folder, pace, plugged } = conditions();
  desk = new Desk(new DeviceMemory(folder), pace);
  for (const name of plugged) desk.attach(desk.device(models[name]));
  return desk;
}

export function clearDesk(): void {
  desk?.dispose();
  desk = undefined;
}
