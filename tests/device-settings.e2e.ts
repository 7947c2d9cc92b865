/*
 * Tests the settings panel of a device from the user's side, and the rules behind it that hold
 * even for a page that ignores them. `openDevice` and `devicePage` supply the panel and the
 * helpers to press buttons and answer questions; the bridge sends requests past the panel. With
 * `program.simulate` a test makes a device fail, stall or disappear at a chosen moment, or lets
 * the organisation prescribe something. Many tests keep an unsaved edit open and check that it
 * survives what happens around it.
 */
import {
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  ManagedDevicesEvents,
  RendererEvents,
  ScheduledFirmwareEvents,
  UpdatesEvents,
} from '@shared/events';
import { WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { devicePage } from './support/device-page';
import { expect, test, windowOf } from './support/program';

// No device is there at the start, so each test knows exactly which ones it has added.
test.use({ env: { SIMULATED_DEVICES: '' } });

test('what the user changes and saves is on the device; what is cancelled is not', async ({
  openDevice,
  mainWindow,
}) => {
  const { panel, settings, tab, press, answer } = await openDevice('altus-75');
  const name = panel.getByRole('textbox', { name: 'Headset name' });
  const ringtone = panel.getByRole('switch', { name: 'Ringtone in headset' });
  const level = panel.getByRole('combobox', { name: 'Ringtone level' });
  await settings.click();
  // Nothing has been changed yet, so there is nothing to save. A name that isn't valid locks the
  // button too, although it is a change.
  await expect(panel.getByRole('button', { name: 'Save' })).toBeDisabled();

  await name.fill('');
  await expect(panel.getByRole('alert')).toHaveText('Must contain at least one character');
  await expect(panel.getByRole('button', { name: 'Save' })).toBeDisabled();
  await name.fill('Ada');
  // The name and the call settings are on different tabs, and a single Save has to store both.
  await tab('Calls');
  await level.click();
  // The options are searched in the whole window, since the opened list need not be inside the
  // panel.
  await mainWindow.getByRole('option', { name: 'High' }).click();
  await ringtone.click();
  // The level is locked once the ringtone is off, but the choice made before isn't lost: 'High' is
  // found again after saving.
  await expect(level).toBeDisabled();
  await press('Save');
  await expect(panel).toBeHidden();
  await expect(mainWindow.locator('app-device').getByRole('heading', { name: 'Ada' })).toBeVisible();

  await settings.click();
  // Opening the panel again shows what was stored. After the cancelled 'Grace' it must still be
  // 'Ada'.
  await expect(name).toHaveValue('Ada');
  await name.fill('Grace');
  await press('Cancel');
  await answer('Your changes will not be saved', 'OK');
  await settings.click();
  await expect(name).toHaveValue('Ada');
  await tab('Calls');
  await expect(ringtone).not.toBeChecked();
  await expect(level).toHaveText('High');
});

test('a change that restarts the device is agreed to first', async ({ openDevice, mainWindow }) => {
  const { panel, settings, press, answer } = await openDevice('altus-75');
  const language = panel.getByRole('combobox', { name: 'Voice guidance language' });
  await settings.click();
  await language.click();
  await mainWindow.getByRole('option', { name: 'Deutsch' }).click();
  await press('Save');
  await answer('Reboot required', 'Cancel');
  // Declining the restart only stops the saving. The edit stays, so it can be saved in a second
  // attempt without choosing again.
  await expect(language).toHaveText('Deutsch');

  await press('Save');
  await answer('Reboot required', 'Save');
  await expect(mainWindow.getByText('Device rebooted')).toBeVisible();
  await settings.click();
  await expect(language).toHaveText('Deutsch');
});

test('what the user is doing with a headset goes on while its cable comes and goes, and over a restart', async ({
  program,
  bridge,
  desktop,
  mainWindow,
}) => {
  // Both connections carry the same serial number, by which they are recognised as one headset.
  const serial = { ESN: 'S1' };
  // Reduces the list to id and connection, so one comparison shows how many devices there are and
  // how each is connected.
  const ways = async () => {
    const devices = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
    return devices.map(({ deviceId, connectionType }) => [deviceId, connectionType]);
  };
  const headset = { ...serial, connectionType: 'NativeBLE' };
  const id = String(await program.simulate<number>('devices', 'attach', 'altus-75', headset));
  const { open, panel, settings, press } = devicePage(mainWindow);
  const name = panel.getByRole('textbox', { name: 'Headset name' });
  const audio = mainWindow.getByRole('button', { name: 'Audio' });
  await open('Morva Altus 75');
  await audio.click();
  await expect(windowOf(desktop, WindowType.MusicEqualizer)).toBeVisible();
  await settings.click();
  await name.fill('Ada');

  const cable = await program.simulate<number>('devices', 'attach', 'altus-75', serial);
  // The cable adds no second device: the one entry keeps the id from the wireless connection and
  // changes to 'USB'. The cable's own id doesn't appear.
  await expect.poll(ways).toEqual([[id, 'USB']]);
  await expect(name).toHaveValue('Ada');
  // Unplugging the cable falls back to the wireless connection, again under the same id.
  await program.simulate('devices', 'detach', cable);
  await expect.poll(ways).toEqual([[id, 'NativeBLE']]);

  await bridge.invoke(DeviceManagementEvents.RestoreDeviceSettings, id);
  // Waits for the headset to return, so that the checks below look at the state after the restart
  // and not before it.
  expect(await bridge.invoke(EventsDescriptorDevice.IsBackFromRestart, id)).toBe(true);
  await expect.poll(ways).toEqual([[id, 'NativeBLE']]);
  await expect(name).toHaveValue('Ada');
  // The keyboard focus has to survive as well, or somebody who is typing would be interrupted by
  // the restart.
  await expect(name).toBeFocused();
  await press('Save');
  await expect(panel).toBeHidden();
  await expect(mainWindow.locator('app-device').getByRole('heading', { name: 'Ada' })).toBeVisible();
});

test('a device that refuses costs no edits, and one that is unplugged asks nothing', async ({
  openDevice,
  program,
  bridge,
  mainWindow,
}) => {
  const { id, panel, settings, press, answer } = await openDevice('altus-75');
  // The failure has to be set up before the click, because opening the panel is what reads the
  // settings.
  await program.simulate('devices', 'failNext', id, 'getSettingsAsync');
  await settings.click();
  await expect(mainWindow.getByText('The settings could not be read.')).toBeVisible();
  // With no panel to go to, the focus stays on the button, ready for another try. The failure was
  // meant for one call, so the next click succeeds.
  await expect(settings).toBeFocused();

  await settings.click();
  const guidance = panel.getByRole('switch', { name: 'Voice guidance' });
  await guidance.click();
  await program.simulate('devices', 'failNext', id, 'setSettingsAsync');
  await press('Save');
  await answer('Something went wrong.', 'Close');
  // The switch keeps the user's choice and Save stays available, so a refused save can simply be
  // repeated.
  await expect(guidance).not.toBeChecked();
  await expect(panel.getByRole('button', { name: 'Save' })).toBeEnabled();

  // What the device has applied all the same is no edit any more.
  const [{ deviceId }] = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  const rows = await bridge.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId });
  // Writes the value of the edit, 0 for off, to the device past the panel. The device then agrees
  // with the edit although the save fails again, and with no difference left Save is disabled.
  const applied = { ...rows.find(({ name }) => name === 'Voice guidance')!, currValue: 0 };
  await bridge.invoke(EventsDescriptorDevice.SetDeviceSettings, deviceId, [applied]);
  await program.simulate('devices', 'failNext', id, 'setSettingsAsync');
  await press('Save');
  await answer('Something went wrong.', 'Close');
  await expect(panel.getByRole('button', { name: 'Save' })).toBeDisabled();

  // Makes a fresh edit, since the one before no longer counts and leaving would otherwise raise no
  // question.
  await guidance.click();
  await bridge.invoke(
    EventsDescriptor.OpenWindow,
    WindowType.Main,
    true,
    false,
    EventsDescriptor.ShowHelpPage,
  );
  await expect(mainWindow.getByText('Your changes will not be saved')).toBeVisible();
  // Without the device there is nothing left to save. The open question has to vanish by itself,
  // and the help page that was waiting for the answer appears.
  await program.simulate('devices', 'detach', id);
  await expect(mainWindow.getByRole('dialog')).toHaveCount(0);
  await expect(mainWindow.getByRole('heading', { name: 'Help', exact: true })).toBeVisible();
});

