/*
 * Drives the main window through a camera's setup wizard and its settings, against simulated
 * devices and a simulated cloud. The tests steer the outside world with program.simulate, act
 * through the locators of devicePage or openDevice, and check what the page then shows. The last
 * test also calls the program over the bridge, past the page's own controls. Order matters
 * throughout: a failure, a stall or a pulled cable has to be set up before the click that meets
 * it.
 */
import { type Page } from '@playwright/test';
import {
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  NetworkAuthenticationEvents,
  TrayDashboardEvents,
  UpdatesEvents,
  settings as cameraChannel,
  videoSettingsMethod,
} from '@shared/events';
import { type WlanNetwork, WindowType, deviceSettingGuids } from '@shared/models';
import { barriers } from './support/barriers';
import { devicePage } from './support/device-page';
import { type Program, expect, pageOf, test } from './support/program';

test.use({ env: { SIMULATED_DEVICES: '' } });

/** Starts the wizard again; the browser keeps this combination for itself. */
async function pressShortcut(program: Program): Promise<void> {
  // Keys are sent to a window by its id, so the id is looked up by name on every call. Without a
  // window of that name the destructuring throws, which ends the test here and not at some later
  // dialog.
  const windows = await program.simulate<{ id: number; name: string }[]>('desktop', 'windows');
  const { id } = windows.find(({ name }) => name === 'Main')!;
  await program.simulate('desktop', 'pressKeys', id, 'W', { ctrlKey: true, shiftKey: true });
}

/**
 * A soft expectation marks the test as failed but lets it run on, so one run gathers the barriers
 * of several dialogs. The dialog argument is only the message that tells them apart in the report.
 * Only what the main window shows at the time of the call is examined, so the dialog in question
 * has to be open already.
 */
async function checkBarriers(desktop: Page, dialog: string): Promise<void> {
  expect.soft(await barriers(desktop), dialog).toEqual([]);
}

test('a new camera gets a name, a network, its management service and a password', async ({
  desktop,
  program,
  mainWindow,
}) => {
  // Triples the timeout; the walk goes through the whole wizard and stops for several
  // accessibility scans, each of which waits for animations to end.
  test.slow();
  const id = await program.simulate<number>('devices', 'attach', 'vidora-50-unboxed');
  const { dialog, answer: press, open, openSettings, choose } = devicePage(mainWindow);
  await open('Morva Vidora 50'); // its name on the tile isn't the one of its kind
  await press('Setup wizard', 'Start');
  await expect(mainWindow.getByRole('textbox', { name: 'Name' })).toBeFocused();
  await checkBarriers(desktop, 'name');
  // Thirty characters, but sixty bytes in UTF-8, since each é takes two. The refusal appears while
  // typing, before Next is pressed.
  await mainWindow.getByRole('textbox', { name: 'Name' }).fill('é'.repeat(30));
  await expect(dialog('Name the device').getByText('Device name is not the correct format')).toBeVisible();
  await mainWindow.getByRole('textbox', { name: 'Name' }).fill('Meeting Room 2');
  // The failure has to be planted before Next. It meets one call only: the first Next leaves the
  // dialog open with its error, and the second, with the name still in the field, goes on to the
  // next step.
  await program.simulate('devices', 'failNext', id, 'setSettingsAsync');
  await press('Name the device', 'Next');
  await expect(dialog('Name the device').getByText('Something went wrong')).toBeVisible();
  await press('Name the device', 'Next');

  await press('Are you using Morva Ondrix?', 'Next');
  await checkBarriers(desktop, 'network type');
  // Pulled before the network choice is confirmed, so that Next leads to the cable dialog.
  // Plugging it in again lets the same dialog's Next go on to the Ethernet settings.
  await program.simulate('devices', 'setCable', id, false);
  await press('Select the internet connection', 'Next');
  await expect(dialog('Connect an Ethernet cable').getByText('not connected')).toBeVisible();
  await checkBarriers(desktop, 'cable');
  await program.simulate('devices', 'setCable', id, true);
  await press('Connect an Ethernet cable', 'Next');
  await choose('EAP method', 'None');
  await press('Configure the Ethernet connection', 'Connect');
  await expect(dialog('Connection successful').getByText('192.168.10.41')).toBeVisible();
  await checkBarriers(desktop, 'connected');
  await press('Connection successful', 'Next');

  const address = mainWindow.getByRole('textbox', { name: 'URL' });
  // An address from a range reserved for documentation, which no real server answers. The dialog
  // has to stay open after the error, because the same field is filled again below.
  await address.fill('https://192.0.2.1');
  await press('Connect to Morva Ondrix', 'Connect');
  await expect(dialog('Connect to Morva Ondrix').getByText('Verify the Morva Ondrix URL')).toBeVisible();
  await checkBarriers(desktop, 'management service');
  await address.fill('https://ondrix.test');
  await press('Connect to Morva Ondrix', 'Connect');
  await press('Connected to Morva Ondrix', 'Next');

  await press('Do you want to password protect', 'Yes');
  // Names match by substring and without regard to case, so without exact this would also find the
  // field "Confirm password".
  await mainWindow.getByRole('textbox', { name: 'Password', exact: true }).fill('Sesame-1');
  await mainWindow.getByRole('textbox', { name: 'Confirm password' }).fill('Sesame-1');
  await checkBarriers(desktop, 'password');
  await press('Create password', 'Next');
  await press('Setup is complete', 'Close');
  await expect(mainWindow.getByRole('dialog')).toHaveCount(0);

  await mainWindow.getByRole('button', { name: 'Back', exact: true }).click();
  // Finding the tile under the new name shows that the name outlived the wizard.
  await open('Meeting Room 2');
  await openSettings();
  // The password set above now guards the settings. This wait comes first because toBeHidden
  // passes at once on a page that hasn't drawn anything yet.
  await expect(dialog('Admin Access')).toBeVisible();
  await expect(dialog('Setup wizard')).toBeHidden();
});

