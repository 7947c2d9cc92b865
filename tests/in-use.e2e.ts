/*
 * Checks that a firmware update and other uses of a device keep out of each other's way, in both
 * directions. While an update is in progress, orders to the dongle it passes through must be
 * refused; while a pairing, an unsaved name or an open equalizer is in the way, a due update must
 * be put off. The tests choose the moment of the clash themselves: `hold` and `letGo` stretch an
 * update for as long as needed, and `planUpdate` brings a planned one forward.
 */
import {
  BluetoothPairingEvents,
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  RendererEvents,
  ScheduledFirmwareEvents,
  TrayDashboardEvents,
  UpdatesEvents,
} from '@shared/events';
import { enumAPIReturnCode, WindowType } from '@shared/models';
import { Bridge } from './support/bridge';
import { devicePage } from './support/device-page';
import { expect, pageOf, test, windowOf } from './support/program';

/** Whoever uses a device has it to himself, and nobody has it for ever. */

test.use({ env: { SIMULATED_DEVICES: '' } });

/** What the page knows of a device's firmware. */
async function known(bridge: Bridge, name: string) {
  const find = async () => {
    const [devices] = await bridge.invoke(TrayDashboardEvents.GetStoredDeviceUpdates);
    return devices.find(({ deviceName }) => deviceName === name);
  };
  // An entry for the device is not enough; the wait ends when a required firmware version is
  // filled in. That is why the second lookup may assume that the entry exists.
  await expect.poll(async () => (await find())?.requiredFirmVer).toBeTruthy();
  return (await find())!;
}

/** Plans the device's automatic update. Answers how to let it begin, and whether it has been put off. */
async function planUpdate(bridge: Bridge, name: string) {
  const { serialNumber } = await known(bridge, name);
  const automatic = { key: 'FirmwareScheduleAllowAutomaticStart', value: true, locked: false };
  await bridge.send(RendererEvents.SetAppSettingAutomaticDeviceUpdate, automatic);
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const minutesLeft = async () => {
    const plans = await bridge.invoke(ScheduledFirmwareEvents.Load);
    const plan = plans.find((one) => one.serialNumber === serialNumber);
    // NaN is neither below nor above 6, so without a plan both polls keep waiting. A plan that is
    // due in 300,000 ms gives 5.
    return plan ? (plan.updateAt.getTime() - Date.now()) / 60_000 : NaN;
  };
  // Six minutes divide the two states: a fresh plan lies below, one that has been put off lies
  // above. `isPutOff` therefore cannot pass on the plan as it was first made.
  await expect.poll(minutesLeft).toBeLessThan(6);
  return {
    // Postponing to zero minutes makes the plan due now, which spares the tests the wait for its
    // own time.
    begin: () => bridge.send(ScheduledFirmwareEvents.Postpone, { toMinutes: 0, serialNumber }),
    isPutOff: () => expect.poll(minutesLeft).toBeGreaterThan(6),
  };
}

