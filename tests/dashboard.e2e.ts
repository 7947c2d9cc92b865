import { type Page } from '@playwright/test';
import { BrowserWindowEvents, RendererEvents } from '@shared/events';
import { WindowType, appSettingKeys } from '@shared/models';
import { barriers } from './support/barriers';
import { Bridge } from './support/bridge';
import { type Program, expect, test as base } from './support/program';

const windowOf = (desktop: Page, type: WindowType) => desktop.locator(`iframe[name="${type}"]`);
const pageOf = (desktop: Page, type: WindowType) => desktop.frameLocator(`iframe[name="${type}"]`);

interface Tray {
  /** Starts the program without its main window, with these devices and cameras, and opens the dashboard. */
  openDashboard(devices: string, cameras?: string): Promise<Program>;
}

const test = base.extend<Tray>({
  openDashboard: async ({ page, startProgram }, use) => {
    await use(async (devices, cameras = '') => {
      const env = { SIMULATED_DEVICES: devices, SIMULATED_CAMERAS: cameras, SIMULATED_DEVICES_PACE: '0' };
      const program = await startProgram({ args: ['minimized'], env });
      await page.goto(program.address);
      await page.locator('.tray').click();
      await expect(windowOf(page, WindowType.Tray)).toBeVisible();
      return program;
    });
  },
});

test('the dashboard shows all devices, the newest first, and is as high as they are', async ({
  page,
  openDashboard,
}) => {
  const program = await openDashboard('');
  const dashboard = pageOf(page, WindowType.Tray);
  await expect(dashboard.getByRole('button', { name: 'Open Morva Pallex' })).toBeVisible();
  const before = (await windowOf(page, WindowType.Tray).boundingBox())!;

  const first = await program.simulate('devices', 'attach', 'altus-75');
  await expect(dashboard.getByRole('heading', { level: 2 })).toHaveText('Morva Altus 75');
  await program.simulate('devices', 'attach', 'altus-65');
  await program.simulate('devices', 'setBattery', first, 7);
  await expect(dashboard.getByRole('heading', { level: 2 })).toHaveText(['Morva Altus 65', 'Morva Altus 75']);
  await expect(dashboard.getByRole('listitem').last()).toContainText('7%');

  const sheet = dashboard.getByRole('main');
  await expect.poll(() => sheet.evaluate((it) => it.scrollHeight - it.clientHeight)).toBe(0);
  const after = (await windowOf(page, WindowType.Tray).boundingBox())!;
  expect(after.height).toBeGreaterThan(before.height);
  expect(after.y + after.height).toBeCloseTo(before.y + before.height, 0);
  expect(await barriers(page, WindowType.Tray)).toEqual([]);
});

test('the keyboard leads from the dashboard to the page of a device', async ({ page, openDashboard }) => {
  await openDashboard('altus-65');
  const dashboard = pageOf(page, WindowType.Tray);
  const device = dashboard.getByRole('button', { name: 'Morva Altus 65' });
  await expect(device).toBeVisible();
  await dashboard.getByRole('button', { name: 'Menu' }).focus();
  await page.keyboard.press('Tab');
  await expect(device).toBeFocused();
  await page.keyboard.press('Enter');

  await expect(pageOf(page, WindowType.Main).getByRole('button', { name: 'Settings' }).last()).toBeVisible();
  await expect(windowOf(page, WindowType.Tray)).toBeHidden();

  // A click right after the dashboard has gone counts as the one that closed it.
  await expect(async () => {
    await page.locator('.tray').click();
    await expect(windowOf(page, WindowType.Tray)).toBeVisible({ timeout: 2000 });
  }).toPass();
  await page.keyboard.press('Escape');
  await expect(windowOf(page, WindowType.Tray)).toBeHidden();
});

test('a camera is steered from the dashboard and keeps what it was told', async ({ page, openDashboard }) => {
  await openDashboard('', 'vidora-20');
  const settings = pageOf(page, WindowType.Vidora);
  const zoom = settings.getByRole('slider', { name: 'Zoom' });
  const open = () => pageOf(page, WindowType.Tray).getByRole('button', { name: 'Video' }).click();
  await open();
  await expect(zoom).toHaveValue('100');
  await zoom.press('ArrowRight');
  await zoom.press('ArrowRight');
  expect(await barriers(page, WindowType.Vidora)).toEqual([]);

  const frame = page.locator('.window', { has: windowOf(page, WindowType.Vidora) });
  await frame.getByRole('button', { name: 'Close' }).click();
  await expect(windowOf(page, WindowType.Vidora)).toHaveCount(0);
  await page.locator('.tray').click();
  await open();
  await expect(zoom).toHaveValue('102');

  await settings.getByRole('tab', { name: 'Image Quality' }).click();
  const whiteBalance = settings.getByRole('slider', { name: 'White balance' });
  await expect(whiteBalance).toBeDisabled();
  await settings.getByRole('switch', { name: 'Automatic White balance' }).click();
  await expect(whiteBalance).toBeEnabled();
});

test('a dashboard that is switched on during an update leads nobody away from it', async ({
  desktop,
  mainWindow,
}) => {
  const bridge = new Bridge(mainWindow);
  const switchTray = (value: boolean) =>
    bridge.send(RendererEvents.SetAppSettingShowTray, { key: appSettingKeys.KEY_PALLEX_TRAY, value });
  await switchTray(false);
  await expect(desktop.locator('.tray')).toHaveCount(0);
  await bridge.send(BrowserWindowEvents.SetCriticalState, true);
  await switchTray(true);
  await desktop.locator('.tray').click();

  const devices = pageOf(desktop, WindowType.Tray).getByRole('listitem');
  await expect(devices.first()).toBeVisible();
  await expect(devices.getByRole('button', { disabled: false })).toHaveCount(0);
});
