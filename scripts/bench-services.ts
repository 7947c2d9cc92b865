import { provideElectron } from '../simulator/desktop/module';

// One round of `bench-services.mjs`: prints what it measured and ends.
const writes = 20;

async function measure() {
  provideElectron(); // before the program's own modules ask for it
  const { SERVICE_IDENTIFIER: ID } = await import('../src/main/container/identifiers');
  const { createContainer } = await import('../src/main/container/service-container');
  const { initLogger } = await import('../src/main/helpers/log-writers');
  initLogger();

  const start = performance.now();
  const services = createContainer('');
  services.get(ID.IApplication);
  const built = performance.now();
  const storage = services.get(ID.IStorage);
  for (let write = 0; write < writes; write++) storage.setItem('bench', write);
  const written = performance.now();
  return { buildServicesMs: built - start, writeSettingMs: (written - built) / writes };
}

void measure().then((measured) => {
  console.log(JSON.stringify(measured));
  process.exit();
});
