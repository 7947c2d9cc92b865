import { type ConnectedDevices, type DeviceAdapter } from '../src/shared/models';
import { Bridge } from './support/bridge';
import { expect, test } from './support/program';

test('the maker hears of a start without names, and users rate what they have', async ({
  startProgram,
  page,
}) => {
  const program = await startProgram({ env: { SIMULATED_DEVICES: 'altus-65,vidora-50' } });
  await page.goto(program.address);
  const bridge = new Bridge(page.frameLocator('iframe[name="Main"]'));
  await expect
    .poll(() => program.simulate('cloud', 'analytics'))
    .toMatchObject([{ kind: 'client-info', records: [{ kvuStatus: 'started', username: '', pcname: '' }] }]);

  const devices = () => bridge.invoke<DeviceAdapter[]>('RequestConnectedDevices');
  await expect.poll(devices).toHaveLength(2);
  const [{ deviceId, productId }] = await devices();
  expect(await bridge.hears('set-nps-count', () => bridge.send('get-nps-count'))).toEqual([2]);
  expect(await bridge.hears('set-nps-count', () => bridge.send('set-rating', deviceId))).toEqual([1]);
  const [products] = await bridge.invoke<[ConnectedDevices[]]>('get-ratings');
  expect(products.filter((product) => product.has_Been_Rated).map(({ pid }) => pid)).toEqual([productId]);
});

test('a headset tells its wearer where the microphone belongs', async ({ startProgram, page }) => {
  const program = await startProgram({ env: { SIMULATED_DEVICES: 'altus-65' } });
  await page.goto(program.address);
  const bridge = new Bridge(page.frameLocator('iframe[name="Main"]'));
  await bridge.send('set-item-store-data', {
    key: 'MicrophonePositioningAlerts',
    value: true,
    locked: false,
  });
  const notices = async () => {
    const shown = await program.simulate<{ body: string }[]>('desktop', 'notices');
    return shown.map(({ body }) => body);
  };
  await expect
    .poll(async () => {
      await program.simulate('devices', 'setBoomArm', 1, false); // heard once the headset's log is on
      return notices();
    })
    .toContain('The microphone boom arm is incorrectly positioned. Please adjust the boom arm.');
});
