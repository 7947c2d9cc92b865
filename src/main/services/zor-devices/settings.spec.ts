import { enumAPIReturnCode, enumWizardMode } from '@shared/models';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';
import { wait } from '../../helpers/time';

const { Device_WriteFail, Device_Rebooted, Device_Rebooted_May_Need_Reconnect, No_FactorySupported } =
  enumAPIReturnCode;

let services: DeviceServices;
beforeEach(async () => (services = await startDeviceServices()));
afterEach(() => services.end());

async function write(id: string, name: string, currValue: string | number): Promise<number> {
  const row = (await services.zorDevices.getDeviceSettings(id)).find((setting) => setting.name === name);
  return services.zorDevices.setDeviceSettings(id, [{ ...row!, currValue }]);
}

const valueOf = async (id: string, name: string) =>
  (await services.zorDevices.getDeviceSettings(id)).find((setting) => setting.name === name)?.currValue;

it('writes a setting, and tells a refusal by its code', async () => {
  const id = await services.attach('altus-75');
  await expect(write(id, 'Sidetone', 3)).resolves.toBe(0);
  await expect(write(id, 'Sidetone', 99)).resolves.toBe(Device_WriteFail);
  expect(await valueOf(id, 'Sidetone')).toBe(3);
  expect(services.errors()).toEqual([
    ['devices-zortype.service', 'setSettings', `${id}[Morva Altus 75]`, 'error occurred', expect.anything()],
  ]);
});

it("doesn't call it an error when a device restarts to take the value", async () => {
  const id = await services.attach('altus-75');
  await expect(write(id, 'Voice guidance language', 2)).resolves.toBe(Device_Rebooted);
  expect(services.errors()).toEqual([]);
  await until(() => services.pushed('device-attached').length === 2);
  const [{ deviceId }] = services.devices.getAllDevices();
  expect(await valueOf(deviceId, 'Voice guidance language')).toBe(2);
});

it('ends the first-use wizard of a device, which restarts for it', async () => {
  const id = await services.attach('vidora-50-unboxed');
  const device = services.zorDevices.getDeviceType(id)!;
  await expect(write(id, 'Device name', 'Room 4')).resolves.toBe(Device_Rebooted);
  await until(() => services.pushed('device-attached').length === 2);
  const [{ deviceId }] = services.devices.getAllDevices();
  expect(await services.zorDevices.getWizardMode(deviceId)).toBe(enumWizardMode.NO_WIZARD);
  expect(deviceId).not.toBe(String(device.deviceID));
  await expect(write(deviceId, 'Device name', 'Room 5')).resolves.toBe(0);
});

it('lets a write wait for the one before, but no other device', async () => {
  const id = await services.attach('altus-75');
  const other = await services.attach('altus-65');
  services.commands.stallNext(Number(id), 'setSettingsAsync');
  const done: string[] = [];
  const first = write(id, 'Sidetone', 0).then((code) => done.push(`first ${code}`));
  const second = write(id, 'Sidetone', 1).catch(({ code }) => done.push(`second ${code}`));
  await expect(write(other, 'Sidetone', 1)).resolves.toBe(0);
  expect(done).toEqual([]);

  services.commands.detach(Number(id));
  await Promise.all([first, second]);
  const { Device_NotConnected } = enumAPIReturnCode;
  expect(done).toEqual([`first ${Device_NotConnected}`, `second ${Device_NotConnected}`]);
});

it('never makes a change that has waited for longer than anybody waits for it', async () => {
  const id = await services.attach('altus-75');
  const device = services.zorDevices.getDeviceType(id)!;
  let finish = () => {};
  vi.spyOn(device, 'setSettingsAsync').mockReturnValueOnce(
    new Promise((resolve) => (finish = () => resolve({ settingInfo: [] }))),
  );
  const reset = vi.spyOn(device, 'resetSettingsAsync');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const slow = services.zorDevices.setDeviceSettings(id, []);
    const late = services.zorDevices.restoreDefaultSettings(id);
    const told = expect(late).rejects.toMatchObject({ code: enumAPIReturnCode.Return_Timeout });
    await vi.advanceTimersByTimeAsync(29_000);
    await told;
    finish();
    await expect(slow).resolves.toBe(0);
  } finally {
    vi.useRealTimers();
  }
  await expect(write(id, 'Sidetone', 1)).resolves.toBe(0);
  expect(reset).not.toHaveBeenCalled();
});

it('holds up nobody with a change that the device never answers, and takes no further step for it', async () => {
  const id = await services.attach('nexo-400');
  const device = services.zorDevices.getDeviceType(id)!;
  const reset = vi.spyOn(device, 'resetSettingsAsync');
  let letGo = () => {};
  vi.spyOn(device, 'disconnectBTDeviceAsync').mockReturnValueOnce(
    new Promise((resolve) => (letGo = resolve)),
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const told = expect(services.zorDevices.restoreDefaultSettings(id)).rejects.toMatchObject({
      code: enumAPIReturnCode.Return_Timeout,
    });
    await vi.advanceTimersByTimeAsync(60_000);
    await told;
  } finally {
    vi.useRealTimers();
  }
  await expect(services.zorDevices.setDeviceSettings(id, [])).resolves.toBe(0);
  letGo();
  await wait(10);
  expect(reset).not.toHaveBeenCalled();
});

it('keeps passwords out of the log', async () => {
  const id = await services.attach('vidora-50');
  await expect(write(id, 'Password', 'open sesame')).resolves.toBe(0);
  expect(await valueOf(id, 'Password')).toBe('open sesame');
  await services.zorDevices.setDevicePassword(id, 'open sesame');
  expect(JSON.stringify(services.log)).not.toContain('open sesame');
});

it('restores a device, whether or not it has to be connected anew afterwards', async () => {
  const { commands, zorDevices } = services;
  const restore = async (code?: number) => {
    const id = await services.attach('altus-75', { ESN: `S${code}` });
    if (code) commands.failNext(Number(id), 'resetSettingsAsync', code);
    return zorDevices.restoreDefaultSettings(id);
  };
  await expect(restore()).resolves.toBe(Device_Rebooted);
  await expect(restore(Device_Rebooted_May_Need_Reconnect)).resolves.toBe(Device_Rebooted_May_Need_Reconnect);
  await expect(restore(Device_Rebooted)).resolves.toBe(Device_Rebooted);
  expect(services.errors()).toEqual([]);
  await expect(restore(No_FactorySupported)).rejects.toBe(No_FactorySupported);
});

it("doesn't reset a dongle that won't let its headset go", async () => {
  const id = await services.attach('nexo-400');
  const reset = vi.spyOn(services.zorDevices.getDeviceType(id)!, 'resetSettingsAsync');
  services.commands.failNext(Number(id), 'disconnectBTDeviceAsync');
  await expect(services.zorDevices.restoreDefaultSettings(id)).rejects.toBeUndefined();
  expect(reset).not.toHaveBeenCalled();
  await expect(services.zorDevices.restoreDefaultSettings(id)).resolves.toBe(Device_Rebooted);
});
