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
  type DeviceAdapter,
  enumAPIReturnCode,
  enumNetworkInterface,
  enumWLANProtocol,
  type SerializedDevice,
} from '@shared/models';
import { type Bridge } from './support/bridge';
import { expect, test } from './support/program';

/** What pages ask of the devices, and are told of them, over the window bridge of the running program. */

test.use({ env: { SIMULATED_DEVICES: '' } });

const allDevices = (bridge: Bridge) => bridge.invoke(EventsDescriptor.RequestConnectedDevices);

async function deviceNamed(bridge: Bridge, name: string): Promise<DeviceAdapter> {
  const find = async () =>
    (await allDevices(bridge)).find(({ deviceName, batteryStatus, firmwareVersion }) =>
      Boolean(deviceName === name && batteryStatus && firmwareVersion),
    );
  await expect.poll(find).toBeTruthy();
  return (await find())!;
}

const settingNamed = async (bridge: Bridge, deviceId: string, name: string) => {
  const rows = await bridge.invoke(EventsDescriptorDevice.GetDeviceSettings, {
    deviceId,
  });
  return rows.find((row) => row.name === name)!;
};

/** Resolves with the code that the device answers. */
async function write(bridge: Bridge, deviceId: string, name: string, currValue: string | number) {
  const row = { ...(await settingNamed(bridge, deviceId, name)), currValue };
  const [code] = await bridge.invoke(EventsDescriptorDevice.SetDeviceSettings, deviceId, [row]);
  return code;
}

test('a window gets the short record of a new device, and the whole one afterwards', async ({
  program,
  bridge,
}) => {
  const [attached] = await bridge.hears(EventsDescriptor.DeviceAttached, () =>
    program.simulate('devices', 'attach', 'altus-65'),
  );
  const record = attached as SerializedDevice;
  expect(Object.keys(record)).toHaveLength(43);
  expect(record).toMatchObject({ deviceName: 'Morva Altus 65', connectionType: 'USB', isMorvaDevice: true });

  const whole = { deviceId: record.deviceId, errorStatus: 0, device: { deviceId: record.deviceId } };
  expect(await allDevices(bridge)).toMatchObject([whole]);
  const updates = await bridge.listen(EventsDescriptor.DeviceUpdated);
  await write(bridge, record.deviceId, 'Headset name', 'Ada');
  await expect.poll(async () => (await updates()).at(-1)?.[0]).toMatchObject({ ...whole, customName: 'Ada' });
});

test('a setting outlives the program, until the device is restored', async ({
  startProgram,
  program: first,
  desktop,
  bridge,
}) => {
  await first.simulate('devices', 'attach', 'altus-75');
  const { deviceId } = await deviceNamed(bridge, 'Morva Altus 75');
  expect(await write(bridge, deviceId, 'Sidetone', 0)).toBe(enumAPIReturnCode.Return_Ok);
  expect(await write(bridge, deviceId, 'Sidetone', 77)).toBe(enumAPIReturnCode.Device_WriteFail);
  await first.stop();

  const second = await startProgram({ home: first.home });
  await desktop.goto(second.address);
  await second.simulate('devices', 'attach', 'altus-75');
  const again = await deviceNamed(bridge, 'Morva Altus 75');
  expect(await settingNamed(bridge, again.deviceId, 'Sidetone')).toMatchObject({ currValue: 0 });
  expect(await bridge.invoke(DeviceManagementEvents.RestoreDeviceSettings, again.deviceId)).toBe(
    enumAPIReturnCode.Device_Rebooted,
  );
  const sidetone = async () => {
    const restored = await deviceNamed(bridge, 'Morva Altus 75');
    return (await settingNamed(bridge, restored.deviceId, 'Sidetone'))?.currValue;
  };
  await expect.poll(sidetone).toBe(2);
});

test('a headset is found, paired and connected', async ({ program, bridge }) => {
  await program.simulate('devices', 'attach', 'nexo-400');
  const { deviceId } = await deviceNamed(bridge, 'Morva Nexo 400');
  const bt = async () => (await deviceNamed(bridge, 'Morva Nexo 400')).bt!;

  expect(await bridge.invoke(BluetoothPairingEvents.BluetoothSearchNewDevices, deviceId)).toEqual(['']);
  await expect.poll(async () => (await bt()).searchedBTDevices.length).toBe(3);
  const buds = (await bt()).searchedBTDevices.find(({ deviceName }) => deviceName === 'Morva Piro Buds')!;
  expect(
    await bridge.invoke(BluetoothPairingEvents.BluetoothConnectToSearchedDevices, deviceId, buds),
  ).toEqual(['']);
  await expect.poll(async () => (await bt()).connectedBTDeviceName).toBe('Morva Piro Buds');
  expect(await deviceNamed(bridge, 'Morva Piro Buds')).toMatchObject({ parentDeviceId: deviceId });

  await program.simulate('devices', 'detach', Number(deviceId));
  await expect.poll(() => allDevices(bridge)).toEqual([]);
  expect(await bridge.invoke(BluetoothPairingEvents.BluetoothSearchNewDevices, deviceId)).toEqual([
    expect.stringContaining('not found'),
  ]);
  expect(await bridge.invoke(EventsDescriptor.BluetoothGetPairingListAsync, { deviceId })).toEqual([]);
});

