/*
 * Walks through the updates page as a user does, by buttons, keys and dialogs, while simulated
 * devices, a cloud and an updater stand behind the program. Each test calls openUpdates, which
 * attaches a device, opens the page and hands back locators together with the shortcuts press and
 * update. What the simulation should do, such as hold the updater or leave the cloud silent, has
 * to be set before the step it is to affect, and letGo or recover ends it. The bridge serves for
 * what happens without the page: settings, schedules and updates begun elsewhere.
 */
import { type FrameLocator } from '@playwright/test';
import { EventsDescriptor, RendererEvents, ScheduledFirmwareEvents, UpdatesEvents } from '@shared/events';
import { barriers } from './support/barriers';
import { type Program, expect, test } from './support/program';

// The tests attach their devices themselves, since counts such as the six rows of the last test
// leave no room for others.
test.use({ env: { SIMULATED_DEVICES: '' } });

/** Plugs a device in and opens the updates page as a user does. */
async function openUpdates(
  program: Program,
  mainWindow: FrameLocator,
  dataFile = 'altus-75',
  changes?: object,
) {
  // The id is what 'detach' takes later on. The changes replace single values of the data file,
  // such as deviceName or connectionType.
  const id = await program.simulate<number>('devices', 'attach', dataFile, changes);
  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Updates' }).click();
  // This button is hidden during a check, so seeing it tells that the page is open and at rest.
  await expect(mainWindow.getByRole('button', { name: 'Check for updates' })).toBeVisible();
  const dialog = mainWindow.getByRole('dialog');
  // Locators look anew each time they are used, so this one stands for the rows of all devices.
  // With several devices a test has to narrow it down, by nth, last or a button that just one row
  // has.
  const row = mainWindow.locator('app-device-update');
  return {
    id,
    dialog,
    row,
    // Without exact, a name would also match as a part of a longer one, in any case of letters.
    press: (name: string) => dialog.getByRole('button', { name, exact: true }).click(),
    async update(): Promise<void> {
      // The whole block is repeated until it passes. The button is pressed again only while the
      // dialog is hidden, so a dialog that came late is not disturbed.
      await expect(async () => {
        // While the page looks for updates or the connection comes back, the button may rest or go just as it is pressed.
        if (await dialog.isHidden())
          await row.getByRole('button', { name: 'Update', exact: true }).press('Enter');
        // The short limit ends a try whose press was lost, so that the next one can press again.
        await expect(dialog).toBeVisible({ timeout: 3000 });
      }).toPass();
      // This stands outside the repeated block, so an update is started once. It returns after the
      // click and not at the end of the update; callers wait for the text they expect.
      await dialog.getByRole('button', { name: 'Start update' }).click();
    },
  };
}

test('a device gets its new version', async ({ desktop, program, mainWindow }) => {
  const { dialog, row, press, update } = await openUpdates(program, mainWindow);
  await expect(row).toContainText('Available firmware: 3.12.4');
  // A soft expectation notes its failure and lets the test go on, so barriers in one view do not
  // keep the later ones from being examined. The second argument names the view in the report.
  expect.soft(await barriers(desktop), 'page').toEqual([]);
  await row.getByRole('button', { name: 'Update', exact: true }).press('Enter');
  await expect(dialog).toContainText('from version 3.10.1 to version 3.12.4');
  expect.soft(await barriers(desktop), 'question').toEqual([]);
  // Calling the question off first shows that it can be left without consequences; update then
  // opens it again.
  await press('Cancel');
  await expect(dialog).toBeHidden();

  // The updater must be held before the update starts, or it could be past 50% before the dialog
  // is looked at.
  await program.simulate('updater', 'hold');
  await update();
  await expect(dialog).toContainText('Updating 50%');
  expect.soft(await barriers(desktop), 'progress').toEqual([]);
  await program.simulate('updater', 'letGo');
  await expect(dialog).toContainText('Morva Altus 75 updated');
  await press('OK');
  await expect(dialog).toBeHidden();
  await expect(row).toContainText('Current firmware: 3.12.4');
  await expect(row).toContainText('Up to date');
});

