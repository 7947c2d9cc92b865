/*
 * Tests the dashboard, the small window that opens from the tray icon, together with the windows
 * it leads to. The `dashboard` fixture clicks the icon, waits for the window and hands over its
 * page, so a test that asks for it starts with the dashboard open. The program starts minimised
 * and without devices here, and the tests attach what they need through `program.simulate`. The
 * last group overrides that start, because it needs the main window and a headset from the
 * beginning.
 */
import { type FrameLocator } from '@playwright/test';
import { BrowserWindowEvents, RendererEvents } from '@shared/events';
import { WindowType, appSettingKeys } from '@shared/models';
import { barriers } from './support/barriers';
import { expect, pageOf, test as base, windowOf } from './support/program';

/** With the dashboard open, and without the main window. */
const test = base.extend<{ dashboard: FrameLocator }>({
  dashboard: async ({ desktop }, use) => {
    await desktop.locator('.tray').click();
    await expect(windowOf(desktop, WindowType.Tray)).toBeVisible();
    await use(pageOf(desktop, WindowType.Tray));
  },
});
test.use({ env: { SIMULATED_DEVICES: '' }, args: ['minimized'] });

test('the dashboard shows all devices, the newest first, and is as high as they are', async ({
  page,
  program,
  dashboard,
}) => {
  await expect(dashboard.getByRole('button', { name: 'Open Morva Pallex' })).toBeVisible();
  // Measured while no device is listed, to compare with the height and the bottom edge later.
  const before = (await windowOf(page, WindowType.Tray).boundingBox())!;

  const first = await program.simulate('devices', 'attach', 'altus-75');
  await expect(dashboard.getByRole('heading', { level: 2 })).toHaveText('Morva Altus 75');
  await program.simulate('devices', 'attach', 'altus-65');
  // The battery is set on the older device, which is why the last list item is expected to show
  // 7%.
  await program.simulate('devices', 'setBattery', first, 7);
  await expect(dashboard.getByRole('heading', { level: 2 })).toHaveText(['Morva Altus 65', 'Morva Altus 75']);
  await expect(dashboard.getByRole('listitem').last()).toContainText('7%');

  const sheet = dashboard.getByRole('main');
  // A difference of 0 means there is nothing to scroll. It is polled because the window may reach
  // its new height only after the list has changed.
  await expect.poll(() => sheet.evaluate((it) => it.scrollHeight - it.clientHeight)).toBe(0);
  const after = (await windowOf(page, WindowType.Tray).boundingBox())!;
  expect(after.height).toBeGreaterThan(before.height);
  // The bottom edge must stay in place while the window grows: if it gets 100 pixels higher, its
  // top has to move up by 100. Zero digits allow a deviation of less than half a pixel.
  expect(after.y + after.height).toBeCloseTo(before.y + before.height, 0);
  expect(await barriers(page, WindowType.Tray)).toEqual([]);
});

test('the keyboard leads from the dashboard to the page of a device', async ({
  page,
  program,
  dashboard,
}) => {
  await program.simulate('devices', 'attach', 'altus-65');
  const device = dashboard.getByRole('button', { name: 'Morva Altus 65' });
  await expect(device).toBeVisible();
  // Focus is put on the menu button so that a single Tab has a known place to start from.
  await dashboard.getByRole('button', { name: 'Menu' }).focus();
  await page.keyboard.press('Tab');
  await expect(device).toBeFocused();
  await page.keyboard.press('Enter');

  await expect(pageOf(page, WindowType.Main).getByRole('button', { name: 'Settings' }).last()).toBeVisible();
  await expect(windowOf(page, WindowType.Tray)).toBeHidden();

  await page.waitForTimeout(1000); // a click right after the dashboard has gone counts as the one that closed it
  await page.locator('.tray').click();
  await expect(windowOf(page, WindowType.Tray)).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(windowOf(page, WindowType.Tray)).toBeHidden();
});

test('a camera is steered from the dashboard and keeps what it was told', async ({
  page,
  program,
  dashboard,
}) => {
  await program.simulate('cameras', 'attach', 'vidora-20');
  const settings = pageOf(page, WindowType.Vidora);
  const zoom = settings.getByRole('slider', { name: 'Zoom' });
  const open = () => dashboard.getByRole('button', { name: 'Video' }).click();
  await open();
  await expect(zoom).toHaveValue('100');
  // 102 differs from the initial 100, so finding it again later proves that the value was kept.
  await zoom.fill('102');
  expect(await barriers(page, WindowType.Vidora)).toEqual([]);

  const frame = page.locator('.window', { has: windowOf(page, WindowType.Vidora) });
  await frame.getByRole('button', { name: 'Close' }).click();
  // The window has to be gone, not just hidden. Otherwise the slider could still show 102 merely
  // because its old page was alive.
  await expect(windowOf(page, WindowType.Vidora)).toHaveCount(0);
  await page.locator('.tray').click();
  await open();
  await expect(zoom).toHaveValue('102');

  await settings.getByRole('tab', { name: 'Image Quality' }).click();
  const whiteBalance = settings.getByRole('slider', { name: 'White balance' });
  // The manual slider is locked as long as the automatic is on, and switching that off frees it.
  await expect(whiteBalance).toBeDisabled();
  await settings.getByRole('switch', { name: 'Automatic White balance' }).click();
  await expect(whiteBalance).toBeEnabled();
});

test.describe('beside the main window', () => {
  test.use({ env: { SIMULATED_DEVICES: 'altus-75' }, args: [] });

  test('a dashboard that is switched on during an update leads nobody away from it', async ({
    desktop,
    bridge,
  }) => {
    const switchTray = (value: boolean) =>
      bridge.send(RendererEvents.SetAppSettingShowTray, {
        key: appSettingKeys.KEY_PALLEX_TRAY,
        value,
        locked: false,
      });
    await switchTray(false);
    await expect(desktop.locator('.tray')).toHaveCount(0);
    // The state is set while there is no tray icon, so a dashboard opened afterwards has to learn
    // of something that was announced before.
    await bridge.send(BrowserWindowEvents.SetCriticalState, true);
    await switchTray(true);
    await desktop.locator('.tray').click();

    const devices = pageOf(desktop, WindowType.Tray).getByRole('listitem');
    // Waits for a device first. With an empty list, the check that no button is enabled would pass
    // without proving anything.
    await expect(devices.first()).toBeVisible();
    await expect(devices.getByRole('button', { disabled: false })).toHaveCount(0);
  });
});
