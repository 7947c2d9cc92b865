/*
 * Pairs headsets with simulated dongles, over Bluetooth and over DECT, by cable or by buttons.
 * Most tests start from openPairing, which goes to the pairing page, attaches the named devices
 * and returns their ids with helpers for the first card and the dialogs. Attached devices are
 * steered by those ids: a test can make their next call fail or take longer, unplug them or
 * restart them. The checks then follow the dialogs through success, failure and the loss of the
 * device they belong to.
 */
import { type FrameLocator } from '@playwright/test';
import { DeviceManagementEvents, EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import { barriers } from './support/barriers';
import { type Program, expect, test } from './support/program';

test.use({ env: { SIMULATED_DEVICES: '' } });

async function openPairing(program: Program, mainWindow: FrameLocator, ...dataFiles: string[]) {
  await mainWindow.getByRole('button', { name: 'Pairing' }).click();
  const ids: number[] = [];
  // The devices are attached one by one, so ids has the order of dataFiles: with 'nexo-dect',
  // 'altus-75', 'corda-75', the Corda is ids[2].
  for (const name of dataFiles) ids.push(await program.simulate<number>('devices', 'attach', name));
  const card = mainWindow.locator('app-pairing').getByRole('article').first();
  return {
    ids,
    card,
    press: (name: string) => card.getByRole('button', { name, exact: true }).click(),
    // The dialogs are looked for in the whole window, because they don't lie inside the card as
    // its buttons do.
    dialog: (name: string) => mainWindow.getByRole('dialog', { name }),
  };
}

test('a headset is found, paired, disconnected and forgotten', async ({ program, mainWindow, desktop }) => {
  const { card, press, dialog } = await openPairing(program, mainWindow, 'nexo-400');
  const headset = card.getByRole('combobox', { name: 'Paired devices' });
  const search = dialog('Available Bluetooth devices');
  await press('Search');
  await expect(search.getByRole('radio')).toHaveCount(3);
  // Nothing is chosen yet, so there is nothing to pair.
  await expect(search.getByRole('button', { name: 'Pair' })).toBeDisabled();
  expect(await barriers(desktop)).toEqual([]);
  await search.getByLabel('Morva Piro Buds').check();
  await search.getByLabel('Morva Piro Buds').press('Enter');
  await expect(search).toBeHidden();
  // The name and the state are separate pieces of text, with or without white space between them.
  await expect(headset).toHaveText(/Morva Piro Buds\s*Connected/);

  await press('Disconnect');
  // "Disconnect" has given way to "Connect". The focus must move to the new button, or a keyboard
  // user would be thrown back to the start of the page.
  await expect(card.getByRole('button', { name: 'Connect', exact: true })).toBeFocused();
  await press('Edit list');
  const list = dialog('Edit pairing list');
  await list.getByLabel('Morva Piro Buds').check();
  await list.getByRole('button', { name: 'Unpair' }).click();
  await headset.click();
  // A list of patterns fixes the number and the order as well: two headsets are left, and the
  // forgotten one isn't among them.
  await expect(mainWindow.getByRole('option')).toHaveText([/Morva Piro 55/, /Morva Altus 45/]);
});

test('a pairing that fails says so, and a dialog stays over a restart of its dongle, and goes with it', async ({
  program,
  bridge,
  mainWindow,
}) => {
  const { ids, press, dialog } = await openPairing(program, mainWindow, 'nexo-370');
  // Once the one dongle is gone, the page asks for an adapter. The rest of the test works with
  // another dongle and its own id.
  await program.simulate('devices', 'detach', ids[0]);
  await expect(mainWindow.getByText('Insert a Morva Bluetooth adapter')).toBeVisible();

  const dongle = await program.simulate<number>('devices', 'attach', 'nexo-400');
  // This spoils the search that opening the dialog starts. The search button inside the dialog
  // then starts a second one, which succeeds.
  await program.simulate('devices', 'failNext', dongle, 'searchNewDevicesAsync');
  const search = dialog('Available Bluetooth devices');
  await press('Search');
  await search.getByRole('button', { name: 'Search' }).press('Enter');
  await expect(search).toBeFocused(); // the button has gone

  // The failure of the pairing gets a dialog of its own, and closing it leaves the card ready for
  // a new search.
  await program.simulate('devices', 'failNext', dongle, 'connectNewDeviceAsync');
  await search.getByLabel('WH-Travel').check();
  await search.getByRole('button', { name: 'Pair' }).click();
  await dialog('Pairing failed').getByRole('button', { name: 'Close' }).click();

  await press('Search');
  await expect(search.getByRole('radio')).toHaveCount(3);
  await bridge.invoke(DeviceManagementEvents.RestoreDeviceSettings, String(dongle));
  // The dongle is back at this point. What it had found before the restart is lost, so the dialog
  // stays open with an empty list and can search again.
  expect(await bridge.invoke(EventsDescriptorDevice.IsBackFromRestart, String(dongle))).toBe(true);
  await expect(search).toContainText('No Bluetooth devices found');
  await search.getByRole('button', { name: 'Search' }).click();
  await expect(search.getByRole('radio')).toHaveCount(3);
  // Now the dongle is really gone, and the open dialog has to go too.
  await program.simulate('devices', 'reset');
  await expect(search).toBeHidden();
});

test('whoever has no device is told how to connect one, by keyboard alone', async ({
  mainWindow,
  desktop,
}) => {
  const pairNow = mainWindow.getByRole('button', { name: 'Pair now' });
  await pairNow.press('Enter');
  const dialog = mainWindow.getByRole('dialog');
  // One pattern for the three ways to connect, so that they can be counted and the first and last
  // be addressed by position.
  const ways = dialog.getByRole('button', { name: /dongle|Bluetooth|cable/ });
  await expect(ways.first()).toBeFocused();
  await desktop.keyboard.press('Escape');
  await expect(pairNow).toBeFocused();

  await pairNow.press('Enter');
  await ways.last().press('Enter');
  await expect(dialog).toContainText('Plug the USB cable');
  await dialog.getByRole('button', { name: 'Close' }).first().press('Enter');
  // Closing the explanation leads back to the choice of ways instead of closing everything.
  await expect(ways).toHaveCount(3);
});

test('a DECT headset is paired by cable', async ({ program, mainWindow }) => {
  const dataFiles = ['nexo-dect', 'altus-75', 'corda-75'];
  const { ids, card, press, dialog } = await openPairing(program, mainWindow, ...dataFiles);
  await expect(card).toContainText('No device is paired');
  await press('Pair: Cabled pairing');
  const cabled = dialog('Cabled pairing');
  // Two headsets are attached, but one button is offered. The card names the Corda afterwards, so
  // that is the one it was for.
  await expect(cabled.getByRole('button', { name: 'Pair' })).toHaveCount(1);
  // Three seconds keep the pairing under way long enough to see that it can't be cancelled
  // meanwhile.
  await program.simulate('devices', 'delayNext', ids[2], 'triggerDECTPairingSecureAsync', 3000);
  await cabled.getByRole('button', { name: 'Pair' }).click();
  await expect(cabled.getByRole('button', { name: 'Cancel' })).toBeDisabled();
  const completed = dialog('Pairing completed');
  await expect(completed).toContainText('You may now disconnect the cable.');
  await completed.getByRole('button', { name: 'OK' }).click();
  await expect(card).toContainText('Morva Corda 75');

  await press('Pair: Cabled pairing');
  // A headset that is already paired is still offered, and "Cancel" works again as long as no
  // pairing runs.
  await expect(cabled.getByRole('button', { name: 'Pair' })).toHaveCount(1);
  await cabled.getByRole('button', { name: 'Cancel' }).click();
});

test('a DECT headset is paired by its buttons while it is charged', async ({
  program,
  bridge,
  mainWindow,
}) => {
  const { ids, press, dialog } = await openPairing(program, mainWindow, 'nexo-dect', 'corda-75');
  // The events of the bridge take ids as text, the simulator takes them as numbers, so both forms
  // are kept.
  const [dongleId, headsetId] = ids.map(String);
  const completed = dialog('Pairing completed');
  await press('Pair: Wireless pairing');
  // To the page it is the same whoever has brought the two together.
  await bridge.invoke(EventsDescriptorDevice.PairViaCable, { dongleId, headsetId });
  await completed.getByRole('button', { name: 'OK' }).click();

  await press('Pair: Wireless pairing');
  // Off its cable, the headset stays connected through the dongle. It must turn up again with the
  // same id, now as a DECT device.
  await program.simulate('devices', 'detach', ids[1]);
  // The headset is expected as the last entry of the list.
  const connection = async () => (await bridge.invoke(EventsDescriptor.RequestConnectedDevices)).at(-1);
  await expect.poll(connection).toMatchObject({ deviceId: headsetId, connectionType: 'DECT' });
  await expect(dialog('Wireless pairing')).toBeVisible();
});

test('the settings of a dongle edit its pairings', async ({ openDevice, mainWindow }) => {
  const { openSettings } = await openDevice('nexo-400');
  await openSettings();
  const edit = mainWindow.getByRole('button', { name: 'View/edit' });
  await edit.click();
  const list = mainWindow.getByRole('dialog', { name: 'List of paired devices' });
  await list.getByLabel('Select all').check();
  await list.getByRole('button', { name: 'Unpair' }).click();
  await expect(list).toBeHidden();

  await edit.click();
  await expect(list.getByText('Connected', { exact: true })).toBeVisible();
  // The one checkbox left is "Select all" itself. The connected headset has survived the unpairing
  // and offers no checkbox, so there is nothing to select.
  await expect(list.getByRole('checkbox')).toHaveCount(1);
  await expect(list.getByLabel('Select all')).toBeDisabled();
});
