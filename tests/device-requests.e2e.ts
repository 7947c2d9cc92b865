/*
 * Sends requests from inside the main window's page, through the same `appBridge` its own code
 * has, and checks what the program answers for the simulated devices. `asking` makes the request
 * function that the helpers and tests share. `waitForDevice` comes first in each test, because
 * requests need an id that exists only once the device is listed. The tests start the program
 * themselves, which allows them to choose the devices and to start it again on the same data.
 */
import {
  BluetoothPairingEvents,
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  NetworkAuthenticationEvents,
  VideoModeEvents,
  WhiteboardEvents,
} from '@shared/events';
import {
  type BluetoothPairedDevice,
  type DeviceAdapter,
  type MorvaDeviceSetting,
  enumAPIReturnCode,
  enumNetworkInterface,
  enumWLANProtocol,
} from '@shared/models';
import { type FrameLocator } from '@playwright/test';
import { expect, test } from './support/program';

/** What pages ask of the devices, over the window bridge of the running program. */

type Ask = <Answer>(channel: string, ...args: unknown[]) => Promise<Answer>;

/**
 * Takes the page first and gives back a function for any number of requests. Channel and arguments
 * are passed into the page as data, so they have to be serialisable. The cast leaves it to the
 * caller to name the type of the answer.
 */
const asking =
  (page: FrameLocator): Ask =>
  (channel, ...args) =>
    page
      .locator('body')
      .evaluate((_, request) => appBridge.ipc.invoke(...request), [channel, ...args] as [
        string,
        ...unknown[],
      ]) as never;

async function waitForDevice(ask: Ask, name: string): Promise<DeviceAdapter> {
  const find = async () =>
    (await ask<DeviceAdapter[]>(EventsDescriptor.RequestConnectedDevices)).find(
      ({ deviceName, firmwareVersion }) => deviceName === name && firmwareVersion,
    );
  await expect.poll(find).toBeTruthy();
  return (await find())!;
}

/**
 * The `!` hides that the result is undefined when the device has no setting of that name.
 */
const readSetting = async (ask: Ask, deviceId: string, name: string) =>
  (await ask<MorvaDeviceSetting[]>(EventsDescriptorDevice.GetDeviceSettings, { deviceId })).find(
    (setting) => setting.name === name,
  )!;

async function writeSetting(ask: Ask, deviceId: string, name: string, currValue: string | number) {
  const row = await readSetting(ask, deviceId, name);
  // Sends the whole row as the device reported it, with only the value replaced, and takes the
  // return code from the front of the answer.
  const [code] = await ask<[enumAPIReturnCode]>(EventsDescriptorDevice.SetDeviceSettings, deviceId, [
    { ...row, currValue },
  ]);
  return code;
}

test('a setting outlives the program, until the device is restored', async ({ startProgram, page }) => {
  const env = { SIMULATED_DEVICES: 'altus-75', SIMULATED_DEVICES_PACE: '0' };
  const first = await startProgram({ env });
  await page.goto(first.address);
  // The frame is looked up anew with each request, so `ask` goes on working after the page has
  // moved to the second program.
  const ask = asking(page.frameLocator('iframe[name="Main"]'));
  let { deviceId } = await waitForDevice(ask, 'Morva Altus 75');
  expect(await writeSetting(ask, deviceId, 'Sidetone', 0)).toBe(enumAPIReturnCode.Return_Ok);
  // This write is refused, so the 0 written before it is what must be found after the restart.
  expect(await writeSetting(ask, deviceId, 'Sidetone', 77)).toBe(enumAPIReturnCode.Device_WriteFail);
  await first.stop();

  // The same home folder is what ties the second program to the first.
  const second = await startProgram({ env, home: first.home });
  await page.goto(second.address);
  ({ deviceId } = await waitForDevice(ask, 'Morva Altus 75'));
  expect((await readSetting(ask, deviceId, 'Sidetone')).currValue).toBe(0);
  expect(await ask(DeviceManagementEvents.RestoreDeviceSettings, deviceId)).toBe(
    enumAPIReturnCode.Device_Rebooted,
  );
  // The device restarts, so it is looked up again in each attempt rather than by its old id. 2 is
  // the value after restoring and differs from the 0 that was stored.
  await expect
    .poll(
      async () =>
        (await readSetting(ask, (await waitForDevice(ask, 'Morva Altus 75')).deviceId, 'Sidetone'))
          ?.currValue,
    )
    .toBe(2);
});