test('the wizard belongs to its camera, and goes with it', async ({
  openDevice,
  program,
  mainWindow,
  bridge,
}) => {
  const { dialog, answer: press } = await openDevice('vidora-50');
  // The wizard's element is there but shows no dialog: this camera, unlike the unboxed one, isn't
  // asked to be set up. Waiting for the element first keeps the count of zero from passing merely
  // because the page is still loading.
  await expect(mainWindow.locator('app-onboarding')).toBeAttached();
  await expect(mainWindow.getByRole('dialog')).toHaveCount(0);
  await pressShortcut(program);
  await press('Setup wizard', 'Start');
  // Closing asks first, and Back returns to the name dialog, which has to be open for the text
  // typed further down.
  await dialog('Name the device').getByRole('button', { name: 'Close' }).click();
  await press('Are you sure you want to close the setup wizard?', 'Back');

  // A click on another camera's tile in the tray turns the page to that camera.
  const other = String(await program.simulate('devices', 'attach', 'vidora-50-unboxed'));
  // The bridge speaks of device ids as text while the simulator takes numbers, hence the String
  // and Number around the same id. The list is polled because the program may learn of an attached
  // camera a little later than the simulator.
  const cameras = async () => {
    const attached = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
    return attached.map(({ deviceId }) => deviceId);
  };
  await expect.poll(cameras).toContain(other);
  // Unsaved text is what makes the page ask before it turns to the other camera. After OK the
  // first camera's dialog is gone and the unboxed camera's wizard opens without the shortcut.
  await mainWindow.getByRole('textbox', { name: 'Name' }).fill('Half a na');
  await bridge.send(TrayDashboardEvents.TrayDeviceClicked, other);
  await press('Your changes will not be saved', 'OK');
  await expect(dialog('Name the device')).toBeHidden();
  await press('Setup wizard', 'Start');
  // Saving the name hangs, so the camera is detached while the request is still under way. The
  // wizard has to vanish with it, and the unanswered save must not surface as an error.
  await program.simulate('devices', 'stallNext', Number(other), 'setSettingsAsync');
  await mainWindow.getByRole('textbox', { name: 'Name' }).fill('Board Room');
  await press('Name the device', 'Next');
  await program.simulate('devices', 'detach', Number(other));
  await expect(mainWindow.getByRole('dialog')).toHaveCount(0);
  await expect(mainWindow.getByText('Something went wrong')).toBeHidden();
});

