import { afterEach, expect, it } from 'vitest';
import { commands } from './controls';
import { createMorvaApplication, type DeviceType } from './index';

const configuration = { blockAllNetworkAccess: true, baseUrl_capabilities: '', baseUrl_fw: '' };
let stop = async () => {};
afterEach(() => stop());

async function start() {
  const application = await createMorvaApplication('key', configuration, true);
  stop = () => application.disposeAsync(true);
  const told: string[] = [];
  const attached: DeviceType[] = [];
  application.on('attach', (device) => {
    told.push(`attach ${device.deviceName}`);
    attached.push(device);
  });
  application.on('detach', (device) => told.push(`detach ${device.deviceName}`));
  const scanned = new Promise<void>((resolve) => {
    application.on('firstScanDone', () => {
      told.push('scanned');
      resolve();
    });
  });
  await application.commenceDiscoveryAsync();
  await scanned;
  return { told, attached };
}

it('reports what is plugged in, then the end of the first scan, then what comes and goes', async () => {
  commands.attach('altus-65');
  const { told, attached } = await start();
  commands.detach(attached[0].deviceID);
  commands.attach('altus-65');
  await new Promise(setImmediate);
  expect(told).toEqual([
    'attach Morva Altus 65',
    'scanned',
    'detach Morva Altus 65',
    'attach Morva Altus 65',
  ]);
  expect(attached[1].deviceID).not.toBe(attached[0].deviceID);
});