test('a name of one long word fits into each dialog', async ({ program, mainWindow }) => {
  // Thirty wide letters without a space offer no place to break the line.
  const deviceName = 'W'.repeat(30);
  const { dialog, press } = await openUpdates(program, mainWindow, 'altus-75', {
    deviceName,
    settings: [], // it has no other name
  });
  // Content that is too wide makes scrollWidth the larger number: 520 in a dialog of 480 gives
  // false. It measures once without waiting, so the text has to be awaited beforehand.
  const isWhole = () => dialog.evaluate(({ scrollWidth, clientWidth }) => scrollWidth <= clientWidth);
  await mainWindow.getByRole('button', { name: 'Update', exact: true }).press('Enter');
  await expect(dialog).toContainText(`Update ${deviceName}`);
  expect(await isWhole()).toBe(true);
  await press('Start update');
  await expect(dialog).toContainText(`${deviceName} updated`);
  expect(await isWhole()).toBe(true);
});

test('an updated device stays where it was in each list', async ({ program, mainWindow }) => {
  await program.simulate('devices', 'attach', 'solva-710');
  // The device to be updated is attached second of three, so a move to either end of the list
  // would show.
  const { row, dialog, press, update } = await openUpdates(program, mainWindow);
  await program.simulate('devices', 'attach', 'classic-20');
  await expect(row).toHaveCount(3);
  // allTextContents does not wait, hence the count of three before it.
  const rows = await row.getByRole('heading').allTextContents();
  await update();
  await expect(dialog).toContainText('updated');
  await press('OK');
  await expect(row.nth(1)).toContainText('Up to date');
  // Given an array, toHaveText demands the same number of headings in the same order.
  await expect(row.getByRole('heading')).toHaveText(rows);

  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Device' }).click();
  const tiles = mainWindow.locator('app-device-tile').getByRole('heading');
  // The tiles may put other white space between the words: 'Morva Altus 75' becomes the pattern
  // Morva\s*Altus\s*75, which also matches when the words touch.
  await expect(tiles).toHaveText(rows.map((name) => new RegExp(name.trim().split(' ').join('\\s*'))));
});

test('a headset whose cable is pulled while its user is asked gets its new version', async ({
  program,
  mainWindow,
}) => {
  const { id, dialog, row, press } = await openUpdates(program, mainWindow);
  // The same headset is now attached a second time, by radio, and remains when the cable goes.
  await program.simulate('devices', 'attach', 'altus-75', { connectionType: 'NativeBLE' });
  await row.getByRole('button', { name: 'Update', exact: true }).press('Enter');
  await expect(dialog).toContainText('to version 3.12.4');
  // The id belongs to the first connection, the one that was there when the question was opened.
  // The update must find the other one by itself.
  await program.simulate('devices', 'detach', id);
  await press('Start update');
  await expect(dialog).toContainText('Morva Altus 75 updated');
});

test('an update that is called off leaves the device as it was', async ({ program, mainWindow }) => {
  const { dialog, row, press, update } = await openUpdates(program, mainWindow);
  // Files that never arrive keep the update in its download, where it can still be called off.
  await program.simulate('cloud', 'trouble', 'silent', 'files');
  await update();
  await expect(dialog).toContainText('Downloading the firmware');
  await press('Cancel');
  await expect(dialog).toBeHidden();
  await expect(row.getByRole('button', { name: 'Update', exact: true })).toBeEnabled();
});

test('without the cloud an update fails with an explanation, and works once it is back', async ({
  program,
  bridge,
  mainWindow,
}) => {
  const { dialog, press, update } = await openUpdates(program, mainWindow);
  // The trouble is limited to files and begins after the page is open, so it is the download that
  // fails.
  await program.simulate('cloud', 'trouble', 'gone', 'files');
  await update();
  await expect(dialog).toContainText('The network connection may be interrupted');
  await press('Close');
  await expect(dialog).toBeHidden();

  await program.simulate('cloud', 'recover');
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false); // any answer tells that the connection is back
  await update();
  await expect(dialog).toContainText('updated');
});