test("a protected camera's wizard needs the password, and connects what it shows, not what lies below it", async ({
  openDevice,
  program,
  mainWindow,
}) => {
  // An unboxed camera opens its wizard by itself, but with a password it asks for that first.
  // Cancel then leaves no dialog at all, not an unguarded wizard.
  const camera = await openDevice('vidora-50-unboxed', {
    parts: { password: { text: 'short' } }, // one that the program wouldn't take as a new one
  });
  const { dialog, answer: press, openSettings, row, choose } = camera;
  // Used twice: once for the settings, and again for the wizard, because having unlocked the
  // settings doesn't spare the wizard its question.
  const enter = async () => {
    await dialog('Admin Access').getByRole('textbox').fill('short');
    await press('Admin Access', 'Enter');
  };
  await press('Admin Access', 'Cancel');
  await expect(mainWindow.getByRole('dialog')).toHaveCount(0);
  await openSettings();
  await enter();
  await row('Morva Ondrix URL').click();
  // Filled in but not connected, so that this form still lies open when the shortcut puts the
  // wizard on top of it.
  await mainWindow.getByRole('textbox', { name: 'URL' }).fill('https://ondrix.test');
  await pressShortcut(program);
  await enter();
  await press('Setup wizard', 'Start');
  await press('Name the device', 'Next');
  await press('Are you using Morva Ondrix?', 'Next');
  await press('Select the internet connection', 'Next');
  await choose('EAP method', 'None');
  // Both the wizard's step and the form below it offer to connect. Only the Ethernet connection
  // may react, which the success dialog proves.
  await press('Configure the Ethernet connection', 'Connect');
  await expect(dialog('Connection successful')).toBeVisible();
});

test('the settings join a Wi-Fi without a restart, and need one for the way back', async ({
  openDevice,
  desktop,
  mainWindow,
}) => {
  test.slow();
  const camera = await openDevice('vidora-50');
  const { dialog, panel: settings, answer: press, openSettings, row, choose } = camera;
  await openSettings();
  await choose('Network type', 'WiFi');
  await row('Network settings').click();
  // Several entries can match the name, and a locator that finds more than one refuses to click,
  // hence first. The double click must do no more than choose: the dialog is still expected to be
  // open for Connect.
  await dialog('Select your wireless network')
    .getByRole('button', { name: /Meeting Rooms/ })
    .first()
    .dblclick();
  await checkBarriers(desktop, 'networks');
  await press('Select your wireless network', 'Connect');
  // A wrong password keeps the dialog open with its message, so the right one can be typed into
  // the same field.
  await mainWindow.getByRole('textbox', { name: 'Password' }).fill('a wild guess');
  await press('Enter the Wi-Fi password', 'Connect');
  await expect(dialog('Enter the Wi-Fi password').getByText('Verify your password')).toBeVisible();
  await mainWindow.getByRole('textbox', { name: 'Password' }).fill('welcome-in');
  await press('Enter the Wi-Fi password', 'Connect');
  await press('Connection successful', 'OK');
  await settings.getByRole('button', { name: 'Save' }).click();
  await expect(settings).toBeHidden(); // and no question about a restart

  // Once a network has been saved, the same row opens a summary of it instead of the list to
  // choose from.
  await openSettings();
  await row('Network settings').click();
  await expect(dialog('Wi-Fi network').getByText('Meeting Rooms')).toBeVisible();
  await checkBarriers(desktop, 'summary');
  await press('Wi-Fi network', 'Close');
  await choose('Network type', 'Ethernet');
  await row('Network settings').click();
  // Two dialogs share this title. The first, with OK, only announces the restart when the Ethernet
  // settings are asked for; the second, with Save, comes on saving and carries it out. The
  // Ethernet settings can be edited only after that, from freshly opened settings.
  await press('Reboot required', 'OK');
  await settings.getByRole('button', { name: 'Save' }).click();
  await press('Reboot required', 'Save');
  await expect(mainWindow.getByText('Device rebooted')).toBeVisible();
  await openSettings();
  await row('Network settings').click();
  await press('Ethernet network', 'Edit');
  await expect(dialog('Configure the Ethernet connection')).toBeVisible();
});

