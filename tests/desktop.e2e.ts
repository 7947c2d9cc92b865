/*
 * Uses the simulated desktop as a person would, with mouse and keyboard, to check the window
 * handling that other tests rely on. `drag` does the mouse work, and the tests compare what is
 * visible, where it is and what has the focus. Windows are found by the page they contain.
 */
import { type Locator } from '@playwright/test';
import { WindowType } from '@shared/models';
import { expect, pageOf, test, windowOf } from './support/program';

/** The simulated desktop itself, used by hand. */

async function drag(handle: Locator, dx: number, dy: number): Promise<void> {
  // Starts at the middle of the handle and moves by a distance, not to a target. The handle must
  // be visible, since its box is null otherwise.
  const mouse = handle.page().mouse;
  const { x, y, width, height } = (await handle.boundingBox())!;
  const from = { x: x + width / 2, y: y + height / 2 };
  await mouse.move(from.x, from.y);
  await mouse.down();
  await mouse.move(from.x + dx, from.y + dy, { steps: 4 });
  await mouse.up();
}

test('windows are moved, resized, minimised and brought back', async ({ desktop, mainWindow }) => {
  const window = desktop.locator('.window', { has: windowOf(desktop, WindowType.Main) });
  await expect(mainWindow.getByRole('navigation')).toBeVisible(); // the page has loaded, and can be dragged
  const before = (await window.boundingBox())!;
  await drag(mainWindow.locator('app-window-frame').getByText('Morva Pallex'), -60, 20);
  await drag(window.locator('.edge.se'), 40, -30);
  // The first drag moves the window by -60/20, the second pulls its lower right corner by 40/-30.
  // Position and size therefore change independently.
  await expect
    .poll(() => window.boundingBox())
    .toEqual({
      x: before.x - 60,
      y: before.y + 20,
      width: before.width + 40,
      height: before.height - 30,
    });
  await window.getByRole('button', { name: 'Minimize' }).click();
  await expect(window).toBeHidden();
  await desktop.getByRole('contentinfo').getByRole('button', { name: 'Morva Pallex' }).first().click();
  await expect(window).toBeVisible();
});

test('the desktop moves to the tab that shows it last', async ({ desktop, program, context }) => {
  await expect(windowOf(desktop, WindowType.Main)).toBeVisible();
  // Opening the same address in a second tab takes the desktop away from the first until that one
  // asks for it back.
  const other = await context.newPage();
  await other.goto(program.address);
  await expect(windowOf(other, WindowType.Main)).toBeVisible();
  await expect(desktop.getByText('shown in another tab')).toBeVisible();
  await desktop.getByRole('button', { name: 'Show it here' }).click();
  await expect(windowOf(desktop, WindowType.Main)).toBeVisible();
  await expect(other.getByText('shown in another tab')).toBeVisible();
});

test('each window keeps where the keyboard is in it', async ({ desktop, mainWindow, openDevice }) => {
  await openDevice('altus-75');
  await mainWindow.getByRole('button', { name: 'Audio', exact: true }).click();
  const slider = pageOf(desktop, WindowType.MusicEqualizer).getByRole('slider').first();
  await slider.click();
  const level = await slider.inputValue();

  const behind = mainWindow.getByRole('button', { name: 'Settings', exact: true }).last();
  // Focus is set by script because a click would also bring the main window to the front. The
  // arrow key must still reach the slider.
  await behind.evaluate((button) => button.focus());
  await desktop.keyboard.press('ArrowRight');
  await expect(slider).not.toHaveValue(level);

  await desktop.getByRole('contentinfo').getByText('Morva Pallex', { exact: true }).click();
  await expect(behind).toBeFocused();
});
