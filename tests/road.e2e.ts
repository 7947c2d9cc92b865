/*
 * Follows one headset from the simulator to its tile: it is looked up by name in the list of
 * attached devices and detached by its id, whereupon the tile must vanish.
 */
import { expect, test } from './support/program';

test('the main window shows what is attached, and lets go of what is unplugged', async ({
  program,
  mainWindow,
}) => {
  const headset = mainWindow.locator('app-device-tile', { hasText: 'Piro 55' });
  await expect(headset).toBeVisible();

  const devices = await program.simulate<{ deviceID: number; deviceName: string }[]>('devices', 'list');
  const plugged = devices.find(({ deviceName }) => deviceName.includes('Piro 55'));
  await program.simulate('devices', 'detach', plugged?.deviceID);

  await expect(headset).toBeHidden();
});