test('nothing takes the window away from unsaved edits without asking', async ({
  openDevice,
  program,
  desktop,
  bridge,
  mainWindow,
}) => {
  const { open, panel, settings, answer } = await openDevice('altus-75');
  await settings.click();
  await panel.getByRole('switch', { name: 'Voice guidance' }).click();
  // Asks for another page from outside the window, the way another part of the program would.
  const showHelp = () =>
    bridge.invoke(EventsDescriptor.OpenWindow, WindowType.Main, true, false, EventsDescriptor.ShowHelpPage);

  await showHelp();
  await answer('Your changes will not be saved', 'Cancel');
  // Cancel means to stay, and the edit must still be there.
  await expect(panel.getByRole('switch', { name: 'Voice guidance' })).not.toBeChecked();
  await showHelp();
  await answer('Your changes will not be saved', 'OK');
  await expect(mainWindow.getByRole('heading', { name: 'Help', exact: true })).toBeVisible();

  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Device' }).click();
  await open('Morva Altus 75');
  await settings.click();
  await panel.getByRole('switch', { name: 'Voice guidance' }).click();
  // Relies on the main window being the first in the list.
  const [main] = await program.simulate<{ id: number }[]>('desktop', 'windows');
  // Cancel has to come first, because after OK the window is gone. The second round also proves
  // that the first one left it open with its edits.
  for (const choice of ['Cancel', 'OK']) {
    await program.simulate('desktop', 'closeWindow', main.id);
    await answer('Your changes will not be saved', choice);
  }
  await expect(windowOf(desktop, WindowType.Main)).toHaveCount(0);
});

