import {
  type DeviceAdapter,
  enumAPIReturnCode,
  enumNetworkInterface,
  type MorvaDeviceSetting,
  type SerializedDevice,
} from '../src/shared/models';
import { Bridge } from './support/bridge';
import { expect, test } from './support/program';

const devices = (bridge: Bridge) => bridge.invoke<DeviceAdapter[]>('RequestConnectedDevices');

const settingNamed = async (bridge: Bridge, deviceId: string, name: string) => {
  const rows = await bridge.invoke<MorvaDeviceSetting[]>('get-device-settings', { deviceId });
  return rows.find((row) => row.name === name)!;
};

test('a window gets the short record of a new device, and the whole one afterwards', async ({
  program,
  mainWindow,
}) => {
  const bridge = new Bridge(mainWindow);
  const [attached] = await bridge.hears('device-attached', () =>
    program.simulate('devices', 'attach', 'altus-65'),
  );
  const record = attached as SerializedDevice;
  expect(Object.keys(record)).toHaveLength(42);
  expect(record).toMatchObject({ deviceName: 'Morva Altus 65', connectionType: 'USB', isMorvaDevice: true });

  const listed = (await devices(bridge)).find(({ deviceId }) => deviceId === record.deviceId);
  expect(listed).toMatchObject({ errorStatus: 0, device: { deviceId: record.deviceId } });

  const setting = await settingNamed(bridge, record.deviceId, 'Headset name');
  const [updated] = await bridge.hears('device-updated', () =>
    bridge.send('set-device-settings', record.deviceId, [{ ...setting, currValue: 'Ada' }]),
  );
  expect(updated).toMatchObject({ customName: 'Ada', errorStatus: 0, device: { deviceId: record.deviceId } });
});

test('a device keeps its settings past a restart of the program, until they are restored', async ({
  startProgram,
  page,
}) => {
  const env = { SIMULATED_DEVICES: 'altus-65' };
  const bridge = new Bridge(page.frameLocator('iframe[name="Main"]'));
  const headsetOf = async (address: string) => {
    await page.goto(address);
    await expect.poll(() => devices(bridge)).toHaveLength(1);
    const [{ deviceId }] = await devices(bridge);
    return { deviceId, setting: await settingNamed(bridge, deviceId, 'Headset name') };
  };

  const first = await startProgram({ env });
  const { deviceId, setting } = await headsetOf(first.address);
  const code = await bridge.hears('set-device-settings-complete', () =>
    bridge.send('set-device-settings', deviceId, [{ ...setting, currValue: 'Ada' }]),
  );
  expect(code).toEqual([enumAPIReturnCode.Return_Ok]);
  await first.stop();

  const second = await startProgram({ home: first.home, env });
  const again = await headsetOf(second.address);
  expect(again.setting.currValue).toBe('Ada');
  expect(await bridge.invoke('restore-device-settings', again.deviceId)).toBe(
    enumAPIReturnCode.Device_Rebooted,
  );
  await expect
    .poll(async () => (await devices(bridge)).map(({ customName }) => customName), { timeout: 10_000 })
    .toEqual(['Morva Altus 65']);
});

test('every request about a device is answered, also when it fails or is gone', async ({
  startProgram,
  page,
}) => {
  const program = await startProgram({ env: { SIMULATED_DEVICES: 'vidora-50' } });
  const bridge = new Bridge(page.frameLocator('iframe[name="Main"]'));
  await page.goto(program.address);
  await expect.poll(() => devices(bridge)).toHaveLength(1);
  const [{ deviceId }] = await devices(bridge);
  const ethernet = { deviceId, networkInterface: enumNetworkInterface.ETHERNET };

  expect(await bridge.invoke('[NetworkAuth] Get Network Status', ethernet)).toMatchObject({
    deviceId,
    interfaceEnabled: true,
  });
  await program.simulate('devices', 'failNext', Number(deviceId), 'getMACAddressAsync');
  expect(await bridge.invoke('[NetworkAuth] Get Network Status', ethernet)).toMatchObject({ macAddress: '' });

  const setting = await settingNamed(bridge, deviceId, 'Ethernet');
  await program.simulate(
    'devices',
    'failNext',
    Number(deviceId),
    'setSettingsAsync',
    enumAPIReturnCode.Device_Lock,
  );
  expect(
    await bridge.hears('set-device-settings-complete', () =>
      bridge.send('set-device-settings', deviceId, [setting]),
    ),
  ).toEqual([enumAPIReturnCode.Device_Lock]);

  await bridge.hears('device-dettached', () => program.simulate('devices', 'detach', Number(deviceId)));
  expect(await bridge.failure('[NetworkAuth] Get Network Status', ethernet)).toMatchObject({
    message: 'getEthernetIPv4StatusAsync() is not supported by this device',
  });
  expect(await bridge.invoke('get-device-settings', { deviceId })).toEqual([]);
  expect(await bridge.invoke('restore-device-settings', deviceId)).toBe(enumAPIReturnCode.Device_Unknown);
  expect(await bridge.invoke('pair-device-via-cable', { dongleId: deviceId, headsetId: deviceId })).toEqual({
    error: 'Error: Check Dongle and Headset connection',
  });
});
