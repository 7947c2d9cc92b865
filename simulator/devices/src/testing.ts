/*
 * Starts the SDK application for a test and keeps two records from its events: a log of lines and
 * the list of devices attached now. The returned object shares both arrays with the listeners, so
 * they go on changing while the test runs. Attaching goes through the simulated desk, whose clock
 * has to run idle before the lists are up to date.
 */
import { commands } from './controls';
import { createMorvaApplication, type DeviceType } from './index';
import { theDesk } from './the-desk';

export type ToldProgram = Awaited<ReturnType<typeof startProgram>>;

/** For tests: a program that starts the SDK and writes down what it is told. */
export async function startProgram() {
  const told: string[] = [];
  const devices: DeviceType[] = [];
  const application = await createMorvaApplication(
    'test',
    { blockAllNetworkAccess: true, baseUrl_capabilities: '', baseUrl_fw: '' },
    true,
  );
  application.on('attach', (device) => {
    told.push(`attach ${device.deviceName}`);
    devices.push(device);
  });
  application.on('detach', (device) => {
    told.push(`detach ${device.deviceName}`);
    devices.splice(devices.indexOf(device), 1);
  });
  // Listens before discovery starts, because an event that fires during the next await would
  // otherwise be missed and the wait would never end.
  const scanned = new Promise<void>((resolve) => application.on('firstScanDone', resolve));
  await application.commenceDiscoveryAsync();
  await scanned;
  told.push('first scan done');

  const program = {
    told,
    /** Attached now, oldest first. */
    devices,
    device(name: string): DeviceType {
      // Of several devices with the same name, the one attached last is found.
      const found = devices.findLast(({ deviceName }) => deviceName === name);
      if (!found)
        throw new Error(`${name} isn't attached, but ${devices.map(({ deviceName }) => deviceName)}`);
      return found;
    },
    async attach(...device: Parameters<typeof commands.attach>): Promise<DeviceType> {
      const id = commands.attach(...device);
      await program.quiet();
      return devices.find(({ deviceID }) => deviceID === id)!;
    },
    /** Waits until the devices have nothing more to do. */
    quiet: () => theDesk().clock.idle(),
    end: () => application.disposeAsync(true),
  };
  return program;
}