test('a room camera joins the network and is steered', async ({ program, bridge }) => {
  await program.simulate('devices', 'attach', 'vidora-50');
  const { deviceId } = await deviceNamed(bridge, 'Morva Vidora 50');
  const network = {
    SSID: 'Meeting Rooms',
    wlanProtocol: enumWLANProtocol.WPA2_PERSONAL,
    fastTransition: false,
  };
  const join = (password: string) =>
    bridge.invoke(NetworkAuthenticationEvents.ConnectWLANInterface, {
      deviceId,
      networkCertCredentials: { ...network, password },
    });
  expect(await join('guessed')).toBe(false);
  expect(await join('welcome-in')).toBe(true);
  const wlan = { deviceId, networkInterface: enumNetworkInterface.WLAN };
  await expect
    .poll(() => bridge.invoke(NetworkAuthenticationEvents.GetNetworkStatusAsync, wlan))
    .toMatchObject({ connectionStatus: true, ipAddress: '192.168.20.41', macAddress: '50:C2:75:9A:01:02' });
  const unreachable = { deviceId, url: 'https://ondrix.invalid' };
  expect(await bridge.invoke(EventsDescriptorDevice.ValidateDeviceOndrixUrl, unreachable)).toMatchObject({
    connectionStatus: false,
    message: "https://ondrix.invalid can't be reached",
  });
  expect(await program.logs()).toContain('Vidora 50');
  expect(await program.logs()).not.toMatch(/guessed|welcome-in/);

  expect(await bridge.invoke(VideoModeEvents.SetZoom, deviceId, 2)).toEqual([]);
  expect(await bridge.invoke(VideoModeEvents.GetZoom, deviceId)).toEqual([2]);
});

test('every request about a device is answered, also when it fails or is gone', async ({
  program,
  bridge,
}) => {
  await program.simulate('devices', 'attach', 'vidora-50');
  const { deviceId } = await deviceNamed(bridge, 'Morva Vidora 50');
  const fails = (call: string, code?: enumAPIReturnCode) =>
    program.simulate('devices', 'failNext', Number(deviceId), call, code);
  const ethernet = { deviceId, networkInterface: enumNetworkInterface.ETHERNET };

  await fails('getMACAddressAsync');
  expect(await bridge.invoke(NetworkAuthenticationEvents.GetNetworkStatusAsync, ethernet)).toMatchObject({
    deviceId,
    interfaceEnabled: true,
    macAddress: '',
  });
  await fails('setSettingsAsync', enumAPIReturnCode.Device_Lock);
  expect(await write(bridge, deviceId, 'Ethernet', 0)).toBe(enumAPIReturnCode.Device_Lock);
  await fails('setZoomAsync');
  expect(await bridge.invoke(VideoModeEvents.SetZoom, deviceId, 3)).toEqual([
    expect.stringContaining('error'),
  ]);

  await bridge.hears(EventsDescriptor.DeviceDettached, () =>
    program.simulate('devices', 'detach', Number(deviceId)),
  );
  expect(await bridge.failure(NetworkAuthenticationEvents.GetNetworkStatusAsync, ethernet)).toMatchObject({
    message: 'getEthernetIPv4StatusAsync() is not supported by this device',
  });
  expect(await bridge.invoke(WhiteboardEvents.GetWhiteboardPosition, deviceId)).toEqual([
    undefined,
    expect.stringContaining('not supported'),
  ]);
  expect(await bridge.invoke(EventsDescriptorDevice.GetDeviceSettings, { deviceId })).toEqual([]);
  expect(await bridge.invoke(DeviceManagementEvents.RestoreDeviceSettings, deviceId)).toBe(
    enumAPIReturnCode.Device_Unknown,
  );
  const pair = { dongleId: deviceId, headsetId: deviceId };
  expect(await bridge.invoke(EventsDescriptorDevice.PairViaCable, pair)).toEqual({
    error: 'Error: Check Dongle and Headset connection',
  });
});

test('a device that never answers delays only itself', async ({ program, bridge }) => {
  await program.simulate('devices', 'attach', 'altus-75');
  await program.simulate('devices', 'attach', 'altus-65');
  const silent = await deviceNamed(bridge, 'Morva Altus 75');
  const other = await deviceNamed(bridge, 'Morva Altus 65');
  await program.simulate('devices', 'stallNext', Number(silent.deviceId), 'getSettingsAsync');
  const failure = settingNamed(bridge, silent.deviceId, 'Sidetone').then(() => undefined, String);
  expect(await settingNamed(bridge, other.deviceId, 'Sidetone')).toMatchObject({ name: 'Sidetone' });
  await program.simulate('devices', 'detach', Number(silent.deviceId));
  expect(await failure).toContain('Error');
});
