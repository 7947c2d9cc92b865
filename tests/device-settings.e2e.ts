import { type FrameLocator } from '@playwright/test';
import { barriers } from './support/barriers';
import { type Program, expect, test } from './support/program';

/** The settings of a device that was just plugged in, opened as a user opens them. */
async function openSettings(program: Program, mainWindow: FrameLocator, name: string, changes?: object) {
  const id = await program.simulate<number>('devices', 'attach', name, changes);
  const devices = await program.simulate<{ deviceID: number; deviceName: string }[]>('devices', 'list');
  const deviceName = devices.find(({ deviceID }) => deviceID === id)!.deviceName;
  await mainWindow.getByRole('button', { name: `Open ${deviceName}` }).click();
  const open = mainWindow.locator('app-device-details').getByRole('button', { name: 'Settings' });
  await open.click();
  const panel = mainWindow.getByRole('dialog', { name: 'Device settings' });
  const dialog = (title: string) => mainWindow.getByRole('dialog', { name: title });
  return { id, deviceName, open, panel, dialog, button: (text: string) => panel.getByRole('button', { name: text }) };
}

test.use({ startOptions: { env: { SIMULATED_DEVICES: '' } } });