test('a device that a broken update has left behind can be recovered', async ({ program, mainWindow }) => {
  const { dialog, row, press, update } = await openUpdates(program, mainWindow);
  // This holds for a single run of the updater: the recovery below succeeds without its being
  // taken back.
  await program.simulate('updater', 'next', { breaksOff: true });
  await update();
  await expect(dialog).toContainText('Something went wrong');
  await press('OK');
  await row.getByRole('button', { name: 'Recover' }).press('Enter');
  await press('Start update');
  await expect(dialog).toContainText('updated');
  await press('OK');
  await expect(row).toContainText('Up to date');
});

test('a device that is unplugged in the middle ends its update with an explanation', async ({
  program,
  mainWindow,
}) => {
  const { dialog, press, update } = await openUpdates(program, mainWindow);
  await program.simulate('updater', 'hold');
  await update();
  await expect(dialog).toContainText('Updating 50%');
  // It comes back in update mode, with another id.
  const attached = () => program.simulate<{ deviceID: number }[]>('devices', 'list');
  // The list can be empty while the device changes its mode, and taking the first entry then would
  // fail. The id from openUpdates is of no use any more.
  await expect.poll(async () => (await attached()).length).toBe(1);
  // It has to be gone before the updater is let go, so that the updater finishes without its
  // device.
  await program.simulate('devices', 'detach', (await attached())[0].deviceID);
  await program.simulate('updater', 'letGo');
  await expect(dialog).toContainText('Disconnect the device, connect it again');
  await press('OK');
  await expect(dialog).toBeHidden();
  await expect(mainWindow.getByText('Connect your Morva device to get started.')).toBeVisible();
});

test('an automatic update is announced and can be put off', async ({ program, mainWindow, bridge }) => {
  await expect(mainWindow.getByRole('navigation')).toBeVisible();
  // The setting comes before the device, so that the update is planned as soon as the device is
  // found.
  await bridge.send(RendererEvents.SetAppSettingAutomaticDeviceUpdate, {
    key: 'FirmwareScheduleAllowAutomaticStart',
    value: true,
    locked: false,
  });
  const { dialog, row } = await openUpdates(program, mainWindow);
  const notice = mainWindow.getByRole('status').filter({ hasText: 'will automatically update' });
  await expect(notice).toContainText('4 minutes');
  await row.getByRole('button', { name: 'Postpone update' }).press('Enter');
  await expect(dialog).toContainText('Morva Altus 75');
  await dialog.getByRole('radio', { name: '1 hour' }).check();
  // Checking the radio button only selects it; Enter confirms the dialog.
  await dialog.getByRole('radio', { name: '1 hour' }).press('Enter');
  // Begun minutes are not counted: moments after an hour was chosen, 59 minutes and some seconds
  // remain, shown as 59.
  await expect(row).toContainText('The update will start in 59 minutes');
  await expect(notice).toContainText('59 minutes');

  const postpone = row.getByRole('button', { name: 'Postpone update' });
  // The dialog is opened again so that the new configuration arrives while the user is being
  // asked.
  await postpone.press('Enter');
  await expect(dialog.getByRole('radio', { name: '1 hour' })).toBeVisible();
  const managedAppSettings = [
    { key: 'FirmwareScheduleAllowAutomaticStart', value: '1' },
    { key: 'FirmwareScheduleAllowPostpone', value: '0' },
  ];
  await program.simulate('cloud', 'configure', { managedAppSettings });
  // The configuration takes effect with a check of the cloud. It withdraws the choice to postpone,
  // in the open dialog as well as in the row, but the planned update remains.
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  await expect(dialog).toBeHidden();
  await expect(postpone).toBeHidden();
  await expect(row).toContainText('The update will start in');
});