test('the settings change the management service and the password', async ({
  openDevice,
  desktop,
  program,
  mainWindow,
  bridge,
}) => {
  const camera = await openDevice('vidora-50');
  const { id, dialog, panel: settings, answer: press, openSettings, row } = camera;
  await openSettings();
  // The cable is pulled while the settings are already open, so the row has to go by the present
  // state of the connection, not by the one at opening.
  await program.simulate('devices', 'setCable', id, false);
  await row('Morva Ondrix URL').click();
  await press('Network connection required', 'Close');
  await program.simulate('devices', 'setCable', id, true);
  await row('Morva Ondrix URL').click();
  await mainWindow.getByRole('textbox', { name: 'URL' }).fill('https://ondrix.test');
  await press('Connect to Morva Ondrix', 'Connect');
  await press('Connected to Morva Ondrix', 'OK');
  // The row that led to the form now leads to a summary with the connected address.
  await row('Morva Ondrix URL').click();
  await expect(dialog('Morva Ondrix').getByText('https://ondrix.test')).toBeVisible();
  await press('Morva Ondrix', 'Close');
  await expect(settings.getByRole('switch', { name: 'Morva Ondrix management' })).toBeChecked();

  await expect(row('Password')).toHaveText('Create');
  const enter = (name: string, text: string) =>
    mainWindow.getByRole('textbox', { name, exact: true }).fill(text);
  await row('Password').click();
  await checkBarriers(desktop, 'password');
  await enter('Password', 'Sesame-1');
  // The second field is reached and filled by keyboard alone, so the test also depends on Tab
  // going straight from one field to the next.
  await desktop.keyboard.press('Tab');
  await desktop.keyboard.type('Sesame-1');
  // A click in the tray would leave the page. Cancel has to keep both typed passwords, because
  // Done is pressed next without filling them again, and once more after the planted failure.
  await bridge.send(TrayDashboardEvents.TrayUpdateClicked, String(id));
  await press('Your changes will not be saved', 'Cancel');
  await program.simulate('devices', 'failNext', id, 'setPasswordProvisioningAsync');
  await press('Password protection', 'Done');
  await expect(dialog('Password protection').getByText('could not be saved')).toBeVisible();
  await press('Password protection', 'Done');
  await expect(row('Password')).toHaveText('Manage');
  // Reset is blocked as long as a password is set; the last line sees it enabled again after the
  // removal.
  await expect(settings.getByRole('button', { name: 'Reset' })).toBeDisabled();

  await row('Password').click();
  await press('Password protection', 'Update');
  // Differs from the password set above, while the two new ones agree with each other, so the
  // refusal can only be about the current one. The removal below then succeeds with the first
  // password, which shows that nothing was changed.
  await enter('Current password', 'Sesame-2');
  await enter('New password', 'Sesame-3');
  await enter('Confirm password', 'Sesame-3');
  await press('Password protection', 'Done');
  await expect(dialog('Password protection').getByText('Password is incorrect.')).toBeVisible();
  await press('Password protection', 'Cancel');
  await row('Password').click();
  await press('Password protection', 'Remove');
  await enter('Password', 'Sesame-1');
  await press('Password protection', 'Done');
  await expect(row('Password')).toHaveText('Create');
  await expect(settings.getByRole('button', { name: 'Reset' })).toBeEnabled();
});