test('a dongle keeps still while firmware passes it, whoever gives it an order', async ({
  openDevice,
  program,
  bridge,
  mainWindow,
}) => {
  await program.simulate('cloud', 'releaseFirmware', 'piro-55', '9.0.0');
  const dongleId = await program.simulate<number>('devices', 'attach', 'nexo-400');
  const { deviceId, serialNumber } = await known(bridge, 'Morva Piro 55');
  const { panel, settings, press } = await openDevice('altus-75');
  await settings.click();
  // The name is typed now but saved only once the update is under way, so that Save is pressed in
  // the middle of it.
  await panel.getByRole('textbox', { name: 'Headset name' }).fill('Ada');
  // Has to come before the order to update. The held updater keeps the state at 'progress' until
  // `letGo`, and the checks in between depend on that.
  await program.simulate('updater', 'hold');
  const update = { deviceId, serialNumber, firmVer: '9.0.0', options: [] };
  expect(await bridge.invoke(UpdatesEvents.UpdateFirmware, update)).toBe('');
  await expect
    .poll(async () => (await bridge.invoke(ScheduledFirmwareEvents.LoadState)).type)
    .toBe('progress');

  // Two ids are in play: `deviceId` belongs to the Piro 55 that is being updated, `id` to the
  // dongle that its firmware passes through.
  const id = String(dongleId);
  const quality = async () => {
    const rows = await bridge.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId: id });
    return rows.find(({ name }) => name === 'Preferred audio quality');
  };
  const before = (await quality())!;
  const refused = enumAPIReturnCode.Device_BadState;
  // The setting is sent back with the value it already has, so the refusal cannot be due to a bad
  // value.
  expect(await bridge.invoke(EventsDescriptorDevice.SetDeviceSettings, id, [before])).toEqual([refused]);
  expect(await bridge.invoke(DeviceManagementEvents.RestoreDeviceSettings, id)).toBe(refused);
  for (const order of ['BluetoothSearchNewDevices', 'BluetoothDisconnectDevice'] as const)
    expect(await bridge.invoke(BluetoothPairingEvents[order], id)).toEqual([
      'A firmware update needs the device',
    ]);
  // Picks a value other than the current one; with keys 0 and 1 and 0 in force, 1 is prescribed.
  // Otherwise the last poll would pass without anything having been applied.
  const { key: prescribed } = before.listKeyValue!.find(({ key }) => key !== before.currValue)!;
  await program.simulate('cloud', 'prescribe', 'nexo-400', {
    managedDeviceSettings: [{ key: before.guid, value: String(prescribed) }],
  });
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);

  await press('Save');
  await expect(mainWindow.getByRole('dialog')).toContainText('Updating');
  await expect(mainWindow.locator('h1')).toHaveText('Updates');
  // The prescription was fetched during the update and must not have reached the dongle yet. It
  // takes effect after `letGo`, without a further check of the cloud.
  expect((await quality())?.currValue).toBe(before.currValue);
  await program.simulate('updater', 'letGo');
  await expect(mainWindow.getByRole('dialog')).toContainText('Morva Piro 55 updated');
  await expect.poll(async () => (await quality())?.currValue).toBe(prescribed);
});

test('a dongle keeps still, too, for firmware that passes it since before the start of the program', async ({
  startProgram,
  page,
}) => {
  const env = { SIMULATED_DEVICES: 'nexo-400' };
  const bridge = new Bridge(pageOf(page, WindowType.Main));
  const state = async () => (await bridge.invoke(ScheduledFirmwareEvents.LoadState)).type;
  const open = async (home?: string) => {
    const program = await startProgram({ home, env });
    await page.goto(program.address);
    await pageOf(page, WindowType.Main).getByText('Morva Nexo 400').first().waitFor();
    return program;
  };
  const first = await open();
  await first.simulate('cloud', 'releaseFirmware', 'piro-55', '9.0.0');
  await first.simulate('updater', 'hold');
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const { deviceId, serialNumber } = await known(bridge, 'Morva Piro 55');
  const update = { deviceId, serialNumber, firmVer: '9.0.0', options: [] };
  expect(await bridge.invoke(UpdatesEvents.UpdateFirmware, update)).toBe('');
  await expect.poll(state).toBe('progress');
  // SIGKILL leaves the program no chance to finish anything in an orderly way. The next start gets
  // the same `home` and must find out by itself that an update is still in progress.
  await first.stop('SIGKILL');

  const program = await open(first.home);
  // The dongle is looked up by name on each call, so no device id is carried over from the run
  // that was killed.
  const restore = async () => {
    const devices = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
    const dongle = devices.find(({ deviceName }) => deviceName === 'Morva Nexo 400')!;
    return bridge.invoke(DeviceManagementEvents.RestoreDeviceSettings, dongle.deviceId);
  };
  await expect.poll(state).toBe('progress');
  expect(await restore()).toBe(enumAPIReturnCode.Device_BadState);
  await program.simulate('updater', 'letGo');
  await expect.poll(state).toBe('none');
  expect(await restore()).toBe(enumAPIReturnCode.Device_Rebooted);
});

