import { type Page } from '@playwright/test';
import { type DeviceFirmware, WindowType } from '@shared/models';
import { type DeviceType } from '../simulator/devices/src/device-type';
import { tellDevice } from '../simulator/devices/src/updater-mailbox';
import { Bridge } from './support/bridge';
import { expect, test } from './support/program';

const windowOf = (desktop: Page, type: WindowType) => desktop.locator(`iframe[name="${type}"]`);
const pageOf = (desktop: Page, type: WindowType) => desktop.frameLocator(`iframe[name="${type}"]`);
const trayIcon = (desktop: Page) => desktop.locator('.tray');

test('the tray icon shows the dashboard beside it, and its menu leads to a page', async ({
  page,
  startProgram,
}) => {
  await page.goto((await startProgram({ args: ['minimized'] })).address);
  const dashboard = windowOf(page, WindowType.Tray);
  await trayIcon(page).click();
  await expect(dashboard).toBeVisible();
  const [icon, shown] = await Promise.all([trayIcon(page).boundingBox(), dashboard.boundingBox()]);
  const [right, bottom] = [shown!.x + shown!.width, shown!.y + shown!.height];
  expect(right).toBeGreaterThanOrEqual(icon!.x - icon!.width);
  expect(right).toBeLessThanOrEqual(icon!.x + icon!.width);
  expect(bottom).toBeLessThanOrEqual(icon!.y);
  await trayIcon(page).click();
  await expect(dashboard).toBeHidden();

  await trayIcon(page).click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: 'Give Feedback' })).toBeVisible();
  await page.getByRole('menuitem', { name: 'Settings' }).click();
  const settings = pageOf(page, WindowType.Main).getByRole('heading', { name: 'Settings', exact: true });
  await expect(settings).toBeVisible();
});

test('a device window closes with the window that opened it', async ({ desktop, mainWindow }) => {
  await mainWindow.locator('app-root').evaluate((_body, type) => {
    const payload = { deviceId: '7', deviceName: 'Altus 75' };
    return appBridge.ipc.invoke('open-window-event', type, true, true, undefined, payload);
  }, WindowType.MusicEqualizer);
  await expect(
    pageOf(desktop, WindowType.MusicEqualizer).getByText('Music Equalizer - Altus 75'),
  ).toBeVisible();

  const main = desktop.locator('.window', { has: windowOf(desktop, WindowType.Main) });
  await main.getByRole('button', { name: 'Close' }).click();
  await expect(windowOf(desktop, WindowType.Main)).toHaveCount(0);
  await expect(windowOf(desktop, WindowType.MusicEqualizer)).toHaveCount(0);
});

test('a notice leads to the page that it is about', async ({ page, startProgram }) => {
  const program = await startProgram({ args: ['minimized'], env: { SIMULATED_DEVICES: 'altus-75' } });
  await page.goto(program.address);
  const [device] = await program.simulate<DeviceType[]>('devices', 'list');
  process.env.XDG_CONFIG_HOME = program.home; // where the simulated device gets its news
  await tellDevice({ productID: device.productID, serial: device.ESN, isInUpdateMode: true });

  await page.getByText('Your Morva device did not update correctly').click();
  const updates = pageOf(page, WindowType.Main).getByRole('heading', { name: 'Updates', exact: true });
  await expect(updates).toBeVisible();
});

test('during an update the main window stays, and the program asks before it ends', async ({
  page,
  startProgram,
}) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'altus-75', SIMULATED_DEVICES_PACE: '0.1' },
  });
  await page.goto(program.address);
  const bridge = new Bridge(pageOf(page, WindowType.Main));
  await program.simulate('updater', 'hold');
  const device = async () => (await bridge.invoke<[DeviceFirmware[]]>('get-stored-device-updates'))[0][0];
  await expect.poll(async () => (await device())?.requiredFirmVer).toBeTruthy();
  const { deviceId, serialNumber, requiredFirmVer } = await device();
  const update = { deviceId, serialNumber, firmVer: requiredFirmVer!.self, options: [] };
  expect(await bridge.invoke('[Updates] Update Firmware', update)).toBe('');

  const main = page.locator('.window', { has: windowOf(page, WindowType.Main) });
  await main.getByRole('button', { name: 'Close' }).click();
  await expect(main).toBeHidden();
  await expect(main).toHaveCount(1);

  const exit = async () => {
    await trayIcon(page).click({ button: 'right' });
    await expect(page.getByRole('menuitem', { name: 'Settings' })).toBeDisabled();
    await page.getByRole('menuitem', { name: 'Exit' }).click();
  };
  const question = pageOf(page, WindowType.ExitConfirmation);
  await exit();
  await question.getByRole('button', { name: 'No, continue to update' }).click();
  await expect(windowOf(page, WindowType.ExitConfirmation)).toBeHidden();

  await exit();
  const ended = new Promise((resolve) => program.process.once('exit', resolve));
  await question.getByRole('button', { name: 'Yes, exit Morva Pallex' }).click();
  expect(await ended).toBe(0);
});
