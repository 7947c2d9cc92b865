/*
 * Walks through the pages of the main window and checks that they work for people who use a
 * keyboard, a screen reader or a contrast theme. Most steps act on the main window's frame, while
 * keys, the pointer and the scans for barriers go through the desktop page around it. A scan looks
 * at what is shown at that moment, so a test first waits for a heading or a control of the new
 * page. The last test cuts the connection to the cloud and follows the notice about it until the
 * connection is back.
 */
import { type FrameLocator } from '@playwright/test';
import { EventsDescriptor, UpdatesEvents } from '@shared/events';
import { WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { expect, pageOf, test } from './support/program';

/**
 * Looks inside the navigation alone, because a page can have a button of the same name, as the
 * device details do with "Settings".
 */
const railItem = (mainWindow: FrameLocator, name: string) =>
  mainWindow.getByRole('navigation').getByRole('button', { name });

// As most people see them.
test.use({ contextOptions: { reducedMotion: 'no-preference' } });

test('every page can be used by everybody', async ({ desktop, mainWindow, bridge }) => {
  await expect(mainWindow.getByRole('navigation')).toBeVisible();
  for (const name of ['Settings', 'Feedback', 'Help']) {
    await railItem(mainWindow, name).click();
    await expect(mainWindow.getByRole('heading', { name, exact: true })).toBeVisible();
    // A soft check notes its failure and lets the test go on, so one run reports on the later
    // pages as well. The second argument tells which page it was.
    expect.soft(await barriers(desktop), name).toEqual([]);
  }

  // The answers are opened first, so that the scan also covers their text. The list is taken as it
  // stands, without waiting, which works because the heading of the page has been seen before.
  for (const topic of await mainWindow.locator('app-help-topic h2 button').all()) await topic.click();
  expect.soft(await barriers(desktop), 'help topics').toEqual([]);

  await mainWindow.getByRole('button', { name: 'Privacy Policy' }).click();
  await expect(mainWindow.getByRole('tab', { name: 'Privacy policy', selected: true })).toBeVisible();
  expect.soft(await barriers(desktop), 'terms').toEqual([]);
  await mainWindow.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(mainWindow.getByRole('button', { name: 'Privacy Policy' })).toBeVisible();

  await bridge.invoke(EventsDescriptor.OpenWindow, WindowType.ExitConfirmation);
  await expect(pageOf(desktop, WindowType.ExitConfirmation).getByRole('heading')).toBeVisible();
  expect.soft(await barriers(desktop, WindowType.ExitConfirmation), 'exit confirmation').toEqual([]);
});

test('a contrast theme shows what is switched on', async ({ desktop, mainWindow }) => {
  await desktop.emulateMedia({ forcedColors: 'active' });
  await railItem(mainWindow, 'Settings').click();
  const notices = mainWindow.getByRole('switch', { name: 'Notifications in Windows taskbar' });
  await expect(notices).toBeChecked();
  expect(await barriers(desktop)).toEqual([]);
  // The picture of the switch while it is on, to be compared with the one taken after the click.
  const on = await notices.screenshot();
  await notices.click();
  // With the pointer still over the switch, a hover effect alone could make the two pictures
  // differ.
  await desktop.mouse.move(0, 0);
  expect(await barriers(desktop)).toEqual([]);
  // A contrast theme replaces the page's colours. A switch that told its state by colour alone
  // could look the same on and off, and the two pictures would then be equal.
  expect(on.equals(await notices.screenshot())).toBe(false);
});

test('a setting is changed with the keyboard alone', async ({ desktop, mainWindow }) => {
  const notices = mainWindow.getByRole('switch', { name: 'Notifications in Windows taskbar' });
  const boomArm = mainWindow.getByRole('switch', { name: 'Incorrect microphone position' });
  await railItem(mainWindow, 'Updates').focus();
  await desktop.keyboard.press('Tab');
  await desktop.keyboard.press('Enter');
  await expect(notices).toBeChecked();

  // Opening a page leaves the focus in the navigation, and the way to the switch is counted from
  // there.
  await expect(railItem(mainWindow, 'Settings')).toBeFocused();
  const isThere = () => notices.evaluate((element) => element === document.activeElement);
  // Ten presses of Tab at most. If the switch isn't reached by then, Space lands elsewhere and the
  // checks below fail, instead of the loop running for ever.
  for (let step = 0; step < 10 && !(await isThere()); step++) await desktop.keyboard.press('Tab');
  await desktop.keyboard.press('Space');

  await expect(notices).not.toBeChecked();
  await expect(notices).toBeFocused();
  // The second switch can't be used while the notifications are off.
  await expect(boomArm).toBeDisabled();
});

test('who goes back by keyboard is where they left', async ({ desktop, mainWindow }) => {
  // Focus and Enter instead of a click, since the place to return to is where the keyboard was.
  const press = async (name: string) => {
    await mainWindow.getByRole('button', { name, exact: true }).focus();
    await desktop.keyboard.press('Enter');
  };
  await press('Help');
  await press('No Sound/Mic on Morva Device?'); // a long answer above
  await press('Terms and conditions');
  await press('Privacy Policy');
  await press('Back');
  await expect(mainWindow.getByRole('button', { name: 'Privacy Policy' })).toBeFocused();
  // The long answer pushes the button down the page, so having the focus isn't enough: it must
  // have been scrolled into view too.
  await expect(mainWindow.getByRole('button', { name: 'Privacy Policy' })).toBeInViewport();

  await press('Device');
  await press('Open Morva Altus 75');
  const settings = mainWindow.locator('app-device-details').getByRole('button', { name: 'Settings' });
  await settings.press('Enter');
  await expect(mainWindow.getByRole('dialog', { name: 'Device settings' })).toBeVisible();
  await desktop.keyboard.press('Escape');
  await expect(settings).toBeFocused();
  await press('Back');
  await expect(mainWindow.getByRole('button', { name: 'Open Morva Altus 75' })).toBeFocused();
});

test('a lost connection is told, explained and retried', async ({ program, desktop, mainWindow, bridge }) => {
  const notice = mainWindow.getByRole('status');
  await expect(mainWindow.getByRole('navigation')).toBeVisible();
  await program.simulate('cloud', 'trouble', 'gone', 'firmware');
  await expect(async () => {
    // Asks for devices that are known; the first may still be coming.
    await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
    await expect(notice).toContainText('Cannot connect to Morva Ondrix server', { timeout: 2000 });
  }).toPass();

  await notice.getByRole('button', { name: 'Show the whole notice' }).focus();
  // The focus alone has opened the notice; nothing has been pressed yet.
  await expect(notice.getByRole('button', { name: 'Learn more' })).toBeVisible();
  await desktop.keyboard.press('Tab');
  await desktop.keyboard.press('Tab');
  await desktop.keyboard.press('Enter');
  const help = mainWindow.getByRole('dialog', { name: 'Cannot connect to the Morva Ondrix server' });
  await expect(help).toBeVisible();
  expect(await barriers(desktop)).toEqual([]);
  await desktop.keyboard.press('Escape');
  await expect(help).toBeHidden();

  // Whoever uses the pointer has gone with it, though a click has left the focus behind.
  await notice.hover();
  await notice.getByRole('button', { name: 'Minimize' }).click();
  await notice.getByRole('button', { name: 'Show the whole notice' }).click();
  await expect(notice.getByRole('button', { name: 'Learn more' })).toBeVisible();
  // The click has left the focus inside the notice, which would keep it open for somebody at the
  // keyboard. Here it has to close as soon as the pointer leaves.
  await desktop.mouse.move(0, 0);
  await expect(notice.getByRole('button', { name: 'Learn more' })).toBeHidden();

  // The cloud has to be back before "Try again" is pressed, or the retry would run into the same
  // trouble.
  await program.simulate('cloud', 'recover');
  await notice.getByRole('button', { name: 'Show the whole notice' }).press('Enter');
  await notice.getByRole('button', { name: 'Try again' }).press('Enter');
  await expect(notice).toContainText('Connected to Morva Ondrix server');
  // The good news goes away by itself, so its text is looked for first.
  await expect(notice).toBeHidden();
});
