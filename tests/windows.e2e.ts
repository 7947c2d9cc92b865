import { type Page } from '@playwright/test';
import { WindowType } from '@shared/models';
import { type DeviceType } from '../simulator/devices/src/device-type';
import { tellDevice } from '../simulator/devices/src/updater-mailbox';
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
  expect(shown!.x + shown!.width).toBeCloseTo(icon!.x - icon!.width, 0);
  await trayIcon(page).click();
  await expect(dashboard).toBeHidden();

  await trayIcon(page).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Settings' }).click();
  const settings = pageOf(page, WindowType.Main).getByRole('heading', { name: 'Settings', exact: true });
  await expect(settings).toBeVisible();
});

test('a device window closes with the window that opened it', async ({ desktop, mainWindow }) => {
  await mainWindow.locator('body').evaluate((_body, type) => {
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

test('a notice opens the main window', async ({ page, startProgram }) => {
  const program = await startProgram({ args: ['minimized'], env: { SIMULATED_DEVICES: 'altus-75' } });
  await page.goto(program.address);
  const [device] = await program.simulate<DeviceType[]>('devices', 'list');
  process.env.XDG_CONFIG_HOME = program.home; // where the simulated device gets its news
  await tellDevice({ productID: device.productID, serial: device.ESN, isInUpdateMode: true });

  await page.getByText('Your Morva device did not update correctly').click();
  await expect(windowOf(page, WindowType.Main)).toBeVisible();
});

test('the program asks before it ends during an update', async ({ desktop, mainWindow, program }) => {
  const ask = () =>
    mainWindow
      .locator('body')
      .evaluate(
        (_body, type) => appBridge.ipc.invoke('open-window-event', type, true),
        WindowType.ExitConfirmation,
      );
  const question = pageOf(desktop, WindowType.ExitConfirmation);

  await ask();
  await question.getByRole('button', { name: 'No, continue to update' }).click();
  await expect(windowOf(desktop, WindowType.ExitConfirmation)).toBeHidden();
  await expect(windowOf(desktop, WindowType.Main)).toBeVisible();

  await ask();
  const ended = new Promise((resolve) => program.process.once('exit', resolve));
  await question.getByRole('button', { name: 'Yes, exit Morva Pallex' }).click();
  expect(await ended).toBe(0);
});