test('an automatic update takes the page once its firmware is there', async ({
  program,
  mainWindow,
  bridge,
}) => {
  // The download has to begin without ending, so that there is a time in which the firmware is not
  // yet there.
  await program.simulate('cloud', 'trouble', 'stall', 'files');
  await bridge.send(RendererEvents.SetAppSettingAutomaticDeviceUpdate, {
    key: 'FirmwareScheduleAllowAutomaticStart',
    value: true,
    locked: false,
  });
  const { dialog, row } = await openUpdates(program, mainWindow);
  await expect(row).toContainText('The update will start in');
  const [{ serialNumber }] = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  // Putting an update off by 0 minutes makes it due at once.
  const start = () => bridge.send(ScheduledFirmwareEvents.Postpone, { toMinutes: 0, serialNumber });
  await start();
  await expect(row).toContainText('The update will start in a moment');
  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Help' }).click();
  // Once the cloud has been asked for a file, the update is known to be under way, and only then
  // does it mean something that the Help page is still shown.
  await expect.poll(() => program.simulate('cloud', 'heard', 'files')).not.toEqual([]);
  await expect(mainWindow.locator('h1')).toHaveText('Help');
  await program.simulate('cloud', 'recover');
  // The first attempt met the stalled cloud, so the update is made due once more.
  await start();
  await expect(dialog).toContainText('Morva Altus 75 updated');
  await expect(mainWindow.locator('h1')).toHaveText('Updates');
});

test('an update that begins elsewhere brings its page to the front', async ({
  program,
  mainWindow,
  bridge,
}) => {
  const { dialog, row } = await openUpdates(program, mainWindow);
  await expect(row).toContainText('Available firmware');
  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Settings' }).click();
  await expect(mainWindow.getByRole('heading', { name: 'Settings' })).toBeVisible();
  const [{ deviceId, serialNumber }] = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  const update = { deviceId, serialNumber, firmVer: '3.12.4', options: [] };
  await program.simulate('updater', 'hold');
  // The update is asked for over the bridge while Settings is open, so nothing on the updates page
  // was pressed.
  await bridge.invoke(UpdatesEvents.UpdateFirmware, update);
  await expect(dialog).toContainText('Updating');
  await expect(mainWindow.locator('h1')).toHaveText('Updates');
  await program.simulate('updater', 'letGo');
  // The focus on OK lets a keyboard user close the dialog straight away.
  await expect(dialog.getByRole('button', { name: 'OK' })).toBeFocused();
});

test('the keys for updates from a file work unless the organisation forbids these', async ({
  program,
  mainWindow,
}) => {
  const { row } = await openUpdates(program, mainWindow);
  const fromFile = row.getByRole('button', { name: 'Update from file' });
  const pressKeys = () => mainWindow.locator('body').press('Control+Shift+U');
  await pressKeys();
  await expect(fromFile).toBeVisible();

  const managedAppSettings = [{ key: 'FirmwareUpdateFromFile', value: '0' }];
  await program.simulate('cloud', 'configure', { managedAppSettings });
  const check = mainWindow.getByRole('button', { name: 'Check for updates' });
  // The new configuration reaches the program with this check, and the focus is back on the button
  // when it is over.
  await check.click();
  await expect(mainWindow.getByText('Checking')).toBeHidden();
  await expect(check).toBeFocused();
  // Leaving the page and coming back opens it afresh, so that the earlier press of the keys does
  // not count.
  for (const page of ['Settings', 'Updates'])
    await mainWindow.getByRole('navigation').getByRole('button', { name: page }).click();
  await expect(check).toBeVisible();
  await pressKeys();
  // A missing row would make the next expectation pass as well, so the row has to be there first.
  await expect(row).toBeVisible();
  await expect(fromFile).toBeHidden();
});

test('a page stays where the user has scrolled to while it looks for updates', async ({
  program,
  mainWindow,
}) => {
  // These five and the one from openUpdates make the six rows below, enough to scroll.
  for (const dataFile of ['altus-45', 'corda-base', 'nexo-400', 'piro-55', 'vidora-50'])
    await program.simulate('devices', 'attach', dataFile);
  const { row } = await openUpdates(program, mainWindow);
  await expect(row).toHaveCount(6);
  // Without an answer the check stays open for as long as the test needs to scroll.
  await program.simulate('cloud', 'trouble', 'silent');
  const check = mainWindow.getByRole('button', { name: 'Check for updates' });
  await check.click();
  await expect(check).toBeHidden();
  await row.last().scrollIntoViewIfNeeded();
  await program.simulate('cloud', 'recover');
  // Focusing an element normally scrolls it into view. The button gets its focus back here, yet
  // the last row must remain visible.
  await expect(check).toBeFocused();
  await expect(row.last()).toBeInViewport();
});