test('what is prescribed for a camera can be changed on no other way', async ({
  program,
  desktop,
  mainWindow,
  bridge,
}) => {
  const { DEVICE_BT_NAME, ONDRIX_MANAGEMENT, WLAN_CONNECTION, ZOOM_MODE_LATENCY } = deviceSettingGuids;
  // Prescribed and fetched before the camera is attached, so its tile already bears the prescribed
  // name when it is opened.
  await program.simulate('cloud', 'prescribe', 'vidora-50', {
    managedDeviceSettings: [
      { key: DEVICE_BT_NAME, value: 'Room 7' },
      { key: ONDRIX_MANAGEMENT, value: '0' },
      { key: WLAN_CONNECTION, value: '0' },
      { key: ZOOM_MODE_LATENCY, value: '6' },
    ],
  });
  await expect(mainWindow.getByRole('navigation')).toBeVisible();
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const id = String(await program.simulate<number>('devices', 'attach', 'vidora-50'));
  const { answer, openSettings, open, row } = devicePage(mainWindow);

  await open('Room 7');
  await expect(mainWindow.locator('app-onboarding')).toBeAttached();
  await pressShortcut(program);
  await answer('Setup wizard', 'Start');
  await expect(mainWindow.getByRole('textbox', { name: 'Name' })).toHaveValue('Room 7');
  await expect(mainWindow.getByRole('textbox', { name: 'Name' })).toBeDisabled();
  // With the name field locked, the focus goes to the button, where the first test finds it in the
  // field.
  await expect(mainWindow.getByRole('button', { name: 'Next' })).toBeFocused();
  await answer('Name the device', 'Next');
  await expect(mainWindow.getByRole('radio', { name: 'Yes' })).toBeDisabled();
  // With the management service prescribed as off, the wizard goes from this question straight to
  // the password and leaves out the network steps.
  await answer('Are you using Morva Ondrix?', 'Next');
  await answer('Do you want to password protect', 'No');
  await answer('Setup is complete', 'Close');

  await openSettings();
  await expect(row('Morva Ondrix URL')).toBeDisabled();
  await desktop.keyboard.press('Escape');

  await mainWindow.getByRole('button', { name: 'Camera controller' }).click();
  const controller = pageOf(desktop, WindowType.CameraController);
  await controller.getByRole('button', { name: 'Options for automatic zoom' }).click();
  // The prescribed latency shows up as this choice. The other speed is locked with it, but a
  // setting nobody prescribed in the same window stays free.
  await expect(controller.getByRole('radio', { name: 'Slowest' })).toBeChecked();
  await expect(controller.getByRole('radio', { name: 'Fastest' })).toBeDisabled();
  await expect(controller.getByRole('radio', { name: 'Cueline' })).toBeEnabled();

  // A page that doesn't know of the lock gets no further.
  expect(await bridge.invoke(DeviceManagementEvents.SetDeviceName, id, 'Mine')).toEqual([false]);
  const { setFramoraLatencyAsync } = videoSettingsMethod;
  // The refusals take the form of each channel's answer: a list holding false, a rejected request,
  // or a plain false. For the rejected one, failure turns the rejection into a value and gives
  // undefined on success, so toBeDefined fails if the address were accepted.
  expect(await bridge.invoke(cameraChannel.VideoSettings, id, setFramoraLatencyAsync, 0)).toEqual([false]);
  const address = { deviceId: id, url: 'https://ondrix.test' };
  expect(await bridge.failure(EventsDescriptorDevice.ValidateDeviceOndrixUrl, address)).toBeDefined();
  const network = { SSID: 'Meeting Rooms' } as WlanNetwork;
  const { ConnectWLANToNetworkFromScan } = NetworkAuthenticationEvents;
  // The network and password with which the settings test above joins successfully, so a wrong
  // password doesn't explain the refusal.
  const wlan = { deviceId: id, network, password: 'welcome-in' };
  expect(await bridge.invoke(ConnectWLANToNetworkFromScan, wlan)).toBe(false);
});
