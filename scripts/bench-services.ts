/*
 * Times the program's services in a plain Node process, with Electron played by the simulator. It
 * builds the container, writes a setting 20 times, then attaches devices in batches and divides
 * each batch's time by its size. The steps build on each other: each batch finds the devices of
 * the earlier ones still attached.
 */
import { command } from '../simulator/controls';
import { provideElectron } from '../simulator/desktop/module';

// One round of `bench-services.mjs`: prints what it measured and ends.
const writes = 20;
const crowd = 200;
const batch = 40;

async function measure() {
  provideElectron(); // before the program's own modules ask for it
  // Loaded here because static imports would run before `provideElectron`.
  const { SERVICE_IDENTIFIER: ID } = await import('../src/main/container/identifiers');
  const { createContainer } = await import('../src/main/container/service-container');
  const { initLogger } = await import('../src/main/services/logging/log-writers');
  initLogger();

  const start = performance.now();
  const services = createContainer('');
  services.get(ID.IApplication);
  const built = performance.now();
  const storage = services.get(ID.IStorage);
  for (let write = 0; write < writes; write++) storage.setItem('bench', write);
  const written = performance.now();

  await services.get(ID.IMorvaPlugin).subscribe();
  const devices = services.get(ID.IDevices);
  const attach = async (count: number) => {
    // Grows with each batch, so no ESN comes twice: from none, 40-0 to 40-39, then 80-0 and so on.
    const awaited = devices.getAllDevices().length + count;
    const begun = performance.now();
    const done = new Promise<void>((resolve) => {
      let attached = 0;
      devices.deviceAttachEvent.subscribe(() => {
        if (++attached === count) resolve();
      });
    });
    for (let n = 0; n < count; n++)
      await command('devices', 'attach', ['altus-75', { ESN: `${awaited}-${n}` }]);
    await done;
    return (performance.now() - begun) / count;
  };
  await attach(batch); // the first ones also pay for code that runs for the first time
  const attachMs = await attach(batch);
  // Not timed: it only raises the devices present from 80 to 280.
  await attach(crowd);
  const attachInCrowdMs = await attach(batch);

  return {
    buildServicesMs: built - start,
    writeSettingMs: (written - built) / writes,
    attachMs,
    attachInCrowdMs,
  };
}

void measure().then((measured) => {
  console.log(JSON.stringify(measured));
  process.exit();
});