test('a headset is found, paired and connected', async ({ startProgram, page }) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'nexo-400', SIMULATED_DEVICES_PACE: '0.01' },
  });
  await page.goto(program.address);
  const ask = asking(page.frameLocator('iframe[name="Main"]'));
  const dongle = await waitForDevice(ask, 'Morva Nexo 400');
  // Search results and connection state are part of the device's record, so it is fetched again
  // for each look.
  const bt = async () => (await waitForDevice(ask, 'Morva Nexo 400')).bt!;

  expect(await ask(BluetoothPairingEvents.BluetoothSearchNewDevices, dongle.deviceId)).toEqual(['']);
  await expect.poll(async () => (await bt()).searchedBTDevices.length).toBe(3);
  const buds = (await bt()).searchedBTDevices.find(({ deviceName }) => deviceName === 'Morva Piro Buds');
  expect(await ask(BluetoothPairingEvents.BluetoothConnectToSearchedDevices, dongle.deviceId, buds)).toEqual([
    '',
  ]);
  await expect.poll(async () => (await bt()).connectedBTDeviceName).toBe('Morva Piro Buds');
  // The paired headset becomes a device of its own that names the dongle as its parent.
  const { parentDeviceId } = await waitForDevice(ask, 'Morva Piro Buds');
  expect(parentDeviceId).toBe(dongle.deviceId);

  // Only the dongle is unplugged, but the list has to become empty: the headset behind it goes
  // too.
  await program.simulate('devices', 'detach', Number(dongle.deviceId));
  await expect.poll(() => ask(EventsDescriptor.RequestConnectedDevices)).toEqual([]);
  const [error] = await ask<[string]>(BluetoothPairingEvents.BluetoothSearchNewDevices, dongle.deviceId);
  expect(error).toContain('not found');
  // For a missing device the search reports an error, while the pairing list simply answers with
  // nothing.
  const list = { deviceId: dongle.deviceId };
  expect(await ask<BluetoothPairedDevice[]>(EventsDescriptor.BluetoothGetPairingListAsync, list)).toEqual([]);
});

test('a room camera joins the network and is steered, and says so when it fails', async ({
  startProgram,
  page,
}) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'vidora-50', SIMULATED_DEVICES_PACE: '0.01' },
  });
  await page.goto(program.address);
  const ask = asking(page.frameLocator('iframe[name="Main"]'));
  const { deviceId } = await waitForDevice(ask, 'Morva Vidora 50');

  const join = (password: string) =>
    ask(NetworkAuthenticationEvents.ConnectWLANInterface, {
      deviceId,
      networkCertCredentials: {
        SSID: 'Meeting Rooms',
        wlanProtocol: enumWLANProtocol.WPA2_PERSONAL,
        fastTransition: false,
        password,
      },
    });
  // The wrong password is tried first, so that the later success can't be due to a network that
  // accepts everything.
  expect(await join('guessed')).toBe(false);
  expect(await join('welcome-in')).toBe(true);
  await expect
    .poll(() =>
      ask(NetworkAuthenticationEvents.GetNetworkStatusAsync, {
        deviceId,
        networkInterface: enumNetworkInterface.WLAN,
      }),
    )
    .toMatchObject({ connectionStatus: true, ipAddress: '192.168.20.41', macAddress: '50:C2:75:9A:01:02' });
  expect(
    await ask(EventsDescriptorDevice.ValidateDeviceOndrixUrl, { deviceId, url: 'https://ondrix.invalid' }),
  ).toMatchObject({ connectionStatus: false, message: "https://ondrix.invalid can't be reached" });
  // Neither password, the wrong one or the right one, may turn up in what the program prints.
  expect(program.output()).not.toMatch(/guessed|welcome-in/);

  expect(await ask(VideoModeEvents.SetZoom, deviceId, 200)).toEqual([]);
  expect(await ask(VideoModeEvents.GetZoom, deviceId)).toEqual([200]);
  await program.simulate('devices', 'failNext', Number(deviceId), 'setZoomAsync');
  // Here a failure is a message in the list that is empty after success.
  expect(await ask(VideoModeEvents.SetZoom, deviceId, 300)).toEqual([expect.stringContaining('error')]);
  await program.simulate('devices', 'detach', Number(deviceId));
  await expect.poll(() => ask(EventsDescriptor.RequestConnectedDevices)).toEqual([]);
  // The value comes first and is undefined; the error follows in second place.
  expect(await ask(WhiteboardEvents.GetWhiteboardPosition, deviceId)).toEqual([
    undefined,
    expect.stringContaining('not supported'),
  ]);
});

test('a device that never answers delays only itself', async ({ startProgram, page }) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'altus-75,altus-65', SIMULATED_DEVICES_PACE: '0' },
  });
  await page.goto(program.address);
  const ask = asking(page.frameLocator('iframe[name="Main"]'));
  const silent = await waitForDevice(ask, 'Morva Altus 75');
  const other = await waitForDevice(ask, 'Morva Altus 65');
  await program.simulate('devices', 'stallNext', Number(silent.deviceId), 'getSettingsAsync');
  // Deliberately not awaited: this request hangs, and the other device has to answer in the
  // meantime.
  const settings = ask<MorvaDeviceSetting[]>(EventsDescriptorDevice.GetDeviceSettings, {
    deviceId: silent.deviceId,
  });
  expect((await readSetting(ask, other.deviceId, 'Sidetone')).name).toBe('Sidetone');
  await program.simulate('devices', 'detach', Number(silent.deviceId));
  // Once the silent device is unplugged, its open request has to settle as well. If it stayed
  // pending, the test would time out here.
  await settings;
});
