/*
 * Checks how the program's windows open, hide and close on a simulated desktop, starting from the
 * tray icon, a notice or another window. Tests that begin in the tray start the program themselves
 * with `minimized`; the others use the ready `desktop`. A hidden window still counts as present
 * while a closed one is gone, so the checks keep visibility and count apart.
 */
import { type Page } from '@playwright/test';
import { EventsDescriptor, TrayDashboardEvents, UpdatesEvents } from '@shared/events';
import { WindowType } from '@shared/models';
import { type DeviceType } from '../simulator/devices/src/device-type';
import { tellDevice } from '../simulator/devices/src/updater-mailbox';
import { expect, pageOf, test, windowOf } from './support/program';

test.use({ env: { SIMULATED_DEVICES: 'altus-75' } });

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
  // The dashboard's right edge may be off by one icon width at most: for an icon at x 1000 that is
  // 24 wide, between 976 and 1024. As y grows downwards, the last check puts the dashboard above
  // the icon.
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

test('a device window closes with the window that opened it', async ({ desktop, bridge }) => {
  const payload = { deviceId: '7', deviceName: 'Altus 75' };
  await bridge.invoke(EventsDescriptor.OpenWindow, WindowType.MusicEqualizer, true, true, undefined, payload);
  await expect(
    pageOf(desktop, WindowType.MusicEqualizer).getByText('Music Equalizer - Altus 75'),
  ).toBeVisible();

  // The Close button belongs to the desktop's frame around the page, so the frame is found by the
  // window it holds.
  const main = desktop.locator('.window', { has: windowOf(desktop, WindowType.Main) });
  await main.getByRole('button', { name: 'Close' }).click();
  await expect(windowOf(desktop, WindowType.Main)).toHaveCount(0);
  await expect(windowOf(desktop, WindowType.MusicEqualizer)).toHaveCount(0);
});

test('a notice leads to the page that it is about', async ({ page, startProgram }) => {
  const program = await startProgram({ args: ['minimized'] });
  await page.goto(program.address);
  const [device] = await program.simulate<DeviceType[]>('devices', 'list');
  // `tellDevice` runs in the test's own process, so the variable must point to this program's home
  // before the call.
  process.env.XDG_CONFIG_HOME = program.home; // where the simulated device gets its news
  await tellDevice({ productID: device.productID, serial: device.ESN, isInUpdateMode: true });

  await page.getByText('Your Morva device did not update correctly').click();
  const updates = pageOf(page, WindowType.Main).getByRole('heading', { name: 'Updates', exact: true });
  await expect(updates).toBeVisible();
});

test('during an update the main window stays, and the program asks before it ends', async ({
  desktop: page,
  program,
  bridge,
}) => {
  // Keeps the update from finishing, so that the rest happens while it runs.
  await program.simulate('updater', 'hold');
  const device = async () => (await bridge.invoke(TrayDashboardEvents.GetStoredDeviceUpdates))[0][0];
  // The required firmware is filled in some time after the start, and the update request below
  // needs its version.
  await expect.poll(async () => (await device())?.requiredFirmVer).toBeTruthy();
  const { deviceId, serialNumber, requiredFirmVer } = await device();
  const update = { deviceId, serialNumber, firmVer: requiredFirmVer!.self, options: [] };
  expect(await bridge.invoke(UpdatesEvents.UpdateFirmware, update)).toBe('');

  const main = page.locator('.window', { has: windowOf(page, WindowType.Main) });
  await main.getByRole('button', { name: 'Close' }).click();
  await expect(main).toBeHidden();
  // Closing just hides the window here, whereas without an update it is removed.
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
  // Listens before the click, so that a quick exit isn't missed. The code is 0 for an orderly end
  // and null if a signal ended the process.
  const ended = new Promise((resolve) => program.process.once('exit', resolve));
  await question.getByRole('button', { name: 'Yes, exit Morva Pallex' }).click();
  expect(await ended).toBe(0);
});