test('an automatic update waits for unsaved edits', async ({ openDevice, bridge, mainWindow }) => {
  const { panel, settings, press } = await openDevice('altus-75');
  await settings.click();
  const name = panel.getByRole('textbox', { name: 'Headset name' });
  await name.fill('Ada');
  // Allows updates to start on their own, which the check below needs in order to plan one.
  await bridge.send(RendererEvents.SetAppSettingAutomaticDeviceUpdate, {
    key: 'FirmwareScheduleAllowAutomaticStart',
    value: true,
    locked: false,
  });
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  // NaN stands for no plan. It is neither less nor greater than 6, so both polls below go on
  // waiting instead of passing by mistake.
  const minutesLeft = async () => {
    const [plan] = await bridge.invoke(ScheduledFirmwareEvents.Load);
    return plan ? (plan.updateAt.getTime() - Date.now()) / 60_000 : NaN;
  };
  await expect.poll(minutesLeft).toBeLessThan(6);
  const [{ serialNumber }] = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  // Moving the update to 0 minutes from now makes it due at once, so the test needn't wait for the
  // planned time.
  const start = () => bridge.send(ScheduledFirmwareEvents.Postpone, { toMinutes: 0, serialNumber });
  await start();
  await expect.poll(minutesLeft).toBeGreaterThan(6); // it was put off
  await expect(name).toHaveValue('Ada');
  // After saving there are no edits to protect. The same call that was put off before now leads to
  // the page with the updates.
  await press('Save');
  await expect(panel).toBeHidden();
  await start();
  await expect(mainWindow.getByRole('heading', { name: 'Updates', exact: true })).toBeVisible();
});