test('an automatic update waits for a pairing, for what is typed for a headset, and for an equalizer', async ({
  program,
  bridge,
  desktop,
  mainWindow,
}) => {
  await program.simulate('cloud', 'releaseFirmware', 'nexo-400', '9.0.0', { childVersion: '9.0.0' });
  await mainWindow.getByRole('button', { name: 'Pairing' }).click();
  await program.simulate('devices', 'attach', 'nexo-400');
  const dongle = await planUpdate(bridge, 'Morva Nexo 400');
  await mainWindow.getByRole('button', { name: 'Search', exact: true }).click();
  const search = mainWindow.getByRole('dialog', { name: 'Available Bluetooth devices' });
  await search.getByLabel('Morva Altus 75').check();
  // The same round is played three times: something is in the way, `begin` makes the plan due, and
  // the plan must move beyond six minutes. The fourth `begin` finds nothing in the way and leads
  // to the update.
  await dongle.begin();
  await dongle.isPutOff();
  await search.getByRole('button', { name: 'Pair' }).click();
  // The dialog must be gone before the next round, or the delay there could still come from the
  // pairing and not from the typed name.
  await expect(search).toBeHidden();

  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Device' }).click();
  const headset = devicePage(mainWindow);
  await headset.open('Morva Altus 75');
  await headset.openSettings();
  await headset.panel.getByRole('textbox', { name: 'Headset name' }).fill('Ada');
  await dongle.begin();
  await dongle.isPutOff();
  await headset.press('Save');
  await expect(headset.panel).toBeHidden();

  await mainWindow.getByRole('button', { name: 'Audio' }).click();
  await expect(pageOf(desktop, WindowType.MusicEqualizer).getByRole('slider').first()).toBeVisible();
  await dongle.begin();
  await dongle.isPutOff();
  // The Close button belongs to the frame that the desktop draws around the page, so it is sought
  // in the element that contains the window and not in the equalizer's page.
  const equalizer = desktop.locator('.window', { has: windowOf(desktop, WindowType.MusicEqualizer) });
  await equalizer.getByRole('button', { name: 'Close' }).click();
  await dongle.begin();
  await expect(mainWindow.getByRole('dialog')).toContainText('Morva Nexo 400 updated');
});

test('a question left by the cross holds nothing up, and whoever has no window hears of a failure', async ({
  program,
  bridge,
  desktop,
  mainWindow,
}) => {
  await program.simulate('devices', 'attach', 'altus-75');
  const { begin } = await planUpdate(bridge, 'Morva Altus 75');
  await mainWindow.getByRole('navigation').getByRole('button', { name: 'Updates' }).click();
  await mainWindow
    .locator('app-device-update')
    .getByRole('button', { name: 'Update', exact: true })
    .press('Enter');
  // The question stays unanswered from here on, and the planned update must begin all the same.
  await expect(mainWindow.getByRole('button', { name: 'Start update' })).toBeVisible();
  await desktop.locator('.tray').click({ button: 'right' });
  await expect(desktop.getByRole('menuitem', { name: 'Settings' })).toBeEnabled();
  await desktop.keyboard.press('Escape');

  await program.simulate('updater', 'next', { exitCode: 22 });
  // Slow files stretch the update, which leaves time to close the main window before the arranged
  // exit code turns it into a failure.
  await program.simulate('cloud', 'trouble', 'slow', 'files');
  await begin();
  // Once files have been asked for, the update is known to have begun. Closing the window earlier
  // would test a different case.
  await expect.poll(() => program.simulate('cloud', 'heard', 'files')).not.toEqual([]);
  const main = desktop.locator('.window', { has: windowOf(desktop, WindowType.Main) });
  await main.getByRole('button', { name: 'Close' }).click();
  await expect(main).toHaveCount(0);
  await expect(desktop.getByText('Your Morva device did not update correctly')).toBeVisible({
    timeout: 40_000,
  });
  // Counted again after the notice: the failure has to be told on the desktop without bringing the
  // main window back.
  await expect(main).toHaveCount(0);
});