test('the keyboard never leaves the settings for the page behind them', async ({
  openDevice,
  desktop,
  program,
  mainWindow,
}) => {
  const { id, panel, settings } = await openDevice('altus-75');
  const press = (key: string) => desktop.keyboard.press(key);
  // Both the panel and this question have a Cancel button, so the question is kept apart by its
  // name.
  const question = mainWindow.getByRole('dialog', { name: 'Your changes will not be saved' });
  await settings.press('Enter');
  await panel.getByRole('switch', { name: 'Voice guidance' }).press('Space');
  await panel.getByRole('button', { name: 'Cancel' }).press('Enter');
  // The question takes the focus on its harmless button, so an Enter too many doesn't throw the
  // edit away.
  await expect(question.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await press('Enter');
  // When the question is declined, the focus returns to the button that raised it, not to the
  // start of the page.
  await expect(panel.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await press('Tab');
  await expect(panel.getByRole('button', { name: 'Save' })).toBeFocused();

  // The button that was pressed is disabled now, and Escape still closes the panel.
  await program.simulate('devices', 'delayNext', id, 'setSettingsAsync', 2000);
  await press('Enter');
  // Save is disabled while the slowed-down request runs, and a disabled button can't keep the
  // focus. It has to move to Cancel instead of dropping out of the panel.
  await expect(panel.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await press('Escape');
  await expect(settings).toBeFocused();
  // Closing the panel doesn't abort the save: its success is still reported afterwards.
  await expect(mainWindow.getByText('Your changes have been saved')).toBeVisible();
});

test('Escape leaves the settings of a camera that does not say whether it is free', async ({
  openDevice,
  desktop,
  program,
}) => {
  const { id, settings, openSettings, row } = await openDevice('vidora-50');
  await openSettings('Camera');
  // The camera never answers this question, so the preset stays disabled. Escape must work all the
  // same, without waiting for the reply.
  await program.simulate('devices', 'stallNext', id, 'isVideoDeviceStreamingAsync');
  await row('Preset 1').press('Enter');
  await expect(row('Preset 1')).toBeDisabled();
  await desktop.keyboard.press('Escape');
  await expect(settings).toBeFocused();
});

test('what the organisation prescribes can be read, not changed', async ({ openDevice, program, bridge }) => {
  await program.simulate('cloud', 'prescribe', 'altus-75', {
    managedDeviceSettings: [{ key: '63742EC9-89DA-5588-B86E-F030D07CB08F', value: '0' }],
  });
  // The check is what brings the prescription into the program, and it is done before the device
  // is opened.
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const { id, panel, settings } = await openDevice('altus-75');
  await settings.click();

  await expect(panel.getByText('Some settings are managed by admin')).toBeVisible();
  // Only the prescribed setting is locked. The name next to it stays editable, so the lock doesn't
  // cover the whole panel.
  await expect(panel.getByRole('switch', { name: 'Voice guidance' })).toBeDisabled();
  await expect(panel.getByRole('textbox', { name: 'Headset name' })).toBeEnabled();

  // A page that doesn't know of the lock, or ignores it, gets no further.
  const devices = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  const deviceId = devices.find(({ deviceName }) => deviceName === 'Morva Altus 75')!.deviceId;
  const guidance = async () => {
    const rows = await bridge.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId });
    return rows.find(({ name }) => name === 'Voice guidance')!;
  };
  const row = await guidance();
  // The value is inverted, whatever it is, so a write that slipped through would show in the last
  // comparison.
  const changed = { ...row, currValue: row.currValue === 0 ? 1 : 0 };
  expect(await bridge.invoke(EventsDescriptorDevice.SetDeviceSettings, deviceId, [changed])).toEqual([8]);
  // Nor by another connection of the headset.
  const cable = await program.simulate<number>('devices', 'attach', 'altus-75', {});
  // Tries the id as text, as a number and inside an object. The cast is needed because the types
  // allow text only.
  for (const guess of [String(cable), cable, { deviceID: cable }] as string[])
    expect(await bridge.invoke(EventsDescriptorDevice.SetDeviceSettings, guess, [changed])).toEqual([1]);
  // Read once after all attempts, so it covers the direct one and those by way of the cable.
  expect((await guidance()).currValue).toEqual(row.currValue);

  // The page with the updates says "Checking" until this answers; what is prescribed may take its time.
  await program.simulate('devices', 'stallNext', id, 'getSettingAsync');
  const begin = Date.now();
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  // The stalled request never finishes on its own, so staying below ten seconds means that the
  // check doesn't wait for it to the end.
  expect(Date.now() - begin).toBeLessThan(10_000);
});

test('a clock that the organisation leaves alone is not set, whoever asks', async ({
  openDevice,
  program,
  bridge,
}) => {
  // Publishes the new value and then checks the cloud, since the program learns of it through the
  // check.
  const prescribe = async (value: string) => {
    await program.simulate('cloud', 'prescribe', 'corda-base', {
      managedHybridSettings: [{ key: 'HybridSyncPcTime', value }],
    });
    await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  };
  await prescribe('Off');
  const { id, openSettings, panel } = await openDevice('corda-base');
  await openSettings('Custom settings');
  const follows = panel.getByRole('switch', { name: 'Sync device clock with computer' });
  await expect(follows).toBeDisabled();
  await expect(follows).not.toBeChecked();
  // The lock on the switch isn't enough: a direct request to set the clock has to be refused too.
  expect(await bridge.invoke(DeviceManagementEvents.DeviceSetDatetime, String(id))).toEqual([false]);

  // The panel is still open, so the switch has to follow the new value without being opened again.
  // It stays locked, because 'On' is prescribed just as 'Off' was.
  await prescribe('On');
  await expect(follows).toBeChecked();
  await expect(follows).toBeDisabled();
});

test('only who knows its password sees the settings of a protected device', async ({
  openDevice,
  program,
  desktop,
  mainWindow,
}) => {
  const { id, panel, settings, answer } = await openDevice('altus-65', {
    parts: { password: { text: 'sesame' } },
  });
  const refusal = mainWindow.getByText('Password is incorrect');
  await settings.click();
  const password = mainWindow.getByRole('textbox', { name: 'Password' });
  await expect(password).toBeFocused();
  // Differs from the right password only in the first letter's case, so this also shows that case
  // matters.
  await desktop.keyboard.type('Sesame');
  await desktop.keyboard.press('Enter');
  await expect(refusal).toBeVisible();
  await answer('Admin Access', 'Cancel');
  await expect(settings).toBeEnabled();
  await expect(panel).toBeHidden();

  await settings.click();
  // The refusal belongs to the earlier attempt and must not greet the next one.
  await expect(refusal).toBeHidden();
  await expect(password).toBeFocused();
  await desktop.keyboard.type('sesame');
  await program.simulate('devices', 'failNext', id, 'getPasswordProvisioningAsync');
  await desktop.keyboard.press('Enter');
  // A device that fails to answer is told apart from a wrong password. The typed text is kept, so
  // pressing Enter once more is enough to get in.
  await expect(mainWindow.getByText('The device did not answer.')).toBeVisible();
  await desktop.keyboard.press('Enter');
  await expect(panel).toBeVisible();
});

test('a password that the organisation prescribes keeps the settings closed, and no page learns or changes it', async ({
  openDevice,
  program,
  desktop,
  mainWindow,
  bridge,
}) => {
  const { id, panel, settings, answer } = await openDevice('altus-65');
  // Listening starts before anything is prescribed, so the event can't be missed. `pushed` is
  // called later to fetch it.
  const pushed = await bridge.listen(ManagedDevicesEvents.UpdateManagedDeviceSettingsComplete);
  await program.simulate('cloud', 'prescribe', 'altus-65', {
    managedDeviceSettings: [{ key: '4EED89DB-4507-5614-B6D9-45FD233ED41B', value: 'Sesame-1' }],
  });
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const deviceId = String(id);
  const isRight = (password: string) =>
    bridge.invoke(DeviceManagementEvents.GetDevicePasswordValidation, deviceId, password);
  // The password may reach the device some time after the check has ended, hence the poll.
  await expect.poll(() => isRight('Sesame-1')).toEqual([true]);
  // Collects three ways in which a page receives settings: the pushed event, the prescribed
  // settings and the device's own. Searching them as one text finds the password at whatever depth
  // it might be.
  const answers = [
    await pushed(),
    await bridge.invoke(EventsDescriptorDevice.GetManagedDeviceSettings, { deviceId }),
    await bridge.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId }),
  ];
  expect(JSON.stringify(answers)).not.toContain('Sesame-1');
  // A page can't replace the prescribed password either; the request is refused.
  expect(await bridge.invoke(DeviceManagementEvents.SetDevicePassword, deviceId, '')).toEqual([false]);

  const password = mainWindow.getByRole('textbox', { name: 'Password' });
  await settings.click();
  await expect(password).toBeFocused();
  await desktop.keyboard.type('a guess');
  await desktop.keyboard.press('Enter');
  await expect(mainWindow.getByText('Password is incorrect')).toBeVisible();
  await answer('Admin Access', 'Cancel');
  await settings.click();
  await expect(password).toBeFocused();
  await desktop.keyboard.type('Sesame-1');
  await desktop.keyboard.press('Enter');
  // The right password does open the settings, but managing the password stays locked.
  await expect(panel.getByRole('button', { name: 'Manage' })).toBeDisabled();
});

test('devices and their settings can be used by everybody', async ({ openDevice, desktop, mainWindow }) => {
  const { panel, settings, tab } = await openDevice('corda-base');
  await expect(settings).toBeEnabled();
  // Soft checks let the test go on after a failure, so one run reports the problems of all three
  // views, each under its own label.
  expect.soft(await barriers(desktop), 'page of a device').toEqual([]);
  await settings.click();
  await tab('Custom Settings');
  await expect(panel.getByRole('switch', { name: 'Sync device clock with computer' })).toBeVisible();
  expect.soft(await barriers(desktop), 'settings').toEqual([]);

  // The button that was pressed has the focus again when no file is chosen.
  await panel.getByRole('button', { name: 'Upload file' }).first().press('Enter');
  // The dialog is searched on the whole desktop, because it doesn't have to be part of the main
  // window's page.
  await desktop.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(panel.getByRole('button', { name: 'Upload file' }).first()).toBeFocused();
  // Nothing was changed, so Escape closes the panel without a question.
  await desktop.keyboard.press('Escape');
  await expect(panel).toBeHidden();
  await mainWindow.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(mainWindow.getByRole('navigation')).toBeVisible();
  expect.soft(await barriers(desktop), 'list').toEqual([]);
});
